/*
 * Takes away thrust by clearing CanUseSweatPack and, in StunLockEffect, pins the soft body too.
 * Update repeats this, since another effect's Destroy may have released it meanwhile; Destroy
 * gives both back.
 */
#include "simulation/effects/BlockSweatpackUseEffect.h"

#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Health.h"
#include "simulation/run/GameplayValues.h"

BlockSweatpackUseEffect::BlockSweatpackUseEffect(Vazi* vazi, float duration, ::EffectType type)
    : BaseEffect(duration, type) {
    _vazi = vazi;
    if (vazi) vazi->CanUseSweatPack = false;
}

void BlockSweatpackUseEffect::Update() {
    if (!_vazi) return BaseEffect::Update();
    bool isStun = EffectType == EffectType::Stun;
    // A stun factor of 1 keeps the full duration; 0 counts down at speed 2 and halves it.
    CountDown(isStun ? 2 - _vazi->CurrentGameplayValues().ElectricityStunFactor() : 1);
    _vazi->CanUseSweatPack = false;
}

void BlockSweatpackUseEffect::Destroy() {
    if (_vazi) _vazi->CanUseSweatPack = true;
}

// ---- stun ----

StunLockEffect::StunLockEffect(Vazi* vazi, float duration, ::EffectType type)
    : BlockSweatpackUseEffect(vazi, duration, type) {
    if (vazi) vazi->SoftBody->FreezePosition();
}

void StunLockEffect::Update() {
    BlockSweatpackUseEffect::Update();
    if (!_vazi) return;
    // Invincibility ends the stun in this very step; the freeze is lifted here already, ahead of
    // Destroy.
    if (_vazi->IsInvincible()) {
        _vazi->SoftBody->UnfreezePosition();
        DurationLeft = 0;
    } else {
        _vazi->SoftBody->FreezePosition();
    }
}

void StunLockEffect::Destroy() {
    BlockSweatpackUseEffect::Destroy();
    if (!_vazi) return;
    _vazi->SoftBody->UnfreezePosition();
    _vazi->HealthModule->InvincibleEffect();
}
