#pragma once
#include "simulation/effects/BaseEffect.h"

// Stops the drain of the lifetime.
class LifetimeDepletionEffect : public BaseEffect {
public:
    LifetimeDepletionEffect(Vazi* vazi, float duration, ::EffectType effectType);

    void Update() override;
    void Destroy() override;

private:
    float _depletionRate = 0;  // to restore
};
