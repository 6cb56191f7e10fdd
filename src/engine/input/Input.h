#pragma once
#include <span>
#include <string>
#include <string_view>

#include "engine/core/Math.h"

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
    static constexpr int VirtualFinger = 11, Mouse = 12;  // slots after those of the fingers
    int Slot;
    Vector2 Position;  // pixels from the lower left
    TouchPhase Phase;
};

enum class KeyCode : int;  // values of KeyCodes.h
struct InputEvent;

// A piece of typing, for the input field that has the keyboard.
struct Keystroke {
    enum class Kind {
        Text,
        Unfinished,  // what an input method shows until its text is chosen; empty when that ends
        Key,         // went down, or repeats while it is held
    };
    Kind What;
    std::string Text;
    KeyCode Key{};
    bool Shift = false, Control = false;
};

// The state of this frame, sampled once before the steps. What went down and up between two frames
// shows as both.
class Input {
public:
    static std::span<const Touch> Touches();
    // A finger that code moves; it takes slot 11. Releasing it gives Ended once.
    static void HoldVirtualFinger(Vector2 position);
    static void ReleaseVirtualFinger();

    static Vector2 MousePosition();
    static float MouseWheel();
    static bool IsMouseDown(int button);  // 0 left, 1 right, 2 middle: went down in this frame
    static bool IsMouseHeld(int button);
    static bool IsMouseUp(int button);

    static bool IsKeyDown(KeyCode key);
    static bool IsKeyHeld(KeyCode key);
    static bool IsAnyDown();  // any key, button or touch went down in this frame

    static float Axis(std::string_view name);  // -1 to 1
    static bool IsButtonDown(std::string_view name);
    static bool IsButtonHeld(std::string_view name);

    static Vector2 ScreenSize();  // pixels
    static float DotsPerInch();   // 0 when not known
    static void SetDotsPerInch(float);

    // ---- typing ----
    // An input field with the focus takes the keyboard. Until it is released, only Escape and the
    // function keys reach anybody else. Lists of input methods open beside `caret`, in pixels.
    static void TakeKeyboard(const Rect& caret);
    static void ReleaseKeyboard();
    static std::span<const Keystroke> Typed();  // in this frame, in order

    // For tests and scripts: the next frame sees it as if a device had done it.
    static void Feed(const InputEvent& event);
    static void Feed(std::string_view event);  // in the text form of InputEvent
    static void Clear();                       // nothing is held any more
};

}  // namespace engine
