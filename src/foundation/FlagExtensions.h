#pragma once
#include <bit>
#include <cstdint>
#include <type_traits>

// Sets of flags: bits of an integer mask, or values of an enumeration that combine. The number of a
// bit wraps around at the width of its set: bit 32 of a mask is its bit 0.

template <class E>
concept Enumeration = std::is_enum_v<E>;
template <Enumeration E>
constexpr uint64_t BitsOf(E value) {
    return uint64_t(int64_t(value));
}

constexpr bool HasOneFlag(int mask, int bit) { return uint32_t(mask) >> (bit & 31) & 1; }
template <Enumeration E>
constexpr bool HasOneFlag(E self, int bit) {
    return BitsOf(self) >> (bit & 63) & 1;
}
template <Enumeration E>
constexpr bool HasOneFlag(E self, std::type_identity_t<E> flags) {
    return (BitsOf(self) & BitsOf(flags)) != 0;
}

template <Enumeration E>
constexpr bool HasAllFlag(E self, int bit) {
    return HasOneFlag(self, bit);
}
template <Enumeration E>
constexpr bool HasAllFlag(E self, std::type_identity_t<E> flags) {
    return (BitsOf(self) & BitsOf(flags)) == BitsOf(flags);
}

// Some of the first `enumCount` flags are set. (A value with every bit but those set has none.)
template <Enumeration E>
constexpr bool HasOneBitSet(E self, int enumCount) {
    int32_t noneOfThem = int32_t(~uint32_t(0) << (enumCount & 31));
    return int64_t(self) != 0 && int64_t(self) != noneOfThem;
}

template <Enumeration E>
constexpr E Minus(E self, std::type_identity_t<E> remove) {
    return E(int64_t(BitsOf(self) & ~BitsOf(remove)));
}

// The number of the highest bit set; -1 for 0 and for negative values.
template <Enumeration E>
constexpr int LastFlaggedIndex(E self) {
    return int64_t(self) <= 0 ? -1 : 63 - std::countl_zero(BitsOf(self));
}

// Lets the values of an enumeration be combined. Stands after it, in the same namespace.
#define FLAGS(Enum)                                                                    \
    constexpr Enum operator|(Enum a, Enum b) { return Enum(int64_t(a) | int64_t(b)); } \
    constexpr Enum operator&(Enum a, Enum b) { return Enum(int64_t(a) & int64_t(b)); } \
    constexpr Enum operator~(Enum a) { return Enum(~int64_t(a)); }                     \
    constexpr Enum& operator|=(Enum& a, Enum b) { return a = a | b; }                  \
    constexpr Enum& operator&=(Enum& a, Enum b) { return a = a & b; }
