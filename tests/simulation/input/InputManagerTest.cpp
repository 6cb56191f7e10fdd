/*
 * Feeds device events as text into Input and checks what InputManager makes of them: the angle of
 * the rider, the movement axis, thrust, kicks, and steps back through the windows. SetUp builds a
 * HUD by hand, with a wheel, two direction buttons, a thrust and a kick button, and ties the ball
 * to a Player. Events take effect only as frames pass, so the tests let time run between feeding
 * and looking.
 */
#include "simulation/input/InputManager.h"

#include "engine/render/Window.h"
#include "engine/ui/Hand.h"
#include "screens/main/run/UIActionButton.h"
#include "screens/main/run/UIInGame.h"
#include "simulation/PlayedBall.h"
#include "simulation/input/ActionButton.h"
#include "simulation/input/InputWheel.h"
#include "simulation/input/Player.h"
#include "simulation/run/GameCamera.h"

namespace {
// Goes away on Back, so a test can see which of several windows got the call.
class ClosingWindow : public UIWindow {
public:
    void Back() override { Hide(); }
};

class InputManagerTest : public PlayedBall {
protected:
    void SetUp() override {
        PlayedBall::SetUp();
        Physics::SetGravity({0, 0});
        Window::Resize(1920, 1080);
        // Set before the manager is added, since the density counts at that moment; the swipe test
        // adds a manager of its own for another density.
        Input::SetDotsPerInch(0);
        Inputs = Add<InputManager>();
        Add<Camera>()->Node().Add<GameCamera>();
        Windows = AddWindows();
        Windows->InGameMenu = Hud = Add<Canvas>()->Node().Add<UIInGame>();
        Hud->SetEnabled(false);  // it only names the controls
        Hud->Wheel = Place("Wheel", -250)->Add<InputWheel>();
        Hud->LeftButton = Place("Left", -80)->Add<ActionButton>();
        Hud->RightButton = Place("Right", 40)->Add<ActionButton>();
        Hud->ActionButtons = Add<UIActionButton>();
        Hud->ActionButtons->SetEnabled(false);
        Hud->ActionButtons->SweatPackButton = Place("Thrust", 160)->Add<Button>()->Node().Add<ButtonExtension>();
        Hud->ActionButtons->KickButton = Place("Kick", 280)->Add<Button>()->Node().Add<ButtonExtension>();
        Add<Player>()->VaziLord = Ball;
        Loop::Frames(2);
    }
    void TearDown() override {
        Input::Clear();
        PlayedBall::TearDown();
    }
    SceneObject* Place(std::string name, float x) const {
        SceneObject* object = SceneObject::Create(std::move(name), &Hud->Node());
        object->Add<Image>();
        object->Rectangle()->SetAnchoredPosition({x, -120});
        return object;
    }
    // All events are fed before time moves on, so two keys in one call go down together.
    static void Feed(std::initializer_list<std::string> events, float seconds = 0.5f) {
        for (const std::string& event : events) Input::Feed(event);
        Wait(seconds);
    }
    // Gives a place on the wheel as the share of the screen that mouse and touch events expect.
    // One unit is 2.4 pixels at the size chosen in SetUp, so {0, 50} lies 120 pixels above the
    // middle of the wheel.
    std::string OnWheel(Vector2 units) const {
        Vector2 share = (Hand::PlaceOf(Hud->Wheel->Node()) + units * 2.4f) / Hand::Screen;
        return fmt::format("{} {}", share.x, share.y);
    }

    InputManager* Inputs = nullptr;
    UIController* Windows = nullptr;
    UIInGame* Hud = nullptr;
    Hand hand;
};
}  // namespace

COMPONENT(ClosingWindow, UIWindow)

