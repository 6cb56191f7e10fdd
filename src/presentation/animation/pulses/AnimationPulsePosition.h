/*
 * Holds the offset and the rest position that Init reads and all later places are reckoned from.
 */
#pragma once
#include "presentation/animation/AnimationPulse.h"

// Moves to and fro.
class AnimationPulsePosition : public AnimationPulse {
public:
    // In local units, added in full at progress 1.
    Vector2 PulseOffset{0, 0};

    void ResetToDefaultState() override;

protected:
    void Init() override { _defaultPosition = TargetObject().LocalPosition(); }
    void UpdateAnimation() override;

private:
    Vector2 _defaultPosition{0, 0};
};
