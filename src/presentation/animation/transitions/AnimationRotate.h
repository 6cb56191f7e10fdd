#pragma once
#include "presentation/animation/AnimationInOut.h"

// Turns its target into place, and out of it.
class AnimationRotate : public AnimationInOut {
public:
    float StartRotationOffset = 0;  // degrees
    bool UseDifferentOutOffset = false;
    float ExitOffset = 0;  // where it then ends on the way out

    void ResetToDefaultState() override;

protected:
    void Init() override { _endRotation = TargetObject().LocalRotation(); }
    void UpdateAnimation() override;

private:
    void TurnBy(float offset);

    float _endRotation = 0;
};
