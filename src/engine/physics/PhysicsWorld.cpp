/*
 * Runs a Box2D world beside the scene graph: poses set on nodes go into the bodies before a step,
 * and the bodies' new poses go back into the nodes after it. Changes to shapes, body order and
 * joints merely raise flags, which Sync settles together before a step, before drawing or when a
 * mass is asked for. Its order counts: poses can mark shapes for rebuilding, rebuilt shapes make
 * masses old, and joints need the finished bodies. Touches are gathered into _pairs after the step
 * and told last.
 */
#include "engine/physics/PhysicsWorld.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/core/Time.h"
#include "engine/physics/Forces.h"
#include "engine/physics/Layers.h"
#include "engine/physics/PhysicsSettings.h"

namespace engine {

namespace {

constexpr float LongestSweep = 60;  // units in one step; the library stops at 64

PhysicsWorld* TheWorld = nullptr;  // made for the first component; outlives them all

// The hooks are joined during static initialisation, before a world exists, hence the null test in
// each.
const bool isJoined = [] {
    Loop::Join(Loop::Phase::Step, 0, [] { if (TheWorld) TheWorld->Step(); });
    // What a node has placed is not drawn on its way there.
    Loop::Join(Loop::Phase::Draw, -1000, [] { if (TheWorld) TheWorld->Sync(); });
    Loop::Join(Loop::Phase::BeforeFree, 0, [] { if (TheWorld) TheWorld->EndFrame(); });
    return true;
}();

bool IsFinite(Vector2 v) { return std::isfinite(v.x) && std::isfinite(v.y); }

// Matches the class record itself by address, which is what permits the static_cast.
Rigidbody* BodyOn(const SceneObject& object) {
    static const ClassInfo* const type = Registry::FindClass(typeid(Rigidbody));
    for (Component* component : object.Components())
        if (&component->Class() == type) return static_cast<Rigidbody*>(component);
    return nullptr;
}

// The search begins at the object itself, so whoever wants the body above a body passes the
// parent. A body that is switched off is found too; its state then has no Body.
BodyState* NearestBody(const SceneObject* object) {
    for (; object; object = object->Parent())
        if (Rigidbody* body = BodyOn(*object)) return &body->State();
    return nullptr;
}

// Bodies turn but have no size: scales, the body's own among them, go into the shapes.
Frame FrameInBody(const SceneObject& object, const SceneObject& body) {
    Frame frame;
    // Each ancestor's local frame goes in front of what has been gathered below it. The body must
    // be the object or one of its ancestors, since the walk has no other end.
    for (const SceneObject* node = &object; node != &body; node = node->Parent()) {
        Vector2 scale(node->LocalScale());
        float degrees = node->LocalRotation();
        frame = Frame{Rotated({scale.x, 0}, degrees), Rotated({0, scale.y}, degrees), node->LocalPosition()} * frame;
    }
    // Turning the world axes back by the body's rotation leaves its scale: at 90 degrees with a
    // scale of (2, 1) the first axis is (0, 2) and comes back as (2, 0). The origin stays zero
    // because the b2Body carries the position.
    const Matrix& world = body.WorldMatrix();
    float back = -body.Rotation();
    return Frame{Rotated(Vector2(world[0]), back), Rotated(Vector2(world[1]), back), {0, 0}} * frame;
}

bool IsSame(const Frame& a, const Frame& b) {
    // The tolerance grows with the length, as rounding does: for a vector 99 long it is 0.01.
    auto isNear = [](Vector2 p, Vector2 q) { return glm::distance(p, q) <= 1e-4f * (1 + glm::length(p)); };
    return isNear(a.X, b.X) && isNear(a.Y, b.Y) && isNear(a.Origin, b.Origin);
}

// Fills the fields directly instead of calling Set, which would work out the hull anew and merge
// close corners. The corners must run counter-clockwise: a bottom edge (1, 0) then gets the normal
// (0, -1), which points outwards.
b2PolygonShape ToPolygon(const ConvexPart& part) {
    b2PolygonShape polygon;
    polygon.m_count = part.Count;
    for (int i = 0; i < part.Count; ++i) {
        polygon.m_vertices[i] = ToMetres(part.Corners[size_t(i)]);
        Vector2 edge = part.Corners[size_t((i + 1) % part.Count)] - part.Corners[size_t(i)];
        polygon.m_normals[i] = b2Vec2(edge.y, -edge.x);
        polygon.m_normals[i].Normalize();
    }
    polygon.m_centroid = polygon.m_vertices[0];  // until the mass is known
    b2MassData mass;
    polygon.ComputeMass(&mass, 1);
    polygon.m_centroid = mass.center;
    return polygon;
}

// SetTransform wakes nobody, so a sleeping neighbour would hang in the air once its support is
// gone. The contact list also holds pairs whose bounding boxes merely overlap, so near bodies wake
// as well.
void WakeWithTouching(b2Body& body) {
    if (body.GetType() != b2_staticBody && !body.IsAwake()) body.SetAwake(true);
    for (b2ContactEdge* edge = body.GetContactList(); edge; edge = edge->next)
        if (!edge->other->IsAwake()) edge->other->SetAwake(true);
}

// Hinges have limits, so an angle is told from the same one a turn further.
float NearestTurn(float degrees, float radians) {
    // With the body at 360 degrees, 10 becomes 370; with the body at 0, 350 becomes -10.
    return radians + std::remainder(degrees * DegreesToRadians - radians, 2 * Pi);
}

b2BodyType LibraryType(BodyType type) {
    return type == BodyType::Dynamic ? b2_dynamicBody : type == BodyType::Kinematic ? b2_kinematicBody : b2_staticBody;
}

b2Body* MakeBody(b2World& world, const SceneObject& node, b2BodyType type) {
    b2BodyDef definition;
    definition.type = type;
    // A place that is not finite leaves the definition at the origin, because the library cannot
    // work with such numbers.
    if (IsFinite(node.Position())) definition.position = ToMetres(node.Position());
    else Log::WarningOnce("{} lies nowhere: its place is not finite", node.Name());
    definition.angle = node.Rotation() * DegreesToRadians;
    return world.CreateBody(&definition);
}

}  // namespace

PhysicsWorld& PhysicsWorld::Get() {
    if (!TheWorld) TheWorld = new PhysicsWorld;
    return *TheWorld;
}

PhysicsWorld::PhysicsWorld() : _world(ToMetres(PhysicsSettings::Get().Gravity)) {
    _world.SetContactListener(this);
    _world.SetContactFilter(this);
    b2BodyDef still;
    // A body definition is static and at the origin unless told otherwise. This one is the far end
    // of joints that are tied to the world.
    _still = _world.CreateBody(&still);
}

void PhysicsWorld::Step() {
    Sync();
    // The effectors work from the pairs of the previous step, since those of this one are noted
    // after the library has run.
    for (const AreaEffector* wind : _winds) Blow(*wind, _pairs);
    for (const BuoyancyEffector* pool : _pools) Float(*pool, _pairs, _world.GetGravity());
    for (const JointState* spring : _springs) Pull(*spring);
    // Comes after the forces, because a move replaces the body's velocity for this step.
    for (BodyState* body : _bodies)
        if (body->Target) StartMove(*body);
    _begun.clear();
    const PhysicsSettings& settings = PhysicsSettings::Get();
    _world.Step(Time::Step(), settings.VelocityIterations, settings.PositionIterations);
    TellPoses();
    _overlaps.Find(_world);
    FindTouches();
    _pairs.Tell();
}

void PhysicsWorld::Sync() {
    TakePoses();
    // A collider may have been destroyed while it waited, and a removed one lowers IsOld without
    // leaving the list. One that was removed and added again is listed twice; the first entry
    // builds it and the second is passed over.
    for (size_t i = 0; i < _old.size(); ++i)
        if (_old[i] && _old[i]->State().IsOld) Build(_old[i]->State());
    _old.clear();
    _ground.Join();
    // Outer bodies must come before those nested in them, because TellPoses writes a parent before
    // its children and reads Above->HasNodeMoved. A body inside a body inside a third has Depth 2.
    if (_isOrderOld) {
        _isOrderOld = false;
        for (BodyState* body : _bodies) {
            body->Above = NearestBody(body->Owner.Node().Parent());
            body->Depth = 0;
            for (BodyState* above = body->Above; above; above = NearestBody(above->Owner.Node().Parent())) ++body->Depth;
        }
        std::stable_sort(_bodies.begin(), _bodies.end(), [](BodyState* a, BodyState* b) { return a->Depth < b->Depth; });
    }
    if (std::exchange(_areMassesOld, false))
        for (BodyState* body : _bodies)
            if (body->IsMassOld) UpdateMass(*body);
    // The flag is lowered before the attempt, so a joint that cannot be built yet is not tried at
    // each Sync. It gets another chance when a body or joint is added, or a body goes.
    if (std::exchange(_areJointsOld, false))
        for (JointState* joint : _joints)
            if (!joint->IsBuilt) Build(*joint);
}

// ---- poses -----------------------------------------------------------------------------------------

void PhysicsWorld::TakePoses() {
    static const ClassInfo* const colliderType = Registry::FindClass(typeid(Collider));
    const std::vector<Ref<SceneObject>>& moved = SceneObjectAccess::Moved();
    if (moved.empty()) return;
    // The size is read afresh and the Ref copied, so the list may grow during the walk.
    for (size_t i = 0; i < moved.size(); ++i) {
        Ref<SceneObject> object = moved[i];
        // Skipping is enough, since the pose is read from the node again when a body is made.
        if (!object || !object->IsActive()) continue;
        if (Rigidbody* body = BodyOn(*object)) TakePose(body->State());
        for (Component* component : object->Components())
            if (component->Class().Base == colliderType) TakePose(static_cast<Collider*>(component)->State());
    }
    SceneObjectAccess::ClearMoved();
}

void PhysicsWorld::TakePose(BodyState& body) {
    if (!body.Body) return;
    SceneObject& node = body.Owner.Node();
    // The node hangs under another body now, so Above and Depth no longer hold.
    if (NearestBody(node.Parent()) != body.Above) _isOrderOld = true;
    // The pose last exchanged with the node, not the body's present one, tells whether somebody
    // has moved the node since.
    Vector2 position = node.Position(), known = ToUnits(body.NodePosition);
    if (!IsFinite(position)) {
        Log::WarningOnce("{} ({}): a place that is not finite", node.Name(), body.Owner.Id());
        // The node is put back where the body is, so the bad number goes no further.
        return SceneObjectAccess::WriteWorldPose(node, known, body.NodeAngle * RadiansToDegrees);
    }
    // The way through the frames above costs the last digits.
    float exact = 1e-4f + 2.5e-7f * (std::abs(known.x) + std::abs(known.y));
    // Angles are compared without whole turns: 370 held by the body and 10 on the node are the
    // same.
    bool hasTurned = std::abs(std::remainder(node.Rotation() - body.NodeAngle * RadiansToDegrees, 360.f)) > 1e-3f;
    // At (1000, 0) a shift of up to 0.00035 units still counts as rounding.
    if (!hasTurned && glm::distance(position, known) <= exact) return;
    Place(body, position, node.Rotation());
    SceneObjectAccess::CutSmoothing(node);
}

void PhysicsWorld::TakePose(ShapeState& shape) {
    // A shape that waits to be rebuilt has its layer and frame read again by Build.
    if (!shape.IsOn || shape.IsOld) return;
    SceneObject& node = shape.Owner.Node();
    if (shape.Layer != node.Layer()) {
        shape.Layer = node.Layer();
        MeetAnew(shape);
        if (shape.Ground) Rebuild(shape);  // it has other neighbours now
    }
    BodyState* home = NearestBody(&node);
    // A shape whose body is off has no fixtures whose frame could be wrong, so only a change of
    // home matters then.
    if (home != shape.Home || (shape.Body && !IsSame(FrameInBody(node, home ? home->Owner.Node() : node), shape.InBody)))
        Rebuild(shape);
    // Shapes with a home are carried by its body. What follows concerns a lone collider, which has
    // a b2Body of its own.
    if (home || shape.Home) return;

    // Needed even if Rebuild was called above: Build keeps a lone collider's existing body and
    // does not move it.
    b2Vec2 position = ToMetres(node.Position());
    float angle = NearestTurn(node.Rotation(), shape.Body->GetAngle());
    if (!position.IsValid()) return Log::WarningOnce("{} ({}): a place that is not finite", node.Name(), shape.Owner.Id());
    if (position == shape.Body->GetPosition() && angle == shape.Body->GetAngle()) return;
    // What moves is noticed by sleeping bodies only when it is no static one.
    shape.Body->SetType(b2_kinematicBody);
    shape.Body->SetTransform(position, angle);
    WakeWithTouching(*shape.Body);
    _overlaps.Moved(shape);
    if (shape.Ground) _ground.Move(shape);
}

// Records the pose as already exchanged with the node, so neither TakePose nor TellPoses takes it
// for a new movement.
void PhysicsWorld::Place(BodyState& body, Vector2 position, float degrees) {
    body.NodePosition = ToMetres(position);
    body.NodeAngle = NearestTurn(degrees, body.Body->GetAngle());
    body.Body->SetTransform(body.NodePosition, body.NodeAngle);
    WakeWithTouching(*body.Body);
    // Box2D makes contacts only where at least one of the two bodies is dynamic. Shapes of the
    // other types are therefore reported to _overlaps when they move.
    if (body.Type != BodyType::Dynamic)
        for (ShapeState* shape : body.Shapes) _overlaps.Moved(*shape);
}

// Turns a requested place into the velocity that covers the way in one step, so the body meets
// what lies between. Gravity and damping are off meanwhile, as they would make it miss the target;
// EndMove puts them back. With a step of 0.02 seconds, a way of 3 units needs 150 units per
// second.
void PhysicsWorld::StartMove(BodyState& body) {
    Vector2 target = *body.Target, way = target - ToUnits(body.Body->GetPosition());
    if (body.IsFrozen || body.Type == BodyType::Static) {
        body.Target.reset();
        // NodePosition is left alone, so TellPoses sees the difference and writes the new place to
        // the node.
        if (!body.IsFrozen) body.Body->SetTransform(ToMetres(target), body.Body->GetAngle());
        return;
    }
    float length = glm::length(way);
    // A longer way is jumped except for its end: of 100 units the first 40 are skipped and the
    // last 60 swept.
    if (length > LongestSweep) {
        way *= LongestSweep / length;
        body.Body->SetTransform(ToMetres(target - way), body.Body->GetAngle());
    }
    // Velocity is free to hold the old value here, since it is otherwise used while the body is
    // off or frozen.
    body.Velocity = ToUnits(body.Body->GetLinearVelocity());
    body.Body->SetGravityScale(0);
    body.Body->SetLinearDamping(0);
    body.Body->SetLinearVelocity(ToMetres(way / Time::Step()));
    body.Body->SetAwake(true);
}

// A kinematic body is set exactly on its target, which removes rounding. A dynamic one stays where
// its contacts stopped it.
void PhysicsWorld::EndMove(BodyState& body) {
    if (body.Type == BodyType::Kinematic) body.Body->SetTransform(ToMetres(*body.Target), body.Body->GetAngle());
    body.Body->SetLinearVelocity(ToMetres(body.Velocity));
    body.Target.reset();
    ApplySettings(body);
}

void PhysicsWorld::TellPoses() {
    for (BodyState* body : _bodies) {
        if (body->Target) EndMove(*body);
        b2Vec2 position = body->Body->GetPosition();
        float angle = body->Body->GetAngle();
        bool hasMoved = position != body->NodePosition || angle != body->NodeAngle;
        // A frozen dynamic body is merely very heavy, so the solver may still shift it a little;
        // it is put back each time.
        if (hasMoved && body->IsFrozen) {
            body->Body->SetTransform(position = body->NodePosition, angle = body->NodeAngle);
            body->Body->SetLinearVelocity({0, 0});
            hasMoved = false;
        }
        // Writing the pose of an outer body takes the nodes below along. A nested body must then
        // write its own pose again, even if it has not moved itself.
        body->HasNodeMoved = hasMoved || (body->Above && body->Above->HasNodeMoved);
        if (!body->HasNodeMoved) continue;
        body->NodePosition = position;
        body->NodeAngle = angle;
        SceneObjectAccess::WriteWorldPose(body->Owner.Node(), ToUnits(position), angle * RadiansToDegrees);
        if (hasMoved && body->Type != BodyType::Dynamic)
            for (ShapeState* shape : body->Shapes) _overlaps.Moved(*shape);
    }
    SceneObjectAccess::ClearMoved();  // what hangs below the bodies went with them
}

// ---- bodies ----------------------------------------------------------------------------------------

void PhysicsWorld::Add(BodyState& body) {
    SceneObject& node = body.Owner.Node();
    body.Body = MakeBody(_world, node, LibraryType(body.Type));
    body.NodePosition = body.Body->GetPosition();
    body.NodeAngle = body.Body->GetAngle();
    body.Body->SetEnabled(body.IsSimulated);
    ApplySettings(body);
    if (!body.IsFrozen) {
        body.Body->SetLinearVelocity(ToMetres(body.Velocity));
        body.Body->SetAngularVelocity(body.AngularVelocity * DegreesToRadians);
    }
    UpdateMass(body);
    _bodies.push_back(&body);
    // Shapes stay listed while their body is off, but without fixtures. Marking them gives them
    // fixtures on the new b2Body at the next Sync.
    for (ShapeState* shape : body.Shapes) Rebuild(*shape);
    _isOrderOld = _areJointsOld = true;
    SceneObjectAccess::Watch(node, true);
    if (body.IsSmooth) node.SetSmooth(true);
}

// Joints and fixtures go first: the library frees them together with the body, which would leave
// Built and Fixtures pointing at freed memory. The shapes keep their Home, so that Add finds them
// again.
void PhysicsWorld::Remove(BodyState& body) {
    if (!body.Body) return;
    while (!body.Joints.empty()) Unbuild(*body.Joints.back());
    for (ShapeState* shape : body.Shapes) {
        _pairs.Remove(*shape);
        _overlaps.Remove(*shape);
        Clear(*shape);
        shape->Body = nullptr;
    }
    _world.DestroyBody(body.Body);
    body.Body = nullptr;
    // A body that is switched on again starts at rest, unless a velocity is set while it is off.
    body.Velocity = {0, 0};
    body.AngularVelocity = 0;
    body.Target.reset();
    std::erase(_bodies, &body);
    _isOrderOld = _areJointsOld = true;
    if (body.IsSmooth) body.Owner.Node().SetSmooth(false);
}

// Expects Remove to have run before. With Home empty, Build takes a remaining shape.Body for the
// collider's own and destroys it.
void PhysicsWorld::Forget(BodyState& body) {
    for (ShapeState* shape : body.Shapes) {
        shape->Home = nullptr;
        Rebuild(*shape);
    }
    body.Shapes.clear();
}

// Colliders below may have been built as lone ones, or for a body further up. Build moves them
// over to this one.
void PhysicsWorld::Adopt(BodyState& body) {
    for (Collider* collider : body.Owner.Colliders())
        if (collider->State().IsOn) Rebuild(collider->State());
}

void PhysicsWorld::ApplySettings(BodyState& body) {
    if (!body.Body) return;
    body.Body->SetGravityScale(body.IsFrozen ? 0 : body.GravityScale);
    body.Body->SetLinearDamping(std::max(body.Drag, 0.f));
    body.Body->SetAngularDamping(std::max(body.AngularDrag, 0.f));
    body.Body->SetBullet(body.IsContinuous);
    body.Body->SetSleepingAllowed(body.CanSleep);
}

void PhysicsWorld::ChangeType(BodyState& body) {
    if (!body.Body) return;
    // The library works out masses of its own when the type changes, so ours must be set again
    // afterwards.
    body.Body->SetType(LibraryType(body.Type));
    UpdateMass(body);
    for (ShapeState* shape : body.Shapes) {
        _overlaps.Remove(*shape);
        _overlaps.Moved(*shape);
        // An outline counts as ground unless its body is dynamic, so a new type may call for other
        // fixtures.
        if (!shape->IsTrigger && dynamic_cast<PolygonCollider*>(&shape->Owner)) Rebuild(*shape);
    }
}

void PhysicsWorld::ChangeSimulated(BodyState& body) {
    if (!body.Body) return;
    if (!body.IsSimulated)
        for (ShapeState* shape : body.Shapes) {
            _pairs.Remove(*shape);
            _overlaps.Remove(*shape);
        }
    body.Body->SetEnabled(body.IsSimulated);
}

void PhysicsWorld::UpdateMass(BodyState& body) {
    // Makes a frozen dynamic body practically immovable while it keeps its contacts.
    constexpr float FrozenFactor = 1e7f;
    constexpr float LeastRadius = 10 / UnitsPerMetre;  // a body without shapes turns like a ring of this size
    body.IsMassOld = false;
    // The flag may be lowered even so: Add and ChangeType call this again when a mass begins to
    // matter.
    if (!body.Body || body.Type != BodyType::Dynamic) return;

    b2MassData whole{0, {0, 0}, 0}, part;
    auto forEachPart = [&](auto call) {
        for (ShapeState* shape : body.Shapes)
            for (b2Fixture* fixture : shape->Fixtures) {
                if (shape->IsTrigger || shape->Density <= 0) continue;
                // Density is per square unit but the shapes are in metres. If a metre were 10
                // units, a density of 2 would become 200.
                fixture->GetShape()->ComputeMass(&part, shape->Density * UnitsPerMetre * UnitsPerMetre);
                call();
            }
    };
    forEachPart([&] { whole.mass += part.mass, whole.center += part.mass * part.center; });
    if (whole.mass > 0) whole.center *= 1 / whole.mass;
    forEachPart([&] {
        float own = part.I - part.mass * part.center.LengthSquared();
        whole.I += std::max(own, 0.f) + part.mass * b2DistanceSquared(part.center, whole.center);
    });

    body.AutoMass = whole.mass > 0 ? whole.mass : 1;
    float mass = body.IsAutoMass ? body.AutoMass : body.Mass;
    float away = whole.center.LengthSquared();
    // Per mass; the library takes it about the origin and subtracts again what that adds.
    float inertia = whole.I > 0 ? whole.I / whole.mass : LeastRadius * LeastRadius;
    // With the centre far from the origin, a tiny inertia would be lost in rounding when the
    // library subtracts again. The lower bound, in proportion to that distance, keeps the rest
    // above zero.
    inertia = std::max(inertia, 1e-5f * away) + away;
    if (body.IsFrozen) mass *= FrozenFactor;
    bool canTurn = !body.IsFrozen && !body.IsRotationFrozen;
    // An inertia of zero is how the library is told that a body cannot be turned by forces.
    b2MassData data{mass, whole.center, canTurn ? mass * inertia : 0};
    body.Body->SetMassData(&data);
    // Zero inertia stops new spin only; what the body already has would go on turning it.
    if (!canTurn) body.Body->SetAngularVelocity(0);
}

// ---- colliders -------------------------------------------------------------------------------------

void PhysicsWorld::Add(ShapeState& shape) {
    // IsOn must be set first, because Rebuild ignores shapes that are off. IsFresh makes the first
    // Build report the shape as added rather than moved.
    shape.IsOn = shape.IsFresh = true;
    Rebuild(shape);
    SceneObjectAccess::Watch(shape.Owner.Node(), true);
}

void PhysicsWorld::Remove(ShapeState& shape) {
    if (!shape.IsOn) return;
    // Lowering IsOld makes Sync pass over an entry that still waits in _old.
    shape.IsOn = shape.IsOld = false;
    _pairs.Remove(shape);
    _overlaps.Remove(shape);
    Clear(shape);
    if (shape.Home) std::erase(shape.Home->Shapes, &shape);
    else if (shape.Body) _world.DestroyBody(shape.Body);
    shape.Home = nullptr;
    shape.Body = nullptr;
}

// Marks the shape and leaves the work to Sync, so several changes in between cost one build. IsOld
// also keeps a waiting shape from being listed again.
void PhysicsWorld::Rebuild(ShapeState& shape) {
    if (!shape.IsOn || shape.IsOld) return;
    shape.IsOld = true;
    _old.push_back(&shape.Owner);
}

void PhysicsWorld::Clear(ShapeState& shape) {
    if (!shape.Fixtures.empty()) {
        // Must come before the fixtures go, since the list of touching bodies goes with them.
        WakeWithTouching(*shape.Body);
        for (b2Fixture* fixture : shape.Fixtures) shape.Body->DestroyFixture(fixture);
        shape.Fixtures.clear();
    }
    if (shape.Ground) {
        for (b2Fixture* edge : shape.Ground->Edges) shape.Body->DestroyFixture(edge);
        _ground.Remove(shape);
    }
    if (shape.Home) shape.Home->IsMassOld = _areMassesOld = true;
}

void PhysicsWorld::Build(ShapeState& shape) {
    shape.IsOld = false;
    // Clears while Home and Body still name the old owner, whose fixtures these are and whose mass
    // changes.
    Clear(shape);
    SceneObject& node = shape.Owner.Node();
    BodyState* home = NearestBody(&node);
    if (home != shape.Home) {
        if (shape.Home) std::erase(shape.Home->Shapes, &shape);
        else if (shape.Body) _world.DestroyBody(shape.Body);
        shape.Body = nullptr;
        shape.Home = home;
        if (home) home->Shapes.push_back(&shape);
    }
    if (home) shape.Body = home->Body;  // none while the body is off
    else if (!shape.Body) shape.Body = MakeBody(_world, node, b2_staticBody);
    // The shape stays listed in its home, and Add marks it again when that body is switched on.
    if (!shape.Body) return;

    shape.Layer = node.Layer();
    shape.InBody = FrameInBody(node, home ? home->Owner.Node() : node);
    BuildFixtures(shape);
    if (home) home->IsMassOld = _areMassesOld = true;
    if (std::exchange(shape.IsFresh, false)) _overlaps.Added(shape);
    else _overlaps.Moved(shape);
}

void PhysicsWorld::BuildFixtures(ShapeState& shape) {
    std::vector<Vector2> outline;
    // The points are stored in the body's frame with scale and offset worked in, so a change of
    // either means building anew.
    for (Vector2 point : shape.Owner.Outline()) {
        outline.push_back(shape.InBody * (point + shape.Offset));
        if (!IsFinite(outline.back())) return Log::WarningOnce("{} has a size that is not finite", shape.Owner.Node().Name());
    }
    if (float radius = shape.Owner.OutlineRadius(); radius > 0) {
        b2CircleShape circle;
        circle.m_p = ToMetres(outline[0]);
        // The library has no ellipses, so the larger scale wins: radius 5 under a scale of (2, 1)
        // becomes 10 units.
        circle.m_radius = radius * std::max(glm::length(shape.InBody.X), glm::length(shape.InBody.Y)) / UnitsPerMetre;
        if (circle.m_radius > 0) shape.Fixtures.push_back(shape.AddFixture(circle, shape.IsTrigger));
        return;
    }
    // A box may be thinner than what an outline of many points keeps.
    bool isBox = dynamic_cast<BoxCollider*>(&shape.Owner);
    // ToPolygon needs counter-clockwise corners, and a mirroring scale reverses them. A negative
    // area shows that.
    if (!isBox) outline = Tidied(outline);
    else if (SignedArea(outline) < 0) std::reverse(outline.begin(), outline.end());
    // For ground the convex parts form the core and are added the way a trigger's are; _ground
    // gets the outline for the surface.
    bool isGround = !isBox && !shape.IsTrigger && !outline.empty() && !(shape.Home && shape.Home->Type == BodyType::Dynamic);
    for (const ConvexPart& part : ConvexParts(outline))
        shape.Fixtures.push_back(shape.AddFixture(ToPolygon(part), shape.IsTrigger || isGround));
    if (isGround) _ground.Add(shape, std::move(outline));
}

// ---- who meets whom --------------------------------------------------------------------------------

bool PhysicsWorld::Meet(const ShapeState& a, const ShapeState& b) {
    if (!Layers::Meet(a.Layer, b.Layer)) return false;
    // An ignored pair is looked up in one place, the list of the collider with the larger id: for
    // 7 and 12, the list of 12 must name 7.
    const ShapeState& younger = a.Owner.Id() > b.Owner.Id() ? a : b;
    const ShapeState& older = &younger == &a ? b : a;
    const std::vector<uint64_t>& ignored = younger.Ignored;
    if (std::find(ignored.begin(), ignored.end(), older.Owner.Id()) != ignored.end()) return false;
    // Joints keep solid shapes of two bodies apart; triggers feel each other across a joint all
    // the same.
    if (a.IsTrigger || b.IsTrigger || !a.Home || !b.Home) return true;
    // A built joint is listed at both its bodies, so the shorter list is enough.
    const BodyState& tied = a.Home->Joints.size() < b.Home->Joints.size() ? *a.Home : *b.Home;
    const BodyState* other = &tied == a.Home ? b.Home : a.Home;
    return std::none_of(tied.Joints.begin(), tied.Joints.end(), [&](const JointState* joint) {
        return !joint->CanCollide && (joint->Bodies[0] == other || joint->Bodies[1] == other);
    });
}

// The library asks when two fixtures come near and again after Refilter, not at each step.
// Whatever changes the answer of Meet must therefore refilter.
bool PhysicsWorld::ShouldCollide(b2Fixture* a, b2Fixture* b) {
    ShapeState &first = StateOf(a), &second = StateOf(b);
    // Triggers feel the core of the ground; its surface would add nothing.
    if (first.IsTrigger && b->GetType() == b2Shape::e_chain) return false;
    if (second.IsTrigger && a->GetType() == b2Shape::e_chain) return false;
    return Meet(first, second);
}

// Refilter settles the library's contacts at its next step, while pairs already noted are dropped
// here at once.
void PhysicsWorld::MeetAnew(ShapeState& shape) {
    for (b2Fixture* fixture : shape.Fixtures) fixture->Refilter();
    if (shape.Ground)
        for (b2Fixture* edge : shape.Ground->Edges) edge->Refilter();
    _pairs.Remove(shape, [](const ContactPairs::Pair& pair) { return !Meet(*pair.Shapes[0], *pair.Shapes[1]); });
    if (shape.Body && shape.Body->GetType() != b2_dynamicBody) _overlaps.Moved(shape);
}

void PhysicsWorld::MeetAnew() {
    for (b2Body* body = _world.GetBodyList(); body; body = body->GetNext())
        for (b2Fixture* fixture = body->GetFixtureList(); fixture; fixture = fixture->GetNext())
            MeetAnew(StateOf(fixture));
}

void PhysicsWorld::PreSolve(b2Contact* contact, const b2Manifold*) {
    b2Fixture *a = contact->GetFixtureA(), *b = contact->GetFixtureB();
    // Materials are shared and may change, so each step asks them.
    const PhysicsMaterial &first = StateOf(a).Surface(), &second = StateOf(b).Surface();
    // Friction mixes as the root of the product, so 0.9 and 0.4 give 0.6; for bounciness the
    // larger value counts.
    contact->SetFriction(b2MixFriction(first.Friction(), second.Friction()));
    contact->SetRestitution(b2MixRestitution(first.Bounciness(), second.Bounciness()));
    if (Ground::IsCore(*a) || Ground::IsCore(*b)) _ground.PushOut(*contact);
}

void PhysicsWorld::FindTouches() {
    // Asks the contacts themselves after the step, so a lasting touch is noted anew each time.
    for (b2Contact* contact = _world.GetContactList(); contact; contact = contact->GetNext()) {
        if (!contact->IsTouching()) continue;
        b2Fixture *a = contact->GetFixtureA(), *b = contact->GetFixtureB();
        if ((Ground::IsCore(*a) || Ground::IsCore(*b)) && !_ground.CountsAsTouch(*contact)) continue;
        _pairs.Note(StateOf(a), StateOf(b), contact);
    }
    // A contact may begin and end within one step, as in a quick bounce. It is noted without a
    // contact, so that the short touch is not lost.
    for (b2Contact* contact : _begun) {
        b2Fixture *a = contact->GetFixtureA(), *b = contact->GetFixtureB();
        if (!contact->IsTouching() && !Ground::IsCore(*a) && !Ground::IsCore(*b))
            _pairs.Note(StateOf(a), StateOf(b), nullptr);
    }
    _ground.SwitchCores();
    _overlaps.Note(_pairs);
}

// ---- joints ----------------------------------------------------------------------------------------

void PhysicsWorld::Add(JointState& joint) {
    joint.IsOn = true;
    // A joint that is switched on again takes its anchor and angle from where the bodies are then.
    joint.HasBegun = false;
    _joints.push_back(&joint);
    _areJointsOld = true;
}

void PhysicsWorld::Remove(JointState& joint) {
    if (!joint.IsOn) return;
    joint.IsOn = false;
    Unbuild(joint);
    std::erase(_joints, &joint);
}

void PhysicsWorld::Build(JointState& joint) {
    Rigidbody *own = joint.Owner.Body(), *connected = joint.Connected;
    // An empty Connected means the world. One whose body has been destroyed does not, and leaves
    // the joint unbuilt.
    bool isToWorld = joint.Connected == Ref<Rigidbody>();
    if (!own || !own->State().Body || own == connected) return;
    if (!isToWorld && (!connected || !connected->State().Body)) return;
    b2Body *a = own->State().Body, *b = isToWorld ? _still : connected->State().Body;
    // Taken at the first build only, so a joint rebuilt after a body was off keeps its original
    // angle instead of the present one.
    if (!joint.HasBegun) {
        if (joint.IsAutoAnchor) joint.ConnectedAnchor = joint.Owner.ConnectedAnchor();
        joint.Angle = b->GetAngle() - a->GetAngle();
        joint.HasBegun = true;
    }
    // Anchors are given in the node's scaled space, while bodies have no scale. Without a body the
    // anchor is a world position, which fits _still at the origin.
    auto inBody = [](Rigidbody* body, Vector2 anchor) {
        return ToMetres(body ? FrameInBody(body->Node(), body->Node()) * anchor : anchor);
    };
    joint.Anchors[0] = inBody(own, joint.Anchor);
    joint.Anchors[1] = inBody(connected, joint.ConnectedAnchor);
    joint.Bodies[0] = &own->State();
    joint.Bodies[1] = isToWorld ? nullptr : &connected->State();
    joint.Built = MakeJoint(_world, joint, *a, *b);
    // What the library has no joint for is pulled by Step as a spring.
    if (!joint.Built) _springs.push_back(&joint);
    joint.IsBuilt = true;
    for (BodyState* body : joint.Bodies)
        if (body) {
            body->Joints.push_back(&joint);
            body->Body->SetAwake(true);
        }
    // Comes after the joint is listed at its bodies, where Meet looks for it. One body's fixtures
    // suffice, since a contact between the two involves both.
    if (!joint.CanCollide)
        for (b2Fixture* fixture = a->GetFixtureList(); fixture; fixture = fixture->GetNext()) fixture->Refilter();
}

// Both b2Bodies must still exist, as they are woken here; Remove therefore calls this before it
// destroys one. The joint stays in _joints and is tried again at the next Sync.
void PhysicsWorld::Unbuild(JointState& joint) {
    if (!joint.IsBuilt) return;
    joint.IsBuilt = false;
    _areJointsOld = true;
    if (joint.Built) _world.DestroyJoint(joint.Built);
    else std::erase(_springs, &joint);
    joint.Built = nullptr;
    // Kept now, because the loop empties the slots and the fixtures are needed after it.
    b2Body* own = joint.Bodies[0]->Body;
    for (BodyState*& body : joint.Bodies)
        if (body) {
            std::erase(body->Joints, &joint);
            body->Body->SetAwake(true);
            body = nullptr;
        }
    if (!joint.CanCollide)
        for (b2Fixture* fixture = own->GetFixtureList(); fixture; fixture = fixture->GetNext()) fixture->Refilter();
}

}  // namespace engine
