#pragma once
#include <cmath>
#include <cstdint>
#include <numbers>

#include <glm/glm.hpp>

// The engine's plain values: vectors, colours, rectangles.
namespace engine {

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Matrix = glm::mat4;

constexpr float Pi = 3.1415927f;
constexpr float DegreesToRadians = 0.017453292f;
constexpr float RadiansToDegrees = 57.29578f;

// Red, green, blue and alpha from 0 to 1, not multiplied by alpha.
struct Color {
    float R = 1, G = 1, B = 1, A = 1;

    bool operator==(const Color&) const = default;
    Color operator*(const Color& c) const { return {R * c.R, G * c.G, B * c.B, A * c.A}; }
    Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }

    static constexpr Color FromHex(uint32_t rrggbbaa) {
        return {(rrggbbaa >> 24 & 255) / 255.f, (rrggbbaa >> 16 & 255) / 255.f, (rrggbbaa >> 8 & 255) / 255.f,
                (rrggbbaa & 255) / 255.f};
    }
};
constexpr Color White{1, 1, 1, 1};
constexpr Color Black{0, 0, 0, 1};
constexpr Color Clear{0, 0, 0, 0};

// An upright rectangle, given by its lowest corner and its size.
struct Rect {
    Vector2 Min{0, 0};
    Vector2 Size{0, 0};

    Vector2 Max() const { return Min + Size; }
    Vector2 Center() const { return Min + Size * 0.5f; }
    float Width() const { return Size.x; }
    float Height() const { return Size.y; }
    bool Contains(Vector2 p) const {
        return p.x >= Min.x && p.y >= Min.y && p.x < Min.x + Size.x && p.y < Min.y + Size.y;
    }
    bool Overlaps(const Rect& r) const {
        return Min.x < r.Max().x && r.Min.x < Max().x && Min.y < r.Max().y && r.Min.y < Max().y;
    }
    bool operator==(const Rect&) const = default;
};

// Points closer than 0.00001 units count as the same.
inline bool Same(Vector2 a, Vector2 b) {
    Vector2 d = a - b;
    return d.x * d.x + d.y * d.y < 1e-10f;
}

// A vector too short to have a direction gives zero.
inline Vector2 Normalized(Vector2 v) {
    float length = std::sqrt(v.x * v.x + v.y * v.y);
    return length > 1e-5f ? v / length : Vector2(0, 0);
}

inline Vector2 Rotated(Vector2 v, float degrees) {
    float c = std::cos(degrees * DegreesToRadians), s = std::sin(degrees * DegreesToRadians);
    return {v.x * c - v.y * s, v.x * s + v.y * c};
}

// The shortest turn, in degrees from -180 to 180, that brings one vector onto the other.
inline float SignedAngle(Vector2 from, Vector2 to) {
    return std::atan2(from.x * to.y - from.y * to.x, from.x * to.x + from.y * to.y) * RadiansToDegrees;
}

// From one angle towards another by a share from 0 to 1, the short way round.
inline float BlendedAngle(float from, float to, float share) {
    return from + std::remainder(to - from, 360.f) * std::fmin(std::fmax(share, 0.f), 1.f);
}

}  // namespace engine
