/*
 * Tests how the rider moves round the ball and which of her pictures shows meanwhile. Commands and
 * spin are given to the ball, and the outcome is read from the rider's angle and visual objects.
 * Gravity is off, so falling plays no part.
 */
#include "simulation/rider/Lunsa.h"

#include "simulation/PlayedBall.h"

namespace {
class LunsaTest : public PlayedBall {
protected:
    void SetUp() override {
        PlayedBall::SetUp();
        Physics::SetGravity({0, 0});
        Rider = Ball->Lunsa;
    }
    // Turning is told by elimination: neither the idle nor the crawl picture is active.
    bool IsTurning() const { return !Rider->VisualObjectIdle->IsActive() && !Rider->VisualObjectCrawl->IsActive(); }

    Lunsa* Rider = nullptr;
};
}  // namespace

TEST_F(LunsaTest, GoesTheShorterWayToADirectionAndStopsOnIt) {
    Ball->CommandDirection = {-0.05f, 0.05f};
    Wait(0.1f);
    EXPECT_EQ(Rider->Angle(), 0) << "too faint";
    // This points to 180 - 0.573 = 179.427 degrees, so the shorter way is the one with growing
    // angles.
    Ball->CommandDirection = {-1, 0.01f};
    Wait(0.2f);
    EXPECT_NEAR(Rider->Angle(), Rider->JoystickSpeed * 0.2f, 0.1f);
    Wait(0.5f);
    EXPECT_NEAR(Rider->Angle(), 179.427f, 0.01f);
    EXPECT_LT(glm::distance(Rider->Node().Position() - Ball->Position(), {-Rider->DistanceFromVazi, 0}), 0.5f);
    EXPECT_TRUE(Rider->VisualObjectIdle->IsActive());
}

TEST_F(LunsaTest, IdlesOnABallThatSpinsAsFastAsSheGoes) {
    Ball->CommandMovementAxisX = 1;
    Wait(2);
    EXPECT_NEAR(Rider->Angle(), -2 * Rider->Speed, 0.1f);
    EXPECT_TRUE(Rider->VisualObjectCrawl->IsActive());
    Ball->SoftBody->SetAngularVelocity(-100);
    for (int frame = 0; frame < 60; ++frame) {
        // An axis of 1 changes her angle by -Speed a second, so this value moves her exactly as
        // fast as the ball spins. It is worked out anew in each frame because the spin changes.
        Ball->CommandMovementAxisX = -Ball->SoftBody->AngularVelocity() / Rider->Speed;
        Loop::Frames(1);
    }
    EXPECT_LT(Ball->SoftBody->AngularVelocity(), -100);
    EXPECT_TRUE(Rider->VisualObjectIdle->IsActive());
}

TEST_F(LunsaTest, TurnsRoundOnlyWhenSheChangesHerWay) {
    auto circle = [&](float degreesPerFrame) {
        int turningFrames = 0;
        for (int frame = 0; frame < 120; ++frame) {
            Ball->CommandDirection = Rotated({1, 0}, Rider->Angle() + degreesPerFrame);
            Loop::Frames(1);
            turningFrames += IsTurning();
        }
        EXPECT_TRUE(Rider->VisualObjectCrawl->IsActive());
        return turningFrames;
    };
    // 120 frames of 5 degrees make 600, more than a full circle, so the angle wraps on the way.
    EXPECT_EQ(circle(-5), 0) << "also where her angle leaps";
    EXPECT_GT(circle(5), 3);
    EXPECT_EQ(circle(5), 0);
}
