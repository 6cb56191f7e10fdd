#include <gtest/gtest.h>

#include <thread>

#include "engine/core/Worker.h"

using namespace engine;

TEST(Worker, RunsJobsInOrderOffTheMainThread) {
    auto order = std::make_shared<std::string>();
    auto first = Worker::Run([order] { *order += "a"; return std::this_thread::get_id(); });
    auto second = Worker::Run([order] { return *order += "b"; });
    EXPECT_EQ(second.Get(), "ab");
    EXPECT_TRUE(first.IsReady());
    EXPECT_NE(first.Get(), std::this_thread::get_id());
}

TEST(Worker, HandsOnAnExceptionToWhoeverAsksForTheResult) {
    auto failed = Worker::Run([]() -> int { throw std::runtime_error("no such pattern"); });
    EXPECT_THROW(failed.Get(), std::runtime_error);
    EXPECT_TRUE(failed.IsReady());
}
