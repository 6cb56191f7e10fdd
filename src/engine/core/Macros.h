#pragma once

// FOR_EACH(macro, context, a, b, c) gives macro(context, a) macro(context, b) macro(context, c),
// for up to some 300 arguments.
#define ENGINE_PARENS ()
#define ENGINE_EXPAND(...) ENGINE_EXPAND4(ENGINE_EXPAND4(ENGINE_EXPAND4(ENGINE_EXPAND4(__VA_ARGS__))))
#define ENGINE_EXPAND4(...) ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(__VA_ARGS__))))
#define ENGINE_EXPAND3(...) ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(__VA_ARGS__))))
#define ENGINE_EXPAND2(...) ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(__VA_ARGS__))))
#define ENGINE_EXPAND1(...) __VA_ARGS__
#define FOR_EACH(macro, context, ...) __VA_OPT__(ENGINE_EXPAND(ENGINE_FOR_EACH_STEP(macro, context, __VA_ARGS__)))
#define ENGINE_FOR_EACH_STEP(macro, context, first, ...) \
    macro(context, first) __VA_OPT__(ENGINE_FOR_EACH_AGAIN ENGINE_PARENS(macro, context, __VA_ARGS__))
#define ENGINE_FOR_EACH_AGAIN() ENGINE_FOR_EACH_STEP

// ENGINE_IS_PARENS(x) is 1 when x stands in parentheses; used for (Field, Marks...).
#define ENGINE_CONCAT(a, b) ENGINE_CONCAT_(a, b)
#define ENGINE_CONCAT_(a, b) a##b
#define ENGINE_UNIQUE(name) ENGINE_CONCAT(name##_, __COUNTER__)
#define ENGINE_SECOND(a, b, ...) b
#define ENGINE_IS_PARENS(x) ENGINE_IS_PARENS_(ENGINE_PROBE x, 0)
#define ENGINE_IS_PARENS_(...) ENGINE_SECOND(__VA_ARGS__)
#define ENGINE_STRIP(...) __VA_ARGS__
#define ENGINE_PROBE(...) ~, 1
