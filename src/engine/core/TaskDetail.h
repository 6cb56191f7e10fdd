// The coroutine machinery behind Task.h. Game code uses only Task, TaskHandle and the waits.
#pragma once
#include <exception>
#include <utility>

#include "engine/core/Steps.h"

namespace engine {

// A started task: the chain of coroutines from the one that was started down to the waiting one.
struct RunningTask {
    enum class WaitFor : uint8_t { Pass, Time, RealTime, EndOfFrame, Steps };

    std::coroutine_handle<> Leaf;  // the one to resume
    WaitFor Wait = WaitFor::Pass;
    int64_t Remaining = 0;         // nanoseconds of frame time
    int64_t SinceFrame = 0;        // frame of the call; its own time does not count
    StepSequence* Sequence = nullptr;
};

class [[nodiscard]] Task {
public:
    struct promise_type {
        RunningTask* Running = nullptr;
        std::coroutine_handle<> Continuation;  // the task that awaits this one
        std::exception_ptr Error;

        Task get_return_object() { return Task(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        auto final_suspend() noexcept {
            struct Back {
                bool await_ready() noexcept { return false; }
                std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> self) noexcept {
                    auto next = self.promise().Continuation;
                    return next ? next : std::noop_coroutine();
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
                Self.promise().Running = outer.promise().Running;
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
struct TaskWait {
    RunningTask::WaitFor Kind;
    int64_t Nanoseconds = 0;

    bool await_ready() const noexcept { return false; }
    void await_suspend(Task::Handle task) const noexcept;
    void await_resume() const noexcept {}
};

inline TaskWait NextFrame() { return {RunningTask::WaitFor::Pass}; }  // until the next resume pass
// Until the frame times after this call add up to so much; scaled or real.
inline TaskWait Seconds(float seconds) { return {RunningTask::WaitFor::Time, int64_t(double(seconds) * 1e9)}; }
inline TaskWait RealSeconds(float seconds) { return {RunningTask::WaitFor::RealTime, int64_t(double(seconds) * 1e9)}; }
inline TaskWait EndOfFrame() { return {RunningTask::WaitFor::EndOfFrame}; }  // this frame's picture is drawn

// Awaiting a step sequence drives it, one step per frame.
struct StepsWait {
    std::shared_ptr<StepSequence> Sequence;

    bool await_ready() const { return !Sequence->Next(); }
    void await_suspend(Task::Handle task) const noexcept;
    void await_resume() const noexcept {}
};
template <class T> StepsWait operator co_await(const Steps<T>& steps) { return {steps.Sequence()}; }

}  // namespace engine
