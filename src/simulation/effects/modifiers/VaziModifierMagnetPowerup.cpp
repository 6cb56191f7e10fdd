/*
 * Sizes the magnet's collider and runs a set of rings over it that shrink, fade in and begin again
 * at full size. The rings are cloned at each start and destroyed at the end, while the magnet's
 * own object is only switched on and off and moved along with the ball.
 */
#include "simulation/effects/modifiers/VaziModifierMagnetPowerup.h"

#include "level/run/LevelManager.h"
#include "simulation/run/GameplayValues.h"
#include "presentation/audio/SoundIDs.h"

COMPONENT(VaziModifierMagnetPowerup, VaziModifierBase, MagnetObject, TransformCollider, MagnetSprite, Sprites,
          RingCount, MagnetBaseScale, ReductionSpeed, StartingAlpha, AlphaSpeed)

// Where it lasts for the whole run nobody wants to hear it.
void VaziModifierMagnetPowerup::StartAudio() {
    if (!LevelManager::HasMutator(Data::Event::Mutators::MagneticPersonality)) PlayLoop(SoundIDs::Game::Powerup_Magnet);
}

void VaziModifierMagnetPowerup::StartModifier() {
    VaziModifierBase::StartModifier();
    MagnetObject->SetActive(true);
    // Read once per start, so a factor that changes later does not resize a running magnet.
    float range = MagnetBaseScale * Vazi->CurrentGameplayValues().MagnetRangeFactor();
    TransformCollider->SetLocalScale(Vector3(range, range, 1));
    for (int i = 0; i < RingCount; ++i) {
        SpriteRenderer* ring = Clone(MagnetSprite, TransformCollider);
        // Spreads the rings over one cycle: four of them begin at 1, 0.75, 0.5 and 0.25.
        float scale = 1 - float(i) / float(RingCount);
        ring->Node().SetLocalScale(Vector3(scale, scale, 1));
        ring->Node().SetActive(true);
        ShowNextSprite(*ring);
        _magnetSprites.push_back(ring);
    }
}

void VaziModifierMagnetPowerup::ShowNextSprite(SpriteRenderer& ring) {
    // Goes round the list, with one count shared by all rings that is not reset between starts; an
    // empty list leaves the cloned sprite.
    if (!Sprites.empty()) ring.Sprite = Sprites[size_t(SpriteCount++) % Sprites.size()];
}

void VaziModifierMagnetPowerup::UpdateModifier() {
    MagnetObject->SetPosition(Vazi->Position());
    for (SpriteRenderer* ring : _magnetSprites) {
        // At a speed of 1 a ring needs one second from full size to nothing.
        float scale = ring->Node().LocalScale().x - ReductionSpeed * Time::Delta();
        if (scale <= 0) {
            scale = 1;
            ShowNextSprite(*ring);
        }
        ring->Node().SetLocalScale(Vector3(scale, scale, 1));
        // With a start of 0 and a speed of 2 a ring is invisible at scale 1, half visible at 0.75
        // and opaque from 0.5 down.
        ring->Tint.A = std::min(StartingAlpha + (1 - scale) * AlphaSpeed, 1.f);
    }
}

void VaziModifierMagnetPowerup::EndModifier() {
    MagnetObject->SetActive(false);
    VaziModifierBase::EndModifier();
    for (SpriteRenderer* ring : _magnetSprites) Destroy(&ring->Node());
    // Cleared together with the nodes, as the next start adds its own rings.
    _magnetSprites.clear();
}
