#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <ranges>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/data/OrderedMap.h"
#include "foundation/Callback.h"
#include "foundation/Engine.h"

// Questions to lists and other ranges, read from left to right:
//   for (Spike* spike : objects | Query::OfType<Spike>() | Query::Where(isAwake)) ...
//   auto nearest = points | Query::Min(byDistance);
// Lazy operators work while they are walked, once for each item, and anew for every walk. They refer
// to a named list and keep a temporary one.
namespace Query {

template <class F>
struct Operator {
    F Apply;
};
template <class F>
Operator(F) -> Operator<F>;
template <class Source, class F>
decltype(auto) operator|(Source&& source, const Operator<F>& op) {
    return op.Apply(std::forward<Source>(source));
}

// An item on its way: a pointer to one that stays where it is, or the value itself; or nothing.
template <class R>
auto Pass(R&& item) {
    if constexpr (std::is_lvalue_reference_v<R>)
        return &item;
    else
        return std::optional<R>(std::move(item));
}

// A lazy sequence. `Start` begins a walk: it gives a function that gives one item after the other.
template <class Start>
class Sequence {
public:
    explicit Sequence(Start start) : _start(std::move(start)) {}
    auto Walk() const { return _start(); }

    class Iterator {
    public:
        explicit Iterator(const Start& start) : _next(start()), _item(_next()) {}
        decltype(auto) operator*() const { return *_item; }
        void operator++() { _item = _next(); }
        bool operator==(std::default_sentinel_t) const { return !_item; }

