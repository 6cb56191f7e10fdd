/*
 * Turns a share of the lifetime bar into one change or a change per step, and for losses adds the
 * hurt feedback. Invincibility stops losses but not gains.
 */
#include "simulation/effects/ChangeLifetimeEffect.h"

#include "simulation/ball/Vazi.h"
#include "simulation/effects/Health.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/rider/Lunsa.h"

ChangeLifetimeEffect::ChangeLifetimeEffect(Vazi* vazi, float percentageAmount, float duration, ::EffectType effectType,
                                           ChangeTypes changeType, LevelObjectType objectType,
                                           std::optional<Vector2> position)
    : BaseEffect(duration, effectType),
      ActivationPosition(position),
      _changeType(changeType),
      _levelObjectType(objectType) {
    _vazi = vazi;
    // Counts from the bar without equipment: 0.1 of 30 seconds gives 3, even if equipment makes
    // the bar longer.
    _amount = vazi ? vazi->Lifetime->MaxLifeTimeWithoutEquipment() * percentageAmount : 0;
    if (vazi && duration == 0) Activate();
}

void ChangeLifetimeEffect::Update() {
    // The full amount goes through in each step, not a part by step length; an instant effect was
    // applied by the constructor.
    if (_vazi && DurationLeft > 0) Activate();
    BaseEffect::Update();
}

void ChangeLifetimeEffect::Activate() {
    if (IsPositive()) return _vazi->ChangeLifetime(_amount, _changeType, _levelObjectType);
    if (_vazi->IsInvincible()) return;
    _vazi->ChangeLifetime(_amount, _changeType, _levelObjectType);
    Health& health = *_vazi->HealthModule;
    health.TrySpawnHurtFX(_changeType, ActivationPosition ? *ActivationPosition : _vazi->Lunsa->Node().Position());
    // Being hurt makes invincible, which would end a stun at once.
    if (_changeType != ChangeTypes::DamageElectricity) health.TryHurt();
}
