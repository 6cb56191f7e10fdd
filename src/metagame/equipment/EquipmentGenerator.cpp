#include "metagame/equipment/EquipmentGenerator.h"

#include "metagame/Meta.h"
#include "metagame/MetaRun.h"
#include "metagame/rules/EquipmentRules.h"

COMPONENT(EquipmentGenerator, Component, (NamesPerStatList, IndexedBy<Data::Equipment::Stats>, TextKey),
          (ApplicationTypePerStat, IndexedBy<Data::Equipment::Stats>), Refresh)

void EquipmentGenerator::OnFrame() {
    if (std::exchange(_refreshDictionnary, false)) Refresh();
}

void EquipmentGenerator::Refresh() {
    const auto& config = Meta::Config().Equipment;
    MaxLevelPerRarityList = config.MaxLevelPerRarity;
    StatsPerRarity = config.StatsPerRarity;
    MinStatValuesList = config.MinStatValues;
    MaxStatValuesList = config.MaxStatValues;
    MetaRun::Current().SetBaseGameplayValues(config.BaseGameplayValues);
}

float EquipmentGenerator::TotalStatValue(Data::Equipment::Stats stat, float modifier) {
    return Rules::StatValue(Meta::Config().Equipment, stat, modifier);
}

Equipment::StatValues EquipmentGenerator::GenerateMasterValues(const Equipment& item, float level) {
    return Rules::ItemStats(Meta::Config().Equipment, item.ConfigData(), level);
}
