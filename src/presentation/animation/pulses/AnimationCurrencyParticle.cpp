/*
 * Moves a particle in two legs: from its start to a random point nearby, then on to EndPosition.
 * OnBegin draws that point and the spin once per run, and UpdateAnimation works out the position
 * anew from the progress.
 */
#include "presentation/animation/pulses/AnimationCurrencyParticle.h"

COMPONENT(AnimationCurrencyParticle, AnimationPulse, ImageCurrency, ExplosionProgressRatio, ExplosionMinRange,
          ExplosionMaxRange, ExplosionCurve, DestinationCurve, MinRotationSpeed, MaxRotationSpeed)

void AnimationCurrencyParticle::OnBegin() {
    Vector2 direction = Normalized(Random::InUnitCircle());
    _explosionPosition = StartPosition + direction * Random::Range(ExplosionMinRange, ExplosionMaxRange);
    _rotationSpeed = Random::Range(MinRotationSpeed, MaxRotationSpeed);
}

void AnimationCurrencyParticle::UpdateAnimation() {
    const float progress = AnimationProgress(), burst = ExplosionProgressRatio;
    // With a ratio of 0.2, progress 0.1 is halfway through the burst and 0.6 halfway through the
    // flight.
    if (progress < burst) {
        float share = AnimationEasing::CalculateCurve(ExplosionCurve, progress / burst);
        Node().SetPosition(StartPosition + (_explosionPosition - StartPosition) * share);
    } else {
        // A ratio of 1 leaves no time to fly, so the share is 1 instead of a division by zero.
        float share =
            AnimationEasing::CalculateCurve(DestinationCurve, burst < 1 ? (progress - burst) / (1 - burst) : 1);
        Node().SetPosition(_explosionPosition + (EndPosition - _explosionPosition) * share);
    }
    if (ImageCurrency) ImageCurrency->SetEnabled(progress > 0);
    Node().Turn(_rotationSpeed * Time::Delta());
}
