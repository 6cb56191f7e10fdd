/*
 * Checks wrapping, line and box geometry, nearest-item searches, motion toward a target and
 * interpolation. The functions keep nothing between calls; MoveToward has its caller hold the
 * point and the speed or velocity, and changes them step by step.
 */
#include "foundation/WMath.h"

#include <gtest/gtest.h>

#include <limits>

using namespace WMath;

TEST(WMathTest, Wraps) {
    EXPECT_EQ(WMath::Wrap(-1, 5), 4);
    // The upper bound is excluded: 7 lies 5 above 2, 5 modulo the width 3 is 2, and 2 + 2 is 4.
    EXPECT_EQ(WMath::Wrap(7, 2, 5), 4);
    // The width here is 2^31, one more than an int can hold, so the sum needs a wider type.
    EXPECT_EQ(WMath::Wrap(std::numeric_limits<int>::min(), -1, std::numeric_limits<int>::max()), 0);
    EXPECT_EQ(WMath::Wrap(3, 4, 4), 4);
    EXPECT_EQ(PositiveModulus(-7, 3), 2);
    EXPECT_EQ(PositiveModulus(-7, 0), 0);
    // This remainder overflows in plain C++ and needs a case of its own, as does the divisor 0.
    EXPECT_EQ(PositiveModulus(std::numeric_limits<int>::min(), -1), 0);
    EXPECT_EQ(WMath::Wrap(-0.5f, 2.f), 1.5f);
    EXPECT_EQ(WMath::Wrap(3.f, 1.f, 1.f), 1.f);
    // Both 180 and -180 count as inside, and full turns keep the side: 540 gives 180, -540 gives
    // -180.
    for (auto [angle, wrapped] :
         {std::pair(180.f, 180.f), {190.f, -170.f}, {-190.f, 170.f}, {540.f, 180.f}, {-540.f, -180.f}})
        EXPECT_EQ(ClampWrapAngleDeg(angle), wrapped);
    EXPECT_NEAR(ClampWrapAngleRad(4), 4 - 2 * Pi, 1e-6);
}

TEST(WMathTest, CrossesLines) {
    float u1, u2;
    EXPECT_TRUE(LinesIntersect({0, 0}, {1, 0}, {4, 1}, {4, 2}, u1, u2));
    // Positions are measured in lengths of each segment from its start. The lines cross at (4, 0),
    // four lengths along the first and one length before the second.
    EXPECT_TRUE(u1 == 4 && u2 == -1);
    // Parallel lines report no crossing and set both positions to 0.
    EXPECT_FALSE(LinesIntersect({0, 0}, {1, 0}, {4, 1}, {5, 1}, u1, u2) || u1 || u2);
    EXPECT_TRUE(LineSegmentsIntersect({0, 0}, {1, 0}, {1, 0}, {1, 5}, u1, u2));
    EXPECT_FALSE(LineSegmentsIntersect({0, 0}, {1, 0}, {1.01f, 0}, {1, 5}, u1, u2));
    Vector2 a, b;
    Rect box{{0, 0}, {2, 2}};
    EXPECT_EQ(LineSegmentBoxIntersect({3, 1}, {-1, 1}, box, a, b), 2);
    // The segment runs from right to left, yet the left crossing comes first.
    EXPECT_TRUE(a == Vector2(0, 1) && b == Vector2(2, 1));
    EXPECT_EQ(LineSegmentBoxIntersect({0.5f, 1}, {1, 1}, box, a, b), 0);
    EXPECT_EQ(GetClosestPoint({0, 0}, {10, 0}, {4, 3}), Vector2(4, 0));
    EXPECT_EQ(GetClosestPoint({1, 1}, {1, 1}, {4, 3}), Vector2(1, 1));
    EXPECT_EQ(GetClosestPoint(box, {4, -3}), Vector2(2, 0));
}

