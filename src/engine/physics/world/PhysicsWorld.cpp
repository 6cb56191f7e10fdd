/*
 * Runs one library world beside the scene and carries changes both ways. Components mostly mark
 * shapes, masses, joints and the order of bodies as old; Sync then builds them in a fixed
 * sequence, since each stage can mark work for a later one. Step syncs, applies forces, lets the
 * library step, writes poses back to the nodes, and only then gathers and tells the touches. The
 * lists hold plain pointers, so whatever was added must be removed before it dies; the shapes
 * waiting to be built are held by Ref instead.
 */
#include "engine/physics/world/PhysicsWorld.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/core/Time.h"
#include "engine/physics/PhysicsSettings.h"
#include "engine/physics/world/Forces.h"

namespace engine {

namespace {

PhysicsWorld* TheWorld = nullptr;  // made for the first component; outlives them all

// Its initializer joins the loop before any world may exist, so each hook asks for the world first
// and does nothing without one.
const bool isJoined = [] {
    Loop::Join(Loop::Phase::Step, 0, [] {
        if (TheWorld) TheWorld->Step();
    });
    // What a node has placed is not drawn on its way there.
    Loop::Join(Loop::Phase::Draw, -1000, [] {
        if (TheWorld) TheWorld->Sync();
    });
    Loop::Join(Loop::Phase::BeforeFree, 0, [] {
        if (TheWorld) TheWorld->EndFrame();
    });
    return true;
}();

// Those that sleep notice only what is awake.
void WakeWhatLiesThere(const b2World& world, const ShapeState& shape) {
    // The test is by bounding box, so it may also wake bodies near the shape that do not touch it.
    for (b2Fixture* fixture : shape.Fixtures) {
        b2AABB box;
        fixture->GetShape()->ComputeAABB(&box, shape.Body->GetTransform(), 0);
        ForEachFixtureIn(world, box, [](b2Fixture* other) { Wake(*other->GetBody()); });
    }
}

}  // namespace

PhysicsWorld& PhysicsWorld::Get() {
    if (!TheWorld) TheWorld = new PhysicsWorld;
    return *TheWorld;
}

// The library's tree of shapes doubles when it is full, which a frame would feel, and never shrinks.
static void MakeRoomForShapes(b2Body& body) {
    constexpr int Shapes = 4096;  // more than a level has at once
    std::vector<b2Vec2> points;
    // 4097 points in a row make 4096 edges, and the library's tree holds an entry for each edge of
    // a chain.
    for (int i = 0; i <= Shapes; ++i) points.emplace_back(float(i), 0.f);
    b2ChainShape chain;
    chain.CreateChain(points.data(), int32(points.size()), {-1, 0}, {Shapes + 1, 0});
    // Destroying the fixture gives its entries back to the tree, which keeps the memory for later
    // shapes.
    body.DestroyFixture(body.CreateFixture(&chain, 0));
}

PhysicsWorld::PhysicsWorld() : _world(ToMetres(PhysicsSettings::Get().Gravity)) {
    _world.SetContactListener(this);
    _world.SetContactFilter(this);
    b2BodyDef still;
    _still = _world.CreateBody(&still);
    MakeRoomForShapes(*_still);
}

void PhysicsWorld::Step() {
    Sync();
    for (const AreaEffector* wind : _winds) Blow(*wind, _pairs);
    for (const BuoyancyEffector* pool : _pools) Float(*pool, _pairs, _world.GetGravity());
    Pull(_springs);
    for (BodyState* body : _bodies)
        if (body->Target) body->StartMove();
    // Contacts from the step before may have been destroyed since, so their pointers must go
    // before BeginContact adds new ones.
    _begun.clear();
    const PhysicsSettings& settings = PhysicsSettings::Get();
    _world.Step(Time::Step(), settings.VelocityIterations, settings.PositionIterations);
    // This comes before the search for overlaps, because it reports the shapes of moved bodies to
    // it. FindTouches follows, as it notes what that search has found.
    TellPoses();
    _overlaps.Find(_world);
    FindTouches();
    _pairs.Tell();
    TakePoses();  // pairs that a hook has parted by a new layer end in this step too
    _pairs.TellRemovals();
}

void PhysicsWorld::Sync() {
    // Poses come first: a node with a new parent or frame may put its shapes on the list that is
    // built next.
    TakePoses();
    // A collider that was removed and added again before this point is listed twice. The first
    // Build clears its mark, so the second entry is skipped, as are those whose collider is gone.
    for (size_t i = 0; i < _old.size(); ++i)
        if (_old[i] && _old[i]->State().IsOld) Build(_old[i]->State());
    _old.clear();
    _ground.Join();
    if (_isOrderOld) {
        _isOrderOld = false;
        for (BodyState* body : _bodies) {
            body->Above = BodyState::Nearest(body->Owner.Node().Parent());
            body->Depth = 0;
            // The way up goes through the nodes and not through Above, which may still be old in
            // bodies later in the list. A body below two others gets depth 2.
            for (BodyState* above = body->Above; above; above = BodyState::Nearest(above->Owner.Node().Parent()))
                ++body->Depth;
        }
        // By insertion: few are out of place, and it needs no memory.
        auto isHigher = [](BodyState* a, BodyState* b) { return a->Depth < b->Depth; };
        // Depths 0, 2, 1 become 0, 1, 2, and equal depths keep their order. TellPoses needs this
        // order: it reads whether the body above has moved, and writing a pose above carries the
        // nodes below along.
        for (auto next = _bodies.begin(); next != _bodies.end(); ++next)
            std::rotate(std::upper_bound(_bodies.begin(), next, *next, isHigher), next, next + 1);
    }
    // Masses wait until the shapes are built, since Build and Clear mark them. The flag is lowered
    // before the work, so a mark set during it lasts until the next Sync.
    if (std::exchange(_areMassesOld, false))
        for (BodyState* body : _bodies)
            if (body->IsMassOld) body->UpdateMass();
    if (std::exchange(_areJointsOld, false)) BuildJoints();
}

// ---- poses -----------------------------------------------------------------------------------------

void PhysicsWorld::TakePoses() {
    static const ClassInfo* const colliderType = Registry::FindClass(typeid(Collider));
    const std::vector<Ref<SceneObject>>& moved = SceneObjectAccess::Moved();
    if (moved.empty()) return;
    for (size_t i = 0; i < moved.size(); ++i) {
        // The index and the copied Ref stay valid even if the list grows while a pose is taken.
        Ref<SceneObject> object = moved[i];
        if (!object || !object->IsActive()) continue;
        if (Rigidbody* body = BodyState::On(*object)) TakePose(body->State());
        // Comparing the base class spares a dynamic cast for each component; it finds classes that
        // derive directly from Collider.
        for (Component* component : object->Components())
            if (component->Class().Base == colliderType) TakePose(static_cast<Collider*>(component)->State());
    }
    SceneObjectAccess::ClearMoved();
}

void PhysicsWorld::TakePose(BodyState& body) {
    if (!body.Body) return;
    SceneObject& node = body.Owner.Node();
    // The body now hangs below another one, so the depths and the order of the list no longer
    // hold.
    if (BodyState::Nearest(node.Parent()) != body.Above) _isOrderOld = true;
    Vector2 position = node.Position(), known = ToUnits(body.NodePosition);
    if (!IsFinite(position)) {
        Log::WarningOnce("{} ({}): a place that is not finite", node.Name(), body.Owner.Id());
        // The node gets its last known pose back, and the library does not see the bad one.
        return SceneObjectAccess::WriteWorldPose(node, known, body.NodeAngle * RadiansToDegrees);
    }
    // The way through the frames above costs the last digits.
    float exact = 1e-4f + 2.5e-7f * (std::abs(known.x) + std::abs(known.y));
    // The remainder makes full turns equal: 359.9995 against 0 degrees differs by 0.0005 and is no
    // turn.
    bool hasTurned = std::abs(std::remainder(node.Rotation() - body.NodeAngle * RadiansToDegrees, 360.f)) > 1e-3f;
    if (!hasTurned && glm::distance(position, known) <= exact) return;
    Place(body, position, node.Rotation());
    SceneObjectAccess::CutSmoothing(node);
}

void PhysicsWorld::TakePose(ShapeState& shape) {
    // A shape that waits to be built reads its node's layer and frame in Build anyway.
    if (!shape.IsOn || shape.IsOld) return;
    SceneObject& node = shape.Owner.Node();
    if (shape.Layer != node.Layer()) {
        if (shape.Ground) _ground.Move(shape);  // it gets other neighbours
        shape.Layer = node.Layer();
        MeetAnew(shape);
    }
    BodyState* home = BodyState::Nearest(&node);
    // Under a body, a shape follows by itself as long as its frame in that body is the same. A new
    // home or another frame needs new fixtures.
    if (home != shape.Home || (shape.Body && !shape.InBody.IsNear(FrameInBody(node, home ? home->Owner.Node() : node))))
        Rebuild(shape);
    // From here on the shape stands by itself. It is not old on entry, so Build has run and has
    // given it a body of its own.
    if (home || shape.Home) return;

    b2Vec2 position = ToMetres(node.Position());
    float angle = NearestTurn(node.Rotation(), shape.Body->GetAngle());
    if (!position.IsValid())
        return Log::WarningOnce("{} ({}): a place that is not finite", node.Name(), shape.Owner.Id());
    if (position == shape.Body->GetPosition() && angle == shape.Body->GetAngle()) return;
    // What moves is noticed by sleeping bodies only when it is no static one.
    shape.Body->SetType(b2_kinematicBody);
    shape.Body->SetTransform(position, angle);
    WakeWithTouching(*shape.Body);
    _overlaps.Moved(shape);
    if (shape.Ground) _ground.Move(shape);
}

void PhysicsWorld::Place(BodyState& body, Vector2 position, float degrees) {
    body.Place(position, degrees);
    // Moved by hand and not by forces, its shapes may now overlap triggers that the library does
    // not compare them with.
    for (ShapeState* shape : body.Shapes) _overlaps.Moved(*shape);
}

void PhysicsWorld::TellPoses() {
    for (BodyState* body : _bodies) {
        if (body->Target) body->EndMove();
        b2Vec2 position = body->Body->GetPosition();
        float angle = body->Body->GetAngle();
        bool hasMoved = position != body->NodePosition || angle != body->NodeAngle;
        if (hasMoved && body->IsFrozen) {
            // The assignments also reset the local values, so a frozen body whose parent has moved
            // still writes its old place to its node, which the parent had dragged along.
            body->Body->SetTransform(position = body->NodePosition, angle = body->NodeAngle);
            body->Body->SetLinearVelocity({0, 0});
            hasMoved = false;
        }
        // The node also moves when a body above it does, even if the library left this body where
        // it was. Its world pose must then be written again.
        body->HasNodeMoved = hasMoved || (body->Above && body->Above->HasNodeMoved);
        if (!body->HasNodeMoved) continue;
        body->NodePosition = position;
        body->NodeAngle = angle;
        SceneObjectAccess::WriteWorldPose(body->Owner.Node(), ToUnits(position), angle * RadiansToDegrees);
        if (hasMoved)
            for (ShapeState* shape : body->Shapes) _overlaps.Moved(*shape);
    }
    SceneObjectAccess::ClearMoved();  // what hangs below the bodies went with them
}

// ---- bodies ----------------------------------------------------------------------------------------

void PhysicsWorld::Add(BodyState& body) {
    body.Create(_world);
    _bodies.push_back(&body);
    // Shapes that were found while the body was off are listed here without a library body, and
    // get their fixtures now.
    for (ShapeState* shape : body.Shapes) Rebuild(*shape);
    _isOrderOld = _areJointsOld = true;
    SceneObjectAccess::Watch(body.Owner.Node(), true);
    if (body.IsSmooth) body.Owner.Node().SetSmooth(true);
}

// Joints and fixtures go before the library's body, which would destroy them itself and leave dead
// pointers in their states. The shapes stay listed with their home, so that adding the body again
// builds them again.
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
    // Stored speeds and the target are dropped too, so nothing of the old motion is left in the
    // state.
    body.Velocity = {0, 0};
    body.AngularVelocity = 0;
    body.Target.reset();
    std::erase(_bodies, &body);
    _isOrderOld = _areJointsOld = true;
    if (body.IsSmooth) body.Owner.Node().SetSmooth(false);
}

