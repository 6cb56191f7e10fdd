#pragma once
#include "simulation/effects/modifiers/VaziModifierBase.h"

// The magnet's collider and rings that shrink towards the ball.
class VaziModifierMagnetPowerup : public VaziModifierBase {
public:
    Ref<SceneObject> MagnetObject;
    Ref<SceneObject> TransformCollider;  // scaled to the magnet's range
    Ref<SpriteRenderer> MagnetSprite;    // that each ring is a copy of
    std::vector<std::shared_ptr<Sprite>> Sprites;
    int RingCount = 4;
    float MagnetBaseScale = 0.5f;
    float ReductionSpeed = 1;  // scale per second
    float StartingAlpha = 0;
    float AlphaSpeed = 2;  // per scale that it has lost
    int SpriteCount = 0;   // shown so far

protected:
    bool MeetsStartCondition() const override { return Vazi->HasEffect(EffectType::Magnet); }
    void StartModifier() override;
    void UpdateModifier() override;
    void EndModifier() override;
    void StartAudio() override;

private:
    void ShowNextSprite(SpriteRenderer& ring);

    std::vector<Ref<SpriteRenderer>> _magnetSprites;
};
