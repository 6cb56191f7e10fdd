/*
 * Holds the rest angles and works out the rocked ones from them.
 */
#pragma once
#include "presentation/animation/AnimationPulse.h"

// Rocks.
class AnimationPulseRotation : public AnimationPulse {
public:
    Vector3 RotationOffset{0, 0, 20};  // degrees about x, y and z

    Vector3 GetRotation(Vector3 defaultAngles, Vector3 offset) const {
        // An offset of 20 at progress 0.5 adds 10 degrees.
        return defaultAngles + offset * AnimationProgress();
    }
    void ResetToDefaultState() override;

protected:
    // The tilt fills x and y, the local rotation z.
    void Init() override { _defaultRotation = Vector3(TargetObject().Tilt(), TargetObject().LocalRotation()); }
    void UpdateAnimation() override;

private:
    Vector3 _defaultRotation{0, 0, 0};
};
