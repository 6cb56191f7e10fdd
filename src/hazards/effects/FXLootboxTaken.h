#pragma once
#include "hazards/effects/FXBase.h"

// A picked-up chest: shows itself and fades.
class FXLootboxTaken : public FXBase {
public:
    float AnimationTime = 0.5f;  // seconds before it fades
    float AlphaReduceSpeed = 1;  // per second

    void Initialize() override;
    void OnFrame() override;
    bool IsFinished() const override;

private:
    void ShowAlpha();
    float _timer = 0, _alpha = 1;
};
