// Lines and trails: bands of triangles along a way, since the device draws lines one pixel wide only.
#include "engine/core/Time.h"
#include "engine/render/DrawList.h"
#include "engine/render/Renderers.h"

// Turns a way of points into one strip of triangles, wide and coloured as each point asks. Both
// renderers fill the same shared band, set frame and material on the list, and then let the band
// draw, since the list applies its present state to what is added. Before any corner is made, the
// band measures the length so far and the sideways reach at each knot. Lines give points in their
// node's frame. Trails collect world positions in late frames and fade them by age.
COMPONENT(engine::LineRenderer, engine::Renderer, Points, Closed, Width)
COMPONENT(engine::TrailRenderer, engine::Renderer, StartWidth, Lifetime, Colors, MinDistance, RealTime)

namespace engine {

namespace {

constexpr float LongestCorner = 2;  // a sharp bend reaches this many half widths out, no farther

// Collects the way, then draws it.
class Band {
public:
    void Start() { _knots.clear(); }
    void Add(Vector2 place, float width, Color color) {
        // A repeated place would make a piece without length, and so without a direction to be
        // wide across.
        if (_knots.empty() || !Same(_knots.back().Place, place)) _knots.push_back({place, width * 0.5f, color, {}, 0});
    }

    enum class Ends { Flat, RoundStart, Round };
    void Draw(DrawList& list, const Texture* texture, bool closed, Ends ends) {
        // A closed way that already ends where it began loses that last knot, because the first is
        // appended below and would follow itself.
        if (closed && _knots.size() > 1 && Same(_knots.front().Place, _knots.back().Place)) _knots.pop_back();
        if (_knots.size() < 2) return;
        // The copy of the first knot has its own distance along the way, so the texture runs on
        // through the closing piece instead of jumping back to 0.
        if (closed) _knots.push_back(_knots.front());
        FindSides(closed);
        float length = _knots.back().Along;
        float perUnit = 1 / length;
        // A repeating texture keeps its proportions: 64 by 32 pixels on a band 10 wide gives 32 /
        // (64 * 10) = 0.05, one repeat in 20 units. Other textures are stretched once over the
        // whole length. The first knot's width counts for all, and 0.01 prevents a division by
        // zero.
        if (texture && texture->WrapX() == Wrap::Repeat)
            perUnit = texture->Height() / (texture->Width() * std::max(_knots[0].Half * 2, 0.01f));

        _corners.clear();
        _triangles.clear();
        if (ends != Ends::Flat && !closed) AddEnd(_knots.front(), _knots.front().Place - _knots[1].Place);
        for (const Knot& knot : _knots) {
            uint32_t first = uint32_t(_corners.size());
            _corners.push_back({Vector3(knot.Place - knot.Side, 0), {knot.Along * perUnit, 0}, knot.Color});
            _corners.push_back({Vector3(knot.Place + knot.Side, 0), {knot.Along * perUnit, 1}, knot.Color});
            // Each knot but the first is joined to the two corners just before it. The first has
            // no such pair: before it lies nothing, or the round end.
            if (&knot != &_knots.front())
                _triangles.insert(_triangles.end(), {first - 2, first - 1, first + 1, first - 2, first + 1, first});
        }
        if (ends == Ends::Round && !closed)
            AddEnd(_knots.back(), _knots.back().Place - _knots[_knots.size() - 2].Place);
        list.Add(_corners, _triangles);
    }

private:
    struct Knot {
        Vector2 Place;
        float Half;  // of the width
        engine::Color Color;
        Vector2 Side;  // from the middle to the left edge
        float Along;   // from the start
    };

    // The edge at a knot lies square to the mean of the directions before and after it. At a right
    // angle from (1, 0) to (0, 1), reach is 0.707, so the side is 1.414 half widths long and both
    // pieces keep their full width.
    void FindSides(bool closed) {
        size_t last = _knots.size() - 1;
        for (size_t i = 0; i <= last; ++i) {
            Knot& knot = _knots[i];
            if (i) knot.Along = _knots[i - 1].Along + glm::distance(_knots[i - 1].Place, knot.Place);
            Vector2 before = i        ? knot.Place - _knots[i - 1].Place
                             : closed ? knot.Place - _knots[last - 1].Place
                                      : Vector2(0, 0);
            Vector2 after = i < last ? _knots[i + 1].Place - knot.Place
                            : closed ? _knots[1].Place - knot.Place
                                     : Vector2(0, 0);
            before = Normalized(before), after = Normalized(after);
            Vector2 way = Normalized(before + after);
            // The sum vanishes where the way turns straight back, so one of the two directions has
            // to do.
            if (way == Vector2(0, 0)) way = before == Vector2(0, 0) ? after : before;
            float reach = glm::dot(way, before == Vector2(0, 0) ? after : before);  // less in a bend
            Vector2 side(-way.y, way.x);
            // The limit of 2 takes hold once reach falls below 0.5. The 0.01 keeps zero and
            // negative values out of the division.
            knot.Side = side * knot.Half * std::min(LongestCorner, 1 / std::max(reach, 0.01f));
        }
    }

