/*
 * Builds simple ground from the curve's nodes and their tables of points. Generate samples the
 * curve once and passes the same list to three builders, so the top strip, the fill and the
 * colliders follow one line. Old colliders are destroyed first. With fewer than two nodes the list
 * is empty and no quads or colliders come of it.
 */
#include "level/terrain/Floor.h"

#include "foundation/Helper.h"
#include "level/terrain/MeshData.h"

COMPONENT(Floor, Component, Curve, MeshFilterTop, MeshFilterFill, CollidersParent, Generate)

namespace {
constexpr size_t SplitCapacity = 20;  // points of one collider, its two bottom corners included
constexpr float BottomMargin = 10;
constexpr float StripBelow = -0.64f, StripAbove = 0.36f;
constexpr float TopAspect = 2.2727273f;      // way for one tile
constexpr float TopTileWidth = 0.33333334f;  // of the texture; its first two tiles are used
constexpr float FillAspect = 1.8536586f;     // way for one repeat
constexpr float FillTextureHeight = 3;
constexpr float FillSmoothing = 50;  // points in the running average of the bottom edge
}  // namespace

void Floor::Generate() {
    // Emptying the list also restarts the numbering of the new colliders, whose names come from
    // its size.
    for (PolygonCollider* collider : std::exchange(_colliders, {}))
        if (collider) Destroy(&collider->Node());
    std::vector<Vector2> points = SampleCurve();
    GenerateTop(points);
    GenerateFill(points);
    GenerateColliders(points);
    Log::Info("Generated");
}

std::vector<Vector2> Floor::SampleCurve() const {
    const auto& nodes = Curve->Nodes();
    std::vector<Vector2> points;
    for (size_t i = 1; i < nodes.size(); ++i) {
        const std::vector<Vector2>& table = nodes[i - 1]->LUT;
        if (i == 1) points.push_back(nodes[0]->LocalPosition);
        // The node that begins this stretch is already in the list, so the table's first entry is
        // passed over.
        if (!table.empty()) points.insert(points.end(), table.begin() + 1, table.end());
        points.push_back(nodes[i]->LocalPosition);
    }
    return points;
}

void Floor::GenerateTop(const std::vector<Vector2>& points) {
    const Vector2 below(0, StripBelow), above(0, StripAbove);
    MeshData top;
    float tile = float(Random::Range(0, 2));
    float u = 0;
    for (size_t i = 1; i < points.size(); ++i) {
        Vector2 a = points[i - 1], b = points[i];
        // A tile ends at a point, not between two: at U 0.8 a way of 1 would lead to 1.24, is cut
        // to 1, and the next quad starts a newly drawn tile at 0.
        float uEnd = std::min(u + glm::distance(a, b) / TopAspect, 1.f);
        float left = (tile + u) * TopTileWidth, right = (tile + uEnd) * TopTileWidth;
        top.AddQuad({a + below, a + above, b + above, b + below}, {{{left, 0}, {left, 1}, {right, 1}, {right, 0}}});
        u = uEnd < 1 ? uEnd : 0;
        if (uEnd >= 1) tile = float(Random::Range(0, 2));
    }
    top.TrimBuffers();
    top.SetMeshFilter(*MeshFilterTop);
}

void Floor::GenerateFill(const std::vector<Vector2>& points) {
    MeshData fill;
    float u = 0, count = 0, bottom = 0;
    for (size_t i = 1; i < points.size(); ++i) {
        Vector2 a = points[i - 1], b = points[i];
        float lastBottom = count > 0 ? bottom : b.y - BottomMargin;
        // Heights of 0 and then 3 give bottoms of -10 and (-10 - 7) / 2 = -8.5, so the lower edge
        // follows the curve smoothly. The capped count keeps later points from losing all weight.
        bottom = (bottom * count + b.y - BottomMargin) / (count + 1);
        count = std::min(count + 1, FillSmoothing);
        float uEnd = u + glm::distance(a, b) / FillAspect;
        fill.AddQuad({{{a.x, lastBottom}, a, b, {b.x, bottom}}},
                     {{{u, 0}, {u, FillTextureHeight}, {uEnd, FillTextureHeight}, {uEnd, 0}}});
        u = uEnd;
    }
    fill.TrimBuffers();
    fill.SetMeshFilter(*MeshFilterFill);
}

// Each begins on the last point of the one before.
void Floor::GenerateColliders(const std::vector<Vector2>& points) {
    float minY = std::numeric_limits<float>::max();
    // All colliders share one flat bottom, below the lowest node.
    for (const auto& node : Curve->Nodes()) minY = std::min(minY, node->LocalPosition.y - BottomMargin);

    constexpr size_t TopPoints = SplitCapacity - 2;
    // Each takes up to 18 points and the next starts 17 further on: 40 points give 0 to 17, 17 to
    // 34 and 34 to 39. A single point left at the end starts no collider.
    for (size_t first = 0; first + 1 < points.size(); first += TopPoints - 1) {
        std::span<const Vector2> top = std::span(points).subspan(first, std::min(TopPoints, points.size() - first));
        std::vector<Vector2> outline(top.begin(), top.end());
        outline.insert(outline.end(), {{top.back().x, minY}, {top.front().x, minY}});

        std::string name = fmt::format("Collider{}", _colliders.size());
        SceneObject* object = Utils::CreateChildSceneObject(CollidersParent, name);
        object->SetLayer(CollidersParent->Layer());
        _colliders.push_back(object->Add<PolygonCollider>());
        _colliders.back()->SetPoints(std::move(outline));
    }
}