TEST_F(InputManagerTest, EveryDeviceTurnsTheWheelAndTheRiderStaysThere) {
    Ball->SoftBody->SetVelocityToAllBodies({700, 300});  // the screen goes along
    // The order matters. The touches in the dead middle and outside the wheel must leave the -135
    // of the case before them, and the weak push of 0.2 on the pad must leave the 90 set by W.
    struct {
        std::string Press, Release;
        float Angle;
    } cases[] = {
        {"mouse down Left " + OnWheel({0, 50}), "mouse up Left " + OnWheel({0, 50}), 90},
        {"touch 3 down " + OnWheel({-30, -30}), "touch 3 up " + OnWheel({-30, -30}), -135},
        {"touch 3 down " + OnWheel({2, 0}), "touch 3 up " + OnWheel({2, 0}), -135},    // the dead middle
        {"touch 3 down " + OnWheel({0, 90}), "touch 3 up " + OnWheel({0, 90}), -135},  // outside
        {"key down Right", "key up Right", 0},
        {"key down W", "key up W", 90},
        {"pad axis LeftX 0.2", "pad axis LeftX 0", 90},
        {"pad axis LeftY -1", "pad axis LeftY 0", -90},
        {"pad down Up", "pad up Up", 90},
    };
    // The angle is checked after the release as well, because letting go must not turn the rider
    // back.
    for (auto& [press, release, angle] : cases)
        for (const std::string& event : {press, release}) {
            Feed({event});
            EXPECT_NEAR(Ball->Lunsa->Angle(), angle, 0.2f) << event;
        }
}

// A key turns the rider gradually: 0.06 s gives only a part of the way to 90 degrees, and a second
// tap adds about as much again. Held for half a second, two keys arrive at the diagonal between
// them.
TEST_F(InputManagerTest, AShortPressOfAKeyBendsTheCourseALittle) {
    Feed({"key down Up"}, 0.06f);
    Feed({"key up Up"});
    float bend = Ball->Lunsa->Angle();
    EXPECT_GT(bend, 5);
    EXPECT_LT(bend, 20);
    Feed({"key down Up"}, 0.06f);
    Feed({"key up Up"});
    EXPECT_NEAR(Ball->Lunsa->Angle(), 2 * bend, 5);
    Feed({"key down Up", "key down Right"});
    EXPECT_NEAR(Ball->Lunsa->Angle(), 45, 0.2f);
}

TEST_F(InputManagerTest, AWheelOfAnySizeGivesTheSameAngleUntilTheResultsShow) {
    Hud->Wheel->Node().SetLocalScale(0.6f);
    // A different angle to begin with, so that Pi / 4 can only come from the touch.
    Hud->Wheel->UpdateAngle(2);
    Feed({"touch 0 down " + OnWheel({25, 25})});
    EXPECT_NEAR(Hud->Wheel->Angle(), Pi / 4, 0.01f);
    Windows->GameOverMenu.Get()->Show();
    // This place would mean 3/4 Pi, but with the results in front the finger, though still down,
    // no longer turns the wheel.
    Feed({"touch 0 move " + OnWheel({-25, 25})});
    EXPECT_NEAR(Hud->Wheel->Angle(), Pi / 4, 0.01f);
    hand.Release(0);
}

TEST_F(InputManagerTest, WithoutTheWheelButtonsAndKeysMakeOneAxis) {
    Hud->Wheel->Node().SetActive(false);
    // Waits half a second before reading, so the axis has settled.
    auto axis = [&] { return Wait(0.5f), Ball->CommandMovementAxisX; };
    hand.Press(0, Hud->LeftButton->Node());
    EXPECT_EQ(axis(), -1);
    hand.Press(1, Hud->RightButton->Node());
    EXPECT_EQ(axis(), 0);
    hand.Release(0);
    Input::Feed("key down Right");
    // The right button and the right key are both down here, and together they still give 1, not
    // 2.
    EXPECT_EQ(axis(), 1);
    hand.Release(1);
    EXPECT_EQ(axis(), 1);
    Inputs->SetPlayerEnabled(false);
    // The key is still held, yet a disabled player gets no movement.
    EXPECT_EQ(axis(), 0);
}

