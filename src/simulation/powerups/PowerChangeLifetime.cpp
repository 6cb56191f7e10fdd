/*
 * Handles a touch that raises or lowers the ball's lifetime. The inherited trigger and contact
 * callbacks lead to ActivateEffect, which first lets the base apply the effect from CreateEffect
 * and then, for a bonus only, adds flying orbs, the optional FX and a sound.
 */
#include "simulation/powerups/PowerChangeLifetime.h"

#include "backend/user/GameConfigurationManager.h"
#include "hazards/effects/FXBase.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/ChangeLifetimeEffect.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/powerups/CurrencyManager.h"

COMPONENT(PowerChangeLifetime, PowerUpBase, ChangeAmount, DisableOnCollect, ChangeType, LevelObjectType,
          (FXTaken, OptionalReference))

// A bonus bursts into as many time orbs as it is worth.
void PowerChangeLifetime::ActivateEffect(Vazi& vazi) {
    PowerUpBase::ActivateEffect(vazi);
    if (!IsCollectable()) return;
    const Vector2 place = Node().Position();
    // The share becomes an amount of lifetime and then a whole number of orbs: 0.2 of a bar of 60
    // is 12, and at 5 per orb 2.4 is cut to 2.
    const float worth = ChangeAmount * vazi.Lifetime->MaxLifetime();
    const float ofOneOrb = GameConfigurationManager::Instance()->Level.TimeOrbsLifetimeModifier;
    CurrencyManager::Instance()->CreateFlyingTimeOrbs(int(worth / ofOneOrb), place, false, false);
    if (FXTaken) PoolManager::Instance()->Create(FXTaken, place);
    vazi.Sounds().PlaySound(SoundIDs::Game::Life_Collected);
}

std::shared_ptr<BaseEffect> PowerChangeLifetime::CreateEffect(Vazi& vazi) const {
    return std::make_shared<ChangeLifetimeEffect>(&vazi, ChangeAmount, BaseTime, EffectType, ChangeType,
                                                  LevelObjectType);
}