// Remove must come first, as it leaves the shapes without a library body; Build would otherwise
// take a leftover one for the shape's own. With no home set, Build then looks for the next body
// above or creates one.
void PhysicsWorld::Forget(BodyState& body) {
    for (ShapeState* shape : body.Shapes) {
        shape->Home = nullptr;
        Rebuild(*shape);
    }
    body.Shapes.clear();
    _isOrderOld = true;
}

void PhysicsWorld::Adopt(BodyState& body) {
    // The whole tree below is searched, but a collider under a nested body answers with that body
    // and is left alone. The lambda gets itself as an argument because it cannot name itself.
    auto adopt = [&](auto& adoptBelow, SceneObject& object) -> void {
        for (Component* component : object.Components())
            if (auto* collider = dynamic_cast<Collider*>(component); collider && collider->Body() == &body.Owner)
                Rebuild(collider->State());
        for (SceneObject* child : object.Children()) adoptBelow(adoptBelow, *child);
    };
    adopt(adopt, body.Owner.Node());
}

void PhysicsWorld::ChangeType(BodyState& body) {
    if (!body.Body) return;
    body.Body->SetType(LibraryType(body.Type));
    body.UpdateMass();
    for (ShapeState* shape : body.Shapes) {
        _overlaps.Remove(*shape);
        if (shape->Body) _overlaps.Reshaped(*shape);
        // A solid polygon becomes ground unless its body is dynamic, so a change of type can call
        // for different fixtures.
        if (!shape->IsTrigger && dynamic_cast<PolygonCollider*>(&shape->Owner)) Rebuild(*shape);
    }
}

