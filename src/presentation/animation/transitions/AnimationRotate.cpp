/*
 * Turns the target to its resting rotation plus an offset that fades as the progress nears 1: of
 * 90 degrees, 22.5 are left at 0.75.
 */
#include "presentation/animation/transitions/AnimationRotate.h"

COMPONENT(AnimationRotate, AnimationInOut, StartRotationOffset, UseDifferentOutOffset, ExitOffset)

void AnimationRotate::ResetToDefaultState() {
    if (HasInitiated) TurnBy(0);
}

void AnimationRotate::UpdateAnimation() {
    const float offset = !IsIn && UseDifferentOutOffset ? ExitOffset : StartRotationOffset;
    TurnBy(offset * (1 - AnimationProgress()));
}

void AnimationRotate::TurnBy(float offset) {
    // Each call lays the target flat, a reset included.
    TargetObject().SetTilt({0, 0});
    TargetObject().SetLocalRotation(_endRotation + offset);
}
