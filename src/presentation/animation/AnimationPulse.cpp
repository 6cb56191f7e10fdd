/*
 * Starts a run only when played in, and turns its time into a swing of height 1.
 */
#include "presentation/animation/AnimationPulse.h"

COMPONENT(AnimationPulse, AnimationAbstract, Duration, StartDelay, EaseType, CustomCurve)

void AnimationPulse::Play(bool isIn) {
    if (isIn) StartAnimation();
}

float AnimationPulse::AnimationProgress() const {
    // Without a duration the pulse counts as finished.
    float progress = Duration > 0 ? _runningTimer / Duration : 1;
    if (!CanEase()) return progress;
    if (EaseType == PulseType::customAnimationCurve) return AnimationEasing::CalculateCurve(CustomCurve, progress);
    return AnimationEasing::CalculatePulse(EaseType, 1, progress);
}
