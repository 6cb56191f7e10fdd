/*
 * Turns the running time of a transition into an eased share, 0 when out and 1 at rest.
 */
#include "presentation/animation/AnimationInOut.h"

COMPONENT(AnimationInOut, AnimationAbstract, DurationIn, StartDelayIn, EaseTypeIn, CustomCurveEaseIn, DurationOut,
          StartDelayOut, EaseTypeOut, CustomCurveEaseOut)

void AnimationInOut::Play(bool isIn) {
    IsIn = isIn;
    StartAnimation();
}

float AnimationInOut::AnimationProgress() const {
    float progress = CurrentDuration() > 0 ? _runningTimer / CurrentDuration() : 1;
    // The way out runs the progress backwards before easing: a quarter through, 0.25 becomes 0.75.
    if (!IsIn) progress = 1 - progress;
    if (CurrentEaseType() == EaseType::customAnimationCurve)
        return AnimationEasing::CalculateCurve(CurrentCustomEaseCurve(), progress);
    return AnimationEasing::CalculateEasing(CurrentEaseType(), 0, 1, progress);
}
