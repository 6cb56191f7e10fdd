/*
 * Pins the draws of a seeded source to fixed values and checks the bounds of the shared one.
 */
#include "engine/core/Random.h"

#include <gtest/gtest.h>

using namespace engine;

// Stored seeds, difficulties and recordings rely on these very draws.
TEST(Random, ASeedMeansTheSameForEver) {
    SeededRandom source(42);
    uint64_t digest = 14695981039346656037u;
    // The digest depends on the order of the draws as well as on their values. The checks below
    // continue the same source, so adding a draw changes them.
    for (int i = 0; i < 1000; ++i) digest = (digest ^ source.NextBits()) * 1099511628211u;
    EXPECT_EQ(digest, 11913180207245054912u);
    EXPECT_EQ(source.Next(1000), 59);
    EXPECT_EQ(source.Next(-5, 5), 4);
    EXPECT_EQ(source.Next(), 0.70205700094464574);
}

TEST(Random, RangesReachTheirEndsAndNothingBeyond) {
    int first = 0, last = 0;
    for (int i = 0; i < 1000; ++i) {
        int open = Random::Range(-1, 2), closed = Random::RangeInclusive(1, 3);
        ASSERT_TRUE(open >= -1 && open <= 1 && closed >= 1 && closed <= 3);
        first += closed == 1, last += closed == 3;
        ASSERT_LE(glm::length(Random::InUnitCircle()), 1.00001f);
    }
    // About 333 of 1000 draws are expected at each end; 200 leaves room for chance.
    EXPECT_GT(first, 200);
    EXPECT_GT(last, 200);
    EXPECT_EQ(Random::Range(4, 4), 4);
    EXPECT_EQ(Random::Range(2.5f, 2.5f), 2.5f);
}
