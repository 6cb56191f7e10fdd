#include "simulation/powerups/PowerChangeLifetime.h"

#include "simulation/effects/ChangeLifetimeEffect.h"

COMPONENT(PowerChangeLifetime, PowerUpBase, ChangeAmount, ChangeType, LevelObjectType)

std::shared_ptr<BaseEffect> PowerChangeLifetime::CreateEffect(Vazi& vazi) const {
    return std::make_shared<ChangeLifetimeEffect>(&vazi, ChangeAmount, BaseTime, EffectType, ChangeType,
                                                  LevelObjectType);
}
