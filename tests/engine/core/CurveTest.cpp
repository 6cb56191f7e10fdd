/*
 * Checks how curves and gradients run between their keys and hold the end values outside them.
 */
#include "engine/core/Curve.h"

#include <gtest/gtest.h>

#include "engine/data/Json.h"

using namespace engine;

TEST(Curve, FollowsItsKeysAndStaysAtItsEnds) {
    EXPECT_FLOAT_EQ(Curve().Evaluate(0.3f), 0.3f);

    auto line = Json::Deserialize<Curve>("[[0, 1], [2, 5], [4, 5]]");
    EXPECT_FLOAT_EQ(line.Evaluate(-1), 1);
    EXPECT_FLOAT_EQ(line.Evaluate(0.5f), 2);
    EXPECT_FLOAT_EQ(line.Evaluate(3), 5);
    EXPECT_FLOAT_EQ(line.Evaluate(9), 5);

    // The last two numbers are slopes. With both at zero the curve is 3t² - 2t³, which gives
    // 0.1875 - 0.03125 = 0.15625 at 0.25.
    auto ease = Json::Deserialize<Curve>("[[0, 0, 0, 0], [1, 1, 0, 0]]");
    EXPECT_FLOAT_EQ(ease.Evaluate(0.25f), 0.15625f);
    EXPECT_FLOAT_EQ(ease.Evaluate(0.5f), 0.5f);
    EXPECT_THROW(Json::Deserialize<Curve>("[[1, 0], [1, 1]]"), std::runtime_error);
}

TEST(Gradient, BlendsColorAndAlphaApart) {
    Gradient gradient;
    gradient.Colors = {{0.5f, Color{1, 0, 0}}, {1, Color{0, 0, 1}}};
    gradient.Alphas = {{0, 0}, {1, 1}};
    // Before the first color key at 0.5 its red holds, while alpha is already a quarter of the
    // way.
    EXPECT_EQ(gradient.Evaluate(0.25f), (Color{1, 0, 0, 0.25f}));
    EXPECT_EQ(gradient.Evaluate(0.75f), (Color{0.5f, 0, 0.5f, 0.75f}));
}
