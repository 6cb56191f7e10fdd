#pragma once
#include "simulation/effects/BaseEffect.h"

// The ball passes barriers and is faster. Stays until the ball is clear of them.
class GhostEffect : public BaseEffect {
public:
    GhostEffect(Vazi* vazi, float speedGain, float duration, ::EffectType type);

    float SpeedGain;  // 0.5 is half as fast again

    bool IsActive() const override;
};
