/*
 * Gives timed effects their default countdown, one physics step per Update, and lists the values
 * of both enumerations.
 */
#include "simulation/effects/BaseEffect.h"

#include <algorithm>

#include "engine/core/Registry.h"
#include "engine/core/Time.h"
#include "simulation/effects/ChangeTypes.h"

ENUMERATION(EffectType, None, Currency, GhostPowerup, Resistance, Magnet, ChangeLifetime, BlockSweatpackUse, Slow,
            Nitro, LifetimeRefill, Stun, Toxic, Fire, SweatNova, Frozen)
ENUMERATION(ChangeTypes, NeutralDecrease, Bonus, BonusCheckpoint, DamageNeutral, DamageFire, DamageSpike,
            DamageExplosion, DamageToxic, DamageElectricity, DamageFrozen)

void BaseEffect::Update() { CountDown(1); }

// A speed below 0.1 counts as 0.1, so 1 second of duration lasts 10 at most.
void BaseEffect::CountDown(float speed) { DurationLeft -= std::max(speed, 0.1f) * engine::Time::Step(); }
