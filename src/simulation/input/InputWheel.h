#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "simulation/input/KeyTurn.h"

class AnimationContainerSequence;
class AnimationFade;

// The steering wheel on the screen. It keeps the direction of the last finger on its ring.
class InputWheel : public Component {
public:
    Ref<SceneObject> DotContainer, Dot, Finger;
    Ref<AnimationContainerSequence> FingerAnimation;
    Ref<AnimationFade> FingerFadeAnimation;
    float Radius = 75;  // of the ring's outside, in its own units

    float Angle() const { return _angle; }  // radians
    void UpdateAngle(float radians);
    bool IsHeldByKeys() const { return _pointed.has_value(); }  // or by a stick

    void OnFrame() override;
    void OnDisabled() override;

private:
    // A stick and keys move a finger of their own around the ring.
    void MoveVirtualFinger();
    void PointTo(Vector2 direction);
    void LiftVirtualFinger();

    float _angle = 0;
    std::optional<Vector2> _pointed;  // by the virtual finger, while it is down
    KeyTurn _keyTurn;
};
