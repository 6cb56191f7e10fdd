/*
 * Drives the device layer with virtual SDL game controllers and pushed SDL events, and reads the
 * outcome through Input. The fixture opens the devices before each test and closes them after it,
 * clearing the input both times. A change to a pad or a pushed event becomes visible only after a
 * frame of the loop, which is why the helpers run frames themselves.
 */
#include "engine/input/Devices.h"

#include <gtest/gtest.h>

#include <SDL.h>

#include "engine/core/Loop.h"
#include "engine/core/Registry.h"
#include "engine/input/Input.h"
#include "engine/input/KeyCodes.h"

using namespace engine;

namespace {
class DevicesTest : public testing::Test {
protected:
    // A virtual controller with its device index, needed for detaching, and its open joystick,
    // needed for setting axes and buttons. Its methods run the frames in which the change arrives.
    struct Pad {
        int Index;
        SDL_Joystick* Joystick;

        void Push(SDL_GameControllerAxis axis, float share) const {
            // A share from -1 to 1 becomes SDL's 16-bit range: 0.02 gives 655, and -1 gives
            // -32767.
            SDL_JoystickSetVirtualAxis(Joystick, axis, Sint16(share * 32767));
            Loop::Frames(1);
        }
        void Press(bool isDown) const {
            SDL_JoystickSetVirtualButton(Joystick, SDL_CONTROLLER_BUTTON_A, isDown);
            Loop::Frames(1);
        }
        void Leave() const {
            // The handle is closed while the device is still attached; the frames after that let
            // the removal arrive.
            SDL_JoystickClose(Joystick);
            SDL_JoystickDetachVirtual(Index);
            Loop::Frames(2);
        }
    };

    void SetUp() override {
        // Without this hint SDL drops joystick events while no window of the program has the
        // focus.
        SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
        Devices::Open();
        Input::Clear();
    }
    void TearDown() override {
        Devices::Close();
        Input::Clear();
    }
    static Pad Join() {
        int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                              SDL_CONTROLLER_BUTTON_MAX, 0);
        // SDL returns a negative index when it can't attach the device.
        EXPECT_GE(index, 0) << SDL_GetError();
        Pad pad{index, SDL_JoystickOpen(index)};
        Loop::Frames(1);
        return pad;
    }
};
}  // namespace

TEST_F(DevicesTest, TheMouseLetsGoWithoutAClickWhenTheWindowLosesTheFocus) {
    Input::Feed("mouse down Left 0.5 0.5");
    Loop::Frames(2);
    // Both changes arrive in the same frame, so the regained focus must not hide the loss. The
    // touch shows as Cancelled for one frame and is gone in the next.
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
}

TEST_F(DevicesTest, LetPadsComeAndGo) {
    Pad pad = Join();
    pad.Push(SDL_CONTROLLER_AXIS_LEFTY, -1);
    pad.Press(true);
    // SDL counts a stick pushed up as negative, so -1 on the Y axis reads as 1 here.
    EXPECT_EQ(Input::Axis("SteerVertical"), 1);
    EXPECT_TRUE(Input::IsButtonHeld("SweatController1"));

    // The pad goes with its stick pushed and its button down; both have to fall back without a
    // release event.
    pad.Leave();
    EXPECT_EQ(Input::Axis("SteerVertical"), 0);
    EXPECT_FALSE(Input::IsButtonHeld("SweatController1"));
}

TEST_F(DevicesTest, LeaveTheSteeringWithThePadThatIsPlayed) {
    Pad played = Join(), idle = Join();
    played.Push(SDL_CONTROLLER_AXIS_LEFTX, -1);
    played.Press(true);
    // A resting stick that is slightly off centre, and a button tapped on the second pad, must not
    // take over from the pad in play.
    idle.Push(SDL_CONTROLLER_AXIS_LEFTX, 0.02f);
    idle.Press(true);
    idle.Press(false);
    EXPECT_EQ(Input::Axis("SteerHorizontal"), -1);
    EXPECT_TRUE(Input::IsButtonHeld("SweatController1"));

    played.Push(SDL_CONTROLLER_AXIS_LEFTX, 0);
    played.Press(false);
    // With the first pad centred, the small deflection of the other one shows through: 655 / 32767
    // is about 0.02.
    EXPECT_NEAR(Input::Axis("SteerHorizontal"), 0.02, 0.001);
    EXPECT_FALSE(Input::IsButtonHeld("SweatController1"));
    // SDL's device indices move up when an earlier device goes, so the pad that joined last leaves
    // first.
    idle.Leave();
    played.Leave();
}

TEST_F(DevicesTest, ShortcutsGoByTheLayoutAndTypeNothing) {
    // Held are the modifier keys, Place is the physical key, and Typed is the expected result, in
    // which ^ marks Control. Keys count by the letter of the layout, but a Cyrillic one falls back
    // to the place, so м on the V key still gives ^V.
    struct {
        std::vector<SDL_Scancode> Held;
        SDL_Scancode Place;
        int Letter;  // that the layout has there
        const char* Text;
        std::string Typed;
    } cases[] = {
        {{SDL_SCANCODE_LCTRL}, SDL_SCANCODE_V, 0x43C, "м", "^V"},                   // Russian: pastes
        {{SDL_SCANCODE_RCTRL}, SDL_SCANCODE_Q, 'a', "", "^A"},                      // French: selects all
        {{}, SDL_SCANCODE_Q, 'a', "a", "Aa"},                                       //
        {{SDL_SCANCODE_RALT}, SDL_SCANCODE_E, 'e', "€", "E€"},                      // AltGr
        {{SDL_SCANCODE_LCTRL, SDL_SCANCODE_RALT}, SDL_SCANCODE_E, 'e', "€", "E€"},  // the same on other systems
    };
    Input::Clear();
    Input::TakeKeyboard({});
    SDL_StartTextInput();
    for (const auto& with : cases) {
        auto push = [](Uint32 type, SDL_Scancode place, int letter) {
            SDL_Event event{.type = type};
            // The event carries no modifier flags, so Control and AltGr can be known only from the
            // held keys pushed before.
            event.key.keysym = {.scancode = place, .sym = letter};
            SDL_PushEvent(&event);
        };
        std::string typed;
        auto read = [&typed] {
            Loop::Frames(1);
            for (const Keystroke& stroke : Input::Typed())
                typed += stroke.What == Keystroke::Kind::Text ? stroke.Text
                                                              : (stroke.Control ? "^" : "") + NameOf(stroke.Key);
        };
        for (SDL_Scancode held : with.Held) push(SDL_KEYDOWN, held, 0);
        push(SDL_KEYDOWN, with.Place, with.Letter);
        read();
        Input::Feed(std::string("text ") + with.Text);  // newer versions of SDL take none that is pushed
        read();
        // Releasing the modifiers keeps them out of the next case; the releases must add nothing
        // to what was typed.
        for (SDL_Scancode held : with.Held) push(SDL_KEYUP, held, 0);
        read();
        EXPECT_EQ(typed, with.Typed);
    }
    Input::ReleaseKeyboard();
}
