#pragma once
#include "engine/physics/Collider.h"
#include "engine/physics/world/BodyState.h"

namespace engine {

struct GroundPiece;  // see Ground.h

// What a Collider is set to, and what it has in the physics world.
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
    bool IsOld = false;                          // to be built anew
    bool IsFresh = false;                        // not yet built since it is on
    bool IsAdded = false, IsMoved = false;       // since the last step; see MoverOverlaps.h
    b2Transform Before{b2Vec2(0, 0), b2Rot(0)};  // its body's pose then
    int Layer = 0;
    BodyState* Home = nullptr;  // none: it stands by itself
    b2Body* Body = nullptr;     // the home's, or one of its own
    Frame InBody;               // from the object's frame into the body's
    std::vector<b2Fixture*> Fixtures;
    std::unique_ptr<GroundPiece> Ground;

    static ShapeState& Of(b2Fixture* fixture) { return *reinterpret_cast<ShapeState*>(fixture->GetUserData().pointer); }
    static bool Meet(const ShapeState& a, const ShapeState& b);

    // Makes the fixtures. Of ground it gives the outline, for the surface that is still to be made.
    std::vector<Vector2> Build();
    b2Fixture* AddFixture(const b2Shape& shape, bool isSensor);
    const PhysicsMaterial& Surface() const;
    bool IsDynamic() const { return Body && Body->GetType() == b2_dynamicBody; }
};

// Between the nearest points of two shapes.
struct Gap {
    float Width;  // below 0 when they overlap
    Vector2 Middle;
};
Gap GapBetween(const ShapeState& a, const ShapeState& b);

}  // namespace engine
