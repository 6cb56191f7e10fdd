/*
 * Steps through sequences made with co_yield, alone and nested, and checks what Next and Last
 * report up to the end or a failure.
 */
#include "engine/core/Steps.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {
Steps<int> Count(int from, int to) {
    for (int i = from; i <= to; ++i) co_yield i;
}
Steps<int> Nested(int& ran) {
    co_yield Count(1, 3);
    ++ran;
    co_yield Count(1, 0);  // without steps: costs nothing
    ++ran;
    co_yield 7;
    co_yield Empty;
}
Steps<int> Fails() {
    co_yield 1;
    throw std::runtime_error("on purpose");
}
Steps<int> GoesOnAfter(Steps<int> inner, bool& wentOn) {
    co_yield inner;
    wentOn = true;
}
}  // namespace

TEST(Steps, PassesOnEachInnerStepAsOneOfItsOwn) {
    int ran = 0;
    Steps<int> steps = Nested(ran);
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(steps.Next());
    // The third value is out, but the inner sequence has not yet been asked for more, so the outer
    // one has not gone on.
    EXPECT_EQ(ran, 0);
    EXPECT_TRUE(steps.Next());
    // One call ended the first inner sequence, passed the one without steps and reached the 7.
    EXPECT_EQ(ran, 2);
    EXPECT_EQ(steps.Last(), 7);
    EXPECT_TRUE(steps.Next());
    // Empty is a step without a value, so the last value stays.
    EXPECT_EQ(steps.Last(), 7);
    EXPECT_FALSE(steps.Next());
    EXPECT_TRUE(steps.IsFinished());
    EXPECT_FALSE(steps.Next());
}

TEST(Steps, EndsWithItsFailure) {
    Steps<int> steps = Fails();
    EXPECT_TRUE(steps.Next());
    EXPECT_THROW(steps.Next(), std::runtime_error);
    EXPECT_TRUE(steps.IsFinished());
    EXPECT_FALSE(steps.Next());
}

TEST(Steps, EndsWithTheFailureOfAnInnerOne) {
    bool wentOn = false;
    Steps<int> steps = GoesOnAfter(Fails(), wentOn);
    EXPECT_THROW(steps.Drain(), std::runtime_error);
    EXPECT_FALSE(steps.Next());
    // The exception leaves through the co_yield of the outer sequence, so the line after it is not
    // reached.
    EXPECT_FALSE(wentOn);
}
