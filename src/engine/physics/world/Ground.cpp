/*
 * Solid polygons that stand side by side get one common outline of chain edges here, and bodies
 * that sink into them are pushed out again. Adding, moving or removing a piece only marks it and
 * its neighbours as old; Join then places the old ones, finds which stretches of their edges lie
 * open and strings these into chains. Around a step, contacts with the cores show which pieces
 * hold the centre of a body, and those cores are solid in the step that follows. A solid core
 * pushes along the surfaces found by the last Join, so joining has to come before stepping.
 */
#include "engine/physics/world/Ground.h"

namespace engine {

namespace {

using OpenEdge = GroundPiece::OpenEdge;
using Chain = GroundPiece::Chain;

// Pieces this near to one another touch. Far from the origin places are only exact to 0.03 units.
constexpr float TouchWithin = 0.3f;

Rect BoundsOf(const std::vector<Vector2>& points) {
    Vector2 low = points[0], high = low;
    for (Vector2 point : points) low = glm::min(low, point), high = glm::max(high, point);
    return {low, high - low};
}

bool AreNear(const Rect& a, const Rect& b) {
    Rect grown{a.Min - Vector2(TouchWithin, TouchWithin), a.Size + Vector2(2 * TouchWithin, 2 * TouchWithin)};
    return grown.Min.x <= b.Max().x && b.Min.x <= grown.Max().x && grown.Min.y <= b.Max().y && b.Min.y <= grown.Max().y;
}

struct Span {
    float Start, End;
};

// The stretch of an edge, from 0 to its length, that another one covers: it lies on it and runs back.
std::optional<Span> CoveredBy(Vector2 from, Vector2 along, float length, Vector2 otherFrom, Vector2 otherTo) {
    // The other edge is taken from its end to its start. Outlines that turn the same way run along
    // a common border in opposite directions, so only then does start come before end.
    Vector2 a = otherTo - from, b = otherFrom - from;
    float start = glm::dot(a, along), end = glm::dot(b, along);
    // Leaving when end <= start also keeps the division for the slope from being one by zero.
    if (end <= start || end < TouchWithin || start > length - TouchWithin) return {};
    // Clipped to this edge: with a length of 10, another edge from 12 back to 4 gives start 4, end
    // 12 and the stretch 4 to 10.
    float low = std::max(start, 0.f), high = std::min(end, length);
    if (high - low < TouchWithin) return {};
    // How far the other edge stands off, where the common stretch begins and ends.
    float offStart = Cross(along, a), slope = (Cross(along, b) - offStart) / (end - start);
    // The distance changes evenly along the other edge, so checking both ends of the common
    // stretch is enough. A slanted edge that touches at one end only is refused.
    if (std::abs(offStart + slope * (low - start)) > TouchWithin) return {};
    if (std::abs(offStart + slope * (high - start)) > TouchWithin) return {};
    return Span{low, high};
}

// Compared in the body's frame, so a piece that was carried along with its neighbours keeps its
// fixtures, and with them its contacts. Chains or points that differ in number are never the same.
bool IsSame(const std::vector<Chain>& a, const std::vector<Chain>& b) {
    auto isNear = [](Vector2 p, Vector2 q) { return glm::distance(p, q) < 0.01f; };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](const Chain& c, const Chain& d) {
        return c.IsLoop == d.IsLoop && isNear(c.Before, d.Before) && isNear(c.After, d.After) &&
               std::equal(c.Points.begin(), c.Points.end(), d.Points.begin(), d.Points.end(), isNear);
    });
}

void BuildEdges(ShapeState& shape, std::vector<Chain> chains) {
    GroundPiece& piece = *shape.Ground;
    // A piece without edges goes on even if its chains are the same, which covers the first build
    // and a piece that was buried whole.
    if (!piece.Edges.empty() && IsSame(piece.Chains, chains)) return;
    for (b2Fixture* edge : piece.Edges) shape.Body->DestroyFixture(edge);
    piece.Edges.clear();
    piece.Chains = std::move(chains);
    std::vector<b2Vec2> points;
    for (const Chain& chain : piece.Chains) {
        // One buffer serves all chains, because the library copies the points when it creates a
        // chain.
        points.clear();
        for (Vector2 point : chain.Points) points.push_back(ToMetres(point));
        b2ChainShape edges;
        if (chain.IsLoop)
            edges.CreateLoop(points.data(), int32(points.size()));
        else
            edges.CreateChain(points.data(), int32(points.size()), ToMetres(chain.Before), ToMetres(chain.After));
        piece.Edges.push_back(shape.AddFixture(edges, false));
    }
}

}  // namespace

