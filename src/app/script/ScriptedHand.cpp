/*
 * Turns presses, moves and releases into input events for the device in use, and yields a frame
 * after them so that the game can take them in. Press and MoveTo keep the place and SetPressed
 * reads it, so a release happens where the last move ended. A mouse jumps to its place, while keys
 * and pad push the pointer there over several frames.
 */
#include "app/script/ScriptedHand.h"

#include "engine/core/Registry.h"
#include "engine/input/Input.h"
#include "engine/input/InputBindings.h"

ENUMERATION(ScriptedHand::Tool, Touch, Mouse, Keys, Pad)

using EventKind = InputEvent::Kind;

Steps<> ScriptedHand::Press(Vector2 place) {
    // A finger comes down where it likes, but the other devices must bring the pointer there
    // before the button goes down.
    if (Uses != Tool::Touch) co_yield MoveTo(place);
    _place = place;
    SetPressed(true);
    co_yield Empty;
}

Steps<> ScriptedHand::MoveTo(Vector2 place) {
    _place = place;
    if (SteersPointer()) {
        co_yield SteerPointer(0, place.x);
        co_yield SteerPointer(1, place.y);
        co_return;
    }
    // Events carry shares of the screen: pixel 540 of 1080 is 0.5.
    Input::Feed({Uses == Tool::Touch ? EventKind::TouchMove : EventKind::MouseMove, 0, place / Input::ScreenSize()});
    co_yield Empty;
}

Steps<> ScriptedHand::Release() {
    SetPressed(false);
    co_yield Empty;
}

Steps<> ScriptedHand::PressBack() const {
    const InputBindings::Button& back = InputBindings::Get().Buttons.at("Back");
    const bool isPad = Uses == Tool::Pad;
    // The first code bound to the button is used; at() throws if there is none.
    const int code = isPad ? int(back.Pad.at(0)) : int(back.Keys.at(0));
    Input::Feed({isPad ? EventKind::PadDown : EventKind::KeyDown, code});
    co_yield Empty;
    Input::Feed({isPad ? EventKind::PadUp : EventKind::KeyUp, code});
    co_yield Empty;
}

// Pushes towards the place until the pointer is less than a frame's way from it.
Steps<> ScriptedHand::SteerPointer(int axis, float to) const {
    const float near = Input::ScreenSize().y / 100;
    // The loop ends only near its target, so one beyond the screen's edge is drawn in to it.
    to = std::clamp(to, 0.f, Input::ScreenSize()[axis]);
    while (std::abs(to - Input::MousePosition()[axis]) > near) {
        const float from = Input::MousePosition()[axis];
        Push(axis, to > from ? 1 : -1);
        co_yield Empty;
        // A pointer that stood still for a frame would keep this loop going for ever.
        if (Input::MousePosition()[axis] == from) throw std::runtime_error("the pointer does not follow");
    }
    // Lets go, or the last push would still hold after the pointer has arrived.
    Push(axis, 0);
}

void ScriptedHand::Push(int axis, float direction) const {
    const InputBindings::Axis& bound =
        InputBindings::Get().Axes.at(axis == 0 ? "PointerHorizontal" : "PointerVertical");
    if (Uses == Tool::Pad)
        return Input::Feed({.What = EventKind::PadAxis, .Code = int(bound.Pad.at(0)), .Value = direction});
    // Both keys are fed each time: 1 lifts the negative and presses the positive, and 0 lifts
    // both.
    Input::Feed({direction < 0 ? EventKind::KeyDown : EventKind::KeyUp, int(bound.Negative.at(0))});
    Input::Feed({direction > 0 ? EventKind::KeyDown : EventKind::KeyUp, int(bound.Positive.at(0))});
}

void ScriptedHand::SetPressed(bool isDown) const {
    using enum InputEvent::Kind;
    const InputBindings::Button& press = InputBindings::Get().Buttons.at("PointerPress");
    const Vector2 share = _place / Input::ScreenSize();
    switch (Uses) {
        case Tool::Touch: return Input::Feed({isDown ? TouchDown : TouchUp, 0, share});
        case Tool::Mouse: return Input::Feed({isDown ? MouseDown : MouseUp, int(MouseButton::Left), share});
        // Keys and pad send no place; the press counts where the pointer has been steered.
        case Tool::Keys: return Input::Feed({isDown ? KeyDown : KeyUp, int(press.Keys.at(0))});
        case Tool::Pad: return Input::Feed({isDown ? PadDown : PadUp, int(press.Pad.at(0))});
    }
}
