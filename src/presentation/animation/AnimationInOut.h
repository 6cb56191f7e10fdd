#pragma once
#include "presentation/animation/AnimationAbstract.h"
#include "presentation/animation/AnimationEasing.h"

// A transition with a way in, to the state of rest, and a way out.
class AnimationInOut : public AnimationAbstract {
public:
    float DurationIn = 1;
    float StartDelayIn = 0;
    EaseType EaseTypeIn = EaseType::linear;
    std::shared_ptr<Curve> CustomCurveEaseIn;
    float DurationOut = 1;
    float StartDelayOut = 0;
    EaseType EaseTypeOut = EaseType::linear;
    std::shared_ptr<Curve> CustomCurveEaseOut;

    bool IsIn = false;  // the direction of the last Play

    void Play(bool isIn = true) override;
    float CurrentDuration() const override { return IsIn ? DurationIn : DurationOut; }
    float Delay() const override { return IsIn ? StartDelayIn : StartDelayOut; }
    EaseType CurrentEaseType() const { return IsIn ? EaseTypeIn : EaseTypeOut; }
    const std::shared_ptr<Curve>& CurrentCustomEaseCurve() const {
        return IsIn ? CustomCurveEaseIn : CustomCurveEaseOut;
    }
    float AnimationProgress() const;  // 1 at rest; may leave 0 to 1 on the way
};
