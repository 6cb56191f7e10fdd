#pragma once
#include "simulation/effects/BaseEffect.h"

// No thrust for a while.
class BlockSweatpackUseEffect : public BaseEffect {
public:
    BlockSweatpackUseEffect(Vazi* vazi, float duration, ::EffectType type);

    bool IsPositive() const override { return false; }
    void Update() override;
    void Destroy() override;
};

// Holds the ball where it is as well. Ends early when the ball is hurt, and leaves it invincible.
class StunLockEffect : public BlockSweatpackUseEffect {
public:
    StunLockEffect(Vazi* vazi, float duration, ::EffectType type);

    void Update() override;
    void Destroy() override;
};
