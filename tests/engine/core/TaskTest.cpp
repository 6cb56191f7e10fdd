/*
 * Starts coroutines as tasks of an Actor and reads from the shared list Trace what ran in which
 * frame. A task runs at once up to its first wait and goes on in later frames, until it ends, is
 * stopped or its object goes inactive or is destroyed. NextFrame of the fixture empties Trace,
 * runs one frame and returns only the lines of that frame.
 */
#include "engine/core/Task.h"

#include <gmock/gmock.h>

#include "engine/core/Loop.h"
#include "engine/core/Scene.h"
#include "engine/core/TaskRunner.h"
#include "engine/core/Time.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
std::vector<std::string> Trace;

// As a local of a coroutine it is destroyed together with the frame of that coroutine, and so
// tells when this happens.
struct LeavesANote {
    std::string Note = "its frame was freed";
    ~LeavesANote() { Trace.push_back(Note); }
};

class Actor : public Component {
public:
    void OnFrame() override {
        if (!Say.empty()) Trace.push_back(Say);
    }
    std::string Say;

    // A running coroutine cannot be freed under its own feet, so it goes on to its next wait and
    // is not resumed from there.
    Task StopsItself() {
        LeavesANote note;
        StopTasks();
        Trace.push_back("runs on");
        co_await NextFrame();
        Trace.push_back("never");
    }
    Task DestroysItself() {
        co_await NextFrame();
        LeavesANote note;
        Destroy(&Node());
        // Uses the object after its destruction was asked for: it has to stay readable until the
        // task waits.
        Trace.push_back(Node().Name() + " runs on");
        co_await NextFrame();
        Trace.push_back("never");
    }
    Task Inner() {
        Trace.push_back("inner begins");
        co_await NextFrame();
        Trace.push_back("inner ends");
    }
    Task Outer() {
        co_await Inner();
        Trace.push_back("outer goes on");
        // Starts without waiting: this one runs to its first wait now and goes on independently of
        // Outer.
        StartTask(Inner());
        co_await NextFrame();
    }
    Task Waits(float seconds) {
        co_await Seconds(seconds);
        Trace.push_back("frame " + std::to_string(Time::FrameCount() - Started));
    }
    Task Fails() {
        co_await NextFrame();
        throw std::runtime_error("on purpose");
    }
    Task Catches() {
        try {
            co_await Fails();
        } catch (const std::exception& error) {
            Trace.push_back(error.what());
        }
    }
    Steps<int> Count(int to) {
        for (int i = 1; i <= to; ++i) {
            Trace.push_back(std::to_string(i));
            co_yield i;
        }
    }
    // The sequence comes as a copy, but copies share one state: steps taken elsewhere are steps
    // taken here too.
    Task Drives(Steps<int> steps) {
        co_await steps;
        Trace.push_back("done");
    }
    int64_t Started = Time::FrameCount();
};

class TaskTest : public testing::Test {
protected:
    void SetUp() override { Trace.clear(); }
    void TearDown() override { Loop::Clear(); }
    std::vector<std::string> NextFrame() {
        Trace.clear();
        Loop::Frames(1);
        return Trace;
    }
    Actor* _actor = SceneObject::Create("actor")->Add<Actor>();
};
}  // namespace

COMPONENT(Actor, Component)

TEST_F(TaskTest, MayStopAllTasksOfItsOwnerAndRunsOnToItsNextWait) {
    TaskHandle handle = _actor->StartTask(_actor->StopsItself());
    EXPECT_THAT(Trace, ElementsAre("runs on"));
    // The handle says stopped at once, although the frame of the coroutine lives until the next
    // pass.
    EXPECT_FALSE(handle.IsRunning());
    EXPECT_THAT(NextFrame(), ElementsAre("its frame was freed"));
    EXPECT_EQ(TaskRunner::Count(), 0u);
}

