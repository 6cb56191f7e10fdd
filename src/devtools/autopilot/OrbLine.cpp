/*
 * Joins the flight lines of the current pattern and its linked neighbours into one chain of
 * points, and finds places along it.
 */
#include "devtools/autopilot/OrbLine.h"

#include "level/patterns/Pattern.h"

void OrbLine::Follow(Pattern& current) {
    if (_current == &current) return;
    _current = &current;
    _points.clear();
    if (current.LinkedEntryPattern) Append(*current.LinkedEntryPattern);
    Append(current);
    if (!current.LinkedExitPatterns.empty() && current.LinkedExitPatterns.front())
        Append(*current.LinkedExitPatterns.front());
}

void OrbLine::Append(Pattern& pattern) {
    constexpr float Spacing = 20;
    for (Vector2 point : pattern.FlightLine()) {
        Vector2 from = _points.empty() ? point : _points.back();
        // A gap of 70 gets 3 steps of about 23. At least one step means that the first point, at
        // distance 0 from itself, is added too.
        int steps = std::max(int(glm::distance(from, point) / Spacing), 1);
        for (int i = 1; i <= steps; ++i) _points.push_back(glm::mix(from, point, float(i) / float(steps)));
    }
}

Vector2 OrbLine::PointAhead(Vector2 ball, float distance) const {
    size_t index = size_t(Pattern::FindClosestIndex(_points, ball));
    // Stops at the first point that covers the distance. What is left at the end of the line is
    // added straight along x. Follow must have supplied at least one point.
    for (; distance > 0 && index + 1 < _points.size(); ++index)
        distance -= glm::distance(_points[index], _points[index + 1]);
    return _points[index] + Vector2(std::max(distance, 0.f), 0);
}
