#pragma once
#include <optional>

#include "engine/core/Math.h"
#include "level/objects/LevelObjectType.h"
#include "simulation/effects/BaseEffect.h"
#include "simulation/effects/ChangeTypes.h"

// Gives or takes lifetime: at once when its duration is 0, else in every step.
class ChangeLifetimeEffect : public BaseEffect {
public:
    std::optional<engine::Vector2> ActivationPosition;  // where the hurt effect shows; else at the rider

    // `percentageAmount` is a share of the full bar, below 0 for damage.
    ChangeLifetimeEffect(Vazi* vazi, float percentageAmount, float duration, ::EffectType effectType,
                         ChangeTypes changeType, LevelObjectType objectType,
                         std::optional<engine::Vector2> position = {});

    bool IsPositive() const override { return _amount > 0; }
    void Update() override;

private:
    void Activate();

    float _amount;  // seconds of lifetime
    ChangeTypes _changeType;
    LevelObjectType _levelObjectType;
};
