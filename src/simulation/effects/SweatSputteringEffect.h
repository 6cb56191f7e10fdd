#pragma once
#include "simulation/effects/BaseEffect.h"

// Thrust goes off and on at random, each time in a slightly wrong direction.
class SweatSputteringEffect : public BaseEffect {
public:
    SweatSputteringEffect(Vazi* vazi, float minSputterOffTime, float maxSputterOffTime, float minSputterOnTime,
                          float maxSputterOnTime, float maxAngleOffset, float duration, ::EffectType type);

    bool IsPositive() const override { return false; }
    void Update() override;
    void Destroy() override;

private:
    float _time = 0;  // until the next switch
    float _maxAngleOffset;
    float _minSputterOffTime, _maxSputterOffTime;
    float _minSputterOnTime, _maxSputterOnTime;
    float _oldAngleOffset = 0;
};
