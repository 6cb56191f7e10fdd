/*
 * Keeps a countdown that TryHurt checks and each hit restarts, so hits close together count once.
 * Hurt can also kill, which skips that check and creates a ragdoll; a ghost replay gets neither
 * camera shake nor time freeze.
 */
#include "simulation/effects/Health.h"

#include "hazards/effects/FXBase.h"
#include "presentation/animation/SpriteAnimation.h"
#include "simulation/ball/Vazi.h"
#include "simulation/run/GameCamera.h"
#include "simulation/run/TimeScaleManager.h"

COMPONENT(Health, Component, HurtTime, InvincibleHurtTime, PeriodOfGraceTime, (HurtFX, OptionalReference))

void Health::Init(Vazi* vazi) {
    IsDead = false;
    _vazi = vazi;
    _invincibleHurtTime = 0;
    // With the defaults a hit protects for 2 * 0.1 = 0.2 seconds until another factor is set.
    InvincibleHurtTimeFactor = PeriodOfGraceTime;
}

void Health::TryHurt() {
    if (!IsHurtInvincible() && !IsDead && !Vazi::IsRunOver()) Hurt(false);
}

void Health::Hurt(bool die) {
    IsDead = die;
    HurtEffect(true);
    InvincibleEffect();
    if (die) _vazi->CreateRagdoll();
}

void Health::HurtEffect(bool timeFreeze) {
    if (_vazi->IsGhostReplay) return;
    if (auto* camera = GameCamera::Instance()) camera->Shake(15, 0.5f);
    if (auto* time = TimeScaleManager::Instance(); time && timeFreeze) time->Change(0.001f, HurtTime);
}

void Health::Recover() {
    _invincibleHurtTime = 0;
    IsDead = false;
}

bool Health::CanHurtFXSpawn(ChangeTypes type) {
    // Relies on the order of the enumeration: neutral, fire, spike and explosion pass; toxic,
    // electricity and frozen do not.
    return type >= ChangeTypes::DamageNeutral && type <= ChangeTypes::DamageExplosion;
}

void Health::TrySpawnHurtFX(ChangeTypes type, Vector2 position) {
    if (!CanHurtFXSpawn(type) || !HurtFX) return;
    FXBase* effect = PoolManager::Instance()->Create(HurtFX, position);
    if (effect->SpriteAnimation)
        effect->SpriteAnimation->SpriteRenderer()->Tint = White.WithAlpha(_vazi->IsGhostReplay ? 0.5f : 1);
}
