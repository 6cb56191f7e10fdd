#pragma once
#include "presentation/animation/AnimationPulse.h"

// A coin of a gain: bursts out of its start, then flies to the counter.
class AnimationCurrencyParticle : public AnimationPulse {
public:
    Ref<Image> ImageCurrency;             // hidden until the start delay has passed
    Vector2 StartPosition{0, 0};          // in the world
    Vector2 EndPosition{0, 0};            // may move during the flight
    float ExplosionProgressRatio = 0.2f;  // share of the time that the burst takes
    float ExplosionMinRange = 0, ExplosionMaxRange = 0;
    std::shared_ptr<Curve> ExplosionCurve, DestinationCurve;
    float MinRotationSpeed = 0, MaxRotationSpeed = 0;  // degrees per second

    int HeldValue = 0;  // how much of the gain it carries

    bool CanEase() const override { return false; }

protected:
    void OnBegin() override;
    void UpdateAnimation() override;

private:
    Vector2 _explosionPosition{0, 0};
    float _rotationSpeed = 0;
};
