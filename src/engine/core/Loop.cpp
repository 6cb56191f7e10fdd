/*
 * Runs a frame as a fixed sequence: scene changes, input, physics steps of 1/60 s, the passes of
 * the components with tasks between them, drawing, and at last the freeing of destroyed objects.
 * Calls given to Join run at their phase. Time too short for a step stays in Waiting for the next
 * frame, and DrawnShare turns it into a place between poses.
 */
#include "engine/core/Loop.h"

#include <map>
#include <vector>

#include "engine/core/FrameTimes.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneFile.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/core/TaskRunner.h"
#include "engine/core/Time.h"

namespace engine {

namespace {
constexpr int StepsPerSecond = 60;
constexpr int MostSteps = 6;  // in one frame; the longest counts for as many
constexpr int64_t Second = 1'000'000'000;
constexpr int64_t LongestFrame = Second / 10;
constexpr int64_t TimeForWork = Second / 120;  // half a frame at 60 Hz; the other half is for the picture

// Time that waits to become steps, in nanoseconds times 60, so that a step is a whole number.
int64_t Waiting = 0;
int StepsInNewest = 1;   // steps of the newest frame that had any
int64_t FrameStart = 0;  // by the real clock

// Being local, the map is made at the first call, so initialisers of other files can join before
// main in whatever order they run.
std::map<Loop::Phase, std::multimap<int, std::function<void()>>>& Joined() {
    static std::map<Loop::Phase, std::multimap<int, std::function<void()>>> calls;
    return calls;
}
}  // namespace

void Loop::Join(Phase phase, int order, std::function<void()> call) { Joined()[phase].emplace(order, std::move(call)); }

void Loop::Run(Phase phase) {
    // Calls of equal order run as they were joined. One that throws is logged and the rest still
    // run.
    for (auto& [order, call] : Joined()[phase]) {
        try {
            call();
        } catch (...) {
            Log::CaughtException("a phase of the frame");
        }
    }
}

void Loop::Frame(int64_t nanoseconds) {
    FrameTimes::Begin();
    FrameStart = Clock::Current().Monotonic();
    Time::State& time = Time::_state;
    time.RealDelta = std::clamp<int64_t>(nanoseconds, 0, LongestFrame);
    time.Delta = time.Scale == 1 ? time.RealDelta : std::llround(double(time.RealDelta) * time.Scale);
    time.RealNow += time.RealDelta;
    int64_t frameStart = time.Now;
    ++time.Frames;
    Scenes::ApplyChanges();
    FrameTimes::Ended("scenes");
    Run(Phase::Input);
    FrameTimes::Ended("input");

    // A frame of 16,666,667 ns adds 1,000,000,020: one step, and 20 stay waiting.
    Waiting += time.Delta * StepsPerSecond;
    int steps = 0;
    // Once, before the first step, so that drawing blends from the pose before all steps of this
    // frame.
    if (Waiting >= Second) SceneObjectAccess::RememberSmoothPoses();
    while (Waiting >= Second && steps < MostSteps) {
        Waiting -= Second;
        ++steps;
        // The end of the frame less what still waits. With 50 ms and nothing left over, the first
        // step is at 16.7 ms, the third at 50.
        time.Now = frameStart + time.Delta - Waiting / StepsPerSecond;
        time.LastStep = time.Now;
        time.InStep = true;
        SceneObjectAccess::Run(SceneObjectAccess::Pass::PhysicsStep);
        Run(Phase::Step);
        time.InStep = false;
    }
    // A frame without steps keeps the old count, as its picture still moves between the same
    // poses.
    if (steps) StepsInNewest = steps;
    Waiting %= Second;  // a frame too long for its steps loses the rest
    time.Now = frameStart + time.Delta;
    FrameTimes::Ended("physics");

    SceneObjectAccess::Run(SceneObjectAccess::Pass::Frame);
    FrameTimes::Ended("OnFrame");
    TaskRunner::Resume();
    FrameTimes::Ended("tasks");
    Run(Phase::Settle);
    FrameTimes::Ended("movers");
    SceneObjectAccess::Run(SceneObjectAccess::Pass::LateFrame);
    FrameTimes::Ended("OnLateFrame");
    Run(Phase::Draw);
    FrameTimes::Ended("drawing");
    Log::Deliver();
    Run(Phase::BeforeFree);
    SceneObjectAccess::FreeDestroyed();
    Run(Phase::End);
    FrameTimes::Ended("freeing");
}

bool Loop::HasTimeLeft() { return Clock::Current().Monotonic() - FrameStart < TimeForWork; }

float Loop::DrawnShare() {
    // After two steps with half a step waiting: (1 + 0.5) / 2 = 0.75 of the way.
    return (float(StepsInNewest - 1) + float(double(Waiting) / double(Second))) / float(StepsInNewest);
}

void Loop::Clear() {
    Scenes::Clear();
    TaskRunner::Clear();
    Run(Phase::BeforeFree);
    SceneObjectAccess::FreeDestroyed();
    Waiting = 0;
}

void Loop::Shutdown() {
    // SceneFile::Clear comes after the scenes are gone; the second FreeDestroyed takes whatever it
    // destroys before the Shutdown calls run.
    Clear();
    SceneFile::Clear();
    SceneObjectAccess::FreeDestroyed();
    Run(Phase::Shutdown);
}

}  // namespace engine
