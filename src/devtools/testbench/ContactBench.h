#pragma once
#include "devtools/testbench/WavedGround.h"
#include "level/objects/ObjectBase.h"

class SoftBody2D;

// Rolls a soft body to the right, with the camera on it and a ring that is moved by its node alone.
class RollingBall : public Component {
public:
    Ref<SoftBody2D> Ball;
    Ref<SceneObject> Camera;
    Ref<SceneObject> Ring;
    float Speed = 260;
    float Push = 500;  // units per second squared

    void OnPhysicsStep() override;
    void OnLateFrame() override;
};

// Vanishes at the first touch and leaves an effect behind.
class TouchBreaks : public Component {
public:
    Ref<ObjectBase> Effect;  // template

    void OnTriggerEntered(Collider& other) override;
    void OnContactBegan(const Contact& contact) override;

private:
    void Break();
};

// Builds the next stretch while it is crossed, and clears away the one before last.
class StretchExit : public Component {
public:
    Ref<SceneObject> Next;  // template
    float Length = 1500;

    void OnTriggerExited(Collider& other) override;

private:
    static inline std::vector<Ref<SceneObject>> _stretches;
    bool _isCrossed = false;
};
