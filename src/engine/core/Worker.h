#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>

namespace engine {

struct WorkerJob;

// The answer of a job on the worker thread. It outlives whoever asked.
template <class T>
class WorkerResult {
public:
    struct State {
        std::optional<T> Value;
        std::string Failure;
    };
    bool IsReady() const;  // inside a step sequence that is being drained, it waits
    // Waits for the end if need be. An exception of the job comes out here.
    T& Get() const;

private:
    friend class Worker;
    std::shared_ptr<WorkerJob> _job;
    std::shared_ptr<State> _state;
};

// One queue off the main thread. A job owns its input and touches no scene objects.
class Worker {
public:
    template <class F>
    static auto Run(F job) -> WorkerResult<decltype(job())> {
        using T = decltype(job());
        WorkerResult<T> result;
        auto state = std::make_shared<typename WorkerResult<T>::State>();
        result._state = state;
        result._job = Queue([state, job = std::move(job)]() mutable {
            try {
                state->Value = job();
            } catch (const std::exception& e) {
                state->Failure = e.what();
            } catch (...) {
                state->Failure = "unknown exception";
            }
        });
        return result;
    }

    // From now on a result is ready when it is first asked for, by waiting if need be: the same frames
    // then give the same pictures, however busy the machine is.
    static void MakePredictable() { _isPredictable = true; }

private:
    template <class T>
    friend class WorkerResult;
    inline static bool _isPredictable = false;
    static std::shared_ptr<WorkerJob> Queue(std::function<void()> job);
    static bool IsDone(const WorkerJob&);
    static void Wait(const WorkerJob&);
};

template <class T>
bool WorkerResult<T>::IsReady() const {
    return _job && Worker::IsDone(*_job);
}
template <class T>
T& WorkerResult<T>::Get() const {
    Worker::Wait(*_job);
    if (!_state->Value) throw std::runtime_error(_state->Failure);
    return *_state->Value;
}

}  // namespace engine