TEST(WMathTest, FindsTheNearest) {
    std::vector<int> places{9, 5, -5, 1, 0};
    auto at = [](int x) { return Vector2(x, 0); };
    // Places must lie farther away than the last argument, so 1 and 0 drop out. Of two equally
    // near ones the earlier in the list wins, hence 5 and then -5. With 9 none is left and the
    // result is a default 0.
    EXPECT_EQ(GetClosest({0, 0}, places, at, 1), 5);
    EXPECT_EQ(GetSecondClosest({0, 0}, places, at, 1), -5);
    EXPECT_EQ(GetClosest({0, 0}, places, at, 9), 0);
}

TEST(WMathTest, Approaches) {
    float value = 1;
    // The step of 1 lands on the target and still returns false; the next call, which starts
    // there, returns true.
    EXPECT_FALSE(LerpFloat(&value, 0, -2, 0.5f));
    EXPECT_EQ(value, 0);
    EXPECT_TRUE(LerpFloat(&value, 0, 2, 0.5f));
    EXPECT_EQ(LerpFloat(5, 0, 2, 0.5f), 4);

    // Speeds up, brakes, and arrives slowly.
    Vector2 point(0, 0);
    float speed = 0, fastest = 0, last = 0;
    int steps = 0;
    // The way is 500 long. Speeding up at 200 and braking at 400 peaks near 365 and takes about
    // 2.7 s, some 164 steps. The arriving step ends the loop before its body, so last holds the
    // speed just before arrival.
    for (; !MoveToward(point, {300, 400}, speed, 1000, 200, 400, 1 / 60.f) && steps < 1000; ++steps)
        fastest = std::max(fastest, last = speed);
    EXPECT_EQ(point, Vector2(300, 400));
    EXPECT_EQ(speed, 0);
    EXPECT_LT(steps, 240);
    EXPECT_GT(fastest, 300);
    EXPECT_LT(last, 60);
    // Without brakes it still gets there.
    point = {0, 0};
    for (steps = 0; !MoveToward(point, {10, 0}, speed, 100, 200, 0, 1 / 60.f) && steps < 1000;) ++steps;
    EXPECT_EQ(point, Vector2(10, 0));

    Vector2 velocity(0, 0);
    point = {0, 0};
    EXPECT_FALSE(MoveToward(point, {10, 0}, velocity, 6, 100, 1));
    EXPECT_TRUE(MoveToward(point, {10, 0}, velocity, 6, 100, 1));
    // With a velocity the point is not set onto the target: two steps of 6 carry it past 10 to 12.
    EXPECT_EQ(point, Vector2(12, 0));
}

TEST(WMathTest, Interpolates) {
    EXPECT_EQ(EaseInEaseOut(2.f, 4.f, 0.25f), 2.25f);
    EXPECT_EQ(EaseInEaseOut(2.f, 4.f, 0.5f), 3.f);
    // Only x and y are eased; z stays that of the start.
    EXPECT_EQ(EaseInEaseOutXY({0, 0, 7}, {2, 4, 9}, 1), Vector3(2, 4, 7));
    EXPECT_NEAR(CosineInterpolation(0, 2, 0.5f), 1, 1e-6);
    // Both curves run from p2 to p3, here along a line.
    for (float t : {0.f, 0.5f, 1.f}) {
        Vector2 p1(0, 0), p2(1, 2), p3(2, 4), p4(3, 6);
        EXPECT_TRUE(Same(CubicInterpolation(p1, p2, p3, p4, t), p2 + (p3 - p2) * t));
        EXPECT_TRUE(Same(HermiteInterpolation(p1, p2, p3, p4, t, 0, 0), p2 + (p3 - p2) * t));
    }
    // Halfway, the curve is the mean of the middle values plus an eighth of the difference of
    // their tangents. Tension 0.5 and bias 0.2 weigh the slopes before and after a point by 0.3
    // and 0.2, giving tangents 0.5 and -0.1, so the result is 1.575.
    EXPECT_FLOAT_EQ(HermiteInterpolation(0.f, 1.f, 2.f, 0.f, 0.5f, 0.5f, 0.2f),
                    1.5f + (1.f * 0.5f - (0.6f - 0.4f * 2) * 0.5f) / 8);
}
