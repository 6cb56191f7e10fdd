#pragma once
#include <optional>

#include "presentation/animation/SpriteAnimation.h"
#include "simulation/effects/modifiers/VaziModifierSkin.h"

// Stunned: a flash, then small discharges, and the ball trembles.
class VaziModifierElectric : public VaziModifierSkin {
public:
    Ref<SpriteAnimation> Star, Reaction;
    float FirstFrameTint = 0.8f;
    float ShakeOffset = 300;  // units per second

protected:
    bool MeetsStartCondition() const override { return Vazi->HasEffect(EffectType::Stun); }
    void StartModifier() override;
    void UpdateModifier() override;
    void EndModifier() override;

private:
    std::optional<Vector2> _startPosition;  // of the mesh
};
