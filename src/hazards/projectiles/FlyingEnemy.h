#pragma once
#include "hazards/projectiles/Projectile.h"

class SpriteAnimation;

// A projectile that goes for the ball in charges: it takes aim, dashes off in a straight line, and takes
// aim again. Worn out, it stops, blinks and bursts.
class FlyingEnemy : public Projectile {
public:
    Ref<SceneObject> IdleSprite, AttackSprite;
    Ref<SpriteAnimation> AttackAnimation;
    // Seconds from the start of a charge.
    float ChargeStartDelay = 0.5f;  // until then it keeps its speed
    float HomingTime = 0.3f;        // until then it follows the ball
    float ChargeInterval = 2;
    std::shared_ptr<Curve> MoveSpeedCurve;  // share of MaxSpeed, from the delay's end to the charge's

    void OnFrame() override;
    void OnDisabled() override;

protected:
    void SetLaunched(bool launched) override;
    void Move() override;

private:
    void StartCharge();
    float SpeedAt(float chargeTime) const;
    void Blink();

    double _lastChargeTime = 0;
    Vector2 _currentDirection{0, 0};
    float _lastSpeed = 0;
};
