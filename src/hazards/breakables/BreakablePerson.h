#pragma once
#include "hazards/breakables/Breakable.h"

// One of a crowd: stands and cheers, until it is sent flying.
class BreakablePerson : public ObjectBase {
public:
    Ref<SpriteRenderer> IdleSprite;
    Ref<SpriteRenderer> FallingSprite;  // on one object with the next two
    Ref<engine::Collider> Collider;
    Ref<Rigidbody> Body;

    // ---- set by the crowd ----
    float BeginFlickerAfterSeconds = -1;
    float DisappearAfterSeconds = 3;
    float FadeSpeed = 0.1f;
    float RotationSpeed = 0;

    void TriggerFall(const Breakable::Impact& impact, float impulseForce);

    void OnWake() override;
    void Initialize() override;
    void OnPhysicsStep() override;

private:
    void SwapStates();
    Task FadeRoutine();

    bool _isFalling = false;
    Vector2 _startPosition{0, 0};  // of the falling picture
    float _startRotation = 0;
    float _rotationDirection = 1;
};
