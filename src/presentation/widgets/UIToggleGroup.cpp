/*
 * Holds the selection for its toggles, at most one at a time. OnToggleEvent moves it through
 * Select, which also unchecks and redraws the former one, and then sends the notice.
 */
#include "presentation/widgets/UIToggleGroup.h"

COMPONENT(UIToggleGroup, Component, (DefaultToggle, OptionalReference), AlwaysOpenOnDefault, CanSelectNone,
          AutoFindToggles)

void UIToggleGroup::OnStart() {
    if (!AutoFindToggles) return;
    for (UIToggle* toggle : Node().GetAllInChildren<UIToggle>()) AddToggle(toggle);
}

void UIToggleGroup::OnEnabled() {
    for (const Ref<UIToggle>& toggle : _toggles)
        if (toggle) toggle->UpdateVisuals();
}

void UIToggleGroup::OnDisabled() {
    // Selecting on the way out means the default is already chosen when the group comes on again.
    if (AlwaysOpenOnDefault && DefaultToggle) DefaultToggle->SetActiveToggle();
}

void UIToggleGroup::OnToggleEvent(UIToggle* selected) {
    Select(selected);
    OnToggleChange(selected);
}

void UIToggleGroup::Select(UIToggle* toggle) {
    if (_selected == toggle) return;
    const Ref<UIToggle> before = _selected;
    _selected = toggle;
    if (toggle) toggle->UpdateVisuals();
    if (!before) return;
    // The selection has moved by now, so the old toggle's OnToggle finds itself unselected and
    // neither clears the new selection nor checks itself again.
    if (before->Toggle()) before->Toggle()->SetChecked(false);
    before->UpdateVisuals();
}

void UIToggleGroup::AddToggle(UIToggle* toggle) {
    // Group comes first, since SetActiveToggle returns at once without one.
    toggle->Group = this;
    if (DefaultToggle == toggle) toggle->SetActiveToggle();
    toggle->UpdateVisuals();
    if (std::ranges::find(_toggles, Ref(toggle)) == _toggles.end()) _toggles.push_back(toggle);
}

void UIToggleGroup::RemoveToggle(UIToggle* toggle) {
    auto place = std::ranges::find(_toggles, Ref(toggle));
    if (place == _toggles.end()) return;
    _toggles.erase(place);
    if (_selected != toggle) return;
    // Dead references go first, so that the front one can be called.
    std::erase_if(_toggles, [](const Ref<UIToggle>& other) { return !other; });
    if (_toggles.empty())
        Select(nullptr);
    else
        _toggles.front()->SetActiveToggle();
}
