/*
 * Shows its sprite while the ball has the frozen effect, moves it along each frame and hides it at
 * the end.
 */
#pragma once
#include "simulation/effects/modifiers/VaziModifierBase.h"

// A block of ice around the ball.
class VaziModifierFrozen : public VaziModifierBase {
public:
    Ref<SpriteRenderer> FrozenSprite;

protected:
    bool MeetsStartCondition() const override { return Vazi->HasEffect(EffectType::Frozen); }
    void StartModifier() override;
    void UpdateModifier() override;
    void EndModifier() override;
};