TEST_F(InputManagerTest, ThrustIsHeldAndAKickComesOncePerPress) {
    // Presses at frame 0 and releases at frame 10 of 20. A held thrust is therefore seen in 10
    // frames, while a kick may show in just one of them.
    auto count = [&](const std::string& press, const std::string& release) {
        std::pair thrustsAndKicks(0, 0);
        for (int frame = 0; frame < 20; ++frame) {
            if (frame % 10 == 0) Input::Feed(frame ? release : press);
            Loop::Frames(1);
            thrustsAndKicks.first += Ball->CommandSweatPack;
            thrustsAndKicks.second += Ball->CommandKick;
        }
        return thrustsAndKicks;
    };
    EXPECT_EQ(count("key down Space", "key up Space"), std::pair(10, 1));
    EXPECT_EQ(count("pad down A", "pad up A"), std::pair(10, 1));
    // 0.7 is the thrust button: its x of 160 units makes 384 pixels, and 960 + 384 is 0.7 of 1920.
    // The kick button at 280 lies at 0.85 in the same way.
    EXPECT_EQ(count("mouse down Left 0.7 0.23", "mouse up Left 0.7 0.23"), std::pair(10, 0));
    EXPECT_EQ(count("touch 2 down 0.85 0.23", "touch 2 up 0.85 0.23"), std::pair(0, 1));
    Time::SetScale(0);  // the press is for the pause menu
    EXPECT_EQ(count("key down Space", "key up Space").second, 0);
    Time::SetScale(1);
    Add<LevelManager>()->PlayMode = LevelManager::PlayModes::ReplayEvent;
    EXPECT_EQ(count("key down Space", "key up Space"), std::pair(0, 0));
}

// The pause menu is shown last and so is in front. One press closes one window, and the button has
// to come up before it can close the next.
TEST_F(InputManagerTest, ThePadsPauseButtonGoesBackInTheWindowInFront) {
    Windows->PauseMenu = Add<ClosingWindow>();
    Windows->GameOverMenu = Add<ClosingWindow>();
    Windows->GameOverMenu.Get()->Show();
    Windows->PauseMenu.Get()->Show();
    Wait(0.3f);
    Feed({"pad down Start"});
    EXPECT_FALSE(Windows->PauseMenu.Get()->IsVisible());
    EXPECT_TRUE(Windows->GameOverMenu.Get()->IsVisible());
    Feed({"pad up Start"});
    Feed({"pad down Start"});
    EXPECT_FALSE(Windows->GameOverMenu.Get()->IsVisible());
}

TEST_F(InputManagerTest, ATouchIsASwipeAndAJoystick) {
    using enum InputManager::SwipeDirections;
    // The manager is added while the density is 100 and keeps working with it after the reset,
    // which turns the distances below into joystick and swipe.
    Input::SetDotsPerInch(100);
    Inputs = Add<InputManager>();
    Input::SetDotsPerInch(0);
    Loop::Frames(1);
    hand.Press(4, {400, 800});
    EXPECT_TRUE(Inputs->GetTouchInput(4)->JustTouched);
    // The moves build on one another under the same finger. A small one stays in the dead zone, a
    // longer one gives half the joystick, and a swipe needs more still.
    struct {
        Vector2 By;
        float Joystick;
        InputManager::SwipeDirections Swipe;
    } cases[] = {{{4, 0}, 0, None},
                 {{11, 0}, 0.5f, None},
                 {{65, 0}, 1, Right},
                 {{0, -200}, 1, Down},
                 {{1200, 0}, 1, Down}};  // a leap
    for (auto [by, joystick, swipe] : cases) {
        hand.Move(4, by);
        EXPECT_NEAR(glm::length(Inputs->GetTouchJoystick(4)), joystick, 0.01f) << by.x;
        EXPECT_EQ(Inputs->GetTouchSwipe(4), swipe) << by.x;
    }
    // The leap ended the touch although the finger has not been lifted, and the swipe stayed Down
    // instead of turning Right.
    EXPECT_TRUE(Inputs->GetTouchInput(4)->JustReleased);
    EXPECT_FALSE(Inputs->HasTouchInput(13));
    hand.Release(4);
}
