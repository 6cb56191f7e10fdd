#pragma once
#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <stdexcept>
#include <utility>

#include "engine/core/Recycled.h"

namespace engine {

// What drives a sequence needs to know: advance it, and whether it has ended.
class StepSequence {
public:
    virtual ~StepSequence() = default;
    // One step. False once the sequence has ended; advancing it then does nothing.
    virtual bool Next() = 0;
    virtual bool IsFinished() const = 0;
    // Runs it to its end in this call.
    void Drain();
    // True while some sequence is being drained: a step that asks whether the worker is done blocks then.
    static bool IsDraining();
};

// A lazy sequence of steps, each with a value or none, shared by pointer. It can be awaited by a
// task, passed on by another sequence, drained in one call, or first one and then the other.
//   Steps<Pattern*> Generate() {
//       co_yield Empty;            // a step without a value
//       co_yield BuildTerrain();   // every step of an inner sequence is one of this one's
//       co_yield pattern;
//   }
struct EmptyStep {};
constexpr EmptyStep Empty;

template <class T = EmptyStep>
class Steps {
public:
    class promise_type : public InRecycledMemory {
    public:
        Steps get_return_object() {
            auto handle = std::coroutine_handle<promise_type>::from_promise(*this);
            return Steps(std::allocate_shared<Frame>(std::pmr::polymorphic_allocator<>(&RecycledMemory()), handle));
        }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { Error = std::current_exception(); }

        std::suspend_always yield_value(EmptyStep) {
            Value.reset();
            return {};
        }
        template <class V>
            requires std::is_convertible_v<V, T>
        std::suspend_always yield_value(V&& value) {
            Value = T(std::forward<V>(value));
            return {};
        }
        // The inner sequence takes its first step now; without any, this one runs on.
        template <class U>
        auto yield_value(const Steps<U>& inner) {
            struct PassOn {
                bool Ended;
                bool await_ready() const noexcept { return Ended; }
                void await_suspend(std::coroutine_handle<>) const noexcept {}
                void await_resume() const noexcept {}
            };
            Value.reset();
            bool ended = !inner.Sequence()->Next();
            if (!ended) Inner = inner.Sequence();
            return PassOn{ended};
        }
        void await_transform() = delete;

        std::optional<T> Value;
        std::shared_ptr<StepSequence> Inner;
        std::exception_ptr Error;
    };

    Steps() = default;
    bool Next() const {
        std::shared_ptr<Frame> frame = _frame;  // a step may drop the sequence that it belongs to
        return frame && frame->Next();
    }
    bool IsFinished() const { return !_frame || _frame->IsFinished(); }
    void Drain() const {
        if (std::shared_ptr<Frame> frame = _frame) frame->Drain();
    }
    // Value of the newest step that had one of this sequence's own; kept after the end.
    const std::optional<T>& Last() const { return _frame->Last; }
    explicit operator bool() const { return _frame != nullptr; }
    std::shared_ptr<StepSequence> Sequence() const { return _frame; }

private:
    struct Frame : StepSequence {
        explicit Frame(std::coroutine_handle<promise_type> h) : Handle(h) {}
        ~Frame() override {
            if (Handle) Handle.destroy();
        }

        bool Next() override {
            if (IsFinished()) return false;
            if (Running) throw std::logic_error("a step sequence advances itself");
            Running = true;
            try {
                bool hasStepped = Advance();
                Running = false;
                return hasStepped;
            } catch (...) {
                Failed = true;  // also by an inner sequence: what follows it relies on its work
                throw;
            }
        }
        bool Advance() {
            auto& promise = Handle.promise();
            if (promise.Inner && promise.Inner->Next()) return true;
            promise.Inner.reset();
            Handle.resume();
            if (promise.Error) std::rethrow_exception(promise.Error);
            if (promise.Value) Last = std::exchange(promise.Value, std::nullopt);
            return !Handle.done();
        }
        bool IsFinished() const override { return Failed || Handle.done(); }

        std::coroutine_handle<promise_type> Handle;
        std::optional<T> Last;
        bool Running = false;
        bool Failed = false;
    };
    explicit Steps(std::shared_ptr<Frame> frame) : _frame(std::move(frame)) {}
    std::shared_ptr<Frame> _frame;
};

}  // namespace engine
