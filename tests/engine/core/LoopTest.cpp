/*
 * Feeds the loop frames of chosen lengths and counts the fixed physics steps that they cause,
 * using a component that lives in the fixture. Further tests cover the time scale, the drawing
 * between two steps and the memory that a frame asks for. The fixture restores the time scale,
 * which would otherwise slow or stop later tests.
 */
#include "engine/core/Loop.h"

#include <gtest/gtest.h>

#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "support/Allocations.h"

using namespace engine;

namespace {
constexpr int64_t Millisecond = 1'000'000;

class StepCounter : public Component {
public:
    int Steps = 0;
    float Delta = 0;
    void OnPhysicsStep() override { ++Steps, Delta = Time::Delta(); }
};

class LoopTest : public testing::Test {
protected:
    void TearDown() override {
        Time::SetScale(1);
        Loop::Clear();
    }
    int StepsOf(int64_t frame) {
        int before = _counter->Steps;
        Loop::Frame(frame);
        return _counter->Steps - before;
    }
    StepCounter* _counter = SceneObject::Create("counter")->Add<StepCounter>();
};
}  // namespace

COMPONENT(StepCounter, Component)

TEST_F(LoopTest, TakesOneStepInEachFrameOfItsLength) {
    for (int i = 0; i < 600; ++i) ASSERT_EQ(StepsOf(Loop::FixedFrame), 1) << i;
}

TEST_F(LoopTest, UnevenFramesKeepTheNumberOfSteps) {
    for (int i = 0; i < 600; ++i) ASSERT_LE(StepsOf((i % 2 ? 18 : 15) * Millisecond), 2) << i;
    // 300 frames of 15 and 300 of 18 milliseconds make 9.9 seconds, and 9.9 * 60 = 594. Time left
    // over from a frame must therefore carry over to the next.
    EXPECT_EQ(_counter->Steps, 594);
}

TEST_F(LoopTest, ALongFrameIsCutAndItsRestForgotten) {
    // The second is cut to 0.1 seconds, which holds 6 steps of 1/60. The other 0.9 seconds must
    // not turn up in the next frame.
    EXPECT_EQ(StepsOf(1000 * Millisecond), 6);
    EXPECT_FLOAT_EQ(Time::RealDelta(), 0.1f);
    EXPECT_EQ(StepsOf(0), 0);
}

TEST_F(LoopTest, TheTimeScaleSlowsStepsButNotTheirLength) {
    Time::SetScale(0.1f);
    for (int i = 0; i < 60; ++i) Loop::Frames(1);
    EXPECT_EQ(_counter->Steps, 6);
    // Inside a step Delta is the full step length; outside it is the scaled frame, a tenth of
    // that.
    EXPECT_EQ(_counter->Delta, Time::Step());
    EXPECT_NEAR(Time::Delta(), Time::Step() / 10, 1e-6);
    Time::SetScale(0);
    Loop::Frames(10);
    EXPECT_EQ(_counter->Steps, 6);
    EXPECT_EQ(Time::Delta(), 0);
}

TEST_F(LoopTest, DrawsSmoothObjectsBetweenTheirLastTwoPoses) {
    SceneObject* ball = SceneObject::Create("ball");
    SceneObject* hat = SceneObject::Create("hat", ball);
    ball->SetSmooth(true);
    Loop::Frames(1);
    auto drawn = [](SceneObject* object) { return object->DrawnMatrix()[3].x; };

    Loop::Frame(Loop::FixedFrame + Loop::FixedFrame / 2);  // one step, and half of the next has passed
    // The last step left the ball at 0. Half-way to the new 10 it is drawn at 5, and its child
    // with it, while Position already tells 10.
    ball->SetPosition({10, 0});
    EXPECT_NEAR(drawn(ball), 5, 0.01f);
    EXPECT_NEAR(drawn(hat), 5, 0.01f);
    EXPECT_EQ(ball->Position().x, 10);

    ball->SetPosition({1000, 0});  // a jump
    EXPECT_EQ(drawn(ball), 1000);
}

TEST_F(LoopTest, ASteadyFrameAsksForNoMemory) {
    SceneObject* pooled = SceneObject::Create("pooled");
    pooled->Add<StepCounter>();
    SceneObject::Create("below", pooled)->Add<StepCounter>();
    pooled->SetSmooth(true);
    auto frame = [&] {
        // Switching the objects on and off makes the loop enter and remove their components in
        // each frame, which must not allocate either.
        pooled->SetActive(!pooled->IsActive());
        Loop::Frames(1);
    };
    for (int i = 0; i < 10; ++i) frame();
    int64_t before = CountAllocations();
    for (int i = 0; i < 10; ++i) frame();
    EXPECT_EQ(CountAllocations(), before);
}
