#pragma once
#include "presentation/animation/AnimationAbstract.h"
#include "presentation/animation/AnimationEasing.h"

// An effect that only plays in: a swing about the state of rest.
class AnimationPulse : public AnimationAbstract {
public:
    float Duration = 1;
    float StartDelay = 0;
    PulseType EaseType = PulseType::punch;
    std::shared_ptr<Curve> CustomCurve;

    void Play(bool isIn = true) override;  // nothing happens when it is asked to play out
    float CurrentDuration() const override { return Duration; }
    float Delay() const override { return StartDelay; }
    PulseType CurrentEaseType() const { return EaseType; }
    float AnimationProgress() const;  // where it cannot ease, the plain share of the duration
};
