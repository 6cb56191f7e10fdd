/*
 * Finds where lines, segments and boxes meet, steps values and points toward a target, and wraps
 * numbers into a range. No state is kept between calls: the caller owns the value, point and
 * speed, and passes them in again for each step. The segment and box tests build on
 * LinesIntersect, and both braking forms of MoveToward share Approach.
 */
#include "foundation/WMath.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Random.h"

namespace {
constexpr float Parallel = 1e-11f;

// Unlike WMath::Sign, 0 counts as positive.
float SignOf(float value) { return value < 0 ? -1.f : 1.f; }
// NaN fails the comparison and gives 0. GetClosestPoint relies on that when both ends of its
// segment coincide: 0 / 0 becomes 0 and the answer is p1.
float Clamp01(float value) { return value > 0 ? std::min(value, 1.f) : 0; }
// A zero vector stays zero instead of turning into NaN, so a point already on its target gets no
// push.
template <class V>
V Unit(V v) {
    float length = glm::length(v);
    return length > 0 ? v / length : V(0);
}
}  // namespace

int WMath::Sign(float value) { return (value > 0) - (value < 0); }

// ---- lines ----

bool WMath::LinesIntersect(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, float& u1, float& u2) {
    u1 = u2 = 0;
    float den = (p4.y - p3.y) * (p2.x - p1.x) - (p4.x - p3.x) * (p2.y - p1.y);
    // Negated so that a NaN denominator is rejected too. Lines lying on each other count as
    // parallel, so overlapping segments do not meet either.
    if (!(std::abs(den) > Parallel)) return false;
    u1 = ((p4.x - p3.x) * (p1.y - p3.y) - (p4.y - p3.y) * (p1.x - p3.x)) / den;
    u2 = ((p1.y - p3.y) * (p2.x - p1.x) - (p1.x - p3.x) * (p2.y - p1.y)) / den;
    return true;
}

bool WMath::LineSegmentsIntersect(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, float& u1, float& u2) {
    return LinesIntersect(p1, p2, p3, p4, u1, u2) && u1 >= 0 && u1 <= 1 && u2 >= 0 && u2 <= 1;
}

int WMath::LineSegmentBoxIntersect(Vector2 p1, Vector2 p2, const Rect& box, Vector2& intersection1,
                                   Vector2& intersection2) {
    intersection1 = intersection2 = {0, 0};
    Vector2 min = box.Min, max = box.Max();
    // Listed around the box, so corners i and i + 1 span an edge. Points are found in this edge
    // order, not by their distance from p1.
    Vector2 corners[] = {min, {min.x, max.y}, max, {max.x, min.y}};
    int count = 0;
    for (int i = 0; i < 4; ++i) {
        float u1, u2;
        if (!LineSegmentsIntersect(p1, p2, corners[i], corners[(i + 1) % 4], u1, u2)) continue;
        (count == 0 ? intersection1 : intersection2) = p1 + (p2 - p1) * u1;
        ++count;
    }
    return count;
}

bool WMath::GetLinesIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2& intersection) {
    float u1, u2;
    bool meet = LinesIntersect(p1, p2, p3, p4, u1, u2);
    intersection = meet ? p1 + (p2 - p1) * u1 : Vector2(0, 0);
    return meet;
}

Vector2 WMath::GetClosestPoint(Vector2 p1, Vector2 p2, Vector2 to) {
    Vector2 way = p2 - p1;
    return way * Clamp01(glm::dot(way, to - p1) / glm::dot(way, way)) + p1;
}

Vector2 WMath::GetClosestPoint(const Rect& box, Vector2 to) { return glm::min(glm::max(to, box.Min), box.Max()); }

// ---- approach ----

bool WMath::LerpFloat(float* value, float wanted, float speed, float deltaTime) {
    float step = std::abs(speed) * deltaTime, remaining = std::abs(wanted - *value);
    *value += std::min(step, remaining) * SignOf(wanted - *value);
    // Landing exactly is not reported yet: from 0 to 10 in steps of 5, the second call reaches 10
    // and the third returns true.
    return step > remaining;
}

float WMath::LerpFloat(float value, float wanted, float speed, float deltaTime) {
    return LerpFloat(&value, wanted, speed, deltaTime) ? wanted : value;
}

