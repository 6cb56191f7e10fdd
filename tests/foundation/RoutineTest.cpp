/*
 * Checks routines: descriptions of work that go forward one step at a time, where a step is
 * pending, gives a result or finds the end. Trace steps a routine by hand and writes one letter
 * per step, so the expected strings show the exact timing. The later tests call Run instead and
 * let Loop::Frames do the stepping, with a clock that moves only when told. There a result appears
 * in one frame and the routine counts as resolved when a later step finds the end.
 */
#include "foundation/Routine.h"

#include <gtest/gtest.h>

#include "engine/core/FrameTimes.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"

namespace {

// Gives one result per letter: "." pending, "f" failure, anything else a success with that letter.
RoutineOf<char> Script(std::string letters, int* starts = nullptr) {
    return RoutineOf<char>([letters, starts, at = size_t(0)](ResultOf<char>& result) mutable {
        // The position is still 0 only at the first step of a run, so this counts runs, given at
        // least one letter.
        if (starts && at == 0) ++*starts;
        if (at == letters.size()) return Routine::Progress::Ended;
        char letter = letters[at++];
        if (letter == '.') return Routine::Progress::Pending;
        if (letter == 'f')
            result = Failure{FailureCodes::Json, "broken"};
        else
            result = letter;
        return Routine::Progress::Given;
    });
}

// Or gives the letter of a success and the f for a failure.
char Letter(const ResultOf<char>& result) { return result.IsResolved() ? result.Or('f') : '.'; }
std::string Letter(const ResultOf<std::vector<ResultOf<char>>>& all) {
    if (!all.IsResolved()) return ".";
    std::string letters = "[";
    for (const ResultOf<char>& one : all.AsValue()) letters += Letter(one);
    return letters + "]";
}
char Letter(const ResultOf<>& result) { return result.IsSuccess() ? 's' : result.IsFailure() ? 'f' : '.'; }

// Runs it to its end, one letter per step.
template <class T>
std::string Trace(const RoutineOf<T>& routine) {
    std::string trace;
    RoutineRun<T> run(routine);
    ResultOf<T> result;
    // The result is read only after Given, as after Pending it may still hold an earlier one.
    // Ended adds no letter.
    for (Routine::Progress progress; (progress = run.Next(result)) != Routine::Progress::Ended;)
        trace += Letter(progress == Routine::Progress::Given ? result : ResultOf<T>());
    // Asking again after the end must be harmless and give the same answer.
    EXPECT_EQ(run.Next(result), Routine::Progress::Ended);
    return trace;
}

class Screen : public Component {
public:
    std::string Heard;
};

class RoutineTest : public testing::Test {
protected:
    void SetUp() override { Clock::Replace(_clock); }
    void TearDown() override {
        // The routines go first, while the clock they measure with is still in place.
        Loop::Clear();
        Clock::Replace(nullptr);
    }
    std::shared_ptr<ManualClock> _clock = std::make_shared<ManualClock>();
};

}  // namespace

COMPONENT(Screen, Component)

TEST_F(RoutineTest, CombinesStepByStep) {
    auto upper = [](char c) { return char(c - 32); };
    auto always = [] { return true; };
    EXPECT_EQ(Trace(Routine::Success()), "s");
    EXPECT_EQ(Trace(Routine::Failure<char>({})), "f");
    // Calls are counted from 0: 0, 1 and 2 keep it pending, and 3 ends it with a success.
    EXPECT_EQ(Trace(Routine::While([](int call) { return call < 3; })), "...s");
    EXPECT_EQ(Trace(Routine::Do([] {})), "s");

    EXPECT_EQ(Trace(Script(".af").Map(upper)), ".Af");
    EXPECT_EQ(Trace(Script(".af").Recover([](const Failure& f) { return f.Message[0]; })), ".ab");

    // Chain takes the first success, a, and goes on in the same step with the new routine; the x
    // is never asked for.
    EXPECT_EQ(Trace(Script("ax").Chain([](char c) { return Script(std::string(1, c) + ".b"); })), "a.b");
    // A failure passes through without calling the function, and the source keeps running.
    EXPECT_EQ(Trace(Script("f.").Chain([](char) -> RoutineOf<> { throw 1; })), "f.");
    EXPECT_EQ(Trace(Script("a").Chain([] { return Script(""); })), "");
    // Then hides all outcomes of the first routine, even its failure, and starts the second once
    // the first has ended.
    EXPECT_EQ(Trace(Script("af").Then(Script("b"))), "..b");
    EXPECT_EQ(Trace(Routine::Success().Then([] { return Script("b"); })), ".b");

    // Two repeats mean three runs; the results of the first two show as pending steps.
    EXPECT_EQ(Trace(Script("a").Repeat(2)), "..a");
    EXPECT_EQ(Trace(Script("a").Repeat(2).Chain([] { return Script("b"); })), "..b");
    EXPECT_EQ(Trace(Script("f").Retry(2)), "..f");
    // The a arrives in the same run as the failure, so no second try is needed.
    EXPECT_EQ(Trace(Script("fa").Retry(2)), ".a");
    // A run that gave no result is not repeated, or this would never end.
    EXPECT_EQ(Trace(Script("").RepeatWhile(always)), "");
    // The second argument counts the repeats so far: 0 allows one more run, and 1 stops.
    EXPECT_EQ(Trace(Script("b").RepeatWhile([](const ResultOf<char>&, int before) { return before < 1; })), ".b");

    // All sources advance in each step, and the list follows one step after the last of them has
    // ended. The empty script has no outcome and stays pending in the list.
    EXPECT_EQ(Trace(Routine::All<char>({Script("a"), Script(".f"), Script("")})), "...[af.]");
    EXPECT_EQ(Trace(Routine::All<char>({})), ".[]");
    // The first outcome wins, even a failure, and is passed on one step later. Without sources it
    // ends after one pending step.
    EXPECT_EQ(Trace(Routine::Any<char>({Script("..a"), Script("f")})), ".f");
    EXPECT_EQ(Trace(Routine::Any<char>({})), ".");
}

