#pragma once
#include "presentation/animation/pulses/AnimationSpriteSequence.h"
#include "simulation/effects/modifiers/VaziModifierBase.h"
#include "presentation/audio/SoundIDs.h"

// The nova's collider, its spray and rings that grow from the ball.
class VaziModifierSweatNovaPowerup : public VaziModifierBase {
public:
    Ref<SceneObject> Container;
    Ref<SceneObject> TransformCollider;  // scaled to the nova's range
    Ref<SpriteRenderer> CenterSprite;    // optional, as the next; what shows are the Rings
    Ref<AnimationSpriteSequence> RingSprite;
    Ref<ParticleSystem> SweatParticle;
    float BaseParticleLifetime = 0.4f;
    float BaseScale = 0.75f;
    std::vector<Ref<AnimationSpriteSequence>> Rings;

protected:
    bool MeetsStartCondition() const override { return Vazi->HasEffect(EffectType::SweatNova); }
    void StartModifier() override;
    void UpdateModifier() override;
    void EndModifier() override;
    void StartAudio() override { PlayLoop(SoundIDs::Game::Powerup_SweatNova); }
};
