#pragma once
#include "engine/core/Math.h"

namespace engine {

// The keyboard, mouse, touch screen and game pads of the system.
class Devices {
public:
    static void Open();  // the game pads; the others come with the window
    static void Close();

    // Before each frame's input: takes what happened to the window at once, and hands on the rest.
    static void Read();
    // Sleeps until something happens, a quarter of a second at most: for a program without frames.
    static void Wait();

    static void StartTyping(const Rect& caret);  // pixels; input methods open their lists beside it
    static void StopTyping();
    static void ShowPointer(Vector2 place);  // a share of the window
};

}  // namespace engine