void PhysicsWorld::ChangeSimulated(BodyState& body) {
    if (!body.Body) return;
    if (!body.IsSimulated)
        for (ShapeState* shape : body.Shapes) {
            // The pairs end here, and not by a later step that finds them apart.
            _pairs.Remove(*shape);
            _overlaps.Remove(*shape);
        }
    body.Body->SetEnabled(body.IsSimulated);
    Wake(*body.Body);  // what it rested on may have gone meanwhile
}

// ---- colliders -------------------------------------------------------------------------------------

void PhysicsWorld::Add(ShapeState& shape) {
    shape.IsOn = shape.IsFresh = true;
    Rebuild(shape);
    SceneObjectAccess::Watch(shape.Owner.Node(), true);
}

void PhysicsWorld::Remove(ShapeState& shape) {
    if (!shape.IsOn) return;
    // Lowering IsOld makes Sync skip an entry that may still wait in the list.
    shape.IsOn = shape.IsOld = false;
    _pairs.Remove(shape);
    _overlaps.Remove(shape);
    // Home is still needed here, because Clear marks its mass as old.
    Clear(shape);
    if (shape.Home)
        std::erase(shape.Home->Shapes, &shape);
    else if (shape.Body)
        _world.DestroyBody(shape.Body);
    shape.Home = nullptr;
    shape.Body = nullptr;
}

