#pragma once
#include "hazards/effects/FXBase.h"

// A picked-up chest: rises in front of a flipbook of light, and fades with it.
class FXLootboxTaken : public FXBase {
public:
    float AnimationTime = 0.5f;  // seconds before it fades
    float AlphaReduceSpeed = 1;  // per second
    Ref<SpriteRenderer> Chest;   // gets the picture of the one that was taken
    float RiseHeight = 40;
    float RiseRate = 8;  // share of the remaining way, per second

    void Initialize() override;
    void OnFrame() override;
    bool IsFinished() const override;

private:
    void ShowAlpha();
    float _timer = 0, _alpha = 1;
};
