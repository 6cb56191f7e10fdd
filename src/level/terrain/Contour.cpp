/*
 * Lays a textured band along a curve and divides it into segments of one texture each. Build hands
 * the shape to a ContourBuilder, which walks from point to point: it first decides whether a new
 * segment begins there, then adds two quads to the newest one. A running U, reset with each
 * segment, places the texture and helps decide when the next change may come. Merging of sharp
 * corners, closing of a loop and mirroring follow after the walk, once all the steps are there.
 */
#include "level/terrain/Contour.h"

#include "engine/data/Json.h"
#include "foundation/WMath.h"
#include "level/patterns/TerrainSpriteData.h"
#include "level/terrain/GameTerrain.h"

// ---- segments ----

namespace {
// Scales the U of a segment about one of its ends, so that the other one comes to lie at `target`.
void StretchU(const SegmentInfo& segment, std::vector<Vector2>& uvs, float fixed, float moved, float target) {
    // A segment with no extent in U would mean a division by zero, so it is left alone.
    if (moved == fixed) return;
    float factor = (target - fixed) / (moved - fixed);
    for (int i = segment.VertexStartIndex; i <= segment.VertexEndIndex; ++i) {
        float& u = uvs[size_t(i)].x;
        u = fixed + factor * (u - fixed);
    }
}
}  // namespace

void SegmentInfo::StretchEndToFit(std::vector<Vector2>& uvBuffer, float uValue) const {
    float start = uvBuffer[size_t(VertexStartIndex)].x, end = uvBuffer[size_t(VertexEndIndex)].x;
    // An end at 2.3 and a value of 0.25 give 3 + 0.25 = 3.25. A value of 1 has no fraction, so the
    // same end goes to 3.
    StretchU(*this, uvBuffer, start, end, std::ceil(end) + std::fmod(uValue, 1.f));
}

void SegmentInfo::StretchStartToFit(std::vector<Vector2>& uvBuffer, float uValue) const {
    float start = uvBuffer[size_t(VertexStartIndex)].x, end = uvBuffer[size_t(VertexEndIndex)].x;
    // Here the end stays: a start at 0 and a value of 0.25 give 0 - 1 + 0.25 = -0.75.
    StretchU(*this, uvBuffer, end, start, std::floor(start) - 1 + std::fmod(uValue, 1.f));
}

void SegmentInfo::ReverseU(MeshData& meshData) const {
    for (int i = VertexStartIndex; i <= VertexEndIndex; ++i) meshData.UVs[i].x = 1 - meshData.UVs[i].x;
}

// ---- surfaces ----

namespace {
constexpr int SurfaceKey = int(GameTerrain::TerrainNodeCustomData::SurfaceType);
}

SurfaceType Contour::GetNodeSurface(const WPath::PathNode& nodeData) {
    const JsonTree* stored = nodeData.CustomData.Find(SurfaceKey);
    // A node with nothing stored counts as 0, which is Ceiling. The number is the place in the
    // enum, so a new order there would change what stored nodes mean.
    return SurfaceType(stored ? Json::AsInteger(*stored).value_or(0) : 0);
}

void Contour::SetNodeSurface(WPath::PathNode& nodeData, SurfaceType surface) {
    nodeData.CustomData[SurfaceKey] = int(surface);
}

SurfaceType Contour::GetSurfaceType(SurfaceType currentType, SurfaceType wantedType) {
    using enum SurfaceType;
    bool isOnFloor = currentType == TransitionIn || currentType == Floor;
    // Floor and Ceiling do not follow each other directly; the transition between them is given
    // first. Once that is the current type, the same wish is granted: Ceiling to Floor gives
    // TransitionIn, and TransitionIn to Floor gives Floor.
    if (isOnFloor && wantedType == Ceiling) return TransitionOut;
    if (currentType == Ceiling && (wantedType == Floor || wantedType == TransitionOut)) return TransitionIn;
    return wantedType;
}

bool Contour::IsSurfaceTileable(SurfaceType surfaceType) {
    return surfaceType != SurfaceType::TransitionIn && surfaceType != SurfaceType::TransitionOut;
}

std::shared_ptr<Texture> Contour::GetFloorTexture(const TerrainSpriteData& terrainSpriteData, SurfaceType surfaceType,
                                                  bool* flipped) {
    using enum SurfaceType;
    const auto& floors = terrainSpriteData.Floors;
    auto textureOf = [&](SurfaceType type) {
        return size_t(type) < floors.size() ? floors[size_t(type)].Texture : nullptr;
    };
    if (flipped) *flipped = false;
    // A surface's own texture comes first, then for a transition the opposite one, mirrored, and
    // last the Ceiling's. The result is null when that is missing too.
    if (auto own = textureOf(surfaceType)) return own;

    bool canMirror = size_t(surfaceType) < floors.size() && !IsSurfaceTileable(surfaceType);
    auto other = canMirror ? textureOf(surfaceType == TransitionIn ? TransitionOut : TransitionIn) : nullptr;
    if (!other) return textureOf(Ceiling);
    if (flipped) *flipped = true;
    return other;
}