// The new piece starts out as old, so raising the common flag is enough. Its neighbours are found
// by Join, once its bounds are known.
void Ground::Add(ShapeState& shape, std::vector<Vector2> outline) {
    shape.Ground = std::make_unique<GroundPiece>();
    shape.Ground->Outline = std::move(outline);
    _all.push_back(&shape);
    _isOld = true;
}

void Ground::Remove(ShapeState& shape) {
    std::erase(_all, &shape);
    // The bounds of the piece are still needed here, so it may only be reset afterwards. The
    // neighbours have to open the borders it covered.
    MarkNeighbours(shape);
    shape.Ground.reset();
}

void Ground::Move(ShapeState& shape) {
    // The bounds are still those of the last Join, so this marks the pieces it leaves. Join finds
    // the ones it arrives at.
    MarkNeighbours(shape);
    shape.Ground->IsOld = _isOld = true;
}

// Only what stands by itself and is met by the same bodies makes a common floor.
bool Ground::AreNeighbours(const ShapeState& a, const ShapeState& b) {
    return &a != &b && !a.Home && !b.Home && a.Layer == b.Layer && AreNear(a.Ground->Bounds, b.Ground->Bounds);
}

void Ground::MarkNeighbours(const ShapeState& shape) {
    for (ShapeState* other : _all)
        if (AreNeighbours(shape, *other)) other->Ground->IsOld = _isOld = true;
}

void Ground::Join() {
    if (!_isOld) return;
    _isOld = false;
    std::vector<ShapeState*> old;
    for (ShapeState* shape : _all) {
        GroundPiece& piece = *shape->Ground;
        if (!piece.IsOld) continue;
        piece.Placed.clear();
        for (Vector2 point : piece.Outline)
            piece.Placed.push_back(ToUnits(shape->Body->GetWorldPoint(ToMetres(point))));
        piece.Bounds = BoundsOf(piece.Placed);
        old.push_back(shape);
    }
    // The count is taken before the list grows, so only direct neighbours of the first ones are
    // added. These haven't moved, and their places from an earlier Join still hold. An index is
    // used since push_back may move the elements.
    for (size_t i = 0, count = old.size(); i < count; ++i)
        for (ShapeState* other : _all)
            if (!other->Ground->IsOld && AreNeighbours(*old[i], *other)) {
                other->Ground->IsOld = true;
                old.push_back(other);
            }
    // All surfaces come first: FindChains looks into those of the neighbours to see where a chain
    // goes on.
    for (ShapeState* shape : old) FindSurface(*shape);
    for (ShapeState* shape : old) {
        BuildEdges(*shape, FindChains(*shape));
        // These are bare pointers into other pieces, which may be removed before the next Join.
        // FindSurface also appends to the list and counts on finding it empty.
        shape->Ground->Neighbours.clear();
        shape->Ground->IsOld = false;
    }
}

void Ground::FindSurface(ShapeState& shape) const {
    GroundPiece& piece = *shape.Ground;
    std::vector<const GroundPiece*>& neighbours = piece.Neighbours;
    for (const ShapeState* other : _all)
        if (AreNeighbours(shape, *other)) neighbours.push_back(other->Ground.get());

    piece.Surface.clear();
    std::vector<Span> covered;
    for (size_t i = 0, n = piece.Placed.size(); i < n; ++i) {
        Vector2 from = piece.Placed[i], to = piece.Placed[(i + 1) % n];
        float length = glm::distance(from, to);
        // Needs corners that lie apart, or this divides by zero.
        Vector2 along = (to - from) / length;
        covered.clear();
        for (const GroundPiece* other : neighbours)
            for (size_t k = 0, m = other->Placed.size(); k < m; ++k)
                if (auto span = CoveredBy(from, along, length, other->Placed[k], other->Placed[(k + 1) % m]))
                    covered.push_back(*span);
        std::sort(covered.begin(), covered.end(), [](Span a, Span b) { return a.Start < b.Start; });
        // An empty span at the end closes the last open stretch. If it is the only one, nothing
        // covers the edge, which then stays whole even when shorter than 0.3.
        covered.push_back({length, length});
        // Up to here the edge is dealt with. With a length of 10 and the spans 2 to 5 and 4 to 7,
        // the open stretches are 0 to 2 and 7 to 10, as shares 0 to 0.2 and 0.7 to 1.
        float done = 0;
        for (Span span : covered) {
            // Snippets at the ends of a covered stretch are no surface.
            bool isOpen = covered.size() == 1 || span.Start - done > TouchWithin;
            if (isOpen)
                piece.Surface.push_back(
                    {i, done / length, span.Start / length, from + along * done, from + along * span.Start});
            // A span may lie within an earlier one, so its end mustn't take this back.
            done = std::max(done, span.End);
        }
    }
}

