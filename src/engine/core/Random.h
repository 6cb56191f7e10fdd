#pragma once
#include <cstdint>
#include <span>
#include <utility>

#include "engine/core/Math.h"

namespace engine {

// A seed means the same draws on every compiler, for ever: patterns, difficulties, crates and
// replays depend on it.
class SeededRandom {
public:
    explicit SeededRandom(uint64_t seed);
    uint64_t NextBits();
    double Next();                         // in [0, 1)
    int Next(int end);                     // in [0, end); 0 when end is below 1
    int Next(int first, int end);          // in [first, end); first when the range is empty
    float Range(float first, float last);  // both ends possible

private:
    uint64_t _state[4];
};

// The shared source, not seeded (but for `--seed`).
class Random {
public:
    static int Range(int first, int end);  // end excluded; first when the range is empty
    static int RangeInclusive(int first, int last);
    static float Range(float first, float last);  // both ends possible
    static float Value() { return Range(0.f, 1.f); }
    static Vector2 InUnitCircle();
    static void Seed(uint64_t seed);
};

}  // namespace engine
