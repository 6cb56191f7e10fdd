#include "simulation/effects/modifiers/VaziModifierHurt.h"

COMPONENT(VaziModifierHurt, VaziModifierBase)

void VaziModifierHurt::UpdateModifier() {
    constexpr float Highest = 0.85f;
    float phase = float(std::fmod(10 * Time::Now(), 2 * double(Highest)));
    float swing = std::max(phase < Highest ? phase : 2 * Highest - phase, 0.1f);
    Vazi->HurtColor = Vazi->HasEffect(EffectType::Frozen) ? White : White.WithAlpha(0.8f * swing);
}

void VaziModifierHurt::EndModifier() {
    VaziModifierBase::EndModifier();
    Vazi->HurtColor = White;
}
