#pragma once
#include <string>
#include <string_view>

#include "engine/input/KeyCodes.h"

namespace engine {

enum class MouseButton : int { Left, Right, Middle };

// Buttons of a game pad, numbered as by the system's event library; then its sticks and triggers
// where they serve as buttons.
enum class PadButton : int {
    A,
    B,
    X,
    Y,
    Back,
    Guide,
    Start,
    LeftStick,
    RightStick,
    LeftShoulder,
    RightShoulder,
    Up,
    Down,
    Left,
    Right,
    StickUp = 24,
    StickDown,
    StickLeft,
    StickRight,
    LeftTrigger,
    RightTrigger,
};
enum class PadAxis : int { LeftX, LeftY, RightX, RightY, LeftTrigger, RightTrigger };  // up and right are positive

// One thing that a device did. Its text form is what stands on a line of an input file:
//   key down Space                 key up Space            key again Backspace (held, it repeats)
//   touch 0 down 0.2 0.3           touch 0 move 0.25 0.3   touch 0 up 0.25 0.3
//   touch 0 cancel 0.25 0.3 (it ends, and presses nothing)
//   mouse down Left 0.5 0.5        mouse move 0.6 0.5      mouse up Left 0.6 0.5
//   wheel -1                       text Hello              unfinished ni
//   pad down A                     pad up A                pad axis LeftX -0.5
// Places are shares of the window from its lower left.
struct InputEvent {
    enum class Kind {
        KeyDown,
        KeyUp,
        KeyAgain,
        TouchDown,
        TouchMove,
        TouchUp,
        TouchCancel,
        MouseDown,
        MouseMove,
        MouseUp,
        Wheel,
        Text,
        Unfinished,  // typed; what an input method shows before it is typed
        PadDown,
        PadUp,
        PadAxis,
    };
    Kind What;
    int Code = 0;  // key, slot, mouse button, pad button or pad axis
    Vector2 Place{0, 0};
    float Value = 0;  // of wheel and pad axis
    std::string Typed;

    std::string ToText() const;
    static InputEvent Parse(std::string_view text);  // throws std::runtime_error with the reason
};

}  // namespace engine
