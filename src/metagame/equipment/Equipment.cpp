/*
 * Joins the player's record of an item with its definition and works out the stats that it adds.
 * One constructor looks the definition up by the record's id, the other begins a new record for a
 * definition. The numbers come from the rules and EquipmentGenerator; those of this level and the
 * next are kept after the first request, until the level rises.
 */
#include "metagame/equipment/Equipment.h"

#include "metagame/Meta.h"
#include "metagame/equipment/EquipmentGenerator.h"
#include "metagame/rules/EquipmentRules.h"

ENUMERATION(StatApplication, AdditivePercentage, Time, TotalPercentage)

Equipment::Equipment(Record data)
    : Data(std::move(data)), _configData(Meta::Config().Equipment.EquipmentData.at(Data->EquipmentID)) {}

Equipment::Equipment(Definition configData)
    : Data(std::make_shared<::Data::Equipment::EquipmentData>()), _configData(std::move(configData)) {
    // Reads the member, since the parameter has been moved from by now.
    Data->EquipmentID = _configData->ID;
}

Equipment::Definition Equipment::FindDefinition(int id) {
    Definition definition = Meta::Config().Equipment.EquipmentData.ValueOr(id, nullptr);
    // For a client of version 50, a definition of version 51 gives null, as an unknown id does.
    return definition && definition->Version <= Backend::ClientVersion ? definition : nullptr;
}

Data::Equipment::StatCategory Equipment::Category() const { return Rules::CategoryOfItem(Id()); }
std::string Equipment::NameID() const { return "Equipment_" + std::to_string(Id()); }
std::string Equipment::Name() const { return Meta::Translate(NameID()); }
int Equipment::MaxLevel() const { return Rules::MaxLevel(Meta::Config().Equipment, Rarity()); }

// ---- what it adds ----

const Equipment::StatValues& Equipment::Stats() const {
    if (!_statValues) _statValues = EquipmentGenerator::GenerateMasterValues(*this, Level());
    return *_statValues;
}

const Equipment::StatValues& Equipment::NextLevelStats() const {
    if (!_nextLevelStats) _nextLevelStats = EquipmentGenerator::GenerateMasterValues(*this, Level() + 1);
    return *_nextLevelStats;
}

void Equipment::IncrementLevel() {
    Data->Level += 1;
    _statValues.reset();
    // At the cap the next level's stats stay: going from 9 to 10 of 10, those already computed for
    // 10 are kept.
    if (Level() < float(MaxLevel())) _nextLevelStats.reset();
}

float Equipment::GetBaseModifier(::Data::Equipment::Tier tier, ::Data::Equipment::RarityType rarity, float progress) {
    return Rules::BaseModifier(Meta::Config().Equipment, tier, rarity, progress);
}

float Equipment::GetStatModifier(float level) const {
    return Rules::ItemModifier(Meta::Config().Equipment, *_configData, level);
}

float Equipment::GetMaximumPossibleModifier() {
    // Takes a Tier4 Epic at progress 1 as the ceiling, without searching the configuration.
    return GetBaseModifier(::Data::Equipment::Tier::Tier4, ::Data::Equipment::RarityType::Epic, 1);
}

float Equipment::GetSubstatValue(::Data::Equipment::Stats substat, float modifier) const {
    return EquipmentGenerator::TotalStatValue(substat, modifier);
}

StatApplication Equipment::GetStatApplicationType(::Data::Equipment::Stats stat) const {
    return Meta::EntryOf(EquipmentGenerator::Instance()->ApplicationTypePerStat, stat);
}
