/*
 * Blends the alpha from a starting value to ToAlpha by the progress; on the way out ExitAlpha may
 * replace that starting value.
 */
#include "presentation/animation/transitions/AnimationFade.h"

COMPONENT(AnimationFade, AnimationInOut, TargetType, FromAlpha, ToAlpha, UseDifferentOutAlpha, ExitAlpha)

void AnimationFade::ResetToDefaultState() {
    if (HasInitiated) SetAlpha(TargetType, _defaultAlpha);
}

void AnimationFade::UpdateAnimation() {
    float from = !IsIn && UseDifferentOutAlpha ? ExitAlpha : FromAlpha;
    SetAlpha(TargetType, from + AnimationProgress() * (ToAlpha - from));
}
