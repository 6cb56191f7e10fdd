// The coroutine machinery behind Task.h. Game code uses only Task, TaskHandle and the waits.
#pragma once
#include <coroutine>
#include <exception>
#include <utility>

#include "engine/core/Steps.h"

namespace engine {

// What a started task waits for, written by the coroutine that waits.
struct TaskState {
    enum class WaitFor : uint8_t { Frame, Time, RealTime, EndOfFrame, Steps, Nothing /* it has ended */ };

    std::coroutine_handle<> Leaf;  // the one to resume: the innermost of those that await one another
    WaitFor Wait = WaitFor::Frame;
    int64_t Remaining = 0;         // nanoseconds of frame time
    int64_t SinceFrame = 0;        // frame of the call; its own time does not count
    StepSequence* Sequence = nullptr;
    std::exception_ptr Error;      // of the sequence, for the coroutine that waits for it
};

class [[nodiscard]] Task {
public:
    struct promise_type {
        TaskState* State = nullptr;
        std::coroutine_handle<> Continuation;  // the task that awaits this one
        std::exception_ptr Error;

        Task get_return_object() { return Task(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        auto final_suspend() noexcept {
            struct Back {
                bool await_ready() noexcept { return false; }
                std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> self) noexcept {
                    if (self.promise().Continuation) return self.promise().Continuation;
                    self.promise().State->Wait = TaskState::WaitFor::Nothing;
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
    Task& operator=(Task&& other) noexcept { std::swap(_handle, other._handle); return *this; }
    ~Task() { if (_handle) _handle.destroy(); }

    // Awaited by another task, its first stretch runs at once; when it ends, the waiter goes on in
    // the same pass.
    auto operator co_await() const noexcept {
        struct Inner {
            Handle Self;
            bool await_ready() const noexcept { return Self.done(); }
            std::coroutine_handle<> await_suspend(Handle outer) const noexcept {
                Self.promise().State = outer.promise().State;
                Self.promise().Continuation = outer;
                return Self;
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

// One wait of a task.
struct FrameWait {
    TaskState::WaitFor For;
    bool await_ready() const noexcept { return false; }
    void await_suspend(Task::Handle task) const noexcept {
        TaskState& state = *task.promise().State;
        state.Leaf = task;
        state.Wait = For;
    }
    void await_resume() const noexcept {}
};
struct TimeWait : FrameWait {
    int64_t Nanoseconds;
    void await_suspend(Task::Handle task) const noexcept;
};

inline FrameWait NextFrame() { return {TaskState::WaitFor::Frame}; }  // until the next resume pass
inline FrameWait EndOfFrame() { return {TaskState::WaitFor::EndOfFrame}; }  // this frame's picture is drawn
// Until the frame times after this call add up to so much; scaled or real.
TimeWait Seconds(float seconds);
TimeWait RealSeconds(float seconds);

// Awaiting a step sequence drives it, one step per frame.
struct StepsWait {
    std::shared_ptr<StepSequence> Sequence;
    TaskState* State = nullptr;

    bool await_ready() const { return !Sequence->Next(); }
    void await_suspend(Task::Handle task) noexcept {
        FrameWait{TaskState::WaitFor::Steps}.await_suspend(task);
        State = task.promise().State;
        State->Sequence = Sequence.get();  // this object lives in the waiting coroutine
    }
    void await_resume() const {
        if (State && State->Error) std::rethrow_exception(std::exchange(State->Error, nullptr));
    }
};
template <class T> StepsWait operator co_await(const Steps<T>& steps) { return {steps.Sequence()}; }

}  // namespace engine
