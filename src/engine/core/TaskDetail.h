// The coroutine machinery behind Task.h. Game code uses only Task, TaskHandle and the waits.
#pragma once
#include <coroutine>
#include <exception>
#include <utility>

#include "engine/core/Steps.h"

namespace engine {

// What a started task waits for, written by the coroutine that waits.
struct TaskState {
    enum class WaitFor : uint8_t { Frame, Time, RealTime, Steps };

    std::coroutine_handle<> Leaf;  // the one to resume: the innermost of those that await one another
    WaitFor Wait = WaitFor::Frame;
    bool IsStopped = false;  // or at its end; its coroutine goes when nothing runs
    int64_t Remaining = 0;   // nanoseconds of frame time
    int64_t SinceFrame = 0;  // frame of the call; its own time does not count
    StepSequence* Sequence = nullptr;
    std::exception_ptr Error;  // of the sequence, for the coroutine that waits for it

    void Stop();
};

class [[nodiscard]] Task {
public:
    struct promise_type : InRecycledMemory {
        promise_type() = default;  // no aggregate, which would be filled with the coroutine's arguments

        TaskState* State = nullptr;
        std::coroutine_handle<> Continuation;  // the task that awaits this one
        std::exception_ptr Error;

        Task get_return_object() { return Task(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        auto final_suspend() noexcept {
            struct Back {
                bool await_ready() noexcept { return false; }
                std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> self) noexcept {
                    TaskState& state = *self.promise().State;
                    if (self.promise().Continuation) return state.Leaf = self.promise().Continuation;
                    state.Stop();
                    return std::noop_coroutine();
                }
                void await_resume() noexcept {}
            };
            return Back{};
        }
        void return_void() {}
        void unhandled_exception() { Error = std::current_exception(); }
    };
    using Handle = std::coroutine_handle<promise_type>;

    Task(Task&& other) noexcept : _handle(std::exchange(other._handle, {})) {}
    Task& operator=(Task&& other) noexcept {
        std::swap(_handle, other._handle);
        return *this;
    }
    ~Task() {
        if (_handle) _handle.destroy();
    }

    // Awaited by another task, its first stretch runs at once; when it ends, the waiter goes on in
    // the same pass.
    auto operator co_await() const noexcept {
        struct Inner {
            Handle Self;
            bool await_ready() const noexcept { return Self.done(); }
            std::coroutine_handle<> await_suspend(Handle outer) const noexcept {
                Self.promise().State = outer.promise().State;
                Self.promise().Continuation = outer;
                return Self.promise().State->Leaf = Self;
            }
            void await_resume() const {
                if (Self.promise().Error) std::rethrow_exception(Self.promise().Error);
            }
        };
        return Inner{_handle};
    }

private:
    friend class TaskRunner;
    explicit Task(Handle handle) : _handle(handle) {}
    Handle _handle;
};

// One wait of a task. The next frame is what a task waits for unless it says otherwise.
struct FrameWait {
    bool await_ready() const noexcept { return false; }
    void await_suspend(Task::Handle) const noexcept {}
    void await_resume() const noexcept {}
};
struct TimeWait : FrameWait {
    TaskState::WaitFor Kind;
    int64_t Nanoseconds;
    TimeWait(TaskState::WaitFor kind, float seconds);
    void await_suspend(Task::Handle task) const noexcept;
};

// Until the next resume pass.
inline FrameWait NextFrame() { return {}; }
// Until the frame times after this call add up to so much; scaled or real.
inline TimeWait Seconds(float seconds) { return {TaskState::WaitFor::Time, seconds}; }
inline TimeWait RealSeconds(float seconds) { return {TaskState::WaitFor::RealTime, seconds}; }

// Awaiting a step sequence drives it, one step per frame.
struct StepsWait {
    std::shared_ptr<StepSequence> Sequence;
    TaskState* State = nullptr;

    bool await_ready() const { return !Sequence->Next(); }
    void await_suspend(Task::Handle task) noexcept {
        State = task.promise().State;
        State->Wait = TaskState::WaitFor::Steps;
        State->Sequence = Sequence.get();  // this object lives in the waiting coroutine
    }
    void await_resume() const {
        if (State && State->Error) std::rethrow_exception(std::exchange(State->Error, nullptr));
    }
};
template <class T>
StepsWait operator co_await(const Steps<T>& steps) {
    return {steps.Sequence()};
}

}  // namespace engine
