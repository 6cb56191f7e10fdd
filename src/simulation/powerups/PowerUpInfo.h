#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/render/Assets.h"
#include "simulation/effects/EffectType.h"

class BaseEffect;
class Vazi;

// A kind of power-up that crates hold.
struct PowerUpInfo {
    std::vector<std::shared_ptr<engine::Sprite>> SpritesInPattern;  // what its crate looks like
    std::vector<engine::Color> FeedbackColors;
    float Duration = 5;             // seconds, before equipment
    std::string TutorialPatternID;  // of the pattern that introduces it

    virtual ~PowerUpInfo() = default;
    virtual EffectType Type() const = 0;
    virtual std::shared_ptr<BaseEffect> CreateEffect(Vazi& vazi) const = 0;
};

// The stopwatch: time orbs are worth more.
struct PowerMultiplyCurrency : PowerUpInfo {
    float Multiplier = 2.5f;

    EffectType Type() const override { return EffectType::Currency; }
    std::shared_ptr<BaseEffect> CreateEffect(Vazi& vazi) const override;
};

// The ball passes barriers and is faster.
struct PowerGhost : PowerUpInfo {
    float SpeedPercent = 0.25f;  // a share: 0.25 is a quarter faster

    EffectType Type() const override { return EffectType::GhostPowerup; }
    std::shared_ptr<BaseEffect> CreateEffect(Vazi& vazi) const override;
};

// Pickups come to the ball.
struct PowerCurrencyMagnet : PowerUpInfo {
    EffectType Type() const override { return EffectType::Magnet; }
    std::shared_ptr<BaseEffect> CreateEffect(Vazi& vazi) const override;
};

// Waves of sweat break what stands around the ball.
struct PowerSweatNova : PowerUpInfo {
    EffectType Type() const override { return EffectType::SweatNova; }
    std::shared_ptr<BaseEffect> CreateEffect(Vazi& vazi) const override;
};
