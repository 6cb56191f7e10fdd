/*
 * Pins the easing, pulse, angle and parabola formulas to numbers at chosen points. Every check
 * calls a static function of AnimationEasing with plain values, so no scene or loop is needed and
 * the tests share no state. Rounded table values are compared within a small tolerance, while
 * results that come out exactly are compared for equality.
 */
#include "presentation/animation/AnimationEasing.h"

#include <gtest/gtest.h>

namespace {
// Runs from 0 to 1, so the result is the bare shape of the curve.
float Ease(EaseType type, float value) { return AnimationEasing::CalculateEasing(type, 0, 1, value); }
float Pulse(PulseType type, float value) { return AnimationEasing::CalculatePulse(type, 1, value); }
}  // namespace

TEST(AnimationEasingTest, HasTheKnownShapes) {
    struct {
        EaseType Type;
        float AtQuarter, AtHalf, AtThreeQuarters;
    } cases[] = {
        {EaseType::easeInQuad, 0.0625f, 0.25f, 0.5625f},
        {EaseType::easeOutCubic, 0.57812f, 0.875f, 0.98438f},
        {EaseType::easeInQuart, 0.00391f, 0.0625f, 0.31641f},
        {EaseType::easeInOutQuint, 0.01562f, 0.5f, 0.98438f},
        {EaseType::easeInOutSine, 0.14645f, 0.5f, 0.85355f},
        {EaseType::easeOutExpo, 0.82322f, 0.96875f, 0.99448f},
        {EaseType::easeInCirc, 0.03175f, 0.13397f, 0.33856f},
        {EaseType::easeOutBounce, 0.47266f, 0.76562f, 0.97266f},
        {EaseType::easeInBack, -0.06414f, -0.08770f, 0.18259f},
        {EaseType::easeInOutBack, -0.09968f, 0.5f, 1.09968f},
        {EaseType::easeOutElastic, 0.91161f, 1.01562f, 1.00552f},
        {EaseType::easeInOutElastic, -0.00781f, 0.5f, 1.00781f},
        {EaseType::spring, 0.66334f, 1.05102f, 0.98635f},
    };
    for (const auto& c : cases) {
        EXPECT_NEAR(Ease(c.Type, 0.25f), c.AtQuarter, 0.00002f) << NameOf(c.Type);
        EXPECT_NEAR(Ease(c.Type, 0.5f), c.AtHalf, 0.00002f) << NameOf(c.Type);
        EXPECT_NEAR(Ease(c.Type, 0.75f), c.AtThreeQuarters, 0.00002f) << NameOf(c.Type);
    }
}

TEST(AnimationEasingTest, StartsAndEndsWhereItShould) {
    for (int number = 0; number <= int(EaseType::spring); ++number) {
        const auto type = EaseType(number);
        float start = 0, end = 1;
        // The exponential types do not quite reach their ends: 2 to the power of -10 leaves
        // 1/1024, and half of that where the curve is split into two halves.
        if (type == EaseType::easeInExpo) start = 1 / 1024.f;
        if (type == EaseType::easeOutExpo) end = 1 - 1 / 1024.f;
        if (type == EaseType::easeInOutExpo) start = 1 / 2048.f, end = 1 - 1 / 2048.f;
        EXPECT_FLOAT_EQ(Ease(type, 0), start) << NameOf(type);
        EXPECT_FLOAT_EQ(Ease(type, 1), end) << NameOf(type);
    }
    // The shape is scaled to the range: 10 + (30 - 10) * 0.25 = 15.
    EXPECT_EQ(AnimationEasing::CalculateEasing(EaseType::easeInQuad, 10, 30, 0.5f), 15);
    // Past the end, linear stops at 1, but the quadratic curve goes on to 1.5 * 1.5 = 2.25.
    EXPECT_EQ(Ease(EaseType::linear, 1.5f), 1);
    EXPECT_EQ(Ease(EaseType::easeInQuad, 1.5f), 2.25f);
    // A number without a matching type gives 0.
    EXPECT_EQ(Ease(EaseType(40), 0.5f), 0);
}

TEST(AnimationEasingTest, PulsesSwingAboutNothing) {
    struct {
        PulseType Type;
        float Value, Result;
    } cases[] = {
        {PulseType::punch, 0.075f, 0.59460f},
        {PulseType::punch, 1, 0},
        {PulseType::sin, 0.25f, 1},
        {PulseType::sin, 1, 0},
        {PulseType::cos, 0.25f, -1},
        {PulseType::cos, 1, 0},
        {PulseType::step, 0, 1},
        {PulseType::step, 0.7f, -1},
        {PulseType::step, 1, 1},
        {PulseType::jump, 0.5f, 1},
        {PulseType::jump, 1, 0},
        {PulseType::jumpAndBounce, 0.29f, 1},
        {PulseType::jumpAndBounce, 0.7f, 0.37f},
        {PulseType::jumpAndBounce, 0.91f, 0.2f},
        {PulseType::customAnimationCurve, 0.5f, 0},
    };
    for (const auto& c : cases)
        EXPECT_NEAR(Pulse(c.Type, c.Value), c.Result, 0.00001f) << NameOf(c.Type) << " at " << c.Value;
}

TEST(AnimationEasingTest, AnglesTakeTheShorterWayRound) {
    // From 350 to 10 is 20 degrees through zero, and a quarter of that leads to 355. The opposite
    // way gives 5.
    EXPECT_EQ(AnimationEasing::clerp(350, 10, 0.25f), 355);
    EXPECT_EQ(AnimationEasing::clerp(10, 350, 0.25f), 5);
    EXPECT_EQ(AnimationEasing::clerp(10, 50, 0.25f), 20);
}

TEST(AnimationEasingTest, AParabolaStandsOnItsFeet) {
    // The feet are at 20 and 40 and the top of 8 is at 30. Halfway to the top, at 25, the height
    // is 8 * (1 - 0.25) = 6.
    for (auto [x, height] : {std::pair(20.f, 0.f), {25.f, 6.f}, {30.f, 8.f}, {40.f, 0.f}})
        EXPECT_EQ(AnimationEasing::calculateParabola(x, 20, 40, 8), height) << x;
}
