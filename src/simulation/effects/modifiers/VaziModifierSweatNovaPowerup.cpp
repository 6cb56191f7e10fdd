/*
 * Scales the nova's collider and spray to its range and lets rings grow from the ball, one behind
 * the other. The start gives each ring its delay and a size of zero, the updates make it grow and
 * begin again, and the end hides everything.
 */
#include "simulation/effects/modifiers/VaziModifierSweatNovaPowerup.h"

#include "presentation/animation/transitions/AnimationFade.h"
#include "simulation/run/GameplayValues.h"

COMPONENT(VaziModifierSweatNovaPowerup, VaziModifierBase, Container, TransformCollider,
          (CenterSprite, OptionalReference), (RingSprite, OptionalReference), SweatParticle, BaseParticleLifetime,
          BaseScale, Rings)

void VaziModifierSweatNovaPowerup::StartModifier() {
    VaziModifierBase::StartModifier();
    Container->SetActive(true);
    float factor = Vazi->CurrentGameplayValues().SweatNovaRangeFactor();
    TransformCollider->SetLocalScale(Vector3(BaseScale * factor, BaseScale * factor, 1));
    // The same factor as for the collider, so the spray's lifetime grows in step with the range.
    SweatParticle->LifetimeFactor = BaseParticleLifetime * factor;
    // One after the other, evenly spread over the time that one takes to grow.
    for (size_t i = 0; i < Rings.size(); ++i) {
        AnimationSpriteSequence& ring = *Rings[i];
        // Four rings with a duration of 2 start after 0, 0.5, 1 and 1.5 seconds.
        ring.StartDelay = ring.Duration * float(i) / float(Rings.size());
        // The fade waits as long as its ring, or the two would run out of step.
        if (auto* fade = ring.Get<AnimationFade>()) fade->StartDelayIn = ring.StartDelay;
        ring.Node().SetLocalScale(Vector3(0, 0, 0));
        ring.Node().SetActive(true);
    }
}

void VaziModifierSweatNovaPowerup::UpdateModifier() {
    Container->SetPosition(Vazi->Position());
    for (AnimationSpriteSequence* ring : Rings) {
        // A ring that still waits keeps its size of zero, and a duration of 0 must not reach the
        // division below.
        if (ring->DelayTimer() < ring->Delay() || ring->Duration <= 0) continue;
        // Adds up to 1 over one duration, whatever the frame rate.
        float scale = ring->Node().LocalScale().x + Time::Delta() / ring->Duration;
        if (scale >= 1) scale = 0;
        ring->Node().SetLocalScale(Vector3(scale, scale, 1));
    }
}

void VaziModifierSweatNovaPowerup::EndModifier() {
    Container->SetActive(false);
    VaziModifierBase::EndModifier();
    for (AnimationSpriteSequence* ring : Rings) ring->Node().SetActive(false);
}
