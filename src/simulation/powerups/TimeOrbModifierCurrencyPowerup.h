/*
 * Takes over an orb's sprite while a Currency effect is active.
 */
#pragma once
#include "simulation/effects/modifiers/ModifierBase.h"

class BaseEffect;
class SpriteAnimation;
class Vazi;

// While the stopwatch runs, time orbs show it.
class TimeOrbModifierCurrencyPowerup : public ModifierBase {
public:
    Ref<SpriteAnimation> RegularSpriteAnimation;  // stops meanwhile
    Ref<SpriteRenderer> PowerupSprite;
    std::vector<std::shared_ptr<Sprite>> PowerupSprites;
    // Seconds per sprite; at 0 or below the sprite is left as it is.
    float FrameInterval = 0.1f;

protected:
    bool MeetsStartCondition() const override;
    void StartModifier() override;
    void EndModifier() override;
    void UpdateModifier() override;

private:
    // A result may be inactive, so MeetsStartCondition also asks IsActive.
    static std::shared_ptr<BaseEffect> Stopwatch();
};
