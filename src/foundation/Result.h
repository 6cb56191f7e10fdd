#pragma once
#include <variant>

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
    ResultOf(Value value) : _state(std::in_place_index<1>, std::move(value)) {}
    ResultOf(Failure failure) : _state(std::in_place_index<2>, std::move(failure)) {}
    // A result with a value serves wherever one without is wanted.
    template <class U> requires(std::is_void_v<T> && !std::is_void_v<U>)
    ResultOf(const ResultOf<U>& other) {
        if (other.IsSuccess()) _state.template emplace<1>();
        if (other.IsFailure()) _state.template emplace<2>(other.AsFailure());
    }

    bool IsSuccess() const { return _state.index() == 1; }
    bool IsFailure() const { return _state.index() == 2; }
    bool IsResolved() const { return _state.index() != 0; }

    // The failure or the value; a default one when there is none.
    Failure AsFailure() const { return IsFailure() ? std::get<2>(_state) : Failure(); }
    Value AsValue() const requires(!std::is_void_v<T>) { return IsSuccess() ? std::get<1>(_state) : Value(); }

    // Calls the one that fits, if it is given. False while pending.
    template <class OnSuccess = std::nullptr_t, class OnFailure = std::nullptr_t>
    bool Match(OnSuccess&& onSuccess = nullptr, OnFailure&& onFailure = nullptr) const {
        if constexpr (!std::is_null_pointer_v<std::remove_cvref_t<OnSuccess>>)
            if (IsSuccess() && Callback::IsGiven(onSuccess)) Callback::Call(onSuccess, std::get<1>(_state));
        if constexpr (!std::is_null_pointer_v<std::remove_cvref_t<OnFailure>>)
            if (IsFailure() && Callback::IsGiven(onFailure)) Callback::Call(onFailure, std::get<2>(_state));
        return IsResolved();
    }
    // A success with another value; failures and pending results stay what they are.
    template <class F> auto Map(F map) const -> ResultOf<Callback::Answer<F, const Value&>> {
        if (IsFailure()) return std::get<2>(_state);
        if (!IsSuccess()) return {};
        return Callback::Call(map, std::get<1>(_state));
    }
    // Turns a failure into a success.
    template <class F> ResultOf Recover(F recover) const {
        if (!IsFailure()) return *this;
        return Value(Callback::Call(recover, std::get<2>(_state)));
    }
    // The value, or for a failure the fallback: a value, or a function of the failure.
    template <class F> Value Or(F fallback) const {
        if (!IsFailure()) return AsValue();
        if constexpr (std::is_convertible_v<F, Value>) return fallback;
        else return Callback::Call(fallback, std::get<2>(_state));
    }

private:
    std::variant<std::monostate, Value, Failure> _state;
};

namespace Result {
inline ResultOf<> Success() { return ResultOf<>::Nothing(); }
template <class T> ResultOf<T> Success(T value) { return value; }
template <class T = void> ResultOf<T> Failure(::Failure failure) { return failure; }
}  // namespace Result
