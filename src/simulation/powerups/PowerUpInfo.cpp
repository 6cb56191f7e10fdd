/*
 * Builds the effect of each kind of power-up from its record and the current gameplay values.
 * Those values are read when CreateEffect is called, so the records themselves stay unchanged.
 */
#include "simulation/powerups/PowerUpInfo.h"

#include "simulation/ball/Vazi.h"
#include "simulation/effects/GhostEffect.h"
#include "simulation/effects/PowerupEffects.h"
#include "simulation/run/GameManager.h"

RECORD(PowerUpInfo, void, SpritesInPattern, FeedbackColors, Duration, TutorialPatternID)
RECORD(PowerMultiplyCurrency, PowerUpInfo, Multiplier)
RECORD(PowerGhost, PowerUpInfo, SpeedPercent)
RECORD(PowerCurrencyMagnet, PowerUpInfo)
RECORD(PowerSweatNova, PowerUpInfo)

static const GameplayValues& Values() { return GameManager::Instance()->CurrentGameplayValues; }

std::shared_ptr<BaseEffect> PowerMultiplyCurrency::CreateEffect(Vazi&) const {
    // Both factors are added, so 0 leaves the record's value: a Multiplier of 2.5 with a factor of
    // 0.5 gives 3.
    return std::make_shared<SoftCurrencyMultiplierEffect>(Duration + Values().TimeOrbMultiplierTimeFactor(), Type(),
                                                          Multiplier + Values().TimeOrbMultiplierPowerFactor());
}

std::shared_ptr<BaseEffect> PowerGhost::CreateEffect(Vazi& vazi) const {
    // The speed factor multiplies, unlike the time factor, so its neutral value is 1: 0.25 with
    // 1.2 gives 0.3.
    return std::make_shared<GhostEffect>(&vazi, SpeedPercent * Values().GhostPowerFactor(),
                                         Duration + Values().GhostTimeFactor(), Type());
}

std::shared_ptr<BaseEffect> PowerCurrencyMagnet::CreateEffect(Vazi&) const {
    return std::make_shared<RuvizazMagnetEffect>(Duration + Values().MagnetTimeFactor(), Type());
}

std::shared_ptr<BaseEffect> PowerSweatNova::CreateEffect(Vazi&) const {
    return std::make_shared<SweatNovaEffect>(Duration + Values().SweatNovaTimeFactor(), Type());
}
