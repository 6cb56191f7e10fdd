/*
 * Acts on bodies with wind, with the lift, flow and drag of a liquid, and with springs. Wind and
 * liquid find their bodies through the trigger pairs and act once on each, however many of its
 * colliders touch. For the liquid the shapes are cut at the surface level, which gives the size
 * and centre of the part below. Springs become strands whose impulses change velocities at once,
 * in several rounds, so that springs which share a body can settle among each other.
 */
#include "engine/physics/world/Forces.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"

namespace engine {

namespace {

// Their numbers may come from a level's file.
bool Accepts(const Component& effector, std::initializer_list<float> values) {
    if (std::all_of(values.begin(), values.end(), [](float value) { return std::isfinite(value); })) return true;
    Log::WarningOnce("{} {} rests: a number that is not finite", effector.Class().Name, effector.Id());
    return false;
}

// Each dynamic body once that touches a trigger on the object.
template <class F>
void ForEachBodyIn(const SceneObject& object, const ContactPairs& pairs, F call) {
    // Kept between calls for its memory. A callback must not get back in here, or it would clear
    // the list being walked.
    static std::vector<BodyState*> bodies;
    bodies.clear();
    for (const ContactPairs::Pair& pair : pairs.All()) {
        if (pair.IsGone || !pair.IsTrigger) continue;
        for (int side : {0, 1}) {
            const ShapeState &zone = *pair.Shapes[side], &shape = *pair.Shapes[1 - side];
            if (&zone.Owner.Node() != &object || !zone.IsTrigger) continue;
            if (shape.Home && shape.Body && shape.Body->GetType() == b2_dynamicBody) bodies.push_back(shape.Home);
        }
    }
    // Sorted by creation number, so that the order, and with it which body draws which random
    // number, doesn't hang on addresses. It also puts equal ones side by side, as unique needs.
    std::sort(bodies.begin(), bodies.end(), [](BodyState* a, BodyState* b) { return a->Owner.Id() < b->Owner.Id(); });
    bodies.erase(std::unique(bodies.begin(), bodies.end()), bodies.end());
    for (BodyState* body : bodies) call(*body);
}

struct Area {
    float Size = 0;
    b2Vec2 Moment{0, 0};  // size times centre

