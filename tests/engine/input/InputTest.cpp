/*
 * Checks how lines of input events turn into keys, buttons, axes, touches and keystrokes. A test
 * feeds lines through Frame, which then runs one frame of the loop, and asks Input for the state
 * of that frame. Input is shared by the whole process, so the fixture clears it before and after
 * each test. Down states and touch phases last one frame, so the number of frames between two
 * checks matters.
 */
#include "engine/input/Input.h"

#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/core/Registry.h"
#include "engine/input/InputEvent.h"

using namespace engine;

namespace {
class InputTest : public testing::Test {
protected:
    void SetUp() override { Input::Clear(); }
    void TearDown() override { Input::Clear(); }

    // One frame with these events.
    static void Frame(std::initializer_list<std::string_view> events = {}) {
        for (std::string_view event : events) Input::Feed(event);
        Loop::Frames(1);
    }
    // "Began" to "Cancelled" as 0 to 4, by slot; -1 when there is no such touch.
    static int PhaseOf(int slot) {
        // A phase is returned as int so that -1 can stand for a missing touch.
        for (const Touch& touch : Input::Touches())
            if (touch.Slot == slot) return int(touch.Phase);
        return -1;
    }
};
constexpr int Began = int(TouchPhase::Began), Moved = int(TouchPhase::Moved), Stationary = int(TouchPhase::Stationary),
              Ended = int(TouchPhase::Ended);
}  // namespace

TEST_F(InputTest, ShowsAKeyThatWasPressedAndReleasedBetweenTwoFramesOnce) {
    // Press and release both arrive before the frame, yet the press has to show for one full
    // frame, on the axes too.
    Frame({"key down Right", "key up Right", "pad down Up", "pad up Up"});
    EXPECT_TRUE(Input::IsKeyDown(KeyCode::Right));
    EXPECT_TRUE(Input::IsAnyDown());
    EXPECT_EQ(Input::Axis("TurnHorizontal"), 1);
    EXPECT_EQ(Input::Axis("TurnVertical"), 1);
    Frame();
    EXPECT_FALSE(Input::IsKeyDown(KeyCode::Right));
    EXPECT_FALSE(Input::IsAnyDown());
    EXPECT_EQ(Input::Axis("TurnHorizontal"), 0);
}

TEST_F(InputTest, ShowsEachPhaseOfAQuickTapInAFrameOfItsOwn) {
    // Two taps of the same finger within one frame, beside one that stays.
    Frame({"touch 3 down 0.5 0.5", "touch 0 down 0 0", "touch 0 up 0 0", "touch 0 down 0 0.5", "touch 0 up 0 1"});
    // The five events of slot 0 and 3 are queued in one frame, but slot 0 shows one phase per
    // frame: Began, Ended, Began, Ended, then no touch. Slot 3 isn't held up by this and rests as
    // Stationary from the second frame on.
    std::vector<int> phases{PhaseOf(0)};
    for (int i = 0; i < 4; ++i) {
        Frame();
        phases.push_back(PhaseOf(0));
        EXPECT_EQ(PhaseOf(3), Stationary);
    }
    EXPECT_EQ(phases, (std::vector<int>{Began, Ended, Began, Ended, -1}));
}

TEST_F(InputTest, TakesTheLeftMouseButtonForAFinger) {
    Frame({"mouse down Right 0.5 0.25", "mouse down Left 0.5 0.25"});
    ASSERT_EQ(Input::Touches().size(), 1u);
    // The left button appears as a touch in slot 12; the right one, pressed at the same time,
    // makes none.
    EXPECT_EQ(Input::Touches()[0].Slot, 12);
    // Positions in event lines are shares of the screen, while touches report them in screen
    // units.
    EXPECT_EQ(Input::Touches()[0].Position, Input::ScreenSize() * Vector2(0.5f, 0.25f));
    Frame({"mouse move 0.75 0.25"});
    EXPECT_EQ(PhaseOf(12), Moved);
    Frame({"mouse up Left 0.75 0.25"});
    EXPECT_EQ(PhaseOf(12), Ended);
    EXPECT_TRUE(Input::IsMouseHeld(1));
}

