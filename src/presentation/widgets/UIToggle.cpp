/*
 * Ties an engine toggle to an optional group and shows its state on other elements. Toggle() finds
 * the engine toggle on first use and subscribes OnToggle to it; waking already does so through
 * UpdateVisuals. In a group the group's selection decides IsToggled, not the checked flag, so
 * OnToggle passes a change to the group before it reports and redraws.
 */
#include "presentation/widgets/UIToggle.h"

#include "presentation/widgets/UIToggleGroup.h"

RECORD(UIToggle::TogglableElement, void, (ObjectToShow, OptionalReference), ShowOnToggledOn, (Image, OptionalReference),
       Texts, OnSprite, OffSprite, OnColor, OffColor)
COMPONENT(UIToggle, Component, TogglableElements, OnToggled, Parameter, (Group, OptionalReference), SetActiveToggle,
          DisableToggle)

engine::Toggle* UIToggle::Toggle() {
    if (!_toggle) {
        _toggle = Get<engine::Toggle>();
        if (_toggle) _toggle->Changed.Add(this, &UIToggle::OnToggle);
    }
    return _toggle;
}

bool UIToggle::IsToggled() {
    if (Group) return Group->Selected() == this;
    return Toggle() && Toggle()->IsChecked();
}

void UIToggle::OnToggle(bool isOn) {
    const bool wasToggled = IsToggled();
    if (isOn && !wasToggled) SetActiveToggle();
    if (!isOn && wasToggled && Group) {
        // Switching off the selected toggle either clears the selection or is undone; the silent
        // call keeps OnToggle from running again.
        if (Group->CanSelectNone)
            Group->OnToggleEvent(nullptr);
        else
            _toggle->SetCheckedSilently(true);  // it stays the selected one
    }
    // The state is asked again here, so a refused switch-off reports true.
    if (_toggle->IsInteractable()) OnToggled.Run(IsToggled());
    UpdateVisuals();
}

void UIToggle::SetActiveToggle() {
    if (!Group || IsToggled()) return;
    if (Toggle()) Toggle()->SetChecked(true);  // and its listener comes back here
    // Still needed where no listener ran, as without an engine toggle.
    if (!IsToggled()) Group->OnToggleEvent(this);
}

void UIToggle::DisableToggle() {
    if (Toggle()) Toggle()->Interactable = false;
    UpdateVisuals();
}

void UIToggle::UpdateVisuals() {
    if (!Toggle()) return;
    const bool isOn = IsToggled();
    for (const TogglableElement& element : TogglableElements) {
        const Color color = isOn ? element.OnColor : element.OffColor;
        if (element.ObjectToShow) element.ObjectToShow->SetActive(isOn == element.ShowOnToggledOn);
        if (element.Image) {
            element.Image->SetSprite(isOn ? element.OnSprite : element.OffSprite);
            element.Image->SetColor(color);
        }
        for (const Ref<RichTextLabel>& text : element.Texts)
            if (text) text->SetColor(color);
    }
}