    void Add(float size, b2Vec2 center) { Size += size, Moment += size * center; }
};

// The part of a circle below a level. All in the library's frame and metres.
void AddBelow(Area& area, b2Vec2 center, float radius, b2Vec2 up, float level) {
    // Clamped, a level far above counts as 1 and gives the full circle, one far below as -1 and
    // gives nothing.
    float height = std::clamp((level - b2Dot(center, up)) / radius, -1.f, 1.f);  // of the level above the centre
    float half = std::sqrt(1 - height * height);
    float size = radius * radius * (Pi - std::acos(height) + height * half);
    if (size <= 0) return;
    // With the level through the centre, height is 0 and half is 1: the size is half the circle,
    // and its centre lies about 0.42 radii lower.
    float drop = 2 * radius * radius * radius * half * half * half / (3 * size);  // of its centre below the circle's
    area.Add(size, center - drop * up);
}

void AddBelow(Area& area, std::span<const b2Vec2> corners, b2Vec2 up, float level) {
    // Cutting a convex polygon with a line adds at most one corner.
    b2Vec2 left[b2_maxPolygonVertices + 1];
    int count = 0;
    for (size_t i = 0; i < corners.size(); ++i) {
        b2Vec2 from = corners[i], to = corners[(i + 1) % corners.size()];
        float fromDepth = level - b2Dot(from, up), toDepth = level - b2Dot(to, up);
        if (fromDepth >= 0) left[count++] = from;
        // The edge crosses the level. From depth 1 to depth -3 the cut lies at 1 / (1 + 3), a
        // quarter of the way.
        if ((fromDepth >= 0) != (toDepth >= 0))
            left[count++] = from + (fromDepth / (fromDepth - toDepth)) * (to - from);
    }
    // Splits what is left into triangles around its first corner; fewer than three corners add
    // nothing. The library's polygons run counterclockwise, which keeps the sizes from being
    // negative.
    for (int i = 1; i + 1 < count; ++i) {
        b2Vec2 a = left[0], b = left[i], c = left[i + 1];
        area.Add(b2Cross(b - a, c - a) / 2, (1 / 3.f) * (a + b + c));
    }
}

void AddBelow(Area& area, const BodyState& body, b2Vec2 up, float level) {
    for (const ShapeState* shape : body.Shapes) {
        if (shape->IsTrigger) continue;
        for (b2Fixture* fixture : shape->Fixtures) {
            if (fixture->GetType() == b2Shape::e_circle) {
                auto* circle = static_cast<const b2CircleShape*>(fixture->GetShape());
                AddBelow(area, body.Body->GetWorldPoint(circle->m_p), circle->m_radius, up, level);
            } else {
                // Whatever isn't a circle is taken for a polygon, so a solid fixture of another
                // kind must not get here.
                auto* polygon = static_cast<const b2PolygonShape*>(fixture->GetShape());
                std::array<b2Vec2, b2_maxPolygonVertices> corners;
                for (int i = 0; i < polygon->m_count; ++i)
                    corners[size_t(i)] = body.Body->GetWorldPoint(polygon->m_vertices[i]);
                AddBelow(area, {corners.data(), size_t(polygon->m_count)}, up, level);
            }
        }
    }
}

// About the centre.
float InertiaOf(const b2Body& body) {
    return body.GetInertia() - body.GetMass() * b2Dot(body.GetLocalCenter(), body.GetLocalCenter());
}

// The share of a speed that a drag takes in one step; never so much that the body turns round.
float LostTo(float drag) {
    // With steps of 0.02 s a drag of 50 gives 1 and takes 1/2 of the speed; a drag of 5000 gives
    // 100 and takes 100/101, still short of all.
    float lost = Time::Step() * std::max(drag, 0.f);
    return lost / (1 + lost);
}

// A spring along one axis. Solved for the end of the step, so that no stiffness makes it swing up.
class Strand {
public:
    Strand(const JointState& spring, b2Vec2 axis, float stretch) : _axis(axis) {
        // How much speed along the axis a unit of impulse gives both ends together, by shift and
        // by turn. Ends that are not dynamic add nothing.
        float inverseMass = 0;
        for (int i : {0, 1}) {
            b2Body* body = _bodies[i] = spring.Bodies[i] ? spring.Bodies[i]->Body : nullptr;
            if (!body) continue;
            _points[i] = body->GetWorldPoint(spring.Anchors[i]);
            if (body->GetType() != b2_dynamicBody) continue;
            float lever = b2Cross(_points[i] - body->GetWorldCenter(), axis), inertia = InertiaOf(*body);
            inverseMass += 1 / body->GetMass() + (inertia > 0 ? lever * lever / inertia : 0);
        }
        const auto& joint = static_cast<const SpringJoint&>(spring.Owner);
        float rate = 2 * Pi * joint.Frequency(), damping = 2 * joint.Damping() + Time::Step() * rate;
        float stiffness = Time::Step() * rate * damping;
        // Leaves _mass at 0, so that Pull changes nothing: neither end can be moved, or the spring
        // has no strength.
        if (inverseMass == 0 || stiffness <= 0) return;
        // At a rate of 10 per second, Damping() 0.5 and steps of 0.02 s, damping is 1.2 and
        // stiffness 0.24. A stretch of 1 m then wants -8.33 m/s, of which two resting bodies get
        // 0.24 / 1.24, about -1.61 m/s, in the first pull.
        _wantedSpeed = -stretch * rate / damping;
        _give = 1 / (1 + stiffness);
        _mass = stiffness * _give / inverseMass;
    }

    // Corrects its impulse for what the others have done to its bodies since.
    void Pull() {
        // The last term lets the spring yield by the impulse it has already given; without it more
        // rounds would make it stiffer.
        float change = (_wantedSpeed - SpeedOf(1) + SpeedOf(0)) * _mass - _impulse * _give;
        _impulse += change;
        if (_bodies[0]) _bodies[0]->ApplyLinearImpulse(-change * _axis, _points[0], false);
        if (_bodies[1]) _bodies[1]->ApplyLinearImpulse(change * _axis, _points[1], false);
    }

private:
    float SpeedOf(int end) const {
        return _bodies[end] ? b2Dot(_axis, _bodies[end]->GetLinearVelocityFromWorldPoint(_points[end])) : 0;
    }