TEST_F(InputTest, HasAFingerThatCodeMoves) {
    Input::HoldVirtualFinger({100, 50});
    Frame();
    EXPECT_EQ(PhaseOf(11), Began);
    Input::ReleaseVirtualFinger();
    // A second release must neither cancel the first nor add another phase.
    Input::ReleaseVirtualFinger();
    Frame();
    EXPECT_EQ(PhaseOf(11), Ended);
    EXPECT_TRUE(Same(Input::Touches()[0].Position, {100, 50}));
    Frame();
    EXPECT_EQ(PhaseOf(11), -1);
}

TEST_F(InputTest, KeepsTypingFromEverybodyButTheInputField) {
    Frame({"key down Space"});
    // Taking the keyboard also hides the Space that is already held.
    Input::TakeKeyboard({});
    EXPECT_FALSE(Input::IsKeyHeld(KeyCode::Space));
    Frame({"key down LeftShift", "key down Q", "text Q", "key up Q", "key up LeftShift", "key down D", "text d",
           "key down Return"});
    EXPECT_FALSE(Input::IsAnyDown());
    EXPECT_FALSE(Input::IsButtonDown("Submit"));
    EXPECT_EQ(Input::Axis("Horizontal"), 0);
    std::string typed;
    for (const Keystroke& stroke : Input::Typed())
        typed +=
            stroke.What == Keystroke::Kind::Text ? stroke.Text : (stroke.Shift ? "^" : "") + NameOf(stroke.Key) + " ";
    // Shift makes no stroke of its own but marks the Q as ^Q. Each key is followed by its text, so
    // the strokes read "^Q " and "Q", "D " and "d", then "Return ".
    EXPECT_EQ(typed, "^Q QD dReturn ");

    Input::ReleaseKeyboard();
    // A repeat of a key pressed during typing isn't a new press, so the game doesn't see D as held
    // after the release.
    Frame({"key again D"});  // still held from the typing
    EXPECT_FALSE(Input::IsKeyHeld(KeyCode::D));
    Input::TakeKeyboard({});
    // Escape reaches the game even while the keyboard is taken.
    Frame({"key down Escape"});
    EXPECT_TRUE(Input::IsKeyDown(KeyCode::Escape));
    Input::ReleaseKeyboard();
}

// Each device alone reaches steering, thrust and kick, the way back, and every button of the screen.
TEST_F(InputTest, SteersWithKeysAloneAndWithAPadAlone) {
    // The event lines of one device for each action, and the axis on which its steering shows.
    struct Device {
        std::string_view Right, SteeringAxis, Thrust, Back, Press, PointRight;
    };
    for (const Device& device :
         {Device{"key down Right", "TurnHorizontal", "key down Space", "key down Escape", "key down O", "key down L"},
          Device{"pad axis LeftX 1", "SteerHorizontal", "pad down A", "pad down B", "pad down RightShoulder",
                 "pad axis RightX 1"}}) {
        // Nothing held on the first device may help the second one to pass.
        Input::Clear();
        Frame({device.Right, device.Thrust, device.Back, device.Press});
        EXPECT_EQ(Input::Axis(device.SteeringAxis), 1);
        EXPECT_TRUE(Input::IsButtonHeld("Thrust"));
        EXPECT_TRUE(Input::IsButtonDown("Back"));
        // The pressing key or button acts as the pointer's left button and so begins the touch in
        // slot 12.
        EXPECT_EQ(PhaseOf(12), Began);
        // Pointing moves the pointer while the press is still held, which makes the touch a drag.
        Frame({device.PointRight});
        EXPECT_GT(Input::MousePosition().x, 0);
        EXPECT_EQ(PhaseOf(12), Moved);
    }
}

TEST_F(InputTest, ReadsWhatItWrites) {
    // Each line has to come back unchanged from parsing and writing. That covers keys known only
    // by number, spaces inside a text and signs; the fractions are exact in binary.
    for (const char* line : {"key down Space", "key again 200", "touch 4 move 0.25 1", "touch 4 cancel 0.25 1",
                             "mouse up Middle 0.5 0.125", "wheel -1", "text  a b", "unfinished ni",
                             "pad axis RightTrigger 0.75", "pad up StickLeft"})
        EXPECT_EQ(InputEvent::Parse(line).ToText(), line);
    // Refused are missing, surplus and unknown words, slot 13, and a coordinate that isn't a
    // number.
    for (const char* line : {"", "key", "key down Blank", "touch a down 0 0", "touch 1 down 0", "touch 13 down 0 0",
                             "mouse move nan 0", "wheel 1 2", "mouse up 0.5 0.5"})
        EXPECT_THROW(InputEvent::Parse(line), std::runtime_error) << line;
}
