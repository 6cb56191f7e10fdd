/*
 * Draws random numbers with xoshiro256**, whose state SplitMix fills from one seed. The Random
 * functions go through one shared generator, seeded from the system's random device on first use;
 * Seed replaces its whole state.
 */
#include "engine/core/Random.h"

#include <random>

namespace engine {

namespace {
uint64_t SplitMix(uint64_t& x) {
    x += 0x9e3779b97f4a7c15;
    uint64_t z = x;
    z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9;
    z = (z ^ (z >> 27)) * 0x94d049bb133111eb;
    return z ^ (z >> 31);
}
uint64_t RotateLeft(uint64_t x, int by) { return (x << by) | (x >> (64 - by)); }

SeededRandom& Shared() {
    static SeededRandom source(std::random_device{}() | uint64_t(std::random_device{}()) << 32);
    return source;
}
}  // namespace

SeededRandom::SeededRandom(uint64_t seed) {
    // SplitMix moves `seed` on at each call, so the four parts differ and cannot all be zero, a
    // state the generator would never leave.
    for (uint64_t& part : _state) part = SplitMix(seed);
}

// xoshiro256**
uint64_t SeededRandom::NextBits() {
    uint64_t result = RotateLeft(_state[1] * 5, 7) * 9;
    uint64_t t = _state[1] << 17;
    _state[2] ^= _state[0];
    _state[3] ^= _state[1];
    _state[1] ^= _state[2];
    _state[0] ^= _state[3];
    _state[2] ^= t;
    _state[3] = RotateLeft(_state[3], 45);
    return result;
}

double SeededRandom::Next() { return double(NextBits() >> 11) * 0x1.0p-53; }
int SeededRandom::Next(int end) { return end < 1 ? 0 : int(Next() * end); }
int SeededRandom::Next(int first, int end) {
    // Widened to 64 bits, as from -2000000000 to 2000000000 the width overflows an int.
    return end <= first ? first : int(first + int64_t(Next() * double(int64_t(end) - first)));
}
float SeededRandom::Range(float first, float last) {
    // Dividing by 2^53 - 1 lets the highest draw give exactly 1, so `last` can come up.
    double share = double(NextBits() >> 11) / double((uint64_t(1) << 53) - 1);
    return float(first + (double(last) - first) * share);
}

int Random::Range(int first, int end) { return Shared().Next(first, end); }
int Random::RangeInclusive(int first, int last) {
    return last <= first ? first : int(first + int64_t(Shared().Next() * double(int64_t(last) - first + 1)));
}
float Random::Range(float first, float last) { return Shared().Range(first, last); }
Vector2 Random::InUnitCircle() {
    // The root spreads points evenly over the area: a draw of 0.25 gives radius 0.5, which
    // encloses a quarter of the circle.
    float angle = Range(0.f, 2 * Pi), radius = std::sqrt(Value());
    return {std::cos(angle) * radius, std::sin(angle) * radius};
}
void Random::Seed(uint64_t seed) { Shared() = SeededRandom(seed); }

}  // namespace engine
