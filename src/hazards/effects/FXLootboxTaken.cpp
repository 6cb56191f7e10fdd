#include "hazards/effects/FXLootboxTaken.h"

#include "presentation/animation/SpriteAnimation.h"

COMPONENT(FXLootboxTaken, FXBase, AnimationTime, AlphaReduceSpeed)

void FXLootboxTaken::Initialize() {
    FXBase::Initialize();
    _timer = AnimationTime;
    _alpha = 1;
    ShowAlpha();
}

void FXLootboxTaken::OnFrame() {
    _timer -= Time::Delta();
    if (_timer <= 0) {
        _alpha -= AlphaReduceSpeed * Time::Delta();
        ShowAlpha();
    }
    FXBase::OnFrame();
}

bool FXLootboxTaken::IsFinished() const { return FXBase::IsFinished() || _alpha <= 0; }

void FXLootboxTaken::ShowAlpha() { SpriteAnimation->SpriteRenderer()->Tint.A = _alpha; }
