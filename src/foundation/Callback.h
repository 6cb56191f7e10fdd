#pragma once
#include <functional>
#include <type_traits>

// Functions that callers hand in may be missing (nullptr or an empty std::function), and may leave
// out trailing arguments that they have no use for.
namespace Callback {

template <class F>
constexpr bool IsGiven(const F& function) {
    if constexpr (std::is_null_pointer_v<F>)
        return false;
    else if constexpr (requires { function.operator bool(); })
        return function.operator bool();
    else
        return true;
}

template <class F, class A>
decltype(auto) Call(F& function, A&& a) {
    if constexpr (std::is_invocable_v<F&, A&&>)
        return std::invoke(function, std::forward<A>(a));
    else
        return std::invoke(function);
}
template <class F, class A, class B>
decltype(auto) Call(F& function, A&& a, B&& b) {
    if constexpr (std::is_invocable_v<F&, A&&, B&&>)
        return std::invoke(function, std::forward<A>(a), std::forward<B>(b));
    else
        return Call(function, std::forward<A>(a));
}

template <class F, class A>
using Answer = std::decay_t<decltype(Call(std::declval<F&>(), std::declval<A>()))>;

}  // namespace Callback
