#pragma once
#include "hazards/effects/FXBase.h"

// A burst of particles that pushes what stands in it for a moment.
class FXParticleExplosion : public FXBase {
public:
    Ref<engine::Collider> Collider;
    float Duration = 0.1f;  // of the collider, in seconds

    void Initialize() override;
    void OnPhysicsStep() override;

private:
    float _left = 0;
};