Vector2 Contour::GetPointPerp(Vector2 prevPoint, Vector2 point, Vector2 nextPoint) {
    Vector2 back = prevPoint - point, ahead = nextPoint - point;
    // Both neighbours weigh the same however far off they are, as each part is normalized before
    // the sum. From (0, 0) over (5, 0) to (6, 0) both parts are (0, 1), and so is the result.
    return Normalized(Normalized({back.y, -back.x}) + Normalized({-ahead.y, ahead.x}));
}

// ---- the band ----

namespace {
// Walks along the curve. Each step from one point to the next gives two strips: an inner and an outer one.
class ContourBuilder {
public:
    // Four points make three steps on an open curve and four on a loop, whose last step leads back
    // to the first point. The maximum keeps an empty open curve from counting -1.
    ContourBuilder(const Contour::Shape& shape, const TerrainSpriteData& look)
        : _shape(shape),
          _look(look),
          _stepCount(std::max(int(shape.Points.size()) - (shape.Path.Loop() ? 0 : 1), 0)),
          _band{MeshData(2 * _stepCount)} {}

    Contour Build() {
        if (_stepCount == 0) return std::move(_band);
        // The last node serves as forerunner of the first: Ceiling there and Floor at node 0 open
        // the band with TransitionIn.
        _current = SurfaceOfNode(0) == SurfaceType::Ceiling ? SurfaceType::Ceiling : SurfaceOfNode(-1);
        for (int step = 0; step < _stepCount; ++step) {
            // Step 0 is forced to begin a segment, so AddStep finds one to extend.
            if (std::optional<SurfaceType> surface = SurfaceThatBegins(step)) StartSegment(*surface);
            AddStep(step);
        }
        _band.EndU = _u;

        if (_shape.MergeGeometry) MergeInnerCorners();
        // The last point of a loop runs into the first, where U is 0, so the texture has to end on
        // a whole number there.
        if (_shape.Path.Loop()) EndOnWholeRepeat();
        // Mirroring has to wait for the stretching, which rounds the end of U upwards: after it a
        // segment from 0 to 2 runs from 1 to -1.
        for (const SegmentInfo& segment : _band.Segments)
            if (segment.IsUReversed) segment.ReverseU(_band.Mesh);
        return std::move(_band);
    }

private:
    // Among the vertices of a step.
    static constexpr int VerticesPerStep = 8, InnerStart = 0, InnerEnd = 3, OuterStart = 5;

    Vector2 Point(int index) const { return _shape.Points[size_t(WMath::Wrap(index, int(_shape.Points.size())))]; }
    Vector3& Vertex(int step, int which) { return _band.Mesh.Vertices[VerticesPerStep * step + which]; }
    SurfaceType SurfaceOfNode(int index) const {
        const auto& nodes = _shape.Path.Nodes();
        return Contour::GetNodeSurface(*nodes[size_t(WMath::Wrap(index, int(nodes.size())))]);
    }

    // True when this point is the next node.
    bool WalkTo(int step) {
        // Each call moves the walk on by one point, so it must be made once per step and in order.
        // A node is passed only when a point lies on it; until then the walk keeps waiting for
        // that same node.
        if (step > 0) _remaining -= glm::distance(Point(step - 1), Point(step));
        const auto& nodes = _shape.Path.Nodes();
        size_t next = size_t(_lastNode + 1);
        if (next >= nodes.size() || !Same(Point(step), nodes[next]->LocalPosition)) return false;
        ++_lastNode;
        _remaining = nodes[next]->PixelDistance;
        return true;
    }

    // None: the segment goes on.
    std::optional<SurfaceType> SurfaceThatBegins(int step) {
        // WalkTo stands first in the condition because it has to run at every step, whatever the
        // surface.
        bool changesAtNode = WalkTo(step) && SurfaceOfNode(_lastNode) != _current;
        bool isTransitionOver = _u > 1 && !Contour::IsSurfaceTileable(_current);
        bool isForced = step == 0 || changesAtNode || isTransitionOver;
        // A Floor under way may give way after half a repeat. At U 0.7, with Ceiling at the next
        // node, 80 to go and a transition texture 100 wide, TransitionOut begins here. A Ceiling
        // under way does not look ahead; its change waits for the node.
        bool looksAhead = isForced || (_current == SurfaceType::Floor && _u > 0.5f);
        if (looksAhead && IsTransitionDue()) return SurfaceOfNode(_lastNode + 1);
        return isForced ? std::optional(SurfaceOfNode(_lastNode)) : std::nullopt;
    }

    // What the next node asks for just fits in before it.
    bool IsTransitionDue() const {
        SurfaceType wanted = Contour::GetSurfaceType(_current, SurfaceOfNode(_lastNode + 1));
        if (wanted == _current) return false;
        std::shared_ptr<Texture> texture = Contour::GetFloorTexture(_look, wanted);
        return texture && _remaining < texture->Width();
    }

