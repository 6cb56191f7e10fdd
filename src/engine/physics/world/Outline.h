#pragma once
#include <array>
#include <memory_resource>
#include <span>
#include <vector>

#include "engine/core/Math.h"

// Simple polygons as lists of points, for the shapes of colliders.
namespace engine {

// A piece that the physics library takes: convex, counter-clockwise, at most 8 corners.
struct ConvexPart {
    std::array<Vector2, 8> Corners;
    int Count = 0;
};

// Half the cross product around the outline; positive when it runs counter-clockwise.
float SignedArea(std::span<const Vector2> outline);
// Leaves it counter-clockwise, without repeated points and points on a straight line; empty when no area is left.
void Tidy(std::vector<Vector2>& outline);
// Covers a tidied outline; slivers are left out.
std::pmr::vector<ConvexPart> ConvexParts(std::span<const Vector2> outline);

}  // namespace engine
