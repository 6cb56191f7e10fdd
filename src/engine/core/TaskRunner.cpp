#include "engine/core/TaskRunner.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"

namespace engine {

struct StartedTask : TaskState {
    Component* Owner = nullptr;  // alive as long as the task is not stopped
    Task::Handle Root;
    std::string Group;
    uint64_t Number = 0;         // tells the tasks apart that use this place one after the other
    bool IsStopped = false;      // or at its end; its frame goes when nothing runs

    void Mark();
};

namespace {

std::vector<StartedTask*> Tasks;  // in the order of their start
std::vector<StartedTask*> Ended, Free;
uint64_t LastNumber = 0;
bool IsAnyStopped = false;

}  // namespace

void StartedTask::Mark() { IsStopped = IsAnyStopped = true; }

// Frame times are whole nanoseconds, but 0.3 seconds as a float are a little more.
int64_t WholeNanoseconds(float seconds) {
    if (!(seconds < 9e9f)) return std::numeric_limits<int64_t>::max();
    return std::llround(double(seconds) * 1e6) * 1000;
}

void TaskState::WaitForTime(WaitFor kind, int64_t nanoseconds) {
    Wait = kind;
    Remaining = nanoseconds;
    SinceFrame = Time::FrameCount();
}

// ---- passes ----------------------------------------------------------------------------------------

bool TaskRunner::MayGoOn(StartedTask& task, bool endOfFrame) {
    if ((task.Wait == TaskState::WaitFor::EndOfFrame) != endOfFrame) return false;
    switch (task.Wait) {
        case TaskState::WaitFor::Time:
        case TaskState::WaitFor::RealTime:
            if (task.SinceFrame == Time::FrameCount()) return false;
            task.Remaining -= task.Wait == TaskState::WaitFor::Time ? Time::_state.Delta : Time::_state.RealDelta;
            return task.Remaining <= 0;
        case TaskState::WaitFor::Steps:
            try {
                return task.Sequence->IsFinished() || !task.Sequence->Next();
            } catch (...) {
                task.Error = std::current_exception();
                return true;
            }
        default: return true;
    }
}

// After its last line.
void TaskRunner::End(StartedTask& task) {
    task.Mark();
    std::exception_ptr error = task.Root.promise().Error;
    if (!error) return;
    try {
        std::rethrow_exception(error);
    } catch (...) {
        Log::CaughtException(fmt::format("a task of {}", task.Owner->Class().Name));
    }
}

void TaskRunner::Pass(bool endOfFrame) {
    size_t count = Tasks.size();  // tasks started in the pass wait for the next one
    for (size_t i = 0; i < count; ++i) {
        StartedTask& task = *Tasks[i];
        bool isPlain = task.Wait == TaskState::WaitFor::Frame && !endOfFrame;  // nearly all
        if (task.IsStopped || (!isPlain && !MayGoOn(task, endOfFrame))) continue;
        task.Leaf.resume();
        if (task.Wait == TaskState::WaitFor::Nothing) End(task);
    }
    if (std::exchange(IsAnyStopped, false)) FreeEnded();
}

void TaskRunner::FreeEnded() {
    std::erase_if(Tasks, [](StartedTask* task) { return task->IsStopped && (Ended.push_back(task), true); });
    for (size_t i = 0; i < Ended.size(); ++i) {
        std::exchange(Ended[i]->Root, {}).destroy();  // its locals may start and stop others
        Ended[i]->Number = 0;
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
    if (Free.empty()) Free.push_back(new StartedTask);
    StartedTask& task = *Free.back();
    Free.pop_back();
    static_cast<TaskState&>(task) = {};
    task.Owner = &owner;
    task.Root = std::exchange(coroutine._handle, {});
    task.Root.promise().State = &task;
    task.Leaf = task.Root;
    task.Group = group;
    task.Number = ++LastNumber;
    task.IsStopped = false;
    owner._hasTasks = true;
    handle._task = &task;
    handle._number = task.Number;
    Tasks.push_back(&task);
    task.Leaf.resume();
    if (task.Wait == TaskState::WaitFor::Nothing) End(task);
    return handle;
}

bool TaskHandle::IsRunning() const { return _task && _task->Number == _number && !_task->IsStopped; }
void TaskHandle::Stop() {
    if (IsRunning()) _task->Mark();
}

void TaskRunner::Stop(Component& owner) {
    if (!std::exchange(owner._hasTasks, false)) return;
    for (StartedTask* task : Tasks)
        if (task->Owner == &owner) task->Mark();
}

void TaskRunner::Stop(const Component& owner, std::string_view group) {
    for (StartedTask* task : Tasks)
        if (task->Owner == &owner && task->Group == group) task->Mark();
}

size_t TaskRunner::Count() { return Tasks.size(); }

void TaskRunner::Clear() {
    for (StartedTask* task : Tasks) task->Mark();
    FreeEnded();
}

}  // namespace engine
