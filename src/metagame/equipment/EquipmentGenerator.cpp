/*
 * Copies the configuration's limits and value ranges into the component's lists on its first
 * frame, and hands the base values to the run. The static calculations bypass those lists and read
 * the configuration through the rules, so editing a list does not change an item's stats.
 */
#include "metagame/equipment/EquipmentGenerator.h"

#include "metagame/Meta.h"
#include "metagame/MetaRun.h"
#include "metagame/rules/EquipmentRules.h"

using Data::Equipment::RarityType;
using Data::Equipment::Stats;
using Data::Equipment::Tier;

RECORD(EquipmentGenerator::SubStatContainer, void, MasterStat, Substats)
COMPONENT(EquipmentGenerator, Component, (MaxLevelPerRarityList, IndexedBy<RarityType>),
          (StatsPerRarity, IndexedBy<RarityType>), (MinStatValuesList, IndexedBy<Stats>),
          (MaxStatValuesList, IndexedBy<Stats>), (NamesPerStatList, IndexedBy<Stats>, TextKey),
          (ApplicationTypePerStat, IndexedBy<Stats>), (MinTierModifier, IndexedBy<Tier>),
          (MaxTierModifier, IndexedBy<Tier>), RuvizazUpgradeCostPerLevel, Substats, Refresh)

void EquipmentGenerator::OnFrame() {
    // Lowers the flag before the call, so this runs once; a later configuration needs a direct
    // call of Refresh.
    if (std::exchange(_refreshDictionnary, false)) Refresh();
}

void EquipmentGenerator::Refresh() {
    const auto& config = Meta::Config().Equipment;
    MaxLevelPerRarityList = config.MaxLevelPerRarity;
    StatsPerRarity = config.StatsPerRarity;
    MinStatValuesList = config.MinStatValues;
    MaxStatValuesList = config.MaxStatValues;
    // EquipmentManager::ApplyEquipments reads these back from the run as its starting point.
    MetaRun::Current().SetBaseGameplayValues(config.BaseGameplayValues);
}

float EquipmentGenerator::TotalStatValue(Stats stat, float modifier) {
    return Rules::StatValue(Meta::Config().Equipment, stat, modifier);
}

Equipment::StatValues EquipmentGenerator::GenerateMasterValues(const Equipment& item, float level) {
    return Rules::ItemStats(Meta::Config().Equipment, item.ConfigData(), level);
}
