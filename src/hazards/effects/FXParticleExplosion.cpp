/*
 * Keeps its collider on for Duration, counted in physics steps, while FXBase plays the particles.
 */
#include "hazards/effects/FXParticleExplosion.h"

COMPONENT(FXParticleExplosion, FXBase, Collider, Duration)

void FXParticleExplosion::Initialize() {
    FXBase::Initialize();
    Collider->SetEnabled(true);
    _left = Duration;
}

void FXParticleExplosion::OnPhysicsStep() {
    // Tested before the time is taken off, so even a Duration of 0 leaves the collider on for the
    // first step.
    if (_left < 0) Collider->SetEnabled(false);
    _left -= Time::Step();
}
