#pragma once

// Why the lifetime changes: decides scaling, sound and hurt feedback. Above 2 it is damage.
enum class ChangeTypes {
    NeutralDecrease,
    Bonus,
    BonusCheckpoint,
    DamageNeutral,
    DamageFire,
    DamageSpike,
    DamageExplosion,
    DamageToxic,
    DamageElectricity,
    DamageFrozen,
};
constexpr bool IsDamageType(ChangeTypes type) { return int(type) > 2; }
