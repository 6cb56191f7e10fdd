/*
 * Throws the target to a new random spot about its rest on each update, within a range that
 * shrinks with the progress.
 */
#include "presentation/animation/pulses/AnimationShake.h"

COMPONENT(AnimationShake, AnimationPulse, ShakeAmplitude)

void AnimationShake::ResetToDefaultState() {
    if (HasInitiated) TargetObject().SetLocalPosition(_defaultPosition);
}

void AnimationShake::UpdateAnimation() {
    const float progress = AnimationProgress();
    Vector2 away(0, 0);
    // No throw at either end, so the target starts and finishes exactly at rest.
    if (progress > 0 && progress < 1) {
        away.x = Random::Range(-ShakeAmplitude, ShakeAmplitude);
        away.y = Random::Range(-ShakeAmplitude, ShakeAmplitude);
    }
    TargetObject().SetLocalPosition(_defaultPosition + away * (1 - progress));
}