TEST_F(RoutineTest, EachRunBeginsAnew) {
    int starts = 0;
    RoutineOf<char> routine = Script(".f", &starts).Retry(1).Map([](char c) { return c; });
    EXPECT_EQ(starts, 0);
    EXPECT_EQ(Trace(routine), "...f");
    EXPECT_EQ(Trace(routine), "...f");
    // Building a routine starts nothing. Each trace makes two runs, the first and one retry, and
    // there are two traces.
    EXPECT_EQ(starts, 4);
}

TEST_F(RoutineTest, MeasuresRealTime) {
    // Stops the scaled game time, so delays and timeouts can only advance with the clock.
    Time::SetScale(0);
    auto delayed = Script("a").Delay(1s).Run();
    auto late = Routine::While([] { return true; }).Timeout(2s).Run();
    // The success of the very step in which the time is over comes too late.
    auto justLate = Routine::Success().Delay(2s).Timeout(2s).Run();
    Loop::Frames(1);
    _clock->Advance(0.999);
    Loop::Frames(1);
    EXPECT_FALSE(delayed->Result().IsResolved());
    _clock->Advance(0.001);
    Loop::Frames(1);
    EXPECT_EQ(delayed->Result().AsValue(), 'a');
    // One second has passed here; the next Advance reaches the two seconds of the timeouts.
    EXPECT_FALSE(late->Result().IsResolved());
    _clock->Advance(1);
    // One frame for the failure and a second for the end, which IsResolved needs.
    Loop::Frames(2);
    Failure expected{FailureCodes::Timeout, "Routine took more than 00:00:02 to execute."};
    EXPECT_EQ(late->Result().AsFailure(), expected);
    EXPECT_EQ(justLate->Result().AsFailure(), expected);
    EXPECT_TRUE(late->IsResolved());
    Time::SetScale(1);
}

TEST_F(RoutineTest, IsResolvedOneStepAfterItsOutcome) {
    auto success = Routine::Success().Run();
    auto nothing = Script("").Run();
    // No update steps this one, so it never gets anywhere.
    auto never = Routine::Success().Run(Routine::Updates::None);
    EXPECT_FALSE(success->IsResolved() || success->Result().IsResolved());
    Loop::Frames(1);
    EXPECT_TRUE(success->Result().IsSuccess() && !success->IsResolved());
    // An empty routine ends in its first step: it is resolved, yet has no outcome.
    EXPECT_TRUE(nothing->IsResolved() && !nothing->Result().IsResolved());
    auto waiting = Routine::Wait(success).Run();
    Loop::Frames(1);
    EXPECT_TRUE(success->Result().IsSuccess() && success->IsResolved());
    // It was started later and so is stepped after the one it waits for, and sees that one's end
    // within the same frame.
    EXPECT_TRUE(waiting->Result().IsSuccess());
    EXPECT_FALSE(never->IsResolved() || never->Result().IsResolved());
}

TEST_F(RoutineTest, CallbacksStartFurtherRoutinesInTheSamePass) {
    std::string order;
    for (int i = 0; i < 100; ++i)
        Routine::Success()
            .Match([&] {
                order += 'a';
                // Started in the middle of a pass, this joins the end of the same pass, so all the
                // b follow all the a. The Late ones run in a later phase of the same frame.
                Routine::Success().Do([&] { order += 'b'; }).Run();
                Routine::Success().Do([&] { order += 'c'; }).Run(Routine::Updates::Late);
            })
            .Run();
    Loop::Frames(1);
    std::string expected = std::string(100, 'a') + std::string(100, 'b') + std::string(100, 'c');
    EXPECT_EQ(order, expected);
}

