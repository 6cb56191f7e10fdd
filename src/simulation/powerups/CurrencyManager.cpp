/*
 * Creates the orbs that fly when time orbs are collected, and sets an orb's value back to 1
 * whenever a level starts.
 */
#include "simulation/powerups/CurrencyManager.h"

#include "foundation/PoolManager.h"
#include "level/run/LevelManager.h"
#include "simulation/powerups/UICollectedTimeOrb.h"

COMPONENT(CurrencyManager, Component, UITimeOrb, MaxFlyingTimeOrbs)

void CurrencyManager::OnWake() {
    Singleton::OnWake();
    if (auto* levels = LevelManager::Instance()) levels->OnStartLevel.Add(this, &CurrencyManager::InitLevel);
}

void CurrencyManager::CreateFlyingTimeOrbs(int count, Vector2 position, bool goToScoreDirectly,
                                           bool useUnscaledDeltaTime) const {
    // The limit holds for each call on its own: with 20, a count of 50 makes 20 orbs, and zero or
    // less makes none.
    for (int left = std::min(count, MaxFlyingTimeOrbs); left > 0; --left) {
        UICollectedTimeOrb* orb = PoolManager::Instance()->Create(UITimeOrb, position);
        orb->Initialize();  // again, now that it has its place
        orb->Node().SetLocalScale(1);
        orb->UseUnscaledDeltaTime = useUnscaledDeltaTime;
        if (!goToScoreDirectly) orb->AddExplosionEffect();
    }
}
