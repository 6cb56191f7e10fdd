#include "simulation/effects/modifiers/VaziModifierHurt.h"

COMPONENT(VaziModifierHurt, VaziModifierBase)

void VaziModifierHurt::UpdateModifier() {
    constexpr float Highest = 0.85f;
    float phase = float(std::fmod(10 * Time::Now(), 2 * double(Highest)));
    float swing = std::max(phase < Highest ? phase : 2 * Highest - phase, 0.1f);
    // A hit-stop or a pause would hold one moment of it, in which the ball may hardly be seen.
    const bool blinks = Time::Scale() == 1 && !Vazi->HasEffect(EffectType::Frozen);
    Vazi->HurtColor = blinks ? White.WithAlpha(0.8f * swing) : White;
}

void VaziModifierHurt::EndModifier() {
    VaziModifierBase::EndModifier();
    Vazi->HurtColor = White;
}
