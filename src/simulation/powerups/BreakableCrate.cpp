/*
 * Sets up a crate whose look follows the power-up its spawner holds, and gives that power-up to a
 * living ball on touch. InitializeSync prepares spawner and sprites, OnTriggerEntered activates
 * the spawner, and ShowTaken then adds an effect in the power-up's colours.
 */
#include "simulation/powerups/BreakableCrate.h"

#include "hazards/effects/FXBase.h"
#include "level/patterns/PatternObjectData.h"
#include "presentation/animation/SpriteAnimation.h"
#include "simulation/ball/Vazi.h"
#include "simulation/powerups/PowerupManager.h"

COMPONENT(BreakableCrate, LevelObject, Glow, SpriteAnimation, DefaultSprites, PowerUpSpawner,
          (FXTaken, OptionalReference))

void BreakableCrate::InitializeSync(bool inPlayMode) {
    LevelObject::InitializeSync(inPlayMode);
    PowerUpSpawner.Initialize(PatternObjectData ? &PatternObjectData->AdditionalData : nullptr);
    Glow->SetActive(true);
    // Comes after the spawner's Initialize, since the look-up uses its SpawnedType. Outside play
    // mode, or for a type without an entry, the default sprites stay.
    PowerUpInfo* const* held = PowerupManager::Instance()->Powerups.Find(PowerUpSpawner.SpawnedType);
    SpriteAnimation->Sprites = inPlayMode && held ? (*held)->SpritesInPattern : DefaultSprites;
    SpriteAnimation->ResetAnimation(true);
}

void BreakableCrate::Save() {
    LevelObject::Save();
    PowerUpSpawner.Save(PatternObjectData->AdditionalData);
}

void BreakableCrate::OnTriggerEntered(Collider& other) {
    // Many parts of the ball may touch it in one step.
    if (!IsAffectingLayer(other.Node().Layer()) || !PowerUpSpawner.VisualContent->IsActive()) return;
    Vazi* ball = VaziExtensions::FindVazi(other, true);
    // A dead ball leaves the crate unopened.
    if (!ball || ball->IsDead()) return;
    PowerUpSpawner.Activate(*ball);
    ShowTaken();
}

void BreakableCrate::ShowTaken() const {
    if (!FXTaken) return;
    const EffectType held = PowerUpSpawner.SpawnedType;
    PowerupManager& powerups = *PowerupManager::Instance();
    FXBase* effect = PoolManager::Instance()->Create(FXTaken, PowerUpSpawner.VisualContent->Position());
    // One colour function, asked at 0 and at 1, gives the two ends of the particles' start colour.
    effect->ParticleEffect->StartColor = powerups.GetNewFeedbackColor(held, White, 0);
    effect->ParticleEffect->StartColorTo = powerups.GetNewFeedbackColor(held, White, 1);
}
