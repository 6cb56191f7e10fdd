#include "simulation/effects/BaseEffect.h"

#include "engine/core/Registry.h"
#include "engine/core/Time.h"
#include "simulation/effects/ChangeTypes.h"

ENUMERATION(EffectType, None, Currency, GhostPowerup, Resistance, Magnet, ChangeLifetime, BlockSweatpackUse, Slow, Nitro,
            LifetimeRefill, Stun, Toxic, Fire, SweatNova, Frozen)
ENUMERATION(ChangeTypes, NeutralDecrease, Bonus, BonusCheckpoint, DamageNeutral, DamageFire, DamageSpike, DamageExplosion,
            DamageToxic, DamageElectricity, DamageFrozen)

void BaseEffect::Update() { DurationLeft -= engine::Time::Step(); }
