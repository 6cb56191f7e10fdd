#pragma once
#include "presentation/animation/AnimationInOut.h"

// Lets its target grow to its size, and shrink away.
class AnimationScale : public AnimationInOut {
public:
    Vector3 StartingScale{0, 0, 0};
    bool UseDifferentOutScale = false;
    Vector3 ExitScale{1, 1, 1};  // where it then ends on the way out

    void ResetToDefaultState() override;

protected:
    void Init() override { _endScale = TargetObject().LocalScale(); }
    void UpdateAnimation() override;

private:
    Vector3 _endScale{1, 1, 1};
};
