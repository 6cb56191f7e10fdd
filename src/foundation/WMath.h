#pragma once
#include <limits>
#include <type_traits>

#include "engine/core/Math.h"
#include "foundation/Engine.h"

// Lines, easing, approach and wrapping. What has no answer (a segment without length, a range without
// width) gives the nearest sensible value.
namespace WMath {

int Sign(float value);  // -1, 0 or 1

// ---- lines: each through two points ----

// Where they cross, as shares of the way from p1 to p2 and from p3 to p4. False when parallel.
bool LinesIntersect(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, float& u1, float& u2);
bool LineSegmentsIntersect(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, float& u1, float& u2);  // ends included
// How many edges the segment crosses; a corner counts for both. Points beyond the second replace it.
int LineSegmentBoxIntersect(Vector2 p1, Vector2 p2, const Rect& box, Vector2& intersection1, Vector2& intersection2);
bool GetLinesIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2& intersection);
Vector2 GetClosestPoint(Vector2 p1, Vector2 p2, Vector2 to);  // on the segment
Vector2 GetClosestPoint(const Rect& box, Vector2 to);

// ---- the nearest items of a list; those within `minDistance` do not count ----

template <class List, class F>
auto GetClosestTwo(Vector2 position, const List& list, F getPosition, float minDistance) {
    using Item = std::decay_t<decltype(*std::begin(list))>;
    struct {
        Item Closest{}, Second{};
    } found;
    float best = std::numeric_limits<float>::max(), secondBest = best;
    for (const Item& item : list) {
        Vector2 way = position - getPosition(item);
        float distance = glm::dot(way, way);
        if (!(distance > minDistance * minDistance)) continue;
        if (distance < best) {
            found.Second = found.Closest, found.Closest = item;
            secondBest = best, best = distance;
        } else if (distance < secondBest) {
            found.Second = item, secondBest = distance;
        }
    }
    return found;
}
template <class List, class F>
auto GetClosest(Vector2 position, const List& list, F getPosition, float minDistance = 0) {
    return GetClosestTwo(position, list, getPosition, minDistance).Closest;
}
template <class List, class F>
auto GetSecondClosest(Vector2 position, const List& list, F getPosition, float minDistance = 0) {
    return GetClosestTwo(position, list, getPosition, minDistance).Second;
}

// ---- approach ----

// At a constant speed. The first form changes the value; it is there once a step would have gone beyond.
bool LerpFloat(float* value, float wanted, float speed, float deltaTime);
float LerpFloat(float value, float wanted, float speed, float deltaTime);

// Speeds up, and brakes in time to stop at the target. True on arrival.
bool MoveToward(Vector2& point, Vector2 target, float& speed, float maxSpeed, float accel, float deccel,
                float deltaTime);
bool MoveToward(Vector3& point, Vector3 target, float& speed, float maxSpeed, float accel, float deccel,
                float deltaTime);
// Steers a velocity. True in the step that passes the target.
bool MoveToward(Vector2& point, Vector2 target, Vector2& speed, float maxSpeed, float accel, float deltaTime);

// ---- between values; a ratio outside of 0 to 1 goes on beyond them ----

template <class V>
V EaseInEaseOut(V start, V end, float ratio) {
    float r = 2 * ratio;
    V change = end - start;
    if (r < 1) return start + change / 2.f * r * r;
    return start + -change / 2.f * ((r - 1) * (r - 3) - 1);
}
inline Vector3 EaseInEaseOutXY(Vector3 start, Vector3 end, float ratio) {
    return Vector3(EaseInEaseOut(Vector2(start), Vector2(end), ratio), start.z);
}
float CosineInterpolation(float p1, float p2, float ratio);
// The last two run from p2 to p3.
template <class V>
V CubicInterpolation(V p1, V p2, V p3, V p4, float t) {
    V a0 = p4 - p3 - p1 + p2;
    V a1 = p1 - p2 - a0;
    V a2 = p3 - p1;
    return a0 * (t * t * t) + a1 * (t * t) + a2 * t + p2;
}
template <class V>
V HermiteInterpolation(V p1, V p2, V p3, V p4, float t, float tension, float bias) {
    float before = (1 + bias) * (1 - tension) / 2, after = (1 - bias) * (1 - tension) / 2;
    V m0 = (p2 - p1) * before + (p3 - p2) * after;
    V m1 = (p3 - p2) * before + (p4 - p3) * after;
    float t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * p2 + (t3 - 2 * t2 + t) * m0 + (t3 - t2) * m1 + (3 * t2 - 2 * t3) * p3;
}

// ---- around ----

float GetRandomSign();                 // -1 or 1, unseeded
float ClampWrapAngleRad(float angle);  // to -pi..pi
float ClampWrapAngleDeg(float angle);  // to -180..180

// Into [min, max).
int Wrap(int value, int min, int max);
float Wrap(float value, float min, float max);
inline int Wrap(int value, int maxValue) { return Wrap(value, 0, maxValue); }
inline float Wrap(float value, float maxValue) { return Wrap(value, 0.f, maxValue); }
int PositiveModulus(int value, int modulus);
float PositiveModulus(float value, float modulus);

}  // namespace WMath
