/*
 * Decides whether a crate stands in a pattern and what it holds, and hands that over on
 * collection. Initialize reads the stored settings, settles the list of kinds, asks PowerupManager
 * whether a crate is due and keeps the choice in SpawnedType, which Activate uses later. Save and
 * Read share the same four keys.
 */
#include "simulation/powerups/PowerUpSpawner.h"

#include "level/patterns/AdditionalData.h"
#include "simulation/ball/Vazi.h"
#include "simulation/powerups/PowerupManager.h"
#include "simulation/run/GameManager.h"

RECORD(PowerUpSpawner, void, VisualContent, ExcludeFromPatternGrouping, AlwaysSpawn, OverrideDefaultPowerUpsList,
       PowerUps)

namespace {
// Keys in the record.
const std::string Exclude = "ExcludeFromPatternGrouping", Always = "AlwaysSpawn",
                  Override = "OverrideDefaultPowerUpsList", List = "PowerUps";
}  // namespace

void PowerUpSpawner::Save(AdditionalData& data) const {
    data.Set(Exclude, ExcludeFromPatternGrouping);
    data.Set(Always, AlwaysSpawn);
    data.Set(Override, OverrideDefaultPowerUpsList);
    // The list is stored only with the override, because Read takes its mere presence as a sign
    // that the override is on.
    if (OverrideDefaultPowerUpsList)
        data.Share(List, std::make_shared<std::vector<EffectType>>(PowerUps));
    else
        data.Remove(List);
}

void PowerUpSpawner::Read(AdditionalData& data) {
    ExcludeFromPatternGrouping = data.Flag(Exclude).value_or(ExcludeFromPatternGrouping);
    AlwaysSpawn = data.Flag(Always).value_or(AlwaysSpawn);
    OverrideDefaultPowerUpsList = data.Flag(Override).value_or(OverrideDefaultPowerUpsList);
    if (!data.Has(List)) return;
    auto kinds = data.Shared<std::vector<EffectType>>(List);
    PowerUps = kinds ? *kinds : std::vector<EffectType>();
    OverrideDefaultPowerUpsList = true;
}

void PowerUpSpawner::Initialize(AdditionalData* data) {
    if (data) Read(*data);
    PowerupManager& manager = *PowerupManager::Instance();
    bool hasList = !PowerUps.empty() || (data && data->Has(List));  // a stored list may be empty on purpose
    if (!OverrideDefaultPowerUpsList || !hasList) {
        PowerUps.clear();
        for (const auto& [type, info] : manager.Powerups) PowerUps.push_back(type);
    }
    // ShouldSpawnPowerup comes last because it also updates the manager's next checkpoint
    // distance; it is not asked when the list is empty or when editing or AlwaysSpawn has already
    // decided.
    bool isWanted =
        !PowerUps.empty() && (GameManager::Instance()->IsEditing || AlwaysSpawn || manager.ShouldSpawnPowerup(true));
    SpawnedType = isWanted ? Choose() : EffectType::None;
    VisualContent->SetActive(SpawnedType != EffectType::None);
}

EffectType PowerUpSpawner::Choose() const {
    PowerupManager& manager = *PowerupManager::Instance();
    if (!std::ranges::count(PowerUps, manager.NextSpawnedPowerup)) return manager.SelectPowerUp(PowerUps);
    // An AlwaysSpawn crate comes on top of the planned ones, so it must not use up a place before
    // the next checkpoint.
    if (!AlwaysSpawn) manager.AddCrateSpawned();
    return manager.NextSpawnedPowerup;
}

void PowerUpSpawner::Activate(Vazi& vazi) {
    if (vazi.IsDead()) return;
    PowerupManager::Instance()->ActivatePowerUp(SpawnedType, vazi);
    VisualContent->SetActive(false);
}