    private:
        std::invoke_result_t<const Start&> _next;
        mutable decltype(_next()) _item;
    };
    Iterator begin() const { return Iterator(_start); }
    std::default_sentinel_t end() const { return {}; }

private:
    Start _start;
};

template <class Source>
auto Walk(Source& source) {
    if constexpr (requires { source.Walk(); }) {
        return source.Walk();
    } else {
        return [at = std::begin(source), end = std::end(source)]() mutable {
            using Item = decltype(Pass<decltype(*at)>(*at));
            if (at == end) return Item();
            Item item = Pass<decltype(*at)>(*at);
            ++at;
            return item;
        };
    }
}
template <class Source>
using ItemOf = std::remove_cvref_t<decltype(*Walk(std::declval<Source&>())())>;
template <class Source>
constexpr bool IsList = std::is_same_v<std::remove_cvref_t<Source>, std::vector<ItemOf<Source>>>;

// A lazy operator: `step` draws from the function it is given and gives the next item.
template <class MakeStep>
auto Lazily(MakeStep makeStep) {
    return Operator{[makeStep]<class Source>(Source&& source) {
        constexpr bool isNamedList = std::is_lvalue_reference_v<Source> && !requires { source.Walk(); };
        if constexpr (isNamedList) {
            return Sequence([makeStep, list = &source] { return makeStep(Walk(*list)); });
        } else {
            return Sequence([makeStep, list = std::forward<Source>(source)] { return makeStep(Walk(list)); });
        }
    }};
}

// ---- sources ----

template <class T>
const std::vector<T>& Empty() {
    static const std::vector<T> empty;
    return empty;
}
template <class T>
auto Repeat(T element, int count) {
    return Sequence(
        [element, count] { return [&element, left = count]() mutable { return left-- > 0 ? &element : nullptr; }; });
}
inline auto Range(int start, int count) {
    return Sequence([start, count] {
        return [start, count, at = 0]() mutable {
            return at < count ? std::optional(int(int64_t(start) + at++)) : std::nullopt;
        };
    });
}

// ---- lazy operators ----

// The predicate may take the item's place in the source too.
template <class P>
auto Where(P predicate) {
    return Lazily([predicate](auto next) {
        return [next, predicate, index = 0]() mutable {
            auto item = next();
            while (item && !Callback::Call(predicate, *item, index++)) item = next();
            return item;
        };
    });
}
inline auto Every(int count) {
    return Where([count = std::max(count, 1)](const auto&, int index) { return index % count == 0; });
}
template <class F>
auto Select(F selector) {
    return Lazily([selector](auto next) {
        return [next, selector]() mutable {
            using Result = decltype(std::invoke(selector, *next()));
            using Item = decltype(Pass<Result>(std::invoke(selector, *next())));
            auto item = next();
            return item ? Pass<Result>(std::invoke(selector, *item)) : Item();
        };
    });
}
// Of pointers, shared pointers or Refs, those to a T.
template <class T>
auto OfType() {
    return Lazily([](auto next) {
        return [next]() mutable {
            auto cast = [](const auto& item) {
                if constexpr (requires { std::dynamic_pointer_cast<T>(item); })
                    return std::dynamic_pointer_cast<T>(item);
                else
                    return dynamic_cast<T*>(&*item);
            };
            using Found = decltype(cast(*next()));
            while (auto item = next())
                if (*item)
                    if (Found found = cast(*item)) return std::optional(found);
            return std::optional<Found>();
        };
    });
}

// ---- eager operators ----

// A list gives itself, so bind the answer with `auto&` where that matters.
inline auto ToList() {
    return Operator{[]<class Source>(Source&& source) -> decltype(auto) {
        if constexpr (IsList<Source> && std::is_lvalue_reference_v<Source>) {
            return std::forward<Source>(source);
        } else {
            std::vector<ItemOf<Source>> list;
            auto next = Walk(source);
            while (auto item = next()) list.push_back(*item);
            return list;
        }
    }};
}
inline auto ToArray() { return ToList(); }
// `comparison` gives a number below, at or above 0. A list is sorted itself; equal items keep their order.
template <class C>
auto OrderBy(C comparison) {
    return Operator{[comparison]<class Source>(Source&& source) -> decltype(auto) {
        auto sort = [&](auto& list) {
            std::stable_sort(list.begin(), list.end(),
                             [&](const auto& a, const auto& b) { return comparison(a, b) < 0; });
        };
        if constexpr (std::is_lvalue_reference_v<Source> && std::ranges::random_access_range<Source>) {
            sort(source);
            return std::forward<Source>(source);
        } else {
            auto list = std::forward<Source>(source) | ToList();
            sort(list);
            return list;
        }
    }};
}
// A later item replaces the value of an earlier one with the same key.
template <class F>
auto ToDictionary(F pairSelector) {
    return Operator{[pairSelector](auto&& source) {
        auto next = Walk(source);
        using Pair = std::decay_t<decltype(pairSelector(*next()))>;
        OrderedMap<std::decay_t<typename Pair::first_type>, std::decay_t<typename Pair::second_type>> map;
        while (auto item = next()) {
            auto [key, value] = pairSelector(*item);
            map[key] = value;
        }
        return map;
    }};
}
template <class K, class V>
auto ToDictionary(K keySelector, V valueSelector) {
    return ToDictionary([keySelector, valueSelector](const auto& item) {
        return std::pair(std::invoke(keySelector, item), std::invoke(valueSelector, item));
    });
}

template <class A, class F>
auto Aggregate(A seed, F add) {
    return Operator{[seed, add](auto&& source) {
        A sum = seed;
        auto next = Walk(source);
        while (auto item = next()) sum = add(std::move(sum), *item);
        return sum;
    }};
}
template <class F>
auto ForEach(F body) {
    return Operator{[body](auto&& source) {
        auto next = Walk(source);
        while (auto item = next()) std::invoke(body, *item);
    }};
}
// Runs a lazy sequence for what its functions do.
inline auto ForEach() {
    return ForEach([](const auto&) {});
}
inline auto Count() {
    return Operator{[](auto&& source) {
        if constexpr (requires { source.size(); })
            return int(source.size());
        else
            return source | Aggregate(0, [](int count, const auto&) { return count + 1; });
    }};
}

inline auto Any() {
    return Operator{[](auto&& source) { return bool(Walk(source)()); }};
}
template <class P>
auto Any(P predicate) {
    return Operator{[predicate](auto&& source) { return source | Where(predicate) | Any(); }};
}

// The rest give a copy of the item, or a default one.
inline auto FirstOrDefault() {
    return Operator{[]<class Source>(Source&& source) {
        auto next = Walk(source);
        auto item = next();
        return item ? *item : ItemOf<Source>();
    }};
}
template <class P>
auto FirstOrDefault(P predicate) {
    return Operator{[predicate](auto&& source) { return source | Where(predicate) | FirstOrDefault(); }};
}
inline auto LastOrDefault() {
    return Operator{[]<class Source>(Source&& source) {
        return source | Aggregate(ItemOf<Source>(), [](auto, const auto& item) { return item; });
    }};
}
inline auto ElementAtOrDefault(int index) {
    return Operator{[index]<class Source>(Source&& source) {
        if constexpr (IsList<Source>)
            return index >= 0 && size_t(index) < source.size() ? source[size_t(index)] : ItemOf<Source>();
        else
            return source | FirstOrDefault([index](const auto&, int place) { return place == index; });
    }};
}
// Of several equal ones the first.
template <class C>
auto Max(C comparison) {
    return Operator{[comparison]<class Source>(Source&& source) {
        auto next = Walk(source);
        std::optional<ItemOf<Source>> best;
        while (auto item = next())
            if (!best || comparison(*item, *best) > 0) best = *item;
        return best ? *best : ItemOf<Source>();
    }};
}
template <class C>
auto Min(C comparison) {
    return Max([comparison](const auto& a, const auto& b) { return comparison(a, b) < 0 ? 1 : 0; });
}

// Whether both hold equal items. Pointers and optionals may hold no sequence at all, which equals only itself.
template <class A, class B, class E = std::equal_to<>>
bool SequenceEqual(const A& first, const B& second, E equal = {}) {
    if constexpr (requires {
                      *first;
                      *second;
                  }) {
        return first && second ? SequenceEqual(*first, *second, equal) : !first && !second;
    } else {
        auto nextA = Walk(first);
        auto nextB = Walk(second);
        while (true) {
            auto a = nextA();
            auto b = nextB();
            if (!a || !b) return !a && !b;
            if (!equal(*a, *b)) return false;
        }
    }
}

}  // namespace Query
