#pragma once
#include "engine/physics/world/ContactPairs.h"
#include "engine/physics/Effectors.h"
#include "engine/physics/world/Ground.h"
#include "engine/physics/world/JointState.h"
#include "engine/physics/world/MoverOverlaps.h"

namespace engine {

// The one world of the physics library, kept in step with the scene. For engine/physics only.
//
// Components enter and leave it at once, but shapes, joints and masses are built when they are needed:
// before a step or a question. The library's world is never locked while game code runs.
class PhysicsWorld final : b2ContactListener, b2ContactFilter {
public:
    static PhysicsWorld& Get();

    void Sync();  // takes over what has changed in the scene
    void Step();
    void EndFrame() { _pairs.TellRemovals(); }

    void Add(BodyState& body);
    void Remove(BodyState& body);
    void Forget(BodyState& body);  // its component is destroyed
    void Adopt(BodyState& body);   // takes colliders over that are in the world already
    void Place(BodyState& body, Vector2 position, float degrees);
    void ChangeType(BodyState& body);
    void ChangeSimulated(BodyState& body);

    void Add(ShapeState& shape);
    void Remove(ShapeState& shape);
    void Rebuild(ShapeState& shape);
    void MeetAnew(ShapeState& shape);  // whom it meets has changed

    void Add(JointState& joint);
    void Remove(JointState& joint);
    void Unbuild(JointState& joint);  // until it is built anew before the next step

    void Add(AreaEffector& effector) { _winds.push_back(&effector); }
    void Remove(AreaEffector& effector) { std::erase(_winds, &effector); }
    void Add(BuoyancyEffector& effector) { _pools.push_back(&effector); }
    void Remove(BuoyancyEffector& effector) { std::erase(_pools, &effector); }

    b2World& Library() { return _world; }
    ContactPairs& Pairs() { return _pairs; }
    template <class F>
    void ForEachJoint(F call) const {
        for (const JointState* joint : _joints)
            if (joint->IsBuilt) call(joint->Owner);
    }

private:
    PhysicsWorld();

    void TakePoses();
    void TakePose(BodyState& body);
    void TakePose(ShapeState& shape);
    void Build(ShapeState& shape);
    void Clear(ShapeState& shape);  // removes its fixtures
    void BuildJoints();

    void TellPoses();
    void FindTouches();

    void BeginContact(b2Contact* contact) override { _begun.push_back(contact); }
    void PreSolve(b2Contact* contact, const b2Manifold* before) override;
    bool ShouldCollide(b2Fixture* a, b2Fixture* b) override;

    b2World _world;
    b2Body* _still;                     // what joints to the world hold on to
    std::vector<BodyState*> _bodies;    // bodies above others come first
    std::vector<Ref<Collider>> _old;    // shapes to be built
    std::vector<JointState*> _joints;   // all that are on
    std::vector<JointState*> _springs;  // that are built
    std::vector<AreaEffector*> _winds;
    std::vector<BuoyancyEffector*> _pools;
    std::vector<b2Contact*> _begun;  // in this step; some are over before its end
    ContactPairs _pairs;
    Ground _ground;
    MoverOverlaps _overlaps;
    bool _areJointsOld = false, _areMassesOld = false, _isOrderOld = false;
};

}  // namespace engine