    b2Body* _bodies[2];
    b2Vec2 _points[2], _axis;
    float _wantedSpeed = 0;  // of the second end against the first, were the spring rigid
    float _mass = 0, _give = 0, _impulse = 0;
};

bool IsStill(const b2Body& body) {
    return !body.IsAwake() ||
           (body.GetLinearVelocity().LengthSquared() < b2_linearSleepTolerance * b2_linearSleepTolerance &&
            std::abs(body.GetAngularVelocity()) < b2_angularSleepTolerance);
}

void AddStrands(std::vector<Strand>& strands, const JointState& spring) {
    b2Body* own = spring.Bodies[0]->Body;
    b2Body* other = spring.Bodies[1] ? spring.Bodies[1]->Body : nullptr;
    if (!own->IsEnabled() || (other && !other->IsEnabled())) return;
    // A sleeping body is left alone while the other end hardly moves. Otherwise a spring would
    // keep waking bodies that are coming to rest.
    if (!own->IsAwake() && (!other || IsStill(*other))) return;
    if (other && !other->IsAwake() && IsStill(*own)) return;
    for (b2Body* body : {own, other})
        if (body && !body->IsAwake()) body->SetAwake(true);

    b2Vec2 stretch =
        (other ? other->GetWorldPoint(spring.Anchors[1]) : spring.Anchors[1]) - own->GetWorldPoint(spring.Anchors[0]);
    float length = stretch.Length(), rest = static_cast<const SpringJoint&>(spring.Owner).Distance() / UnitsPerMetre;
    if (rest > b2_linearSlop && length > b2_linearSlop) {
        strands.emplace_back(spring, (1 / length) * stretch, length - rest);
    } else {
        // Anchors that meet have no direction between them: pull along both axes, which also damps circling.
        strands.emplace_back(spring, b2Vec2(1, 0), stretch.x);
        strands.emplace_back(spring, b2Vec2(0, 1), stretch.y);
    }
}

}  // namespace

void Blow(const AreaEffector& wind, const ContactPairs& pairs) {
    if (!Accepts(wind, {wind.Force, wind.Direction})) return;
    Vector2 force = wind.Node().DirectionToWorld(Rotated({wind.Force, 0}, wind.Direction));
    ForEachBodyIn(wind.Node(), pairs, [&](BodyState& state) {
        b2Body& body = *state.Body;
        // Times the mass, so that light and heavy bodies speed up alike: Force works as an
        // acceleration.
        body.ApplyForceToCenter(body.GetMass() * ToMetres(force), true);
    });
}

void Float(const BuoyancyEffector& pool, const ContactPairs& pairs, b2Vec2 gravity) {
    if (!Accepts(pool, {pool.Density, pool.LinearDrag, pool.AngularDrag, pool.FlowAngle, pool.FlowForce,
                        pool.FlowVariation, pool.SurfaceLevel}))
        return;
    const SceneObject& node = pool.Node();
    Vector2 normal = node.Up();
    b2Vec2 up(normal.x, normal.y);
    float level = b2Dot(ToMetres(node.ToWorld({0, pool.SurfaceLevel})), up);
    ForEachBodyIn(node, pairs, [&](BodyState& state) {
        b2Body& body = *state.Body;
        Area whole, below;
        // A level above everything measures the whole body in the same way, so that share comes to
        // 1 once it is fully under.
        AddBelow(whole, state, up, std::numeric_limits<float>::max());
        AddBelow(below, state, up, level);
        if (below.Size <= 0) return;
        float share = below.Size / whole.Size;

        float displaced = pool.Density * below.Size * UnitsPerMetre * UnitsPerMetre;
        // Acts at the centre of the part below rather than the body's own, so that the lift can
        // also turn a tilted body.
        body.ApplyForce(-displaced * state.GravityScale * gravity, (1 / below.Size) * below.Moment, true);
        // Drawn anew for each body in each call: a FlowForce of 10 with a variation of 2 gives 8
        // to 12. Unlike wind it isn't multiplied by the mass, so light bodies drift off faster.
        float strength = pool.FlowForce + Random::Range(-pool.FlowVariation, pool.FlowVariation);
        Vector2 flow = node.DirectionToWorld(Rotated({strength * share, 0}, pool.FlowAngle));
        body.ApplyForceToCenter(ToMetres(flow), false);
        body.ApplyLinearImpulse(-body.GetMass() * LostTo(pool.LinearDrag * share) * body.GetLinearVelocity(),
                                body.GetWorldCenter(), false);
        body.ApplyAngularImpulse(-InertiaOf(body) * LostTo(pool.AngularDrag * share) * body.GetAngularVelocity(),
                                 false);
    });
}

void Pull(std::span<JointState* const> springs) {
    // After a single round those that come first have done more, and a soft body rolls off by itself.
    constexpr int Rounds = 3;
    // Strands start without impulse in each call and keep theirs from round to round, since Pull
    // corrects what it gave before.
    static std::vector<Strand> strands;
    strands.clear();
    for (const JointState* spring : springs) AddStrands(strands, *spring);
    for (int round = 0; round < Rounds; ++round)
        for (Strand& strand : strands) strand.Pull();
}

}  // namespace engine