namespace {
template <class V>
bool Approach(V& point, V target, float& speed, float maxSpeed, float accel, float deccel, float deltaTime) {
    V way = target - point;
    float distance = glm::length(way), cap = maxSpeed;
    bool canBrake = deccel > 0;  // otherwise it stops dead
    // Stopping from speed v takes v * v / (2 * deccel): at speed 10 and deccel 5 that is 10 units.
    // The cap below is the same formula solved for the speed, so 10 units before the target at
    // most 10 is allowed.
    if (canBrake && speed * (speed / deccel) * 0.5f > distance) {
        speed -= deccel * deltaTime;
    } else {
        speed += accel * deltaTime;
        if (canBrake) cap = std::min(cap, std::sqrt(2 * distance / deccel) * deccel);
    }
    speed = std::max(std::min(speed, cap), 0.f);
    if (speed * deltaTime >= distance) {
        speed = 0, point = target;
        return true;
    }
    point += Unit(way) * (speed * deltaTime);
    return false;
}
}  // namespace

bool WMath::MoveToward(Vector2& point, Vector2 target, float& speed, float maxSpeed, float accel, float deccel,
                       float deltaTime) {
    return Approach(point, target, speed, maxSpeed, accel, deccel, deltaTime);
}
bool WMath::MoveToward(Vector3& point, Vector3 target, float& speed, float maxSpeed, float accel, float deccel,
                       float deltaTime) {
    return Approach(point, target, speed, maxSpeed, accel, deccel, deltaTime);
}

bool WMath::MoveToward(Vector2& point, Vector2 target, Vector2& speed, float maxSpeed, float accel, float deltaTime) {
    Vector2 direction = Unit(target - point);
    speed += direction * accel * deltaTime;
    if (glm::length(speed) > maxSpeed) speed = Unit(speed) * maxSpeed;
    point += speed * deltaTime;
    // The sign flips when the target changes from ahead to behind. Landing exactly on it gives a
    // zero direction, which counts as positive, so the passing is noticed one step later.
    return SignOf(glm::dot(speed, direction)) != SignOf(glm::dot(speed, Unit(target - point)));
}

float WMath::CosineInterpolation(float p1, float p2, float ratio) {
    float r = (1 - std::cos(ratio * Pi)) * 0.5f;
    return r * p2 + (1 - r) * p1;
}

// ---- around ----

float WMath::GetRandomSign() { return Random::Range(0, 2) == 1 ? 1.f : -1.f; }

namespace {
float WrapAngle(float angle, float half) {
    // fmod keeps the sign of the angle, so both sides need a correction: 270 degrees becomes -90,
    // and -270 becomes 90.
    float a = std::fmod(angle, 2 * half);
    if (a < -half) a += 2 * half;
    return a > half ? a - 2 * half : a;
}
}  // namespace
float WMath::ClampWrapAngleRad(float angle) { return WrapAngle(angle, Pi); }
float WMath::ClampWrapAngleDeg(float angle) { return WrapAngle(angle, 180); }

int WMath::Wrap(int value, int min, int max) {
    // In 64 bits, because max - min and value - min can exceed an int.
    int64_t range = int64_t(max) - min;
    if (range == 0) return min;
    int64_t rest = (int64_t(value) - min) % range;
    // A negative rest counts back from max: -1 in 0 to 5 gives 4.
    if (rest < 0) return int(max + rest);
    return int(rest >= range ? min + rest - range : min + rest);
}

float WMath::Wrap(float value, float min, float max) {
    float range = max - min;
    if (range == 0) return min;
    float wrapped = std::fmod(value - min, range) + min;
    if (wrapped < min) return wrapped + range;
    return wrapped >= max ? wrapped - range : wrapped;
}

int WMath::PositiveModulus(int value, int modulus) {
    if (modulus == 0) return 0;
    int64_t m = modulus;
    // The first remainder may be negative, and adding m lifts it: -1 with modulus 5 gives 4. The
    // second one undoes the addition where it was not needed.
    return int((value % m + m) % m);
}

float WMath::PositiveModulus(float value, float modulus) {
    return modulus == 0 ? 0 : std::fmod(std::fmod(value, modulus) + modulus, modulus);
}
