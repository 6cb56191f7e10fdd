/*
 * Starts particles and a flipbook, follows a target if there is one, and returns to the pool as
 * soon as either part has ended. Subclasses extend these steps and may change the test for the
 * end.
 */
#include "hazards/effects/FXBase.h"

#include "presentation/animation/SpriteAnimation.h"

COMPONENT(FXBase, ObjectBase, (ParticleEffect, OptionalReference), (SpriteAnimation, OptionalReference))

void FXBase::Initialize() {
    ObjectBase::Initialize();
    if (ParticleEffect) ParticleEffect->Play();
    if (SpriteAnimation) SpriteAnimation->ResetAnimation(true);
}

void FXBase::Terminate() {
    ObjectBase::Terminate();
    if (ParticleEffect) ParticleEffect->Stop();
    // Otherwise the next use of this pooled object would follow the old target.
    Target = nullptr;
}

void FXBase::OnFrame() {
    if (Target) Node().SetPosition(Target->Position());
    if (!IsFinished()) return;
    OnFinished();
    // Must stay last: after this the effect belongs to the pool again.
    PoolManager::Instance()->Recycle(this);
}

bool FXBase::IsFinished() const {
    // An effect with neither part never counts as finished here; its subclass has to end it.
    return (ParticleEffect && !ParticleEffect->IsPlaying()) || (SpriteAnimation && !SpriteAnimation->Playing);
}
