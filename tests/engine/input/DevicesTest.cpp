#include "engine/input/Devices.h"

#include <gtest/gtest.h>

#include <SDL.h>

#include "engine/core/Loop.h"
#include "engine/input/Input.h"

using namespace engine;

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
