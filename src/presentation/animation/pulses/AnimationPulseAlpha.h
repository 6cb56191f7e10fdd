#pragma once
#include "presentation/animation/AnimationPulse.h"

// Swings between two alphas, about their middle; it also ends there.
class AnimationPulseAlpha : public AnimationPulse {
public:
    AlphaTargetTypes TargetType = AlphaTargetTypes::CanvasGroup;
    float MinAlpha = 0;
    float MaxAlpha = 1;

    void ResetToDefaultState() override;

protected:
    void Init() override { _defaultAlpha = Alpha(TargetType); }
    void UpdateAnimation() override;

private:
    float _defaultAlpha = 1;
};