TEST_F(RoutineTest, OnlyTheThrowerEnds) {
    // The return type must be written out, since a body that only throws would be deduced as void.
    auto throwing = [](int call) -> bool { throw std::runtime_error("on purpose"); };
    auto first = Script(".a").Run();
    auto thrower = Routine::While(throwing).Run();
    auto third = Script(".b").Run();
    Loop::Frames(1);
    EXPECT_TRUE(thrower->IsResolved());
    // One of them stands before the thrower and one behind it, so the pass must go on after the
    // exception. Each needs three steps: pending, its letter and the end.
    EXPECT_FALSE(first->IsResolved() || third->IsResolved());
    Loop::Frames(2);
    EXPECT_TRUE(first->IsResolved() && third->IsResolved());
    EXPECT_EQ(third->Result().AsValue(), 'b');
}

TEST_F(RoutineTest, TheReplyReachesOnlyTheLiving) {
    auto reply = std::make_shared<ResultOf<char>>();
    // The reply is shared, so writing to it below changes what the poll sees.
    auto request = Routine::Poll([reply] { return *reply; });
    Screen* manager = SceneObject::Create("manager")->Add<Screen>();
    Screen* screen = SceneObject::Create("screen")->Add<Screen>();
    request.Match(manager, [manager](char c) { manager->Heard += c; })
        .Run(screen, [screen](char c) { screen->Heard += c; }, [screen] { screen->Heard += "failed"; });
    Loop::Frames(1);
    Destroy(&screen->Node());
    Loop::Frames(1);
    *reply = 'x';
    Loop::Frames(1);
    EXPECT_EQ(manager->Heard, "x");
}

TEST_F(RoutineTest, ASlowCallbackIsReportedByItsOwner) {
    Screen* screen = SceneObject::Create("screen")->Add<Screen>();
    Routine::Success().Run(screen, [] {
        // Measured with the steady clock, because the manual clock would stand still and the loop
        // would never end.
        const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(20);
        while (std::chrono::steady_clock::now() < end) {
        }
    });
    std::string said;
    const int listener = Log::Listen([&](const LogEntry& entry) { said = entry.Message; });
    FrameTimes::AreOn = true;
    Loop::Frames(1);
    FrameTimes::Report();
    FrameTimes::AreOn = false;
    Log::Deliver();
    // The listener writes to a local string, so it has to be gone before the test returns.
    Log::StopListening(listener);
    EXPECT_NE(said.find("(" + std::string(screen->Class().Name)), said.npos) << said;
}

TEST_F(RoutineTest, ClosesItsSourcesWithItsEnd) {
    auto held = std::make_shared<int>();
    auto source = [held] {
        // Once stepped, the source holds an extra reference, and it never reports an end of its
        // own. The pointer kept from the start is weak, so copies of the routine do not add to the
        // count.
        return RoutineOf<>([mine = std::weak_ptr(held), open = std::shared_ptr<int>()](auto& result) mutable {
            open = mine.lock();
            result = Result::Success();
            return Routine::Progress::Given;
        });
    };
    auto chained = source().Chain([] { return Routine::Success(); }).Run();
    auto delayed = source().Delay(0s).Run();
    Loop::Frames(1);
    EXPECT_GT(held.use_count(), 2);
    Loop::Frames(1);
    EXPECT_TRUE(chained->IsResolved() && delayed->IsResolved());
    // Only the test and the source lambda still hold it: the runs let go at their end although
    // their handles are still alive.
    EXPECT_EQ(held.use_count(), 2);
}

TEST_F(RoutineTest, SurvivesSceneLoadsAndServesTasks) {
    struct Waiter {
        // A coroutine keeps its parameters in its own frame, so they outlast the call that started
        // it.
        static Task Wait(std::shared_ptr<IRoutine> started, bool* done) {
            co_await Routine::Yield(started);
            *done = true;
        }
    };
    bool done = false;
    auto started = Script("..a").Run();
    SceneObject::Create("object")->Add<Screen>()->StartTask(Waiter::Wait(started, &done));
    // The manager lives outside the active scene, so that loading another one does not take the
    // running routines along.
    EXPECT_TRUE(Scenes::FindFirst<RoutineManager>()->Node().InScene() != Scenes::Active());
    // Two pending steps and the a; only the fourth step finds the end and lets the task go on.
    Loop::Frames(3);
    EXPECT_FALSE(done);
    Loop::Frames(1);
    EXPECT_TRUE(done);
}
