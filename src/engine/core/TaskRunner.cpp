#include "engine/core/TaskRunner.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"

namespace engine {

struct StartedTask : RunningTask {
    Ref<Component> Owner;
    Task::Handle Root;
    std::string Group;
    bool IsResuming = false;
    bool IsStopped = false;

    ~StartedTask() { if (Root) Root.destroy(); }
};

namespace {
std::vector<std::shared_ptr<StartedTask>>& Tasks() {
    static std::vector<std::shared_ptr<StartedTask>> tasks;
    return tasks;
}

int64_t Nanoseconds(float seconds) { return int64_t(std::llround(double(seconds) * 1e9)); }

bool MayGoOn(StartedTask& task, bool endOfFrame) {
    if ((task.Wait == RunningTask::WaitFor::EndOfFrame) != endOfFrame) return false;
    switch (task.Wait) {
        case RunningTask::WaitFor::Pass:
        case RunningTask::WaitFor::EndOfFrame: return true;
        case RunningTask::WaitFor::Time:
        case RunningTask::WaitFor::RealTime:
            if (task.SinceFrame == Time::FrameCount()) return false;
            task.Remaining -= Nanoseconds(task.Wait == RunningTask::WaitFor::Time ? Time::Delta() : Time::RealDelta());
            return task.Remaining <= 0;
        case RunningTask::WaitFor::Steps: return task.Sequence->IsFinished() || !task.Sequence->Next();
    }
    return true;
}

// Runs the task up to its next wait.
void GoOn(StartedTask& task) {
    task.IsResuming = true;
    task.Leaf.resume();
    task.IsResuming = false;
    if (!task.Root.done()) return;
    task.IsStopped = true;
    if (auto error = task.Root.promise().Error) {
        try {
            std::rethrow_exception(error);
        } catch (...) {
            Log::CaughtException("a task");
        }
    }
}

void Tidy() {
    std::erase_if(Tasks(), [](const auto& task) { return task->IsStopped && !task->IsResuming; });
}

void Pass(bool endOfFrame) {
    size_t count = Tasks().size();  // tasks started in the pass wait for the next one
    bool ended = false;
    for (size_t i = 0; i < count; ++i) {
        std::shared_ptr<StartedTask> task = Tasks()[i];
        if (task->IsStopped || !task->Owner) task->IsStopped = true;
        else {
            try {
                if (!MayGoOn(*task, endOfFrame)) continue;
                GoOn(*task);
            } catch (...) {  // from a step sequence
                Log::CaughtException("a step sequence of a task");
                task->IsStopped = true;
            }
        }
        ended |= task->IsStopped;
    }
    if (ended) Tidy();
}
}  // namespace

void TaskWait::await_suspend(Task::Handle task) const noexcept {
    RunningTask& running = *task.promise().Running;
    running.Leaf = task;
    running.Wait = Kind;
    running.Remaining = Nanoseconds;
    running.SinceFrame = Time::FrameCount();
}

void StepsWait::await_suspend(Task::Handle task) const noexcept {
    RunningTask& running = *task.promise().Running;
    running.Leaf = task;
    running.Wait = RunningTask::WaitFor::Steps;
    running.Sequence = Sequence.get();  // this object lives in the waiting coroutine
}

TaskHandle TaskRunner::Start(Component& owner, Task task, std::string_view group) {
    TaskHandle handle;
    if (owner.IsDestroyed() || !owner.Node().IsActive()) {
        Log::Warning("a task was refused: {} is not active", owner.Node().Name());
        return handle;
    }
    auto started = std::make_shared<StartedTask>();
    started->Owner = &owner;
    started->Group = group;
    started->Root = std::exchange(task._handle, {});
    started->Root.promise().Running = started.get();
    started->Leaf = started->Root;
    handle._task = started;
    Tasks().push_back(started);
    GoOn(*started);
    return handle;
}

bool TaskHandle::IsRunning() const {
    auto task = std::static_pointer_cast<StartedTask>(_task.lock());
    return task && !task->IsStopped && task->Owner;
}

void TaskHandle::Stop() {
    if (auto task = std::static_pointer_cast<StartedTask>(_task.lock())) task->IsStopped = true;
}

void TaskRunner::Stop(const Component& owner) {
    for (auto& task : Tasks())
        if (task->Owner == &owner) task->IsStopped = true;
}

void TaskRunner::Stop(const Component& owner, std::string_view group) {
    for (auto& task : Tasks())
        if (task->Owner == &owner && task->Group == group) task->IsStopped = true;
}

void TaskRunner::StopAll(const SceneObject& object) {
    for (auto& task : Tasks()) {
        Component* owner = task->Owner;
        if (owner && &owner->Node() == &object) task->IsStopped = true;
    }
}

void TaskRunner::Resume() { Pass(false); }
void TaskRunner::ResumeEndOfFrame() { Pass(true); }
size_t TaskRunner::Count() { return Tasks().size(); }
void TaskRunner::Clear() { Tasks().clear(); }

}  // namespace engine
