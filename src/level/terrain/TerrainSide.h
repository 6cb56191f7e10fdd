#pragma once
#include <vector>

#include "engine/core/Math.h"
#include "foundation/Engine.h"

// Where the solid of an open curve lies. With the closing points its outline runs clockwise: walking along the
// curve, the solid is on the right. The "In" corners stay within the curve's bounds.
enum class TerrainSide {
    Left,
    Right,
    Top,
    Bottom,
    TopLeftOut,
    TopRightOut,
    BottomLeftOut,
    BottomRightOut,
    TopLeftIn,
    TopRightIn,
    BottomLeftIn,
    BottomRightIn,
};
enum class LineEnd { First, Last };

TerrainSide SimpleSideAt(TerrainSide side, LineEnd end);  // one of the first four
Vector2 NormalAt(TerrainSide side, LineEnd end);          // away from the solid
bool RunsAgainst(TerrainSide side, Vector2 first, Vector2 last);
std::vector<Vector2> ClosingPoints(TerrainSide side, const std::vector<Vector2>& curve, float fillingSize);

TerrainSide MirroredLeftToRight(TerrainSide side);
TerrainSide MirroredTopToBottom(TerrainSide side);
