/*
 * Scales the target from the size read in Init, not from its current one, so that pulses do not
 * compound.
 */
#include "presentation/animation/pulses/AnimationPulseScale.h"

COMPONENT(AnimationPulseScale, AnimationPulse, ScaleAmount)

void AnimationPulseScale::ResetToDefaultState() {
    if (HasInitiated) TargetObject().SetLocalScale(_defaultScale);
}

void AnimationPulseScale::UpdateAnimation() { TargetObject().SetLocalScale(GetScale(_defaultScale, ScaleAmount)); }
