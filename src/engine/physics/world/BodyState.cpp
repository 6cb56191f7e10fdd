/*
 * Carries a body's settings over to the library's body, places it, works out its mass and drives
 * it to the target of a move. Create has to come before placing and moving, which work on Body;
 * Apply and UpdateMass bring later changes across. StartMove and EndMove enclose a step: the first
 * stores the velocity and replaces it by one that leads to the target, the second puts it back
 * together with gravity and drag.
 */
#include "engine/physics/world/BodyState.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/world/ShapeState.h"

namespace engine {

namespace {

// The library sorts a placed body into its tree anew, and once more as it moves on. A soft body corrects its
// ring by a hair in every step: that can wait for the step.
bool Nudge(b2Body& body, b2Vec2 position, float angle) {
    constexpr float Hair = 1 / UnitsPerMetre;
    b2Vec2 way = position - body.GetPosition();
    if (body.GetType() != b2_dynamicBody || angle != body.GetAngle() || way.LengthSquared() > Hair * Hair) return false;
    // Both references lead into the body's own fields. Origin and centre of mass have to shift by
    // the same way, or the two would no longer fit together.
    const_cast<b2Vec2&>(body.GetPosition()) = position;
    const_cast<b2Vec2&>(body.GetWorldCenter()) += way;
    return true;
}

}  // namespace

Rigidbody* BodyState::On(const SceneObject& object) {
    static const ClassInfo* const type = Registry::FindClass(typeid(Rigidbody));
    for (Component* component : object.Components())
        if (&component->Class() == type) return static_cast<Rigidbody*>(component);
    return nullptr;
}

BodyState* BodyState::Nearest(const SceneObject* object) {
    for (; object; object = object->Parent())
        if (Rigidbody* body = On(*object)) return &body->State();
    return nullptr;
}

void BodyState::Create(b2World& world) {
    Body = CreateBody(world, Owner.Node(), LibraryType(Type));
    NodePosition = Body->GetPosition();
    NodeAngle = Body->GetAngle();
    Body->SetEnabled(IsSimulated);
    Apply();
    if (!IsFrozen) {
        Body->SetLinearVelocity(ToMetres(Velocity));
        Body->SetAngularVelocity(AngularVelocity * DegreesToRadians);
    }
    UpdateMass();
}

void BodyState::Place(Vector2 position, float degrees) {
    NodePosition = ToMetres(position);
    NodeAngle = NearestTurn(degrees, Body->GetAngle());
    if (!Nudge(*Body, NodePosition, NodeAngle)) Body->SetTransform(NodePosition, NodeAngle);
    WakeWithTouching(*Body);
}

void BodyState::Apply() {
    if (!Body) return;
    Body->SetGravityScale(IsFrozen ? 0 : GravityScale);
    Body->SetLinearDamping(std::max(Drag, 0.f));
    Body->SetAngularDamping(std::max(AngularDrag, 0.f));
    Body->SetBullet(IsContinuous);
    Body->SetSleepingAllowed(CanSleep);
}

void BodyState::UpdateMass() {
    constexpr float FrozenFactor = 1e7f;
    constexpr float LeastRadius = 10 / UnitsPerMetre;  // a body without shapes turns like a ring of this size
    IsMassOld = false;
    if (!Body || Type != BodyType::Dynamic) return;

    b2MassData whole{0, {0, 0}, 0}, part;
    auto forEachPart = [&](auto call) {
        for (ShapeState* shape : Shapes)
            for (b2Fixture* fixture : shape->Fixtures) {
                if (shape->IsTrigger || shape->Density <= 0) continue;
                // Density counts per square unit while the shape is in metres, hence the factor
                // twice.
                fixture->GetShape()->ComputeMass(&part, shape->Density * UnitsPerMetre * UnitsPerMetre);
                call();
            }
    };
    forEachPart([&] { whole.mass += part.mass, whole.center += part.mass * part.center; });
    if (whole.mass > 0) whole.center *= 1 / whole.mass;
    forEachPart([&] {
        // The library gives a part's inertia about the body's origin. What its distance from there
        // adds comes off, then its distance from the common centre counts, which the first pass
        // had to find.
        float own = part.I - part.mass * part.center.LengthSquared();
        whole.I += std::max(own, 0.f) + part.mass * b2DistanceSquared(part.center, whole.center);
    });

    AutoMass = whole.mass > 0 ? whole.mass : 1;
    float mass = (IsAutoMass ? AutoMass : Mass) * (IsFrozen ? FrozenFactor : 1);
    // Per mass. The library takes it about the origin and subtracts again what that adds.
    float inertia = whole.I > 0 ? whole.I / whole.mass : LeastRadius * LeastRadius;
    float away = whole.center.LengthSquared();
    // With the centre 10 m from the origin, away is 100 and the floor 0.001: enough to survive as
    // a float when the library subtracts 100 again, so that the inertia stays above 0.
    inertia = std::max(inertia, 1e-5f * away) + away;
    bool canTurn = !IsFrozen && !IsRotationFrozen;
    b2MassData data{mass, whole.center, canTurn ? mass * inertia : 0};
    Body->SetMassData(&data);
    if (!canTurn) Body->SetAngularVelocity(0);
}

void BodyState::StartMove() {
    constexpr float LongestSweep = 60;  // units; the library stops at 64
    if (IsFrozen) return Target.reset();
    Vector2 way = *Target - ToUnits(Body->GetPosition());
    float length = glm::length(way);
    bool isSwept = Type != BodyType::Static && IsSimulated;
    // A way of 100 units is cut to its last 60: the body jumps 40 and sweeps the rest. One that is
    // not swept jumps the whole way and gets velocity 0.
    if (!isSwept || length > LongestSweep) {
        way *= isSwept ? LongestSweep / length : 0;
        Body->SetTransform(ToMetres(*Target - way), Body->GetAngle());
    }
    Velocity = ToUnits(Body->GetLinearVelocity());
    // Gravity and drag would bend the sweep away from the target; EndMove brings them back through
    // Apply.
    Body->SetGravityScale(0);
    Body->SetLinearDamping(0);
    Body->SetLinearVelocity(ToMetres(way / Time::Step()));
    Wake(*Body);
}

void BodyState::EndMove() {
    // A kinematic body is set exactly on its target, free of rounding. A dynamic one stays where
    // the step left it, as something may have stopped it.
    if (Type == BodyType::Kinematic) Body->SetTransform(ToMetres(*Target), Body->GetAngle());
    Body->SetLinearVelocity(ToMetres(Velocity));
    Target.reset();
    Apply();
}

b2BodyType LibraryType(BodyType type) {
    return type == BodyType::Dynamic ? b2_dynamicBody : type == BodyType::Kinematic ? b2_kinematicBody : b2_staticBody;
}

b2Body* CreateBody(b2World& world, const SceneObject& node, b2BodyType type) {
    b2BodyDef definition;
    definition.type = type;
    if (IsFinite(node.Position()))
        definition.position = ToMetres(node.Position());
    else
        Log::WarningOnce("{} ({}): a place that is not finite", node.Name(), node.Id());
    definition.angle = node.Rotation() * DegreesToRadians;
    return world.CreateBody(&definition);
}

void WakeWithTouching(b2Body& body) {
    Wake(body);
    for (b2ContactEdge* edge = body.GetContactList(); edge; edge = edge->next) Wake(*edge->other);
}

float NearestTurn(float degrees, float radians) {
    // The remainder is at most half a turn either way. For 10 degrees with the body at 350 it is
    // 20, so the result is 370 and not 10, in radians.
    return radians + std::remainder(degrees * DegreesToRadians - radians, 2 * Pi);
}

}  // namespace engine
