#pragma once
#include "simulation/effects/modifiers/VaziModifierBase.h"

// Blinks while the ball is invincible after a hit.
class VaziModifierHurt : public VaziModifierBase {
protected:
    bool MeetsStartCondition() const override { return Vazi->IsInvincible() && !Vazi->HasEffect(EffectType::Fire); }
    void UpdateModifier() override;
    void EndModifier() override;
};
