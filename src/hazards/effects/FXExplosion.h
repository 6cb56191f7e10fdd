#pragma once
#include "hazards/effects/FXBase.h"

// An explosion. It throws the ball away once, by the nearest of its colliders, and hurts it on a
// nearly direct hit.
class FXExplosion : public FXBase {
public:
    LayerMask AffectsLayers{0};
    float ImpulseDistanceFactor = 500'000;  // divided by the squared distance gives the push
    float VaziMaxImpulse = 400, VaziMinImpulse = 100;
    Ref<CircleCollider> ImpactCollider;
    float LifetimeDepletion = 0.33f;  // share of the full bar
    float StopCollisionAtFrame = 3;   // of the flipbook
    Ref<::SpriteAnimation> Sprite;
    bool GuaranteeHurt = false;  // for this use, whatever the distance

    void Initialize() override;
    void Terminate() override;
    void OnFrame() override;
    void OnTriggerEntered(Collider& other) override;

private:
    void PlaySound();
    void DealHit();

    bool _isHeard = false;
    Ref<CircleCollider> _hit;  // dealt in the next frame
    Vector2 _impulseDirection{0, 0};
    float _squaredDistance = 0;
};
