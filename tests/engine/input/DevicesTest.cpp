#include "engine/input/Devices.h"

#include <gtest/gtest.h>

#include <SDL.h>

#include "engine/core/Loop.h"
#include "engine/input/Input.h"

using namespace engine;

TEST(Devices, TheMouseLetsGoWithoutAClickWhenTheWindowLosesTheFocus) {
    Devices::Open();
    Input::Clear();
    Input::Feed("mouse down Left 0.5 0.5");
    Loop::Frames(2);
    for (int change : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_FOCUS_GAINED}) {
        SDL_Event event{.type = SDL_WINDOWEVENT};
        event.window.event = Uint8(change);
        SDL_PushEvent(&event);
    }
    Loop::Frames(1);
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Touches()[0].Phase, TouchPhase::Cancelled);
    EXPECT_FALSE(Input::IsMouseHeld(0));
    Loop::Frames(1);
    EXPECT_TRUE(Input::Touches().empty());
    Devices::Close();
    Input::Clear();
}

TEST(Devices, LetPadsComeAndGo) {
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
    Devices::Open();
    Input::Clear();
    int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                          SDL_CONTROLLER_BUTTON_MAX, 0);
    ASSERT_GE(index, 0) << SDL_GetError();
    SDL_Joystick* pad = SDL_JoystickOpen(index);
    Loop::Frames(1);
    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTY, -32768);
    SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_A, 1);
    Loop::Frames(1);
    EXPECT_EQ(Input::Axis("SteerVertical"), 1);
    EXPECT_TRUE(Input::IsButtonDown("SweatController1"));

    SDL_JoystickClose(pad);
    SDL_JoystickDetachVirtual(index);
    Loop::Frames(2);
    EXPECT_EQ(Input::Axis("SteerVertical"), 0);
    EXPECT_FALSE(Input::IsButtonHeld("SweatController1"));
    Devices::Close();
    Input::Clear();
}
