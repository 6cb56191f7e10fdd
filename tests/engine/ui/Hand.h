/*
 * Turns gestures into the lines of text that Input::Feed takes, and runs the loop so that they
 * have their effect before the next call. Presses and moves all go through Tell, which remembers
 * where a finger is. Move, Release and Cancel need that place and so follow a Press.
 */
#pragma once
#include <map>

#include <fmt/format.h>

#include "engine/core/Loop.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"

// Fingers on a screen of 1920 x 1080 pixels, for tests of what they press. The canvas has 800 x 450
// units, so that one unit is 2.4 pixels. Each operation takes a frame.
class Hand {
public:
    static constexpr engine::Vector2 Screen{1920, 1080};

    static engine::Vector2 PlaceOf(const engine::SceneObject& element) {
        return engine::Camera::Main()->ToScreen(element.ToWorld(element.Rectangle()->Local().Center()));
    }

    void Press(int finger, engine::Vector2 pixel) { Tell(finger, pixel, "down"); }
    void Press(int finger, const engine::SceneObject& element) { Press(finger, PlaceOf(element)); }
    void Move(int finger, engine::Vector2 by) { Tell(finger, _places[finger] + by, "move"); }
    void Release(int finger) { Tell(finger, _places[finger], "up"); }
    void Cancel(int finger) { Tell(finger, _places[finger], "cancel"); }
    // Uses finger 0, which must not be held at that time. Takes two frames.
    void Tap(const engine::SceneObject& element) {
        Press(0, element);
        Release(0);
    }
    // Goes through the mouse and leaves the fingers' places alone.
    void Wheel(engine::Vector2 pixel, float notches) {
        engine::Input::Feed(fmt::format("mouse move {} {}", pixel.x / Screen.x, pixel.y / Screen.y));
        engine::Input::Feed(fmt::format("wheel {}", notches));
        engine::Loop::Frames(1);
    }

private:
    void Tell(int finger, engine::Vector2 pixel, const char* what) {
        _places[finger] = pixel;
        // Places are sent as shares of the screen: pixel 960 of 1920 becomes 0.5.
        engine::Input::Feed(fmt::format("touch {} {} {} {}", finger, what, pixel.x / Screen.x, pixel.y / Screen.y));
        engine::Loop::Frames(1);
    }
    std::map<int, engine::Vector2> _places;
};