    void StartSegment(SurfaceType surface) {
        // The old segment is rounded off before the new one is pushed, because the stretching
        // takes the last in the list.
        if (!_band.Segments.empty()) EndOnWholeRepeat();
        _current = Contour::GetSurfaceType(_current, surface);
        _u = 0;
        int vertex = _band.Mesh.Vertices.Count();
        SegmentInfo segment{vertex, vertex, 0, _current};
        segment.Texture = Contour::GetFloorTexture(_look, _current, &segment.IsUReversed);
        _band.Segments.push_back(segment);
    }

    void EndOnWholeRepeat() { _band.Segments.back().StretchEndToFit(_band.Mesh.UVs.Buffer(), 1); }

    // The ends of an open curve stand square to its side, so that neighbours meet without a crack.
    Vector2 NormalAtPoint(int index) const {
        bool isEnd = !_shape.Path.Loop() && (index == 0 || index == _stepCount);
        if (!isEnd) return Contour::GetPointPerp(Point(index - 1), Point(index), Point(index + 1));
        return NormalAt(_shape.Side, index > 1 ? LineEnd::Last : LineEnd::First);
    }

    void AddStep(int step) {
        SegmentInfo& segment = _band.Segments.back();
        Vector2 size = segment.Texture ? segment.Texture->Size() : Vector2(1, 0);  // without one it has no width
        float half = size.y * 0.5f / _shape.Resolution;
        Vector2 from = Point(step), to = Point(step + 1);
        Vector2 outFrom = NormalAtPoint(step) * half, outTo = NormalAtPoint(step + 1) * half;
        // With a texture of 200 by 40 and a Resolution of 2, a step of 50 adds 50 / 200 * 2 = 0.5
        // to U, and the band reaches 40 * 0.5 / 2 = 10 to either side.
        float u = _u, h = u + glm::distance(from, to) / size.x * _shape.Resolution;

        // V is 0 at the inner edge, 0.5 on the curve and 1 at the outer edge. InnerStart, InnerEnd
        // and OuterStart rely on this order of corners.
        _band.Mesh.AddQuad({from - outFrom, from, to, to - outTo}, {{{u, 0}, {u, 0.5f}, {h, 0.5f}, {h, 0}}});
        _band.Mesh.AddQuad({from, from + outFrom, to + outTo, to}, {{{u, 0.5f}, {u, 1}, {h, 1}, {h, 0.5f}}});
        segment.TriangleCount += 12;
        segment.VertexEndIndex = _band.Mesh.Vertices.Count() - 1;
        _u = h;
    }

    // Under a sharp peak the inner edge would cross itself; it is pulled to one point there.
    void MergeInnerCorners() {
        std::vector<int> group;
        for (int step = 0; step < _stepCount; ++step) {
            FindCrossing(step, group);
            // The step itself is in the group, so a single member means that nothing crosses.
            if (group.size() < 2) continue;
            Vector2 middle(0, 0);
            for (int member : group) middle += Vector2(Vertex(member, InnerStart));
            middle /= float(group.size());
            for (int member : group) {
                // Neighbouring steps hold their own copies of the inner point they share; both
                // must move, or the band tears open.
                Vertex(member, InnerStart) = Vector3(middle, 0);
                Vertex(WMath::Wrap(member - 1, _stepCount), InnerEnd) = Vector3(middle, 0);
            }
        }
    }

    // This step, and those near it whose line across the band meets its own in the solid.
    void FindCrossing(int step, std::vector<int>& group) {
        Vector2 inner(Vertex(step, InnerStart)), outer(Vertex(step, OuterStart));
        float reach = glm::distance(inner, outer);
        auto isNear = [&](int other) {
            Vector2 otherInner(Vertex(other, InnerStart)), otherOuter(Vertex(other, OuterStart));
            float share, otherShare;
            bool crosses = WMath::LineSegmentsIntersect(inner, outer, otherInner, otherOuter, share, otherShare);
            // The share counts from the inner end, so 0.5 is the curve itself.
            if (crosses && share <= 0.5f) group.push_back(other);  // in a valley they meet in the open
            return crosses || glm::distance(inner, otherInner) <= reach;
        };
        group.assign(1, step);
        if (_stepCount > 1) isNear(WMath::Wrap(step - 1, _stepCount));
        // Ahead, the search goes on while lines cross or inner points lie within one band width,
        // and stops at the first step that does neither.
        int ahead = 1;
        while (ahead < _stepCount && isNear((step + ahead) % _stepCount)) ++ahead;
    }

    const Contour::Shape& _shape;
    const TerrainSpriteData& _look;
    int _stepCount;
    Contour _band;
    SurfaceType _current{};  // of the open segment
    float _u = 0;
    int _lastNode = -1;
    float _remaining = 0;  // way to the next node
};
}  // namespace

Contour Contour::Build(const Shape& shape, const TerrainSpriteData& look) {
    return ContourBuilder(shape, look).Build();
}
