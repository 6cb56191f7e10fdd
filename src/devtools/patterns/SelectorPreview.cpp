#include "devtools/patterns/SelectorPreview.h"

COMPONENT(SelectorPreview, Component, (PreviewItem, OptionalReference), ConfirmPreviewedData, ReturnToSelector, Cancel)

namespace {
void AttachSelectorPreview(LevelObject& spawned, Selector& selector) {
    spawned.Node().Add<SelectorPreview>()->SetItemsData(spawned, selector);
}
[[maybe_unused]] const bool selectorsKnowThePreview = (Selector::AttachPreview = AttachSelectorPreview, true);
}  // namespace

void SelectorPreview::SetItemsData(LevelObject& item, Selector& selector) {
    PreviewItem = &item;
    _selector = &selector;
    PreviewItemsData.clear();
    for (SelectableData& option : selector.SelectableLevelObjects) {
        // An option that no pattern has stored yet knows only its template.
        if (option.ID.empty() && option.PatternObject) option.ID = option.PatternObject->TemplateId;
        PreviewItemsData.push_back({option});
    }
}

void SelectorPreview::ConfirmPreviewedData() {
    PreviewItem->Save();
    std::vector<SelectableData>& options = _selector->SelectableLevelObjects;
    for (const PreviewedSelectableData& entry : PreviewItemsData) {
        auto option = std::ranges::find(options, entry.ID, &SelectableData::ID);
        if (entry.AddPreviewedValuesToItem && option != options.end())
            option->AdditionalData = PreviewItem->PatternObjectData->AdditionalData;
    }
    _selector->Save();
}
