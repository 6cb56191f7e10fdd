/*
 * Blends the scale from a starting one to the one read in Init, so progress 1 restores the resting
 * size; the way out may use ExitScale instead.
 */
#include "presentation/animation/transitions/AnimationScale.h"

COMPONENT(AnimationScale, AnimationInOut, StartingScale, UseDifferentOutScale, ExitScale)

void AnimationScale::ResetToDefaultState() {
    if (HasInitiated) TargetObject().SetLocalScale(_endScale);
}

void AnimationScale::UpdateAnimation() {
    const Vector3 from = !IsIn && UseDifferentOutScale ? ExitScale : StartingScale;
    TargetObject().SetLocalScale(glm::mix(from, _endScale, AnimationProgress()));
}