std::vector<Chain> Ground::FindChains(const ShapeState& shape) const {
    const GroundPiece& piece = *shape.Ground;
    const std::vector<OpenEdge>& surface = piece.Surface;
    size_t n = piece.Outline.size(), count = surface.size();
    auto corner = [&](size_t index) { return piece.Outline[index % n]; };
    auto place = [&](size_t index, float share) { return glm::mix(corner(index), corner(index + 1), share); };
    auto toBody = [&](Vector2 point) { return ToUnits(shape.Body->GetLocalPoint(ToMetres(point))); };
    // The exact comparisons hold because an uncovered end has the share 0, or length / length,
    // which is exactly 1.
    auto goesOn = [&](size_t edge) {
        const OpenEdge &one = surface[edge % count], &next = surface[(edge + 1) % count];
        return one.End == 1 && next.Start == 0 && next.Index == (one.Index + 1) % n;
    };

    // Looks for an edge that the one before doesn't run into, so that no chain is cut where the
    // list wraps around. Adding count - 1 means the previous edge without going below zero.
    size_t first = 0;
    while (first < count && goesOn(first + count - 1)) ++first;
    // Every edge runs into the next: the outline is open all around. A piece with no open edge at
    // all gets no chains instead.
    if (count && first == count) return {{piece.Outline, {}, {}, true}};
    std::vector<Chain> chains;
    for (size_t i = first; i < first + count; ++i) {
        const OpenEdge& edge = surface[i % count];
        if (i == first || !goesOn(i - 1)) {
            const OpenEdge* before = FindEdge(shape, edge.From, &OpenEdge::To);
            Chain& chain = chains.emplace_back();
            // Without a neighbour the chain comes from its own outline: from the corner this edge
            // starts at if the stretch begins further along, else from the corner before. With 4
            // corners, edge 0 and Start 0 that is corner 3.
            chain.Before = before ? toBody(before->From) : corner(edge.Start > 0 ? edge.Index : edge.Index + n - 1);
            chain.Points.push_back(place(edge.Index, edge.Start));
        }
        // Each edge adds only its end, as its start is there already from the edge before.
        chains.back().Points.push_back(place(edge.Index, edge.End));
        if (i + 1 == first + count || !goesOn(i)) {
            const OpenEdge* after = FindEdge(shape, edge.To, &OpenEdge::From);
            // With 4 corners, edge 3 ends at corner 0, so a full one goes on to corner 5 % 4 = 1.
            chains.back().After = after ? toBody(after->To) : corner(edge.Index + (edge.End < 1 ? 1 : 2));
        }
    }
    return chains;
}

// Works only within Join, while the neighbours are listed. Gives the nearest edge whose chosen end
// is less than 0.6 units away, or null.
const OpenEdge* Ground::FindEdge(const ShapeState& shape, Vector2 point, Vector2 OpenEdge::* end) const {
    const OpenEdge* found = nullptr;
    float nearest = 2 * TouchWithin;
    for (const GroundPiece* other : shape.Ground->Neighbours) {
        for (const OpenEdge& edge : other->Surface) {
            float distance = glm::distance(edge.*end, point);
            if (distance < nearest) nearest = distance, found = &edge;
        }
    }
    return found;
}

// ---- cores -----------------------------------------------------------------------------------------

bool Ground::CountsAsTouch(b2Contact& contact) {
    bool isFirst = IsCore(*contact.GetFixtureA());
    b2Fixture* core = isFirst ? contact.GetFixtureA() : contact.GetFixtureB();
    b2Fixture* other = isFirst ? contact.GetFixtureB() : contact.GetFixtureA();
    if (ShapeState::Of(other).IsTrigger) return true;
    // A body that rests on the surface may overlap the core a little. Only its centre inside makes
    // the piece filled.
    if (!core->TestPoint(other->GetBody()->GetWorldCenter())) return false;
    return ShapeState::Of(core).Ground->IsFilled = _isAnyFilled = true;
}

