/*
 * Holds the resting scale and works out the pulsed one.
 */
#pragma once
#include "presentation/animation/AnimationPulse.h"

// Grows and shrinks.
class AnimationPulseScale : public AnimationPulse {
public:
    Vector3 ScaleAmount{0.5f, 0.5f, 0.5f};

    // Adds, not multiplies: base 2 and amount 0.5 give 2.5 at progress 1, not 3.
    Vector3 GetScale(Vector3 baseScale, Vector3 amount) const { return baseScale + amount * AnimationProgress(); }
    void ResetToDefaultState() override;

protected:
    void Init() override { _defaultScale = TargetObject().LocalScale(); }
    void UpdateAnimation() override;

private:
    Vector3 _defaultScale{1, 1, 1};
};
