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
    MetaRun::Current().SetBaseGameplayValues(Meta::Config().Equipment.BaseGameplayValues);
}

float EquipmentGenerator::TotalStatValue(Data::Equipment::Stats stat, float modifier) {
    return Rules::StatValue(Meta::Config().Equipment, stat, modifier);
}

Equipment::StatValues EquipmentGenerator::GenerateMasterValues(const Equipment& item, float level) {
    return Rules::ItemStats(Meta::Config().Equipment, item.ConfigData(), level);
}
