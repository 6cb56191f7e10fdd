/*
 * Turns presses into a steering value that fills in 1/30 s while held and empties in 1/300 s.
 */
#include "simulation/input/ActionButton.h"

COMPONENT(ActionButton, Button, Value)

void ActionButton::OnPointerDown(const PointerEvent& event) {
    Button::OnPointerDown(event);
    _touchId = event.Pointer;
    _downPosition = event.Position;
}

void ActionButton::OnPointerUp(const PointerEvent& event) {
    Button::OnPointerUp(event);
    // OnFrame counts this down to 1, which JustPressedUp waits for, and then to 0.
    _pressedUp = 2;
}

void ActionButton::OnFrame() {
    Button::OnFrame();
    _value = std::clamp(_value + Time::Delta() * (IsPressed() ? 30.f : -300.f), 0.f, 1.f);
    _pressedUp = std::max(0, _pressedUp - 1);
}