void Ground::SwitchCores() {
    // Solid cores from the last time keep this going for one more round, so that they can be
    // turned back into sensors.
    if (!_isAnyFilled && !_isAnySolid) return;
    for (ShapeState* shape : _all) {
        GroundPiece& piece = *shape->Ground;
        if (piece.IsSolid != piece.IsFilled)
            for (b2Fixture* core : shape->Fixtures) core->SetSensor(!piece.IsFilled);
        // Being filled holds for one step: unless CountsAsTouch notes it again, the core becomes a
        // sensor at the next call.
        piece.IsSolid = std::exchange(piece.IsFilled, false);
    }
    _isAnySolid = std::exchange(_isAnyFilled, false);
}

Ground::SurfacePoint Ground::NearestSurface(const ShapeState& shape, Vector2 point) const {
    // Stays the answer if no edge qualifies: the point itself, with a fixed normal.
    SurfacePoint nearest{point, {0, 1}};
    float least = std::numeric_limits<float>::max();
    auto look = [&](Vector2 from, Vector2 to) {
        Vector2 way = to - from;
        if (Cross(way, point - from) < 0) return;  // it lies before this one, which another piece has buried
        // Kept within the edge. For an edge from (0, 0) to (10, 0) and the point (3, 2), the share
        // is 0.3, the place (3, 0), and the normal (0, -1) leads out.
        float share = std::clamp(glm::dot(point - from, way) / glm::dot(way, way), 0.f, 1.f);
        Vector2 place = from + way * share;
        float distance = glm::distance(place, point);
        if (distance >= least) return;
        least = distance;
        nearest = {place, Normalized({way.y, -way.x})};
    };
    // Such a shape has no neighbours, so its own outline is the whole surface, placed by where its
    // body is now.
    if (shape.Home) {
        const std::vector<Vector2>& outline = shape.Ground->Outline;
        auto placed = [&](size_t i) {
            return ToUnits(shape.Body->GetWorldPoint(ToMetres(outline[i % outline.size()])));
        };
        for (size_t i = 0; i < outline.size(); ++i) look(placed(i), placed(i + 1));
        return nearest;
    }
    for (const ShapeState* other : _all) {
        const GroundPiece& piece = *other->Ground;
        if (other->Home || other->Layer != shape.Layer) continue;
        // No edge can be nearer than the box around its piece, so pieces beyond the best find are
        // skipped.
        if (glm::distance(glm::clamp(point, piece.Bounds.Min, piece.Bounds.Max()), point) >= least) continue;
        for (const OpenEdge& edge : piece.Surface) look(edge.From, edge.To);
    }
    return nearest;
}

void Ground::PushOut(b2Contact& contact) const {
    bool isFirst = IsCore(*contact.GetFixtureA());
    b2Fixture* core = isFirst ? contact.GetFixtureA() : contact.GetFixtureB();
    b2Fixture* other = isFirst ? contact.GetFixtureB() : contact.GetFixtureA();
    b2Vec2 center = other->GetBody()->GetWorldCenter();
    // The core is solid for every body, but this one isn't inside. It is left to the edges, and
    // the contact is off for this step only.
    if (!core->TestPoint(center)) return contact.SetEnabled(false);

    // The way out of the whole ground, in place of the way out of this part.
    SurfacePoint surface = NearestSurface(ShapeState::Of(core), ToUnits(center));
    b2Vec2 normal(surface.Normal.x, surface.Normal.y);
    b2Manifold& manifold = *contact.GetManifold();
    // The face belongs to the core, so the type depends on which side of the contact the core is.
    manifold.type = isFirst ? b2Manifold::e_faceA : b2Manifold::e_faceB;
    manifold.localNormal = core->GetBody()->GetLocalVector(normal);
    manifold.localPoint = core->GetBody()->GetLocalPoint(ToMetres(surface.Position));
    // The point is in the other body's frame. For a circle it is the centre, as the library adds
    // the radius itself; for a polygon it is the corner furthest against the normal.
    b2Vec2 deepest;
    if (other->GetType() == b2Shape::e_circle) {
        deepest = static_cast<b2CircleShape*>(other->GetShape())->m_p;
    } else {
        auto* polygon = static_cast<b2PolygonShape*>(other->GetShape());
        b2Vec2 inwards = other->GetBody()->GetLocalVector(-normal);
        deepest = *std::max_element(polygon->m_vertices, polygon->m_vertices + polygon->m_count,
                                    [&](b2Vec2 a, b2Vec2 b) { return b2Dot(a, inwards) < b2Dot(b, inwards); });
    }
    manifold.pointCount = 1;
    // No impulses are carried over from a contact with a different normal.
    manifold.points[0] = {deepest, 0, 0, {}};
}

}  // namespace engine
