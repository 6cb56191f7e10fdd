#pragma once
#include <memory>

#include "engine/core/Component.h"
#include "engine/physics/PhysicsMaterial.h"

namespace engine {

class Collider;
struct BodyState;

enum class BodyType { Dynamic, Kinematic, Static };

// A moving body. Lengths in units, angles in degrees, times in seconds. Every setter refuses numbers
// that are not finite.
class Rigidbody final : public Component {
public:
    Rigidbody();
    ~Rigidbody() override;

    BodyType Type() const;
    void SetType(BodyType type);

    // Present values in the world. Writing places the body.
    Vector2 Position() const;
    void SetPosition(Vector2 position);
    float Rotation() const;
    void SetRotation(float degrees);
    // Sweeps there in the next step; of a way above 60 units only the last 60 are swept. A kinematic
    // body reports the pending target as its position.
    void Move(Vector2 position);

    Vector2 Velocity() const;
    void SetVelocity(Vector2 unitsPerSecond);
    float AngularVelocity() const;
    void SetAngularVelocity(float degreesPerSecond);
    void AddImpulse(Vector2 impulse);       // at the centre, in world axes
    void AddLocalImpulse(Vector2 impulse);  // in the body's own axes

    // Fixed, unless automatic: then density times area of its solid colliders, 1 without any.
    float Mass() const;
    void SetMass(float mass);
    bool IsAutoMass() const;
    void SetAutoMass(bool automatic);
    float Drag() const;
    void SetDrag(float perSecond);
    float AngularDrag() const;
    void SetAngularDrag(float perSecond);
    float GravityScale() const;
    void SetGravityScale(float scale);
    std::shared_ptr<PhysicsMaterial> Material() const;  // for colliders without one of their own
    void SetMaterial(std::shared_ptr<PhysicsMaterial> material);

    bool IsRotationFrozen() const;
    void SetRotationFrozen(bool frozen);
    // Holds the body where it is; joints and triggers go on. Released, it starts from rest.
    bool IsFrozen() const;
    void SetFrozen(bool frozen);
    // Off: neither moves nor collides, but its node may be moved.
    bool IsSimulated() const;
    void SetSimulated(bool simulated);
    bool IsContinuous() const;
    void SetContinuous(bool continuous);
    bool CanSleep() const;
    void SetCanSleep(bool canSleep);
    bool IsSmooth() const;  // drawn between steps
    void SetSmooth(bool smooth);

    std::vector<Collider*> Colliders() const;  // inactive ones too

    void OnWake() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    BodyState& State() const { return *_state; }  // for the physics world

private:
    std::unique_ptr<BodyState> _state;
};

}  // namespace engine