void PhysicsWorld::Rebuild(ShapeState& shape) {
    if (!shape.IsOn || shape.IsOld) return;
    shape.IsOld = true;
    _old.push_back(&shape.Owner);
}

void PhysicsWorld::Clear(ShapeState& shape) {
    if (!shape.Fixtures.empty()) {
        // Waking comes before the fixtures are destroyed, since their contacts, which tell what
        // touches, go with them.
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
    // The old fixtures belong to the old body, so they must go before the home changes below.
    Clear(shape);
    SceneObject& node = shape.Owner.Node();
    BodyState* home = BodyState::Nearest(&node);
    if (home != shape.Home) {
        if (shape.Home)
            std::erase(shape.Home->Shapes, &shape);
        else if (shape.Body)
            _world.DestroyBody(shape.Body);
        shape.Body = nullptr;
        shape.Home = home;
        if (home) home->Shapes.push_back(&shape);
    }
    if (home)
        shape.Body = home->Body;  // none while the body is off
    else if (!shape.Body)
        shape.Body = CreateBody(_world, node, b2_staticBody);
    // The shape is already listed with its home and still counts as fresh; adding the body later
    // brings it back here.
    if (!shape.Body) return;

    shape.Layer = node.Layer();
    // TakePose compares the node with this layer and frame later. The frame and the body must be
    // set before the fixtures are made from them.
    shape.InBody = FrameInBody(node, home ? home->Owner.Node() : node);
    std::vector<Vector2> ground = shape.Build();
    if (!ground.empty()) _ground.Add(shape, std::move(ground));
    if (home) home->IsMassOld = _areMassesOld = true;
    // A dynamic body finds its neighbours itself, but sleeping ones would not notice a new shape
    // that stands still.
    if (!shape.IsDynamic()) WakeWhatLiesThere(_world, shape);
    if (std::exchange(shape.IsFresh, false))
        _overlaps.Added(shape);
    else
        _overlaps.Reshaped(shape);
}

// ---- who meets whom --------------------------------------------------------------------------------

bool PhysicsWorld::ShouldCollide(b2Fixture* a, b2Fixture* b) {
    ShapeState &first = ShapeState::Of(a), &second = ShapeState::Of(b);
    // Triggers feel the core of the ground; its surface would add nothing.
    if (first.IsTrigger && b->GetType() == b2Shape::e_chain) return false;
    if (second.IsTrigger && a->GetType() == b2Shape::e_chain) return false;
    return ShapeState::Meet(first, second);
}

void PhysicsWorld::MeetAnew(ShapeState& shape) {
    // The library asks ShouldCollide again for these fixtures in its next step. Pairs already
    // noted are tested here at once, and those that still meet stay.
    for (b2Fixture* fixture : shape.Fixtures) fixture->Refilter();
    if (shape.Ground)
        for (b2Fixture* edge : shape.Ground->Edges) edge->Refilter();
    _pairs.Remove(shape,
                  [](const ContactPairs::Pair& pair) { return !ShapeState::Meet(*pair.Shapes[0], *pair.Shapes[1]); });
    if (!shape.Body) return;
    WakeWhatLiesThere(_world, shape);
    _overlaps.Moved(shape);
}

void PhysicsWorld::PreSolve(b2Contact* contact, const b2Manifold*) {
    b2Fixture *a = contact->GetFixtureA(), *b = contact->GetFixtureB();
    // Materials are shared and may change, so each step asks them.
    const PhysicsMaterial &first = ShapeState::Of(a).Surface(), &second = ShapeState::Of(b).Surface();
    // Friction mixes as the root of the product and bounciness as the larger value: 0.4 and 0.9
    // give 0.6, while 0 and 0.5 give 0.5.
    contact->SetFriction(b2MixFriction(first.Friction(), second.Friction()));
    contact->SetRestitution(b2MixRestitution(first.Bounciness(), second.Bounciness()));
    // The library leaves contacts with sensors out of this call, so a core gets here only while it
    // is not a sensor.
    if (Ground::IsCore(*a) || Ground::IsCore(*b)) _ground.PushOut(*contact);
}

void PhysicsWorld::FindTouches() {
    for (b2Contact* contact = _world.GetContactList(); contact; contact = contact->GetNext()) {
        if (!contact->IsTouching()) continue;
        b2Fixture *a = contact->GetFixtureA(), *b = contact->GetFixtureB();
        if ((Ground::IsCore(*a) || Ground::IsCore(*b)) && !_ground.CountsAsTouch(*contact)) continue;
        _pairs.Note(ShapeState::Of(a), ShapeState::Of(b), contact);
    }
    // A body may touch and bounce off within one step, and the list above then shows no touch.
    // Such a pair is noted without a contact; cores are left out, as their contacts do not always
    // count as a touch.
    for (b2Contact* contact : _begun) {
        b2Fixture *a = contact->GetFixtureA(), *b = contact->GetFixtureB();
        if (!contact->IsTouching() && !Ground::IsCore(*a) && !Ground::IsCore(*b))
            _pairs.Note(ShapeState::Of(a), ShapeState::Of(b), nullptr);
    }
    // The loops above still ask about the cores, so switching waits until both are done.
    _ground.SwitchCores();
    _overlaps.Note(_pairs);
}

// ---- joints ----------------------------------------------------------------------------------------

void PhysicsWorld::Add(JointState& joint) {
    joint.IsOn = true;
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

void PhysicsWorld::BuildJoints() {
    _springs.clear();
    for (JointState* joint : _joints) {
        joint->Build(_world, *_still);
        // A joint that is built but has no library joint is worked by Pull in each step.
        if (joint->IsBuilt && !joint->Built) _springs.push_back(joint);
    }
}

void PhysicsWorld::Unbuild(JointState& joint) {
    if (!joint.IsBuilt) return;
    joint.Unbuild(_world);
    // The list of springs may still hold this joint. Step syncs before it pulls, and that makes
    // the list anew.
    _areJointsOld = true;
}

}  // namespace engine
