#pragma once
#include "level/objects/LevelObjectType.h"
#include "simulation/effects/ChangeTypes.h"
#include "simulation/powerups/PowerUpBase.h"

class FXBase;

// Gives or takes lifetime. A bonus is picked up, anything else stays.
class PowerChangeLifetime : public PowerUpBase {
public:
    float ChangeAmount = 0;         // share of the full bar, below 0 for damage
    bool DisableOnCollect = false;  // not read: a bonus always goes, all else stays
    ChangeTypes ChangeType{};
    ::LevelObjectType LevelObjectType = ::LevelObjectType::Powerup;
    Ref<FXBase> FXTaken;

protected:
    bool IsCollectable() const override { return ChangeType == ChangeTypes::Bonus; }
    std::shared_ptr<BaseEffect> CreateEffect(Vazi& vazi) const override;
    void ActivateEffect(Vazi& vazi) override;
};
