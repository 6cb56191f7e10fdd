#pragma once
#include "foundation/IManager.h"
#include "foundation/Singleton.h"

class UICollectedTimeOrb;

// What a time orb is worth, and the orbs that fly to the HUD when some are collected.
class CurrencyManager : public Singleton<CurrencyManager>, public IManager {
public:
    Ref<UICollectedTimeOrb> UITimeOrb;  // template
    int MaxFlyingTimeOrbs = 20;         // at once

    float TimeOrbsValue = 0;  // 1, more while the stopwatch runs

    void CreateFlyingTimeOrbs(int count, Vector2 position, bool goToScoreDirectly, bool useUnscaledDeltaTime) const;

    void Init() override { InitLevel(); }
    bool IsInitialized() const override { return TimeOrbsValue > 0; }
    void InitLevel() { TimeOrbsValue = 1; }

    void OnWake() override;
};
