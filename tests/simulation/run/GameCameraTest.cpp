/*
 * Tests the game camera together with the time scale: smooth pictures in slow motion, the stop and
 * shake after a hit, a pause in between, and the zoom after a death. Positions are taken from the
 * drawn matrices, since the simulated ones stand still between physics steps. Gravity is off and
 * the window has a fixed size, so distances and heights can be given as plain numbers.
 */
#include "simulation/run/GameCamera.h"

#include "engine/render/Window.h"
#include "simulation/PlayedBall.h"
#include "simulation/effects/ChangeLifetimeEffect.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/TimeScaleManager.h"

namespace {
class GameCameraTest : public PlayedBall {
protected:
    void SetUp() override {
        PlayedBall::SetUp();
        Physics::SetGravity({0, 0});
        Window::Resize(1920, 1080);
        Scales = Add<TimeScaleManager>();
        View = Add<Camera>()->Node().Add<GameCamera>();
        Loop::Frames(1);
    }
    static Vector2 Drawn(const Component& component) { return Vector2(component.Node().DrawnMatrix()[3]); }
    void Hit(ChangeTypes type) {
        Ball->ActivateEffect(std::make_shared<ChangeLifetimeEffect>(Ball, -0.1f, 0.f, EffectType::ChangeLifetime, type,
                                                                    LevelObjectType::Other));
    }
    // Tells how long the scale keeps this value from now on, up to 5 seconds.
    static float SecondsAtScale(float scale) {
        return WaitUntil([&] { return Time::Scale() != scale; }, 5);
    }

    TimeScaleManager* Scales = nullptr;
    GameCamera* View = nullptr;
};
}  // namespace

TEST_F(GameCameraTest, SlowMotionMovesThePictureInEveryFrame) {
    Ball->SoftBody->SetVelocityToAllBodies({300, 0});
    Wait(0.1f);
    Scales->Change(0.1f, 1);
    int steps = 0;
    for (int frame = 0; frame < 60; ++frame) {
        float drawn = Drawn(*View).x, simulated = Ball->Position().x;
        Loop::Frames(1);
        // 300 units a second at a scale of 0.1 are 30 a second, or 0.5 in each of 60 frames. The
        // simulation itself moves in only about 6 of them, so the picture has to fill in the rest.
        EXPECT_NEAR(Drawn(*View).x - drawn, 0.5f, 0.05f) << frame;
        EXPECT_LT(glm::distance(Drawn(*View), Drawn(*Ball->Mesh)), 0.01f) << frame;
        steps += Ball->Position().x != simulated;
    }
    EXPECT_NEAR(steps, 6, 1);
}

TEST_F(GameCameraTest, AHitStopsTheGameWhileThePictureShakes) {
    Hit(ChangeTypes::DamageElectricity);
    EXPECT_EQ(Time::Scale(), 1);
    Hit(ChangeTypes::DamageSpike);
    float widest = 0;
    float seconds = WaitUntil(
        [&] {
            // The ball rests at the origin, so the camera's distance from there is the shake
            // alone.
            widest = std::max(widest, glm::length(Drawn(*View)));
            return Time::Scale() == 1;
        },
        1);
    EXPECT_NEAR(seconds, Ball->HealthModule->HurtTime, 0.04f);
    EXPECT_GT(widest, 4);
    Wait(0.35f);
    EXPECT_LT(glm::length(Drawn(*View)), 0.01f);
}

TEST_F(GameCameraTest, AHitStopWaitsOutAPauseAndItsCountdown) {
    UIWindow* pause = AddWindows()->PauseMenu.Get();
    Scales->Change(0.5f, 0.2f);
    Wait(0.1f);
    pause->Show();
    Wait(2);
    EXPECT_EQ(Time::Scale(), 0);
    pause->Hide();
    // Of the 0.2 seconds of slow motion, 0.1 had passed before the pause. After a countdown of one
    // second at scale 0, the other 0.1 must still follow.
    EXPECT_NEAR(SecondsAtScale(0), 1, 0.04f);
    EXPECT_NEAR(SecondsAtScale(0.5f), 0.1f, 0.02f);
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(GameCameraTest, FollowsHerOffTheBallAndComesCloserAfterTheLastKick) {
    EXPECT_EQ(View->Height(), 450);
    EXPECT_FLOAT_EQ(View->Width(), 800);
    Ball->Kill();
    // The kick command stays on, so that her kicks get used up; the camera must not come closer
    // while some are left.
    Ball->CommandKick = true;
    Wait(1);
    EXPECT_EQ(View->Height(), 450);
    Wait(8);
    EXPECT_LT(glm::distance(Drawn(*View), Drawn(*Ball->LastRagdoll)), 0.01f);
    EXPECT_NEAR(View->Height(), 450 * View->ZoomDeath, 1);

    Window::Resize(600, 900);
    View->Initialize();
    // A window of 600 by 900 sees 720 * 600 / 900 = 480 units across, where the wide one saw 800
    // by 450.
    EXPECT_EQ(View->Height(), 720);
}
