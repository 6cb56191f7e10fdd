/*
 * Lifts the flipbook quickly and then ever more slowly, waits for AnimationTime, and fades the
 * flipbook and the chest together. _timer drives both the rise and the start of the fade.
 */
#include "hazards/effects/FXLootboxTaken.h"

#include "presentation/animation/SpriteAnimation.h"

COMPONENT(FXLootboxTaken, FXBase, AnimationTime, AlphaReduceSpeed, Chest, RiseHeight, RiseRate)

void FXLootboxTaken::Initialize() {
    FXBase::Initialize();
    _timer = AnimationTime;
    _alpha = 1;
    SpriteAnimation->Node().SetLocalPosition(Vector2(0, 0));
    ShowAlpha();
}

void FXLootboxTaken::OnFrame() {
    _timer -= Time::Delta();
    if (_timer <= 0) {
        _alpha -= AlphaReduceSpeed * Time::Delta();
        ShowAlpha();
    }
    // _timer runs on below 0, so the rise continues smoothly during the fade. With the defaults,
    // an age of 0.125 s gives 40 * (1 - 1/e), about 25 units.
    const float age = AnimationTime - _timer;
    SpriteAnimation->Node().SetLocalPosition(Vector2(0, RiseHeight * (1 - std::exp(-RiseRate * age))));
    // Last, because it may recycle the effect.
    FXBase::OnFrame();
}

// Whichever comes first: a part of the base effect ending or the fade reaching 0.
bool FXLootboxTaken::IsFinished() const { return FXBase::IsFinished() || _alpha <= 0; }

void FXLootboxTaken::ShowAlpha() { SpriteAnimation->SpriteRenderer()->Tint.A = Chest->Tint.A = _alpha; }