TEST_F(TaskTest, MayDestroyItsOwnObject) {
    _actor->StartTask(_actor->DestroysItself());
    EXPECT_THAT(NextFrame(), ElementsAre("actor runs on", "its frame was freed"));
    EXPECT_THAT(NextFrame(), IsEmpty());
}

TEST_F(TaskTest, GoesOnInThePassInWhichTheAwaitedOneEnds) {
    _actor->Say = "frame hook";
    _actor->StartTask(_actor->Outer());
    EXPECT_THAT(Trace, ElementsAre("inner begins"));
    // Tasks go on after the frame hooks. The end of the inner task resumes the outer one in the
    // same pass, which begins the second inner one without losing a frame.
    EXPECT_THAT(NextFrame(), ElementsAre("frame hook", "inner ends", "outer goes on", "inner begins"));
    EXPECT_THAT(NextFrame(), ElementsAre("frame hook", "inner ends"));
}

TEST_F(TaskTest, WaitsForTheFrameTimesAfterTheCall) {
    Loop::Frames(1);
    // The field was set when the actor was made, one frame earlier; without this line the result
    // would be 19.
    _actor->Started = Time::FrameCount();
    _actor->StartTask(_actor->Waits(0.3f));
    Loop::Frames(30);
    // At 60 frames a second, 0.3 seconds are 18 frames. The other twelve would show a second
    // resumption.
    EXPECT_THAT(Trace, ElementsAre("frame 18"));
}

TEST_F(TaskTest, EndsWithTheActivityOfItsObjectButNotWithTheFlagOfItsOwner) {
    TaskHandle kept = _actor->StartTask(_actor->Inner());
    // Switching off the component alone leaves its tasks running; switching off the object stops
    // them.
    _actor->SetEnabled(false);
    EXPECT_TRUE(kept.IsRunning());
    _actor->Node().SetActive(false);
    EXPECT_FALSE(kept.IsRunning());
    _actor->Node().SetActive(true);
    // A stopped task does not come back with its object.
    EXPECT_THAT(NextFrame(), IsEmpty());

    _actor->Node().SetActive(false);
    // On an inactive object the task does not even run to its first wait, so "inner begins" is
    // missing.
    EXPECT_FALSE(_actor->StartTask(_actor->Inner()).IsRunning());
    EXPECT_THAT(Trace, IsEmpty());
}

TEST_F(TaskTest, StopsOneGroupAlone) {
    TaskHandle first = _actor->StartTask(_actor->Inner(), "first");
    TaskHandle second = _actor->StartTask(_actor->Inner(), "second");
    _actor->StopTasks("first");
    EXPECT_FALSE(first.IsRunning());
    EXPECT_TRUE(second.IsRunning());
}

TEST_F(TaskTest, HandsAFailureToTheOneThatAwaitsIt) {
    _actor->StartTask(_actor->Catches());
    // The exception is thrown a frame after the start and comes out of the co_await in Catches,
    // where it can be caught as usual.
    EXPECT_THAT(NextFrame(), ElementsAre("on purpose"));
}

TEST_F(TaskTest, DrivesASequenceThatSomebodyElseMayFinish) {
    Steps<int> three = _actor->Count(3);
    // Making a sequence runs none of its body.
    EXPECT_THAT(Trace, IsEmpty());
    _actor->StartTask(_actor->Drives(three));
    EXPECT_THAT(Trace, ElementsAre("1"));
    EXPECT_THAT(NextFrame(), ElementsAre("2"));
    EXPECT_THAT(NextFrame(), ElementsAre("3"));
    // After the third value one more step is needed to find the end.
    EXPECT_THAT(NextFrame(), ElementsAre("done"));

    Steps<int> many = _actor->Count(4);
    _actor->StartTask(_actor->Drives(many));
    Trace.clear();
    // Takes the remaining steps at once, outside the task, which finds the sequence finished at
    // its next turn.
    many.Drain();
    EXPECT_EQ(many.Last(), 4);
    EXPECT_THAT(Trace, ElementsAre("2", "3", "4"));
    EXPECT_THAT(NextFrame(), ElementsAre("done"));
}
