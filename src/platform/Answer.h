#pragma once
#include <functional>

#include "engine/core/Ref.h"

// What a service calls once, in a later frame, never inside the call that asks. With an owner it is
// skipped once that is gone: `service.Load({this, [this](bool loaded) { ... }})`. Without one it may
// touch only what it holds itself. The function may leave out the arguments; `{}` is no answer at all.
template <class... Args>
class Answer {
public:
    Answer() = default;
    template <class F>
        requires(std::is_invocable_v<F&, Args...> || std::is_invocable_v<F&>)
    Answer(F call) : _call(TakingArguments(std::move(call))) {}
    template <class F>
    Answer(engine::Ref<engine::Object> owner, F call)
        : _call([owner, call = TakingArguments(std::move(call))](Args... args) mutable {
              if (owner) call(args...);
          }) {}

    explicit operator bool() const { return bool(_call); }
    void operator()(Args... args) const {
        if (_call) _call(args...);
    }

private:
    template <class F>
    static auto TakingArguments(F call) {
        if constexpr (std::is_invocable_v<F&, Args...>)
            return call;
        else
            return [call = std::move(call)](Args...) mutable { call(); };
    }

    std::function<void(Args...)> _call;
};
