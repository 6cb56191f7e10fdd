#pragma once
#include "level/selectors/Selector.h"

// Sits on what a selector has spawned for editing, and hands its settings on to the selector's options.
class SelectorPreview : public Component {
public:
    Ref<LevelObject> PreviewItem;
    std::vector<PreviewedSelectableData> PreviewItemsData;  // one for each option

    void SetItemsData(LevelObject& item, Selector& selector);
    void ConfirmPreviewedData();
    void ReturnToSelector() {}
    void Cancel() { _selector->CleanInstantiatedObject(); }

private:
    Ref<Selector> _selector;
};
