#pragma once
#include "presentation/animation/AnimationInOut.h"

// Lets its target appear and disappear.
class AnimationFade : public AnimationInOut {
public:
    AlphaTargetTypes TargetType = AlphaTargetTypes::CanvasGroup;
    float FromAlpha = 0;
    float ToAlpha = 1;
    bool UseDifferentOutAlpha = false;
    float ExitAlpha = 0;  // where it then ends on the way out

    void ResetToDefaultState() override;

protected:
    void Init() override { _defaultAlpha = Alpha(TargetType); }
    void UpdateAnimation() override;

private:
    float _defaultAlpha = 1;
};
