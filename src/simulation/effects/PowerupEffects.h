#pragma once
#include "simulation/effects/BaseEffect.h"

// Effects that only say that something is going on; others look for their kind.

class RuvizazMagnetEffect : public BaseEffect {
    using BaseEffect::BaseEffect;
};
class SweatNovaEffect : public BaseEffect {
    using BaseEffect::BaseEffect;
};
class FireEffect : public BaseEffect {
    using BaseEffect::BaseEffect;
};

// Makes each time orb worth more.
class SoftCurrencyMultiplierEffect : public BaseEffect {
public:
    SoftCurrencyMultiplierEffect(float duration, ::EffectType type, float multiplier)
        : BaseEffect(duration, type), Multiplier(multiplier) {}

    const float Multiplier;

    void Update() override;
    void Destroy() override;
};

// Drives the ball at a fixed speed to where the rider points.
class NitroEffect : public BaseEffect {
public:
    NitroEffect(Vazi* vazi, float force, float duration, ::EffectType type);

    void Update() override;

private:
    float _force;
};
