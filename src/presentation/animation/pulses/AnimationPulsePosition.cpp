/*
 * Places the target at its rest plus a share of PulseOffset, always from the rest, so that steps
 * never add up.
 */
#include "presentation/animation/pulses/AnimationPulsePosition.h"

COMPONENT(AnimationPulsePosition, AnimationPulse, PulseOffset)

void AnimationPulsePosition::ResetToDefaultState() {
    if (HasInitiated) TargetObject().SetLocalPosition(_defaultPosition);
}

void AnimationPulsePosition::UpdateAnimation() {
    TargetObject().SetLocalPosition(_defaultPosition + PulseOffset * AnimationProgress());
}
