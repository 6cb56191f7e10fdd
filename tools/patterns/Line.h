#pragma once
#include <optional>

#include "Files.h"

inline Vector2 LeftOf(Vector2 direction) { return {-direction.y, direction.x}; }
inline float DegreesOf(Vector2 direction) { return glm::degrees(std::atan2(direction.y, direction.x)); }

// Points close together, and places between them by their distance from the first.
class Line {
public:
    Line() = default;
    explicit Line(std::vector<Vector2> points);

    // A smooth curve through points. It overshoots none of them: it is level on a summit, and straight between two
    // of one height. An open one begins and ends level; a closed one ends on its first point.
    // `marks` gets the distances at which it passes them.
    static Line Through(std::vector<Vector2> points, bool isClosed, std::vector<float>* marks = nullptr);

    const std::vector<Vector2>& Points() const { return _points; }
    float Length() const { return _distances.back(); }
    Vector2 At(float distance) const;  // goes straight on beyond the ends
    Vector2 Direction(float distance) const;
    Vector2 Normal(float distance) const { return LeftOf(Direction(distance)); }
    float RadiusAt(float distance) const;               // of its bend; infinite where it is straight
    std::vector<float> EvenSteps(float longest) const;  // distances, both ends included
    Line Reversed() const;

    // The distance along the line at which a ray meets it first.
    std::optional<float> Hit(Vector2 from, Vector2 direction) const;
    float DistanceTo(Vector2 point) const;
    std::optional<Vector2> Crossing(const Line& other) const;  // also of a line with itself
    bool IsClockwise() const;

private:
    std::vector<Vector2> _points;
    std::vector<float> _distances;
};

// A number that changes smoothly along a way: pairs of distance and value, the distances rising.
float Eased(const std::vector<Vector2>& values, float distance);
