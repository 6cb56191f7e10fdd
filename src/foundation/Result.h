#pragma once
#include <optional>

#include "foundation/Callback.h"
#include "foundation/Failure.h"

// What one step of a routine gives: nothing yet (pending), a success, which may carry a value, or a
// failure.
template <class T = void>
class ResultOf {
public:
    using Type = T;
    struct Nothing {};
    using Value = std::conditional_t<std::is_void_v<T>, Nothing, T>;

    ResultOf() = default;  // pending
    ResultOf(Value value) : _value(std::in_place, std::move(value)) {}
    ResultOf(Failure failure) : _failure(std::move(failure)) {}
    // A result with a value serves wherever one without is wanted.
    template <class U>
        requires(std::is_void_v<T> && !std::is_void_v<U>)
    ResultOf(const ResultOf<U>& other) {
        if (other.IsSuccess()) _value.emplace();
        if (other.IsFailure()) _failure = other.AsFailure();
    }

    bool IsSuccess() const { return _value.has_value(); }
    bool IsFailure() const { return _failure.has_value(); }
    bool IsResolved() const { return IsSuccess() || IsFailure(); }

    // The failure or the value; a default one when there is none.
    Failure AsFailure() const { return IsFailure() ? *_failure : Failure(); }
    Value AsValue() const
        requires(!std::is_void_v<T>)
    {
        return IsSuccess() ? *_value : Value();
    }

    // Calls the one that fits, if it is given. False while pending.
    template <class OnSuccess = std::nullptr_t, class OnFailure = std::nullptr_t>
    bool Match(OnSuccess&& onSuccess = nullptr, OnFailure&& onFailure = nullptr) const {
        if constexpr (!std::is_null_pointer_v<std::remove_cvref_t<OnSuccess>>)
            if (IsSuccess() && Callback::IsGiven(onSuccess)) Callback::Call(onSuccess, *_value);
        if constexpr (!std::is_null_pointer_v<std::remove_cvref_t<OnFailure>>)
            if (IsFailure() && Callback::IsGiven(onFailure)) Callback::Call(onFailure, *_failure);
        return IsResolved();
    }
    // A success with another value; failures and pending results stay what they are.
    template <class F>
    auto Map(F map) const -> ResultOf<Callback::Answer<F, const Value&>> {
        if (IsFailure()) return *_failure;
        if (!IsSuccess()) return {};
        return Callback::Call(map, *_value);
    }
    // Turns a failure into a success.
    template <class F>
    ResultOf Recover(F recover) const {
        if (!IsFailure()) return *this;
        return Value(Callback::Call(recover, *_failure));
    }
    // The value, or for a failure the fallback: a value, or a function of the failure.
    template <class F>
    Value Or(F fallback) const {
        if (!IsFailure()) return AsValue();
        // First, for a function that captures nothing is convertible to true.
        if constexpr (std::is_invocable_v<F&, const Failure&> || std::is_invocable_v<F&>)
            return Callback::Call(fallback, *_failure);
        else
            return fallback;
    }

private:
    // At most one of them. A variant would be compiled anew for each kind of result, which takes long.
    std::optional<Value> _value;
    std::optional<Failure> _failure;
};

namespace Result {
inline ResultOf<> Success() { return ResultOf<>::Nothing(); }
template <class T>
ResultOf<T> Success(T value) {
    return value;
}
template <class T = void>
ResultOf<T> Failure(::Failure failure) {
    return failure;
}
}  // namespace Result
