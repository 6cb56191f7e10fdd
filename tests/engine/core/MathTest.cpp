/*
 * Checks that angles turn the short way: from 350 to 20 is 30 degrees, so half-way is 365.
 */
#include "engine/core/Math.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Math, AnglesTakeTheShortWay) {
    EXPECT_FLOAT_EQ(SignedAngle({1, 0}, {0, -1}), -90);
    EXPECT_FLOAT_EQ(BlendedAngle(350, 20, 0.5f), 365);
    EXPECT_FLOAT_EQ(BlendedAngle(10, 350, 2), -10);
    EXPECT_FLOAT_EQ(BlendedAngle(0, 90, -1), 0);
}
