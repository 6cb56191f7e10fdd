#pragma once
#include <box2d/box2d.h>

#include "engine/physics/Joints.h"
#include "engine/physics/Outline.h"
#include "engine/physics/Rigidbody.h"
#include "engine/physics/Collider.h"

// What bodies, colliders and joints hold in the physics world. For this folder only.
namespace engine {

// The library is tuned for metres: nothing moves faster than 2 lengths per step, and what is slower
// than one length per second doesn't bounce. Masses, and so impulses ÷ speed, are the game's own.
constexpr float UnitsPerMetre = 32;

inline b2Vec2 ToMetres(Vector2 units) { return {units.x / UnitsPerMetre, units.y / UnitsPerMetre}; }
inline Vector2 ToUnits(b2Vec2 metres) { return {metres.x * UnitsPerMetre, metres.y * UnitsPerMetre}; }

// From one frame into another: the images of both axes, and that of the origin.
struct Frame {
    Vector2 X{1, 0}, Y{0, 1}, Origin{0, 0};

    Vector2 operator*(Vector2 point) const { return X * point.x + Y * point.y + Origin; }
    Frame operator*(const Frame& f) const {
        return {X * f.X.x + Y * f.X.y, X * f.Y.x + Y * f.Y.y, *this * f.Origin};
    }
};

struct JointState;
struct ShapeState;

struct BodyState {
    explicit BodyState(Rigidbody& owner) : Owner(owner) {}

    Rigidbody& Owner;
    BodyType Type = BodyType::Dynamic;
    float Mass = 1, Drag = 0, AngularDrag = 0, GravityScale = 1;
    std::shared_ptr<PhysicsMaterial> Material;
    bool IsAutoMass = false, IsRotationFrozen = false, IsFrozen = false, IsSimulated = true;
    bool IsContinuous = false, CanSleep = true, IsSmooth = false;
    // While it is frozen or out of the world. In the world the library's body has them.
    Vector2 Velocity{0, 0};
    float AngularVelocity = 0;
    std::optional<Vector2> Target;  // of Move

    // ---- in the world ----
    b2Body* Body = nullptr;
    std::vector<ShapeState*> Shapes;  // also those of colliders that are off
    std::vector<JointState*> Joints;  // that hold it
    BodyState* Above = nullptr;       // the nearest body among the ancestors
    int Depth = 0;                    // bodies above
    b2Vec2 NodePosition{0, 0};        // the pose that its node has
    float NodeAngle = 0;
    bool HasNodeMoved = false;        // in this step
    float AutoMass = 1;
    bool IsMassOld = false;
};

struct GroundPiece;  // see Ground.h

struct ShapeState {
    explicit ShapeState(Collider& owner);
    ~ShapeState();

    Collider& Owner;
    bool IsTrigger = false;
    float Density = 1;
    std::shared_ptr<PhysicsMaterial> Material;
    Vector2 Offset{0, 0};
    std::vector<uint64_t> Ignored;  // older colliders that it never meets

    // ---- in the world ----
    bool IsOn = false;
    bool IsOld = false;         // to be built anew
    bool IsFresh = false;       // not yet built since it is on
    bool IsAdded = false, IsMoved = false;  // since the last step; see MoverOverlaps.h
    int Layer = 0;
    BodyState* Home = nullptr;  // none: it stands by itself
    b2Body* Body = nullptr;     // the home's, or one of its own
    Frame InBody;               // from the object's frame into the body's
    std::vector<b2Fixture*> Fixtures;
    std::unique_ptr<GroundPiece> Ground;

    const PhysicsMaterial& Surface() const;
    b2Fixture* AddFixture(const b2Shape& shape, bool isSensor);
};

// Between the nearest points of two shapes.
struct Gap {
    float Width;  // below 0 when they overlap
    Vector2 Middle;
};
Gap GapBetween(const ShapeState& a, const ShapeState& b);

struct JointState {
    explicit JointState(Joint& owner, bool isAuto) : Owner(owner), IsAutoAnchor(isAuto) {}

    Joint& Owner;
    Ref<Rigidbody> Connected;  // never set: the world
    Vector2 Anchor{0, 0}, ConnectedAnchor{0, 0};
    bool IsAutoAnchor;
    bool CanCollide = false;

    // ---- in the world ----
    bool IsOn = false;
    bool HasBegun = false;  // the automatic anchor is known
    float Angle = 0;        // between the bodies when it began
    bool IsBuilt = false;
    BodyState* Bodies[2] = {nullptr, nullptr};  // own and connected; none for the world
    b2Vec2 Anchors[2];                          // in the frames of the library's bodies
    b2Joint* Built = nullptr;                   // none for springs
};

// The library's joint between two bodies; none for springs, which Forces.h pulls.
b2Joint* MakeJoint(b2World& world, const JointState& joint, b2Body& own, b2Body& connected);

// Calls back for each fixture that may reach into a box.
template <class F> void ForEachFixtureIn(const b2World& world, const b2AABB& box, F call) {
    struct Query : b2QueryCallback {
        F& Call;
        explicit Query(F& call) : Call(call) {}
        bool ReportFixture(b2Fixture* fixture) override { return Call(fixture), true; }
    } query(call);
    world.QueryAABB(&query, box);
}

inline ShapeState& StateOf(b2Fixture* fixture) {
    return *reinterpret_cast<ShapeState*>(fixture->GetUserData().pointer);
}

}  // namespace engine
