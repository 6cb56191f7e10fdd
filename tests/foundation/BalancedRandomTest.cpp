/*
 * Pins down weighted draws: the exact sequence for fixed seeds, the share of each entry, and the
 * answers for zero weights, empty lists and unfit arguments. The first argument of GetRandom says
 * whether a draw changes the weights, the second whether an entry must be found although none has
 * weight; failing that, the answer is -1.
 */
#include "foundation/BalancedRandom.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "foundation/WeightedList.h"

namespace {
using Weights = BalancedRandom::Weights;

// How often each entry comes up when the weights stay.
std::map<int, int> Count(BalancedRandom random, int draws, bool alwaysReturnValid = false) {
    random.InitRandom(7);
    std::map<int, int> counts;
    for (int i = 0; i < draws; ++i) ++counts[random.GetRandom(false, alwaysReturnValid)];
    return counts;
}
}  // namespace

// Levels, crates and replays rest on these numbers: a change here changes every stored seed.
TEST(SeededDrawsTest, StayTheSameForEver) {
    static const int expected[][2] = {
#include "SeededDraws.inc"
    };
    SeededRandom source(20260101);
    BalancedRandom random(Weights{10, 20, 30, 40, 50});
    random.InitRandom(-5);
    int count = 0;
    for (auto [number, choice] : expected) {
        // Stops at the first difference, because later draws build on the earlier ones.
        ASSERT_EQ(source.Next(1'000'000), number) << "draw " << count;
        ASSERT_EQ(random.GetRandom(true, true), choice) << "draw " << count;
        ++count;
    }
    EXPECT_EQ(count, 1000);
}

TEST(BalancedRandomTest, FavoursTheFirstByOneDraw) {
    auto counts = Count(BalancedRandom(Weights{2, 3}), 50'000);
    // The first entry gets one draw more than its weight and the last one less: 3 and 2 out of 5.
    // With three weights of 1, nothing is left for the last.
    EXPECT_NEAR(counts[0], 30'000, 600);
    EXPECT_NEAR(counts[1], 20'000, 600);
    counts = Count(BalancedRandom(Weights{1, 1, 1}), 3000);
    EXPECT_EQ(counts[2], 0);
}

TEST(BalancedRandomTest, AnswersWhenNothingHasWeight) {
    Weights zero{0, 0, 0};
    EXPECT_EQ(Count(BalancedRandom(zero), 10)[-1], 10);
    EXPECT_GT(Count(BalancedRandom(zero), 300, true)[2], 50);
    EXPECT_EQ(BalancedRandom().GetRandom(true, true), -1);
    BalancedRandom stuck(zero), growing({-4, -9}, {0, 0}, {2, 1});
    EXPECT_GE(stuck.GetRandom(true, true), 0);
    EXPECT_EQ(growing.GetRandom(true, false), -1);
    EXPECT_EQ(growing.CurrentWeights(), (Weights{-2, -8}));
    // The weights grow until one can be drawn. In three rounds the second climbs by 1 from -8 to
    // -5; the first goes by 2 to 0 and 2, is chosen and falls to 0.
    EXPECT_EQ(growing.GetRandom(true, true), 0);
    EXPECT_EQ(growing.CurrentWeights(), (Weights{0, -5}));
}

TEST(BalancedRandomTest, KeepsWeightsThroughNewSettings) {
    BalancedRandom random(Weights{1, 1, 1});
    random.AffectWeights(0);
    EXPECT_EQ(random.CurrentWeights(), (Weights{0, 2, 2}));
    random.SetWeights({5, 6, 7});
    random.SetWeightsSettings({1, 1, 1, 1, 1}, false);
    EXPECT_EQ(random.CurrentWeights(), (Weights{5, 6, 7, 1, 1}));
    int errors = Log::ErrorCount();
    // Lists of unequal length, one weight for five entries, and index 5 where 4 is the last: each
    // call logs one error and leaves the weights alone.
    random.SetWeightsSettings({1, 1, 1}, {1, 1, 1}, {1, 1}, true);
    random.SetWeights({1});
    random.AffectWeights(5);
    EXPECT_EQ(Log::ErrorCount(), errors + 3);
    EXPECT_EQ(random.CurrentWeights(), (Weights{5, 6, 7, 1, 1}));
}

TEST(WeightedListTest, PicksByWeight) {
    WeightedList<char> list;
    EXPECT_EQ(list.PickRandom(), 0);
    list.Add(2, 'a');
    list.Add(3, 'b');
    Random::Seed(1);
    int a = 0;
    for (int i = 0; i < 10'000; ++i) a += list.PickRandom() == 'a';
    // Weights 2 and 3 share the draws evenly here, not as two fifths and three fifths.
    EXPECT_NEAR(a, 5000, 300);
    EXPECT_EQ(list.TotalWeight(), 5);
    EXPECT_TRUE(list.GetItem(2) == 0 && list.GetWeight(-1) == 0);
}