    // A fan of eight triangles over a half circle, from -90 to 90 degrees in steps of 22.5. An
    // open end has reach 1, so the rim meets the band's own edge corners.
    void AddEnd(const Knot& knot, Vector2 outwards) {
        constexpr int Pieces = 8;
        outwards = Normalized(outwards) * knot.Half;
        uint32_t center = uint32_t(_corners.size());
        _corners.push_back({Vector3(knot.Place, 0), {0, 0.5f}, knot.Color});
        for (int i = 0; i <= Pieces; ++i) {
            Vector2 rim = knot.Place + Rotated(outwards, 180.f * float(i) / Pieces - 90);
            _corners.push_back({Vector3(rim, 0), {0, 0.5f}, knot.Color});
            if (i) _triangles.insert(_triangles.end(), {center, center + uint32_t(i), center + uint32_t(i) + 1});
        }
    }

    std::vector<Knot> _knots;
    std::vector<Vertex> _corners;
    std::vector<uint32_t> _triangles;
};

// Whoever asks for the band empties it, so add all knots and draw before asking again.
Band& TheBand() {
    static Band band;  // kept for its room
    band.Start();
    return band;
}

Rect Around(Rect area, Vector2 point) {
    Vector2 low = glm::min(area.Min, point), high = glm::max(area.Max(), point);
    return {low, high - low};
}
Rect Widened(Rect area, float by) { return {area.Min - by, area.Size + 2 * by}; }

}  // namespace

// ---- lines ---------------------------------------------------------------------------------------

Rect LineRenderer::Bounds() const {
    if (Points.empty()) return BoundsOf({});
    // Starting at a real point keeps the origin out of the area, unless the line passes there.
    Rect area{Points[0], {0, 0}};
    for (Vector2 point : Points) area = Around(area, point);
    return BoundsOf(Widened(area, Width * 0.5f * LongestCorner));
}

void LineRenderer::Draw(DrawList& list) {
    Band& band = TheBand();
    for (Vector2 point : Points) band.Add(point, Width, Tint);
    list.SetFrame(Node().DrawnMatrix());
    list.SetMaterial(Material);
    const Texture* texture = Material ? Material->MainTexture().get() : nullptr;
    // A round end has one texture coordinate for all its corners, so textured lines are cut flat.
    band.Draw(list, texture, Closed, texture ? Band::Ends::Flat : Band::Ends::Round);
}

// ---- trails --------------------------------------------------------------------------------------

double TrailRenderer::Now() const { return RealTime ? Time::RealNow() : Time::Now(); }

void TrailRenderer::Clear() { _points.clear(); }
// Shifts what is already laid without touching its age.
void TrailRenderer::MoveAlong(Vector2 way) {
    for (Point& point : _points) point.Position += way;
}

void TrailRenderer::OnEnabled() {
    Renderer::OnEnabled();
    Clear();
}

void TrailRenderer::OnLateFrame() {
    Vector2 place = Node().Position();
    double now = Now();
    // Old points go first: once none is left, a new one is laid even if the node rests.
    std::erase_if(_points, [&](const Point& point) { return now - point.Born >= Lifetime; });
    // The distance counts from the last point laid, not from the last frame. With 2 units a frame
    // and a MinDistance of 5, every third frame lays one.
    if (_points.empty() || glm::distance(_points.back().Position, place) >= MinDistance)
        _points.push_back({place, now});
}

Rect TrailRenderer::Bounds() const {
    Rect area{Node().Position(), {0, 0}};
    for (const Point& point : _points) area = Around(area, point.Position);
    return Widened(area, StartWidth * 0.5f * LongestCorner);
}

void TrailRenderer::Draw(DrawList& list) {
    Band& band = TheBand();
    double now = Now();
    auto add = [&](Vector2 place, float age) {
        // Age runs from 0 to 1: with a Lifetime of 2, a point 0.5 seconds old has age 0.25 and
        // three quarters of the width.
        band.Add(place, StartWidth * (1 - age), Colors ? Colors->Evaluate(age) * Tint : Tint);
    };
    // The node may be drawn short of its real position. Points between the two would pull the band
    // ahead of the node and back again.
    Vector2 head = Vector2(Node().DrawnMatrix()[3]), ahead = Node().Position() - head;
    add(head, 0);
    // Newest first, so the band leads from the head to the oldest point.
    for (size_t i = _points.size(); i-- > 0;) {
        const Point& point = _points[i];
        if (glm::dot(point.Position - head, ahead) > 0) continue;  // not reached yet in the picture
        add(point.Position, std::min(float(now - point.Born) / Lifetime, 1.f));
    }
    // The points are world positions already, so the node's matrix must not move them again.
    list.SetFrame(Matrix(1));
    list.SetMaterial(Material);
    const Texture* texture = Material ? Material->MainTexture().get() : nullptr;
    band.Draw(list, texture, false, texture ? Band::Ends::Flat : Band::Ends::RoundStart);
}

}  // namespace engine
