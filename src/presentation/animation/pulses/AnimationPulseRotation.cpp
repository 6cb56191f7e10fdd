/*
 * Sets the angles read in Init plus a share of the offset on each update, and on reset those
 * angles alone, so errors cannot build up.
 */
#include "presentation/animation/pulses/AnimationPulseRotation.h"

#include "foundation/EngineExtensions.h"

COMPONENT(AnimationPulseRotation, AnimationPulse, RotationOffset)

void AnimationPulseRotation::ResetToDefaultState() {
    if (HasInitiated) SetLocalEulerAngles(TargetObject(), _defaultRotation, Axes::XYZ);
}

void AnimationPulseRotation::UpdateAnimation() {
    SetLocalEulerAngles(TargetObject(), GetRotation(_defaultRotation, RotationOffset), Axes::XYZ);
}
