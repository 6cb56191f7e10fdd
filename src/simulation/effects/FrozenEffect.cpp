/*
 * Switches the soft body off and lowers three stats until Destroy puts both back, the stats to the
 * ball's starting values rather than the base ones.
 */
#include "simulation/effects/FrozenEffect.h"

#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/run/GameManager.h"

using Data::Equipment::Stats;
static constexpr Stats Slowed[] = {Stats::Acceleration, Stats::LateralCompensation, Stats::LunsaSpeedFactor};

FrozenEffect::FrozenEffect(Vazi* vazi, float duration, ::EffectType type) : BaseEffect(duration, type) { _vazi = vazi; }

void FrozenEffect::Update() {
    if (!_vazi) return BaseEffect::Update();
    GameplayValues& values = _vazi->CurrentGameplayValues();
    float resistance = EffectType == EffectType::Frozen ? values[Stats::ResistSlows] : 1;
    _vazi->SoftBody->SetEnabled(false);
    // Computed from the base values, so repeats do not add up. Resistance 1 gives half the base
    // and counts down twice as fast; 0.5 gives a quarter, at speed 1.5.
    for (Stats stat : Slowed) values[stat] = resistance * 0.5f * GameManager::Instance()->BaseGameplayValues[stat];
    CountDown(1 + resistance);
}

void FrozenEffect::Destroy() {
    if (!_vazi) return;
    _vazi->SoftBody->SetEnabled(true);
    for (Stats stat : Slowed) _vazi->CurrentGameplayValues()[stat] = _vazi->StartingGameplayValues()[stat];
}
