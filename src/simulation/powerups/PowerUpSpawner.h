#pragma once
#include "engine/Engine.h"
#include "simulation/effects/EffectType.h"

class AdditionalData;
class Vazi;

// What a crate holds, if it stands there at all.
struct PowerUpSpawner {
    engine::Ref<engine::SceneObject> VisualContent;  // hidden once the crate is collected
    // Of the pattern's record, else of the template.
    bool ExcludeFromPatternGrouping = false;
    bool AlwaysSpawn = false;                  // beside those that are due
    bool OverrideDefaultPowerUpsList = false;  // it holds one of PowerUps, not of all kinds
    std::vector<EffectType> PowerUps;

    EffectType SpawnedType = EffectType::None;

    void Save(AdditionalData& data) const;
    void Initialize(AdditionalData* data);  // none outside of patterns
    void Activate(Vazi& vazi);

private:
    void Read(AdditionalData& data);
    EffectType Choose() const;
};
