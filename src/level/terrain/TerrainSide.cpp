/*
 * Holds the geometry of terrain sides: which way a curve of each side runs, which simple side it
 * has at either end, and how its outline is closed. One table answers the questions about
 * direction, and normals are derived from it. ClosingPoints and the mirroring work on the side
 * itself. The table and the mirroring both rely on the numeric order of TerrainSide, so a change
 * to the enumeration has to be carried through here.
 */
#include "level/terrain/TerrainSide.h"

#include "engine/core/Registry.h"

ENUMERATION(TerrainSide, Left, Right, Top, Bottom, TopLeftOut, TopRightOut, BottomLeftOut, BottomRightOut, TopLeftIn,
            TopRightIn, BottomLeftIn, BottomRightIn)

namespace {
struct SideRule {
    Vector2 Way;  // from the first point to the last, roughly
    TerrainSide AtFirst, AtLast;
};

// None for a number that is no side.
const SideRule* RuleOf(TerrainSide side) {
    using enum TerrainSide;
    // Indexed by the number of the side, so the rows must keep the order of the enumeration. A
    // TopLeftOut curve, for example, runs left and down, beginning as Top and ending as Left.
    static const SideRule rules[] = {
        {{0, -1}, Left, Left},     // Left
        {{0, 1}, Right, Right},    // Right
        {{-1, 0}, Top, Top},       // Top
        {{1, 0}, Bottom, Bottom},  // Bottom
        {{-1, -1}, Top, Left},     // TopLeftOut
        {{-1, 1}, Right, Top},     // TopRightOut
        {{1, -1}, Left, Bottom},   // BottomLeftOut
        {{1, 1}, Bottom, Right},   // BottomRightOut
        {{-1, -1}, Left, Top},     // TopLeftIn
        {{-1, 1}, Top, Right},     // TopRightIn
        {{1, -1}, Bottom, Left},   // BottomLeftIn
        {{1, 1}, Right, Bottom},   // BottomRightIn
    };
    // The cast turns a negative number into a huge one, so this single comparison refuses both
    // ends of the range.
    return size_t(side) < std::size(rules) ? &rules[size_t(side)] : nullptr;
}
}  // namespace

TerrainSide SimpleSideAt(TerrainSide side, LineEnd end) {
    const SideRule* rule = RuleOf(side);
    if (!rule) return TerrainSide::Left;
    return end == LineEnd::First ? rule->AtFirst : rule->AtLast;
}

// Goes through the simple side to get a normal along an axis. TopLeftOut at its first end is Top,
// whose way (-1, 0) gives (0, -1), straight down; the corner's own way would give a slanted one. A
// number that is no side gives zero.
Vector2 NormalAt(TerrainSide side, LineEnd end) {
    if (!RuleOf(side)) return {0, 0};
    Vector2 way = RuleOf(SimpleSideAt(side, end))->Way;
    return {-way.y, way.x};
}

// Only the rough direction counts. A Bottom curve from (0, 0) to (-3, 1) gives -3 and runs against
// its side; a result of 0 does not count as against.
bool RunsAgainst(TerrainSide side, Vector2 first, Vector2 last) {
    const SideRule* rule = RuleOf(side);
    return rule && glm::dot(last - first, rule->Way) < 0;
}

// The points continue from the curve's last point and lead back to its first. For Bottom, a curve
// from (0, 0) to (10, 2) that stays within those bounds, with a filling of 5, gets (10, -5) and
// (0, -5).
std::vector<Vector2> ClosingPoints(TerrainSide side, const std::vector<Vector2>& curve, float fillingSize) {
    if (curve.empty()) return {};
    Vector2 first = curve.front(), last = curve.back();
    Vector2 min = first, max = first;
    for (Vector2 point : curve) {
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    float left = min.x - fillingSize, right = max.x + fillingSize;
    float bottom = min.y - fillingSize, top = max.y + fillingSize;

    switch (side) {
        using enum TerrainSide;
        case Left: return {{left, last.y}, {left, first.y}};
        case Right: return {{right, last.y}, {right, first.y}};
        case Top: return {{last.x, top}, {first.x, top}};
        case Bottom: return {{last.x, bottom}, {first.x, bottom}};
        case TopLeftOut: return {{left, last.y}, {left, top}, {first.x, top}};
        case TopRightOut: return {{min.x, last.y + fillingSize}, {right, last.y + fillingSize}, {right, first.y}};
        case BottomLeftOut: return {{max.x, bottom}, {left, bottom}, {left, first.y}};
        case BottomRightOut: return {{right, max.y}, {right, bottom}, {min.x, bottom}};
        // From here on the filling size plays no part. A curve from (10, 10) to (0, 0) within
        // those bounds gets (0, 0), (0, 10), (10, 10), so closing points can coincide with the
        // curve's ends.
        case TopLeftIn: return {{min.x, last.y}, {min.x, max.y}, {first.x, max.y}};
        case TopRightIn: return {{min.x, last.y}, {max.x, last.y}, {max.x, first.y}};
        case BottomLeftIn: return {{max.x, min.y}, min, {min.x, first.y}};
        case BottomRightIn: return {max, {max.x, min.y}, min};
    }
    return {};
}

// The sides stand in pairs of left and right, and the corners in fours: two above, two below.
TerrainSide MirroredLeftToRight(TerrainSide side) {
    if (side == TerrainSide::Top || side == TerrainSide::Bottom) return side;
    // Flipping the lowest bit swaps the partners of a pair: Left 0 and Right 1, or TopLeftOut 4
    // and TopRightOut 5. Top and Bottom are such a pair too, hence the exception above.
    return TerrainSide(int(side) ^ 1);
}

TerrainSide MirroredTopToBottom(TerrainSide side) {
    if (side == TerrainSide::Left || side == TerrainSide::Right) return side;
    if (side == TerrainSide::Top || side == TerrainSide::Bottom) return TerrainSide(int(side) ^ 1);
    // Flipping the second bit moves a corner between the upper and the lower pair of its four:
    // TopLeftOut 4 becomes BottomLeftOut 6.
    return TerrainSide(int(side) ^ 2);
}
