#pragma once
#include "simulation/effects/BaseEffect.h"

// The ball is stiff and slow.
class FrozenEffect : public BaseEffect {
public:
    FrozenEffect(Vazi* vazi, float duration, ::EffectType type);

    bool IsPositive() const override { return false; }
    void Update() override;
    void Destroy() override;
};
