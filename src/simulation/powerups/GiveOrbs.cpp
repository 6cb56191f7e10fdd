/*
 * Draws a number of orbs in Init and pays it out once in Give, as flying orbs and as lifetime for
 * the ball.
 */
#include "simulation/powerups/GiveOrbs.h"

#include "backend/user/GameConfigurationManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/powerups/CurrencyManager.h"
#include "simulation/run/GameManager.h"

RECORD(GiveOrbs, void, MinTimeOrbs, MaxTimeOrbs, TimeOrbsStatFactor)

void GiveOrbs::Init() {
    float factor = TimeOrbsStatFactor ? GameManager::Instance()->CurrentGameplayValues[*TimeOrbsStatFactor] : 1;
    // The fraction is cut off: 5 orbs drawn at a factor of 1.5 make 7.
    _timeOrbsReward = int(factor * float(Random::Range(MinTimeOrbs, MaxTimeOrbs)));
    _isCollected = false;
}

void GiveOrbs::Give(Vector2 startingPosition, Vazi* vazi, float multiplier) {
    if (_isCollected || !vazi || vazi->IsDead()) return;
    int count = int(float(_timeOrbsReward) * multiplier);
    CurrencyManager::Instance()->CreateFlyingTimeOrbs(count, startingPosition, false, false);
    // Counts the full number, even where CurrencyManager's limit lets fewer orbs fly.
    vazi->ChangeLifetime(GameConfigurationManager::Instance()->Level.TimeOrbsLifetimeModifier * float(count),
                         ChangeTypes::Bonus, LevelObjectType::Other);
    _isCollected = true;
}
