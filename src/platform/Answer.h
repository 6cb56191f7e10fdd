#pragma once
#include <functional>

#include "engine/core/Ref.h"

// What a service calls once, in a later frame, never inside the call that asks. With an owner it is
// skipped once that is gone: `service.Load({this, [this](bool loaded) { ... }})`. Without one it may
// touch only what it holds itself.
template <class... Args>
class Answer {
public:
    template <class F>
        requires std::is_invocable_v<F&, Args...>
    Answer(F call) : _call(std::move(call)) {}
    Answer(engine::Ref<engine::Object> owner, std::function<void(Args...)> call)
        : _call([owner, call = std::move(call)](Args... args) {
              if (owner) call(args...);
          }) {}

    void operator()(Args... args) const { _call(args...); }

private:
    std::function<void(Args...)> _call;
};
