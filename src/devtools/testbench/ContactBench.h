#pragma once
#include "level/objects/ObjectBase.h"

class SoftBody2D;

// Rolls a soft body to the right, with the camera on it.
class RollingBall : public Component {
public:
    static constexpr int LateOrder = Camera::LateOrder;

    Ref<SoftBody2D> Ball;
    Vector2 CameraOffset{120, 90};
    Ref<SceneObject> Company;  // goes with the ball, moved by its node alone
    float Speed = 260;
    float Push = 500;  // units per second squared

    void OnPhysicsStep() override;
    void OnLateFrame() override;
};

// Shows another picture for as long as anything is inside.
class TouchSensor : public Component {
public:
    Ref<SpriteRenderer> Banner;
    std::shared_ptr<Sprite> Waiting, Touched;

    int Inside() const { return _inside; }  // colliders

    void OnTriggerEntered(Collider&) override { Count(1); }
    void OnTriggerExited(Collider&) override { Count(-1); }

private:
    void Count(int more);
    int _inside = 0;
};

// Vanishes at the first touch and leaves an effect behind.
class TouchBreaks : public Component {
public:
    Ref<ObjectBase> Effect;  // template

    void OnTriggerEntered(Collider&) override { Break(); }
    void OnContactBegan(const Contact&) override { Break(); }

private:
    void Break();
};

// Builds the next stretch while it is crossed, and clears away the one before its own.
class StretchExit : public Component {
public:
    Ref<SceneObject> Next;  // template
    Ref<SceneObject> Previous;
    float Length = 1500;

    void OnTriggerExited(Collider& other) override;

private:
    bool _isCrossed = false;
};
