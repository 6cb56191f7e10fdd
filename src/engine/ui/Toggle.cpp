/*
 * Keeps an on/off state and shows it by a check mark: a click flips it, telling the change
 * listeners before the click listeners.
 */
#include "engine/ui/Toggle.h"

COMPONENT(engine::Toggle, engine::Selectable, (_isChecked, Key("Checked")), (IsChecked, Ignored), SetChecked,
          (CheckMark, OptionalReference), OnChanged, OnClick)

namespace engine {

void Toggle::SetChecked(bool checked) {
    // Also ends the round when a listener sets the same value again, since the state is stored
    // before listeners run.
    if (_isChecked == checked) return;
    SetCheckedSilently(checked);
    OnChanged.Run(checked);
    Changed(checked);
}

void Toggle::SetCheckedSilently(bool checked) {
    _isChecked = checked;
    if (CheckMark) CheckMark->SetEnabled(checked);
}

void Toggle::OnWake() { SetCheckedSilently(_isChecked); }

bool Toggle::Handles(PointerEvent::Kind kind) const {
    return kind == PointerEvent::Kind::Click || Selectable::Handles(kind);
}

void Toggle::OnPointerClick(const PointerEvent&) {
    if (!IsInteractable()) return;
    SetChecked(!_isChecked);
    OnClick.Run();
    Clicked();
}

}  // namespace engine
