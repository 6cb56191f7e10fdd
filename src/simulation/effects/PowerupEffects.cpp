/*
 * Applies two powerups afresh on each update: one sets the shared value of time orbs, the other
 * the ball's velocity.
 */
#include "simulation/effects/PowerupEffects.h"

#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/powerups/CurrencyManager.h"
#include "simulation/rider/Lunsa.h"

static void SetTimeOrbsValue(float value) {
    if (auto* currencies = CurrencyManager::Instance()) currencies->TimeOrbsValue = value;
}

void SoftCurrencyMultiplierEffect::Update() {
    BaseEffect::Update();
    // Falls back to 1 once no time is left, even before Destroy is called.
    SetTimeOrbsValue(DurationLeft > 0 ? Multiplier : 1);
}

void SoftCurrencyMultiplierEffect::Destroy() { SetTimeOrbsValue(1); }

NitroEffect::NitroEffect(Vazi* vazi, float force, float duration, ::EffectType type)
    : BaseEffect(duration, type), _force(force) {
    _vazi = vazi;
}

void NitroEffect::Update() {
    BaseEffect::Update();
    // Replaces the velocity, so whatever speed the ball had gained is lost.
    if (_vazi) _vazi->SoftBody->SetVelocity(Rotated({_force, 0}, _vazi->Lunsa->Angle()));
}
