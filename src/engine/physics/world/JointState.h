#pragma once
#include "engine/physics/Joints.h"
#include "engine/physics/world/BodyState.h"

namespace engine {

// What a Joint is set to, and what it has in the physics world.
struct JointState {
    explicit JointState(Joint& owner, bool isAuto) : Owner(owner), IsAutoAnchor(isAuto) {}

    Joint& Owner;
    Ref<Rigidbody> Connected;  // never set: the world
    Vector2 Anchor{0, 0}, ConnectedAnchor{0, 0};
    bool IsAutoAnchor;

    // ---- in the world ----
    bool IsOn = false;
    bool HasBegun = false;  // the automatic anchor is known
    float Angle = 0;        // between the bodies when it began
    bool IsBuilt = false;
    BodyState* Bodies[2] = {nullptr, nullptr};  // own and connected; none for the world
    b2Vec2 Anchors[2];                          // in the frames of the library's bodies
    b2Joint* Built = nullptr;                   // none for springs, which Forces.h pulls

    // When both bodies are in the world. `still` stands for the world itself.
    void Build(b2World& world, b2Body& still);
    void Unbuild(b2World& world);

private:
    b2Joint* Make(b2World& world, b2Body& own, b2Body& connected) const;
};

}  // namespace engine
