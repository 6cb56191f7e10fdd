/*
 * Holds the reach of the shake and the rest position it is centred on.
 */
#pragma once
#include "presentation/animation/AnimationPulse.h"

// Shakes, less and less.
class AnimationShake : public AnimationPulse {
public:
    // Farthest throw along each axis; at progress 0.75 a quarter of it is left.
    float ShakeAmplitude = 1;

    bool CanEase() const override { return false; }
    void ResetToDefaultState() override;

protected:
    void Init() override { _defaultPosition = TargetObject().LocalPosition(); }
    void UpdateAnimation() override;

private:
    Vector2 _defaultPosition{0, 0};
};
