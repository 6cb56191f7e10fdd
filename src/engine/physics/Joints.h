#pragma once
#include <memory>

#include "engine/core/Component.h"

namespace engine {

class Rigidbody;

// Ties the body on its own object to another one, or to the world. All may change at any time, also
// in a contact hook. It rests while the other body is inactive and goes with it.
class Joint : public Component {
public:
    ~Joint() override;

    Rigidbody* Body() const;
    Rigidbody* ConnectedBody() const;
    void SetConnectedBody(Rigidbody*);
    Vector2 Anchor() const;  // in the own body's frame
    void SetAnchor(Vector2);
    Vector2 ConnectedAnchor() const;  // in the connected body's frame, or in the world
    void SetConnectedAnchor(Vector2);
    Vector2 WorldAnchor() const;
    Vector2 WorldConnectedAnchor() const;
    bool CanCollide() const;  // the two bodies, off by default
    void SetCanCollide(bool);

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    void OnLoaded() override;

protected:
    Joint();

private:
    REFLECTS(Joint);
    friend class PhysicsWorld;
    friend class DistanceLimit;
    friend class SpringJoint;
    friend class HingeJoint;
    friend class FixedJoint;
    struct JointData;
    std::unique_ptr<JointData> _data;
};

// Keeps the anchors at most so far apart.
class DistanceLimit : public Joint {
public:
    float Distance() const;
    void SetDistance(float);
};

class SpringJoint : public Joint {
public:
    float Distance() const;  // at rest; may be 0
    void SetDistance(float);
    float Frequency() const;  // in Hz
    void SetFrequency(float);
    float Damping() const;  // 1 stops without swinging over
    void SetDamping(float);
};

// Turns about its anchor. Limits run against the rotation and are absolute: minus the body's angle,
// minus and plus the swing.
class HingeJoint : public Joint {
public:
    bool HasLimits() const;
    void SetHasLimits(bool);
    float LowerLimit() const;
    void SetLowerLimit(float degrees);
    float UpperLimit() const;
    void SetUpperLimit(float degrees);
    // Without a connected anchor of its own, it is where the anchor lies when the joint begins.
    bool IsAutoAnchor() const;
    void SetAutoAnchor(bool);
};

// Holds place and angle.
class FixedJoint : public Joint {};

}  // namespace engine
