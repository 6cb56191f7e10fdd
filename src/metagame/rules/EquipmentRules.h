#pragma once
#include <span>
#include <vector>

#include "backend/records/GameConfiguration.h"
#include "backend/records/Social.h"

// What items are worth and what they cost. The game shows and plays by these numbers, the backend
// decides by them.
namespace Rules {

using Data::Equipment::Stats;

constexpr int FirstRiderItem = 20000;
inline Data::Equipment::StatCategory CategoryOfItem(int id) {
    return id < FirstRiderItem ? Data::Equipment::StatCategory::Stat : Data::Equipment::StatCategory::Powerup;
}

// ---- values ----
// How far up its range an item of this kind is; progress goes from 0 at level 1 to 1 at the last.
float BaseModifier(const Data::GameConfiguration::EquipmentConfig& config, Data::Equipment::Tier tier,
                   Data::Equipment::RarityType rarity, float progress);
float ItemModifier(const Data::GameConfiguration::EquipmentConfig& config, const Data::EquipmentConfigData& item,
                   float level);
float StatValue(const Data::GameConfiguration::EquipmentConfig& config, Stats stat, float modifier);
// What the item adds to each of its stats, in their order.
Data::OrderedMap<Stats, float> ItemStats(const Data::GameConfiguration::EquipmentConfig& config,
                                         const Data::EquipmentConfigData& item, float level);

// ---- upgrades ----
int UpgradeCopies(float level);
int UpgradeRuvizaz(const Data::GameConfiguration::EquipmentConfig& config, Data::Equipment::RarityType rarity,
                   float level);
int MaxLevel(const Data::GameConfiguration::EquipmentConfig& config, Data::Equipment::RarityType rarity);
int TierUnlockLevel(const Data::GameConfiguration::EquipmentConfig& config, Data::Equipment::Tier tier);

// ---- the values of a run ----
struct WornItem {
    const Data::EquipmentConfigData* Item;
    float Level;
};
// One value for each stat; what `base` lacks counts as 1.
std::vector<float> TuningValues(const Data::GameConfiguration::EquipmentConfig& config, std::vector<float> base,
                                std::span<const WornItem> items);
// Afterwards, in an event. With the mutator SkillzOnly nothing is worn.
void ApplyMutators(const Data::GameConfiguration::EquipmentConfig& config, const std::vector<float>& base,
                   const std::vector<Data::Event::Mutators>& mutators, std::vector<float>& values);

}  // namespace Rules
