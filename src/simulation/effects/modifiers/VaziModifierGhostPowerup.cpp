/*
 * Gives the ball other collision layers, another shader, a speed multiplier and a particle trail
 * while the ghost powerup lasts. The end undoes all of it with fixed values, so it also sets up
 * the regular state of a ball that never was a ghost.
 */
#include "simulation/effects/modifiers/VaziModifierGhostPowerup.h"

#include "level/run/LevelManager.h"
#include "simulation/effects/GhostEffect.h"
#include "simulation/rider/Lunsa.h"
#include "presentation/audio/SoundIDs.h"

COMPONENT(VaziModifierGhostPowerup, VaziModifierBase, GhostShader, RegularShader, ParticleMaterial, ParticleEffect,
          EmissionMultiplier)

void VaziModifierGhostPowerup::OnWake() {
    // The particles get a copy so that changes to their material don't reach the shared one.
    if (ParticleMaterial) ParticleEffect->Material = GhostParticleMaterial = ParticleMaterial->Copy();
}

// Where it lasts for the whole run nobody wants to hear it.
void VaziModifierGhostPowerup::StartAudio() {
    if (!LevelManager::HasMutator(Data::Event::Mutators::Haunted)) PlayLoop(SoundIDs::Game::Powerup_Ghost);
}

void VaziModifierGhostPowerup::SetShader(const std::shared_ptr<Shader>& shader) {
    Vazi->SetShader(shader);
    // The rider may be absent, in which case only the ball changes.
    if (Vazi->Lunsa) Vazi->Lunsa->SetShader(shader);
}

void VaziModifierGhostPowerup::StartModifier() {
    VaziModifierBase::StartModifier();
    // A gain of 0.25 makes the multiplier 1.25; without such an effect it stays at the 1 that the
    // end has set.
    if (auto effect = Vazi->GetActiveEffect<GhostEffect>()) Vazi->GhostPowerupSpeedMultiplier = 1 + effect->SpeedGain;
    Vazi->SetLayers(Layers::Find("VaziGhostPowerup"), Layers::Find("SoftColliderGhostPowerup"));
    SetShader(GhostShader);
    ParticleEffect->Play();
}

void VaziModifierGhostPowerup::UpdateModifier() {
    Vector2 velocity = Vazi->Rigidbody->Velocity();
    ParticleEffect->Node().SetPosition(Vazi->Position());
    ParticleEffect->StartRotation = Vazi->Rigidbody->Rotation();
    // Grows with the square of the speed: at 0.05 a speed of 10 gives 5, and from about 15 on the
    // cap of 11 holds.
    ParticleEffect->EmissionFactor = std::clamp(glm::dot(velocity, velocity) * EmissionMultiplier, 0.f, 11.f);
}

void VaziModifierGhostPowerup::EndModifier() {
    Vazi->GhostPowerupSpeedMultiplier = 1;
    ParticleEffect->Stop();
    Vazi->SetLayers(Layers::Find("Vazi"), Layers::Find("SoftCollider"));
    SetShader(RegularShader);
    VaziModifierBase::EndModifier();
}
