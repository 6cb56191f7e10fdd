/*
 * Reads the button's state in each frame and fades the tint of the graphics on it when the colour
 * for that state changes. Waking gathers the button and its graphics, and enabling and disabling
 * set the tint without a fade. Without a button nothing is tinted or reported as pressed.
 */
#include "presentation/widgets/ButtonExtension.h"

COMPONENT(ButtonExtension, Component, IsPressed, IsDown)

void ButtonExtension::OnWake() {
    _button = Get<engine::Button>();
    if (!_button) return;
    Graphic* own = _button->TargetGraphic ? _button->TargetGraphic.Get() : Get<Graphic>();
    for (Graphic* graphic : Node().GetAllInChildren<Graphic>())
        if (graphic != own) _targets.push_back(graphic);
}

void ButtonExtension::OnEnabled() {
    if (_button) Show(StateColor(), 0);
}

void ButtonExtension::OnDisabled() {
    _isPressed = _isDown = false;
    if (_button) Show(_button->Colors.Normal, 0);
}

void ButtonExtension::OnFrame() {
    if (!_button) return;
    _isPressed = _button->IsInteractable() && _button->IsPressed();
    _isDown = _isPressed && !_wasDown;
    // Kept as it was while the button is not interactable, so a press held through such a spell
    // does not count as a new one afterwards.
    if (_button->IsInteractable()) _wasDown = _isPressed;
    // Compared with the colour last asked for, so that a change starts one fade, which is not
    // restarted in each frame.
    if (StateColor() != _wantedColor) Show(StateColor(), _button->Colors.FadeTime);
}

const Color& ButtonExtension::StateColor() const {
    if (!_button->IsInteractable()) return _button->Colors.Disabled;
    return _isPressed ? _button->Colors.Pressed : _button->Colors.Normal;
}

void ButtonExtension::Show(const Color& color, float seconds) {
    _wantedColor = color;
    const float m = _button->Colors.Multiplier;
    const Color tint{color.R * m, color.G * m, color.B * m, color.A * m};
    for (const Ref<Graphic>& target : _targets)
        if (target) target->FadeTint(tint, seconds);
}
