#pragma once
#include <vector>

#include "engine/core/Math.h"
#include "foundation/Engine.h"

// Cutting up outlines that run clockwise. Nothing here touches a scene object, so any thread may.
namespace Polygons {

using Outline = std::vector<Vector2>;

inline float Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }

// The turn at p2 is to the right, or none.
inline bool IsClockwiseSegmentsConvex(Vector2 p1, Vector2 p2, Vector2 p3) { return Cross(p2 - p1, p3 - p2) <= 0; }
bool IsClockwiseSegmentsConvex(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2 p5);

// Whether p3, p2, p1 is an ear: it does not turn left, and none of the points from before the start back to
// after the end lies inside it.
bool IsValidTriangle(int triangleStartIndex, int triangleEndIndex, const Outline& points, Vector2 p1, Vector2 p2,
                     Vector2 p3);

// Triangles that fill it, three corners each.
std::vector<Vector2> CutEars(Outline polygon);

struct ConvexPieces {
    std::vector<Outline> Pieces;
    bool IsBudgetExhausted = false;  // the rest was covered with triangles
};
// Few convex pieces, with level and upright cuts where it can.
ConvexPieces GenerateCollision(Outline shape, int budget = 99'999);

}  // namespace Polygons
