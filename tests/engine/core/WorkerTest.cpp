/*
 * Hands small jobs to the worker and checks their order, their thread, their failures and how a
 * sequence waits for them.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/core/Steps.h"
#include "engine/core/Worker.h"

using namespace engine;

TEST(Worker, RunsJobsInOrderOffTheMainThread) {
    auto order = std::make_shared<std::string>();
    auto first = Worker::Run([order] {
        *order += "a";
        return std::this_thread::get_id();
    });
    auto second = Worker::Run([order] { return *order += "b"; });
    EXPECT_EQ(second.Get(), "ab");
    // Needs no wait of its own: the first job ended before the second began.
    EXPECT_TRUE(first.IsReady());
    EXPECT_NE(first.Get(), std::this_thread::get_id());
}

TEST(Worker, HandsOnAnExceptionToWhoeverAsksForTheResult) {
    auto failed = Worker::Run([]() -> int { throw std::runtime_error("no such pattern"); });
    EXPECT_THROW(failed.Get(), std::runtime_error);
    EXPECT_TRUE(failed.IsReady());
}

static Steps<> Poll(int& polls) {
    auto result = Worker::Run([] { return std::this_thread::yield(), 1; });
    for (; !result.IsReady(); ++polls) co_yield Empty;
}

TEST(Worker, IsWaitedForByASequenceThatIsDrained) {
    int polls = 0;
    for (int i = 0; i < 20; ++i) Poll(polls).Drain();
    // A single "not ready" would be counted after the yield. Zero means that, while a sequence is
    // drained, IsReady waits for the job instead of saying no.
    EXPECT_EQ(polls, 0);
}
