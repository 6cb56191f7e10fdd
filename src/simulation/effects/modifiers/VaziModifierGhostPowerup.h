#pragma once
#include "simulation/effects/modifiers/VaziModifierBase.h"

// The ball passes barriers, is faster and leaves pale copies of itself behind.
class VaziModifierGhostPowerup : public VaziModifierBase {
public:
    std::shared_ptr<Shader> GhostShader, RegularShader;
    std::shared_ptr<Material> ParticleMaterial;
    Ref<ParticleSystem> ParticleEffect;
    float EmissionMultiplier = 0.05f;  // per speed squared

    std::shared_ptr<Material> GhostParticleMaterial;  // the particles' own copy, which shows the ball's skin

    void OnWake() override;

protected:
    bool MeetsStartCondition() const override { return Vazi->HasEffect(EffectType::GhostPowerup); }
    void StartModifier() override;
    void UpdateModifier() override;
    void EndModifier() override;
    void StartAudio() override;

private:
    void SetShader(const std::shared_ptr<Shader>& shader);
};
