#pragma once
#include <memory>

#include "engine/core/Component.h"
#include "engine/physics/PhysicsMaterial.h"

namespace engine {

class Collider;

enum class BodyType { Dynamic, Kinematic, Static };

// A moving body. Lengths in units, angles in degrees, times in seconds. Every setter refuses numbers
// that are not finite.
class Rigidbody : public Component {
public:
    Rigidbody();
    ~Rigidbody() override;

    BodyType Type() const;
    void SetType(BodyType);

    // Present values in the world. Writing places the body.
    Vector2 Position() const;
    void SetPosition(Vector2);
    float Rotation() const;
    void SetRotation(float degrees);
    // Sweeps there in the next step; a rest above 60 units is placed. A kinematic body reports the
    // pending target as its position.
    void Move(Vector2 position);

    Vector2 Velocity() const;
    void SetVelocity(Vector2 unitsPerSecond);
    float AngularVelocity() const;
    void SetAngularVelocity(float degreesPerSecond);
    void AddImpulse(Vector2 impulse);       // at the centre, in world axes
    void AddLocalImpulse(Vector2 impulse);  // in the body's own axes
    void AddForce(Vector2 force);           // for the next step

    // Fixed, unless automatic: then density times area of its solid colliders, 1 without any.
    float Mass() const;
    void SetMass(float);
    bool IsAutoMass() const;
    void SetAutoMass(bool);
    float Drag() const;
    void SetDrag(float perSecond);
    float AngularDrag() const;
    void SetAngularDrag(float perSecond);
    float GravityScale() const;
    void SetGravityScale(float);
    std::shared_ptr<PhysicsMaterial> Material() const;  // for colliders without one of their own
    void SetMaterial(std::shared_ptr<PhysicsMaterial>);

    bool IsRotationFrozen() const;
    void SetRotationFrozen(bool);
    // Holds the body where it is; joints and triggers go on. Released, it starts from rest.
    bool IsFrozen() const;
    void SetFrozen(bool);
    // Off: neither moves nor collides, but its node may be moved.
    bool IsSimulated() const;
    void SetSimulated(bool);
    bool IsContinuous() const;
    void SetContinuous(bool);
    bool CanSleep() const;
    void SetCanSleep(bool);
    bool IsSmooth() const;  // drawn between steps
    void SetSmooth(bool);

    std::vector<Collider*> Colliders() const;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    void OnLoaded() override;

private:
    REFLECTS(Rigidbody);
    friend class PhysicsWorld;
    struct BodyData;
    std::unique_ptr<BodyData> _data;
};

}  // namespace engine
