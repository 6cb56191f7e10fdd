/*
 * Turns a loop of corner points into convex pieces of at most eight corners. Tidy drops needless
 * points and makes the order counter-clockwise; ConvexParts relies on that order, because its
 * tests take a left turn as convex. A convex outline is cut into fans, any other into ears, which
 * Join merges into larger pieces again.
 */
#include "engine/physics/world/Outline.h"

#include "engine/core/Recycled.h"
#include "engine/physics/world/Units.h"

namespace engine {

namespace {

// The library refuses chains with points closer than 0.16 units.
constexpr float ClosestPoints = 0.2f;
constexpr float StraightWithin = 0.002f;  // a point so near to the line between its neighbours is not needed
constexpr float SmallestArea = 0.01f;

float Turn(Vector2 a, Vector2 b, Vector2 c) { return Cross(b - a, c - b); }

bool IsNeeded(Vector2 before, Vector2 point, Vector2 after) {
    Vector2 way = after - before;
    float length = glm::length(way);
    // Between two that coincide it is the end of a spike without width.
    return length >= ClosestPoints && std::abs(Cross(way, point - before)) > StraightWithin * length;
}

bool IsInside(Vector2 p, Vector2 a, Vector2 b, Vector2 c) {
    return Cross(b - a, p - a) >= 0 && Cross(c - b, p - b) >= 0 && Cross(a - c, p - c) >= 0;
}

using Indices = std::pmr::vector<int>;

// A corner is an ear when it turns left and no other remaining point lies in its triangle. Points
// at the same place as one of its corners do not count, or an outline that touches itself there
// would block the ear.
bool IsEar(std::span<const Vector2> points, const Indices& left, size_t i) {
    size_t n = left.size();
    int before = left[(i + n - 1) % n], at = left[i], after = left[(i + 1) % n];
    Vector2 a = points[before], b = points[at], c = points[after];
    if (Turn(a, b, c) <= 0) return false;
    for (int other : left) {
        if (other == before || other == at || other == after) continue;
        Vector2 p = points[other];
        if (p != a && p != b && p != c && IsInside(p, a, b, c)) return false;
    }
    return true;
}

// Joins a triangle to a part that shares an edge with it, when the whole stays convex.
bool Join(std::span<const Vector2> points, Indices& part, const std::array<int, 3>& triangle) {
    if (part.size() == 8) return false;
    size_t n = part.size();
    for (size_t i = 0; i < n; ++i) {
        int from = part[i], to = part[(i + 1) % n];
        for (int k = 0; k < 3; ++k) {
            // Both run counter-clockwise, so a shared edge has opposite directions in them. Part
            // 0, 1, 2 and triangle 0, 2, 3 share the edge from 2 to 0; the tip 3 goes in between
            // and gives 0, 1, 2, 3.
            if (triangle[k] != to || triangle[(k + 1) % 3] != from) continue;
            int tip = triangle[(k + 2) % 3];
            Vector2 before = points[part[(i + n - 1) % n]], after = points[part[(i + 2) % n]];
            // The angles grow only at the two ends of the shared edge, so these are the only
            // corners that could turn inward.
            if (Turn(before, points[from], points[tip]) < 0 || Turn(points[tip], points[to], after) < 0) return false;
            part.insert(part.begin() + ptrdiff_t(i) + 1, tip);
            return true;
        }
    }
    return false;
}

bool IsConvex(std::span<const Vector2> points) {
    for (size_t i = 0, n = points.size(); i < n; ++i)
        if (Turn(points[i], points[(i + 1) % n], points[(i + 2) % n]) < 0) return false;
    return true;
}

void Add(std::pmr::vector<ConvexPart>& parts, std::span<const Vector2> points, const Indices& indices) {
    ConvexPart part;
    for (int index : indices) part.Corners[size_t(part.Count++)] = points[index];
    if (SignedArea({part.Corners.data(), size_t(part.Count)}) >= SmallestArea) parts.push_back(part);
}

}  // namespace

float SignedArea(std::span<const Vector2> outline) {
    float doubled = 0;
    for (size_t i = 1; i + 1 < outline.size(); ++i)
        doubled += Cross(outline[i] - outline[0], outline[i + 1] - outline[0]);
    return doubled / 2;
}

void Tidy(std::vector<Vector2>& points) {
    size_t distinct = 0;
    for (Vector2 point : points)
        if (distinct == 0 || glm::distance(points[distinct - 1], point) >= ClosestPoints) points[distinct++] = point;
    points.resize(distinct);
    while (points.size() > 1 && glm::distance(points.back(), points.front()) < ClosestPoints) points.pop_back();

    // Leaving one out may make its neighbours needless, so go round until nothing changes.
    for (size_t i = 0, kept = 0; points.size() >= 3 && kept < points.size();) {
        size_t n = points.size();
        i %= n;
        if (IsNeeded(points[(i + n - 1) % n], points[i], points[(i + 1) % n])) {
            ++i, ++kept;
        } else {
            points.erase(points.begin() + ptrdiff_t(i));
            // With 5 points and i at 2, i becomes 5, which is 1 modulo the 4 that are left: the
            // neighbour before is tested again.
            i += n - 2;  // one back
            kept = 0;
        }
    }
    if (points.size() < 3 || std::abs(SignedArea(points)) < SmallestArea) return points.clear();
    if (SignedArea(points) < 0) std::reverse(points.begin(), points.end());
}

std::pmr::vector<ConvexPart> ConvexParts(std::span<const Vector2> outline) {
    std::pmr::vector<ConvexPart> parts(&RecycledMemory());
    if (outline.size() < 3) return parts;
    if (IsConvex(outline)) {
        // A fan holds corner 0 and up to seven more, and shares its last corner with the next fan.
        // Ten corners give 0 to 7, then 0, 7, 8, 9.
        for (int i = 1; i + 1 < int(outline.size()); i += 6) {
            Indices fan(1, 0, &RecycledMemory());
            for (int k = i; k < std::min(i + 7, int(outline.size())); ++k) fan.push_back(k);
            Add(parts, outline, fan);
        }
        return parts;
    }
    // Cut off ears; where an outline crosses itself and has none, any corner goes.
    Indices left(outline.size(), &RecycledMemory());
    for (size_t i = 0; i < left.size(); ++i) left[i] = int(i);
    std::pmr::vector<Indices> joined(&RecycledMemory());
    while (left.size() >= 3) {
        size_t n = left.size(), ear = 0;
        while (ear < n && !IsEar(outline, left, ear)) ++ear;
        bool isEar = ear < n;
        if (!isEar) ear = 0;
        std::array<int, 3> triangle{left[(ear + n - 1) % n], left[ear], left[(ear + 1) % n]};
        left.erase(left.begin() + ptrdiff_t(ear));
        // Without an ear the corner leaves no triangle behind, but the list has still shrunk, so
        // the loop ends.
        if (!isEar) continue;
        bool isJoined = false;
        for (size_t i = joined.size(); i-- > 0 && !isJoined;) isJoined = Join(outline, joined[i], triangle);
        if (!isJoined) joined.emplace_back(triangle.begin(), triangle.end());
    }
    // Areas are judged only here, so a thin triangle that has joined a larger piece is kept with
    // it.
    for (const Indices& part : joined) Add(parts, outline, part);
    return parts;
}

}  // namespace engine
