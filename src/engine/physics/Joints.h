#pragma once
#include <memory>

#include "engine/core/Component.h"

namespace engine {

class Rigidbody;
struct JointState;

// Ties the body on its own object to another one, or to the world. The two do not collide. All may change at any time,
// also in a contact hook. It rests while the other body is inactive and goes with it.
class Joint : public Component {
public:
    ~Joint() override;

    Rigidbody* Body() const;
    Rigidbody* ConnectedBody() const;
    void SetConnectedBody(Rigidbody* body);
    Vector2 Anchor() const;  // in the own body's frame
    void SetAnchor(Vector2 anchor);
    Vector2 ConnectedAnchor() const;  // in the connected body's frame, or in the world
    void SetConnectedAnchor(Vector2 anchor);
    // The connected anchor lies where the own one is when the joint begins. Hinges and fixed joints
    // do so until they are given a connected anchor.
    bool IsAutoAnchor() const;
    void SetAutoAnchor(bool automatic);
    Vector2 WorldAnchor() const;
    Vector2 WorldConnectedAnchor() const;

    void OnEnabled() override;
    void OnDisabled() override;

    JointState& State() const { return *_state; }  // for the physics world

protected:
    explicit Joint(bool autoAnchor);
    // Takes a new value over; the joint is made anew before the next step.
    template <class T>
    void Set(T& member, T value);

private:
    std::unique_ptr<JointState> _state;
};

// Keeps the anchors at most so far apart.
class DistanceLimit final : public Joint {
public:
    DistanceLimit() : Joint(false) {}
    float Distance() const { return _distance; }
    void SetDistance(float distance);

private:
    float _distance = 32;
};

class SpringJoint final : public Joint {
public:
    SpringJoint() : Joint(false) {}
    float Distance() const { return _distance; }  // at rest; may be 0
    void SetDistance(float distance);
    float Frequency() const { return _frequency; }  // in Hz
    void SetFrequency(float frequency);
    float Damping() const { return _damping; }  // 1 stops without swinging over
    void SetDamping(float damping);

private:
    float _distance = 0, _frequency = 1, _damping = 0;
};

// Turns about its anchor. Limits run against the rotation and are absolute: minus the body's angle,
// minus and plus the swing. Writing one turns them on.
class HingeJoint final : public Joint {
public:
    HingeJoint() : Joint(true) {}
    bool HasLimits() const { return _hasLimits; }
    void SetHasLimits(bool hasLimits);
    float LowerLimit() const { return _lower; }
    void SetLowerLimit(float degrees);
    float UpperLimit() const { return _upper; }
    void SetUpperLimit(float degrees);

private:
    bool _hasLimits = false;
    float _lower = 0, _upper = 0;
};

// Holds place and angle.
class FixedJoint final : public Joint {
public:
    FixedJoint() : Joint(true) {}
};

}  // namespace engine
