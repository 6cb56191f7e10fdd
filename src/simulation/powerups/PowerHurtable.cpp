/*
 * Applies a lasting effect and damage to a ball that touches a hazard. Trigger and contact
 * callbacks both go through TryActivateEffect, which returns the ball only if CanActivateEffect
 * agreed and the effect was given. Then Hurtable is told, and OnStruck adds what is special to the
 * kind. The subclasses differ in the effect they build, in whether a running effect blocks a new
 * one, and in their sounds.
 */
#include "simulation/powerups/PowerHurtable.h"

#include "presentation/audio/SoundManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/BlockSweatpackUseEffect.h"
#include "simulation/effects/FrozenEffect.h"
#include "simulation/effects/Health.h"
#include "simulation/effects/PowerupEffects.h"
#include "simulation/effects/SweatSputteringEffect.h"
#include "simulation/run/GameModeManager.h"

COMPONENT(PowerHurtable, PowerUpBase, LevelObjectType, Hurtable)
COMPONENT(PowerFire, PowerHurtable)
COMPONENT(PowerFrozen, PowerHurtable)
COMPONENT(PowerupSweatSputtering, PowerHurtable, MinSputteringOffTime, MaxSputteringOffTime, MinSputteringOnTime,
          MaxSputteringOnTime, MaxAngleOffset)
COMPONENT(PowerStunLock, PowerHurtable)

void PowerHurtable::OnTriggerEntered(Collider& other) {
    Vazi* ball = TryActivateEffect(other);
    // Null means a wrong layer, no ball or a refused effect, and then neither the damage nor
    // OnStruck may follow. The staying callbacks come through here too, so this also holds back
    // repeated strikes.
    if (!ball) return;
    Hurtable.OnTriggerEntered(other, Node().Position(), LevelObjectType, true);
    OnStruck(*ball);
}

void PowerHurtable::OnContactBegan(const Contact& contact) {
    Vazi* ball = TryActivateEffect(*contact.Other);
    if (!ball) return;
    Hurtable.OnContactBegan(contact, LevelObjectType, true);
    OnStruck(*ball);
}

// A ghost or invincible ball is spared the whole strike, not just the damage. The base adds the
// checks for a dead ball and a finished run.
bool PowerHurtable::CanActivateEffect(const Vazi& vazi) const {
    return !vazi.HasEffect(::EffectType::GhostPowerup) && !vazi.IsInvincible() && PowerUpBase::CanActivateEffect(vazi);
}

// ---- fire ----

bool PowerFire::CanActivateEffect(const Vazi& vazi) const {
    // Without this check the staying callbacks would give a new effect as soon as the ball can be
    // hurt, even while the old one still runs.
    return !vazi.HasEffect(EffectType) && PowerHurtable::CanActivateEffect(vazi);
}

std::shared_ptr<BaseEffect> PowerFire::CreateEffect(Vazi&) const {
    return std::make_shared<FireEffect>(BaseTime, EffectType);
}

// ---- ice ----

std::shared_ptr<BaseEffect> PowerFrozen::CreateEffect(Vazi& vazi) const {
    return std::make_shared<FrozenEffect>(&vazi, BaseTime, EffectType);
}

void PowerFrozen::OnStruck(Vazi& vazi) {
    // EffectType is a field set on the object, so the sound follows that setting and not the
    // class.
    if (EffectType == ::EffectType::Frozen) SoundManager::Instance()->MaybePlaySound(SoundIDs::Game::Impact_Frozen);
}

// ---- poison ----

std::shared_ptr<BaseEffect> PowerupSweatSputtering::CreateEffect(Vazi& vazi) const {
    return std::make_shared<SweatSputteringEffect>(&vazi, MinSputteringOffTime, MaxSputteringOffTime,
                                                   MinSputteringOnTime, MaxSputteringOnTime, MaxAngleOffset, BaseTime,
                                                   EffectType);
}

void PowerupSweatSputtering::OnStruck(Vazi& vazi) {
    if (EffectType == ::EffectType::Toxic) SoundManager::Instance()->MaybePlaySound(SoundIDs::Game::Impact_Toxic);
}

// ---- electricity ----

bool PowerStunLock::CanActivateEffect(const Vazi& vazi) const {
    return !vazi.HasEffect(EffectType) && PowerHurtable::CanActivateEffect(vazi);
}

std::shared_ptr<BaseEffect> PowerStunLock::CreateEffect(Vazi& vazi) const {
    return std::make_shared<StunLockEffect>(&vazi, BaseTime, EffectType);
}

void PowerStunLock::OnStruck(Vazi& vazi) {
    if (LevelObjectType == ::LevelObjectType::DamagingSurface)
        GameModeManager::CountStat(Data::Statistic::Stat::ElectricFenceHit, 1);
    SoundManager::Instance()->MaybePlaySound(SoundIDs::Game::Impact_Electricity);
    vazi.HealthModule->HurtEffect(false);
    SetEnabled(false);  // it has no frame to lose, and contacts reach it all the same
}
