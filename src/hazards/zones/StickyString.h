#pragma once
#include "hazards/effects/FXBase.h"

class SpringJointSprite;
class StickyStuffTarget;
class Vazi;

// A thread of glue. Its own body is pinned to the surface, and its spring pulls at one body of the ball's rim.
class StickyString : public FXBase {
public:
    float Lifetime = 0.5f;
    float MaximumDistance = 50;  // beyond it a boosting ball tears it
    Ref<engine::SpringJoint> SpringJoint;
    Ref<engine::FixedJoint> FixedJoint;
    Ref<::SpringJointSprite> SpringJointSprite;
    float Factor = 1;  // of its lifetime, by the ball's equipment

    void SetStickyTarget(Vazi& ball, StickyStuffTarget& target);
    void Attach(Rigidbody& rim, Vector2 onRim, Rigidbody& surface, Vector2 onSurface);

    void Initialize() override;
    void Terminate() override;
    void OnFrame() override;
    bool IsFinished() const override;

private:
    void SetFactor();

    float _lifetimeLeft = 0;
    Ref<Vazi> _vazi;
    Ref<StickyStuffTarget> _stickyTarget;
};
