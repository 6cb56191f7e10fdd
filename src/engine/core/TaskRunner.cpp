/*
 * Starts the coroutines of components, resumes them in order of their start and frees them once
 * they have ended. Start runs the first stretch at once; after that, each pass of Resume continues
 * those whose wait is over. Stopping or ending only sets a mark, since the coroutine may be the
 * one that is running. FreeEnded later destroys the marked ones and keeps their places for new
 * tasks.
 */
#include "engine/core/TaskRunner.h"

#include <deque>

#include "engine/core/FrameTimes.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"

namespace engine {

struct StartedTask : TaskState {
    Component* Owner = nullptr;  // alive as long as the task is not stopped
    // Kept beside the owner because the failure of a stopped task is logged when the owner may be
    // gone.
    const ClassInfo* OwnerClass = nullptr;
    Task::Handle Root;
    std::string Group;
    uint64_t Number = 0;  // tells the tasks apart that use this place one after the other
};

namespace {

// A deque, since growing at its end leaves the addresses valid that handles and the lists below
// hold.
std::deque<StartedTask> Places;
std::vector<StartedTask*> Tasks;  // in the order of their start
std::vector<StartedTask*> Ended, Free;
uint64_t LastNumber = 0;
bool IsAnyStopped = false;

}  // namespace

void TaskState::Stop() { IsStopped = IsAnyStopped = true; }

// Frame times are whole nanoseconds, but 0.3 seconds as a float are a little more: rounded.
TimeWait::TimeWait(TaskState::WaitFor kind, float seconds)
    : Kind(kind), Nanoseconds(seconds < 9e9f ? std::llround(double(seconds) * 1e6) * 1000 : INT64_MAX) {}

void TimeWait::await_suspend(Task::Handle task) const noexcept {
    TaskState& state = *task.promise().State;
    state.Wait = Kind;
    state.Remaining = Nanoseconds;
    state.SinceFrame = Time::FrameCount();
}

// ---- passes ----------------------------------------------------------------------------------------

// One that waits for more than the next frame. Kept out of the loop's way, which then runs straight down.
[[gnu::cold]] void TaskRunner::ResumeWhenReady(StartedTask& task) {
    // A stopped task may stand at its final suspension point, where resuming is not allowed.
    if (task.IsStopped) return;
    switch (task.Wait) {
        case TaskState::WaitFor::Time:
        case TaskState::WaitFor::RealTime:
            if (task.SinceFrame == Time::FrameCount()) return;
            // A wait of 50 ms with frames of 20 ms leaves 30, 10 and then -10, so the task goes on
            // in the third frame.
            task.Remaining -= task.Wait == TaskState::WaitFor::Time ? Time::_state.Delta : Time::_state.RealDelta;
            if (task.Remaining > 0) return;
            break;
        case TaskState::WaitFor::Steps:
            try {
                if (!task.Sequence->IsFinished() && task.Sequence->Next()) return;
            } catch (...) {
                // Kept for the coroutine: the wait rethrows it there on resuming, so that the task
                // can catch it.
                task.Error = std::current_exception();
            }
            break;
        default: return;
    }
    // Reset before resuming, because NextFrame writes nothing itself, and a reset afterwards would
    // wipe out the wait that the coroutine has just chosen.
    task.Wait = TaskState::WaitFor::Frame;
    task.Leaf.resume();
}

void TaskRunner::Resume() {
    size_t count = Tasks.size();  // tasks started in the pass wait for the next one
    // By index, as a resumed task may start others and make the list reallocate. Nothing is erased
    // until the loop is over.
    for (size_t i = 0; i < count; ++i) {
        StartedTask& task = *Tasks[i];
        FrameTimes::Share share(*task.OwnerClass);
        if (task.IsStopped || task.Wait != TaskState::WaitFor::Frame) [[unlikely]]
            ResumeWhenReady(task);
        else
            task.Leaf.resume();
    }
    if (IsAnyStopped) [[unlikely]]
        FreeEnded();
}

// Rethrows the error to log it from within a handler. An error of an awaited task gets here only
// if the tasks that wait for it let it through.
void TaskRunner::LogFailure(const StartedTask& task) {
    try {
        if (task.Root.promise().Error) std::rethrow_exception(task.Root.promise().Error);
    } catch (...) {
        Log::CaughtException(fmt::format("a task of {}", task.OwnerClass->Name));
    }
}

void TaskRunner::FreeEnded() {
    // Cleared first, so that a stop made while the coroutines are destroyed below is noticed by
    // the next pass.
    IsAnyStopped = false;
    std::erase_if(Tasks, [](StartedTask* task) { return task->IsStopped && (Ended.push_back(task), true); });
    for (size_t i = 0; i < Ended.size(); ++i) {
        LogFailure(*Ended[i]);
        std::exchange(Ended[i]->Root, {}).destroy();  // its locals may start and stop others
        Ended[i]->Number = 0;
        // Free only after the destruction, so that a task started by one of those locals cannot be
        // given this place.
        Free.push_back(Ended[i]);
    }
    Ended.clear();
}

// ---- starting and stopping -------------------------------------------------------------------------

TaskHandle TaskRunner::Start(Component& owner, Task coroutine, std::string_view group) {
    TaskHandle handle;
    if (owner.IsDestroyed() || !owner.Node().IsActive()) {
        Log::Warning("a task was refused: {} is not active", owner.Node().Name());
        return handle;
    }
    if (Free.empty()) Free.push_back(&Places.emplace_back());
    StartedTask& task = *Free.back();
    Free.pop_back();
    static_cast<TaskState&>(task) = {};
    task.Owner = &owner;
    task.OwnerClass = &owner.Class();
    // Takes over the ownership; a refused coroutine is instead destroyed with the parameter,
    // without having run.
    task.Root = std::exchange(coroutine._handle, {});
    task.Root.promise().State = &task;
    task.Leaf = task.Root;
    task.Group = group;
    task.Number = ++LastNumber;
    owner._hasTasks = true;
    handle._task = &task;
    handle._number = task.Number;
    Tasks.push_back(&task);
    // Comes last, since this first stretch may already stop the task, end it or start others.
    task.Leaf.resume();
    return handle;
}

bool TaskHandle::IsRunning() const { return _task && _task->Number == _number && !_task->IsStopped; }
void TaskHandle::Stop() {
    if (IsRunning()) _task->Stop();
}

void TaskRunner::Stop(Component& owner) {
    if (!std::exchange(owner._hasTasks, false)) return;
    for (StartedTask* task : Tasks)
        if (task->Owner == &owner) task->Stop();
}

// The owner's flag stays set, as it may have tasks in other groups.
void TaskRunner::Stop(const Component& owner, std::string_view group) {
    for (StartedTask* task : Tasks)
        if (task->Owner == &owner && task->Group == group) task->Stop();
}

size_t TaskRunner::Count() { return Tasks.size(); }

// Destroys the coroutines at once, so it must not be called from within a task.
void TaskRunner::Clear() {
    for (StartedTask* task : Tasks) task->Stop();
    FreeEnded();
}

}  // namespace engine
