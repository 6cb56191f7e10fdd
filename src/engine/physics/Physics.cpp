/*
 * Answers questions about the physics world and draws it as lines. Queries for shapes first call
 * Sync, so that changes of nodes are carried over before Box2D is asked. OverlapCircle and
 * ColliderAt share ForEachTouching, which narrows candidates by box and then tests the exact
 * shapes. Places and lengths are converted between units and metres on the way in and out.
 */
#include "engine/physics/Physics.h"

#include "engine/core/Log.h"
#include "engine/physics/world/PhysicsWorld.h"

namespace engine {

namespace {

PhysicsWorld& World() { return PhysicsWorld::Get(); }

// The surface of the ground is hollow; its core stands for both.
bool IsSurface(const b2Fixture& fixture) { return fixture.GetType() == b2Shape::e_chain; }

// Calls back once for each touching fixture, so a collider made of several may be reported more
// than once; callers must bear that.
template <class F>
void ForEachTouching(Vector2 center, float radius, LayerMask mask, F call) {
    // One sum is enough, as a NaN or infinity in any of the three carries through.
    if (!std::isfinite(center.x + center.y + radius))
        return Log::WarningOnce("a question about a place that is not finite");
    World().Sync();
    b2CircleShape circle;
    // A negative radius counts as 0, a mere point.
    circle.m_radius = std::max(radius, 0.f) / UnitsPerMetre;
    b2Transform place(ToMetres(center), b2Rot(0));
    b2AABB box;
    circle.ComputeAABB(&box, place, 0);
    ForEachFixtureIn(World().Library(), box, [&](b2Fixture* fixture) {
        ShapeState& shape = ShapeState::Of(fixture);
        if (IsSurface(*fixture) || !mask.Contains(shape.Layer)) return;
        if (b2TestOverlap(&circle, 0, fixture->GetShape(), 0, place, fixture->GetBody()->GetTransform()))
            call(shape.Owner);
    });
}

constexpr Color StillTint = Color::FromHex(0x7fe07fff), MovedTint = Color::FromHex(0x7fc4ffff),
                DynamicTint = Color::FromHex(0xffb07fff), AsleepTint = Color::FromHex(0x9a9a9aff),
                TriggerTint = Color::FromHex(0xf5e663ff), JointTint = Color::FromHex(0xc58cffff),
                ContactTint = Color::FromHex(0xff4d4dff);

Color TintOf(const b2Fixture& fixture, const ShapeState& shape) {
    if (shape.IsTrigger) return TriggerTint;
    const b2Body& body = *fixture.GetBody();
    // Asked before sleep, so that a static body never gets the tint of a sleeping one.
    if (body.GetType() == b2_staticBody) return StillTint;
    if (!body.IsAwake()) return AsleepTint;
    return body.GetType() == b2_dynamicBody ? DynamicTint : MovedTint;
}

void AddOutline(std::vector<Physics::Line>& lines, const b2Fixture& fixture, Color tint) {
    std::vector<b2Vec2> points;
    const b2Shape& shape = *fixture.GetShape();
    if (shape.GetType() == b2Shape::e_circle) {
        auto& circle = static_cast<const b2CircleShape&>(shape);
        constexpr int Corners = 16;
        // Runs to 16 inclusive, so the last point repeats the first and closes the ring; with the
        // centre added, 18 points make 17 lines.
        for (int i = 0; i <= Corners; ++i) {
            float angle = 2 * Pi * float(i) / Corners;
            points.push_back(circle.m_p + circle.m_radius * b2Vec2(std::cos(angle), std::sin(angle)));
        }
        points.push_back(circle.m_p);  // a spoke shows how it turns
    } else if (shape.GetType() == b2Shape::e_polygon) {
        auto& polygon = static_cast<const b2PolygonShape&>(shape);
        points.assign(polygon.m_vertices, polygon.m_vertices + polygon.m_count);
        points.push_back(points.front());
    } else {
        // The cast relies on chains being the only kind left. A Box2D loop stores its first vertex
        // again at the end, so nothing is added to close it.
        auto& chain = static_cast<const b2ChainShape&>(shape);
        points.assign(chain.m_vertices, chain.m_vertices + chain.m_count);
    }
    auto place = [&](b2Vec2 point) { return ToUnits(fixture.GetBody()->GetWorldPoint(point)); };
    for (size_t i = 1; i < points.size(); ++i) lines.push_back({place(points[i - 1]), place(points[i]), tint});
}

}  // namespace

Vector2 Physics::Gravity() { return ToUnits(World().Library().GetGravity()); }

void Physics::SetGravity(Vector2 gravity) {
    if (!std::isfinite(gravity.x + gravity.y)) return Log::WarningOnce("refused a gravity that is not finite");
    b2World& world = World().Library();
    // Compared in metres, as the library holds it. An equal gravity returns here and leaves
    // sleeping bodies asleep.
    if (world.GetGravity() == ToMetres(gravity)) return;
    world.SetGravity(ToMetres(gravity));
    // Box2D does not move sleeping bodies, so without this they would hang where they are under
    // the new gravity.
    for (b2Body* body = world.GetBodyList(); body; body = body->GetNext()) Wake(*body);
}

bool Physics::OverlapCircle(Vector2 center, float radius, LayerMask mask) {
    bool isAny = false;
    ForEachTouching(center, radius, mask, [&](Collider&) { isAny = true; });
    return isAny;
}

Collider* Physics::ColliderAt(Vector2 point, LayerMask mask) {
    Collider* youngest = nullptr;
    ForEachTouching(point, 0, mask, [&](Collider& collider) {
        // Box2D's overlap test includes a thin skin around polygons, so Contains decides whether
        // the point is really inside. The highest id is the youngest, whatever order the fixtures
        // come in.
        if (collider.Contains(point) && (!youngest || collider.Id() > youngest->Id())) youngest = &collider;
    });
    return youngest;
}

Vector2 Physics::MeetingPoint(const Collider& a, const Collider& b) {
    World().Sync();
    return GapBetween(a.State(), b.State()).Middle;
}

void Physics::Ignore(Collider& a, Collider& b) {
    // Only the younger keeps the entry, so both orders of arguments lead to the same list: for ids
    // 5 and 9, the list of 9 gets 5.
    Collider &younger = a.Id() > b.Id() ? a : b, &older = &younger == &a ? b : a;
    std::vector<uint64_t>& ignored = younger.State().Ignored;
    if (std::ranges::count(ignored, older.Id())) return;
    ignored.push_back(older.Id());
    // Comes after the list has changed, so that the pair is judged by the new entry.
    World().MeetAnew(younger.State());
}

bool Physics::EndedByRemoval() { return World().Pairs().IsTellingRemoval(); }

std::vector<Physics::Line> Physics::DebugLines() {
    World().Sync();
    std::vector<Line> lines;
    b2World& world = World().Library();
    for (b2Body* body = world.GetBodyList(); body; body = body->GetNext())
        for (b2Fixture* fixture = body->GetFixtureList(); fixture && body->IsEnabled(); fixture = fixture->GetNext())
            if (!Ground::IsCore(*fixture)) AddOutline(lines, *fixture, TintOf(*fixture, ShapeState::Of(fixture)));
    World().ForEachJoint([&](const Joint& joint) {
        lines.push_back({joint.Body()->Position(), joint.WorldAnchor(), JointTint});
        lines.push_back({joint.WorldAnchor(), joint.WorldConnectedAnchor(), JointTint});
    });
    World().Pairs().ForEachPoint([&](const ContactPoint& point) {
        lines.push_back({point.Position, point.Position + point.Normal * 8.f, ContactTint});
    });
    return lines;
}

}  // namespace engine
