/*
 * Replaces an orb's regular animation while the ball has an active Currency effect. Start and end
 * switch that animation off and on, so the two don't both write the sprite. UpdateModifier picks
 * the frame from the effect's elapsed time and keeps no clock of its own.
 */
#include "simulation/powerups/TimeOrbModifierCurrencyPowerup.h"

#include "presentation/animation/SpriteAnimation.h"
#include "simulation/ball/Vazi.h"
#include "simulation/run/GameManager.h"

COMPONENT(TimeOrbModifierCurrencyPowerup, ModifierBase, RegularSpriteAnimation, PowerupSprite, PowerupSprites,
          FrameInterval)

std::shared_ptr<BaseEffect> TimeOrbModifierCurrencyPowerup::Stopwatch() {
    const GameManager* game = GameManager::Instance();
    const Vazi* ball = game ? game->Vazi() : nullptr;
    return ball ? ball->GetActiveEffect(EffectType::Currency) : nullptr;
}

bool TimeOrbModifierCurrencyPowerup::MeetsStartCondition() const {
    auto stopwatch = Stopwatch();
    return stopwatch && stopwatch->IsActive();
}

void TimeOrbModifierCurrencyPowerup::StartModifier() {
    ModifierBase::StartModifier();
    RegularSpriteAnimation->SetEnabled(false);
}

void TimeOrbModifierCurrencyPowerup::EndModifier() {
    RegularSpriteAnimation->SetEnabled(true);
    ModifierBase::EndModifier();
}

void TimeOrbModifierCurrencyPowerup::UpdateModifier() {
    auto stopwatch = Stopwatch();
    if (!stopwatch || PowerupSprites.empty() || FrameInterval <= 0) return;
    // A second stopwatch may leave more time than the first one had.
    float elapsed = std::max(stopwatch->OriginalDuration - stopwatch->DurationLeft, 0.f);
    // At 0.1 seconds per frame with 8 sprites, 1.25 seconds give frame 12, which wraps to index 4.
    PowerupSprite->Sprite = PowerupSprites[size_t(elapsed / FrameInterval) % PowerupSprites.size()];
}
