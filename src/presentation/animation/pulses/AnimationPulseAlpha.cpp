/*
 * Sets the middle alpha plus the progress times half the range: between 0.2 and 0.8, progress 0
 * gives 0.5 and 1 gives 0.8.
 */
#include "presentation/animation/pulses/AnimationPulseAlpha.h"

COMPONENT(AnimationPulseAlpha, AnimationPulse, TargetType, MinAlpha, MaxAlpha)

void AnimationPulseAlpha::ResetToDefaultState() {
    if (HasInitiated) SetAlpha(TargetType, _defaultAlpha);
}

void AnimationPulseAlpha::UpdateAnimation() {
    const float half = (MaxAlpha - MinAlpha) / 2;
    SetAlpha(TargetType, MinAlpha + half + AnimationProgress() * half);
}
