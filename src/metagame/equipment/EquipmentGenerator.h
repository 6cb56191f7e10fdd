#pragma once
#include "backend/records/GameConfiguration.h"
#include "foundation/Singleton.h"
#include "metagame/equipment/Equipment.h"

// Turns the configuration's ranges into the values of items, and gives the ball its base values. It outlives all
// scenes.
class EquipmentGenerator : public Singleton<EquipmentGenerator> {
public:
    // Of the first configuration.
    std::vector<int> MaxLevelPerRarityList, StatsPerRarity;
    std::vector<float> MinStatValuesList, MaxStatValuesList;
    // By stat.
    std::vector<std::string> NamesPerStatList;  // text keys
    std::vector<StatApplication> ApplicationTypePerStat;

    // Drafts for whoever tunes the items; the configuration has those that count.
    struct SubStatContainer {
        Data::Equipment::Stats MasterStat{};
        std::vector<Data::Equipment::Stats> Substats;
    };
    std::vector<Data::GameConfiguration::PerRarityList> MinTierModifier, MaxTierModifier;  // by tier
    std::vector<Data::GameConfiguration::PerRarityList> RuvizazUpgradeCostPerLevel;
    std::vector<SubStatContainer> Substats;

    static float TotalStatValue(Data::Equipment::Stats stat, float modifier);
    static Equipment::StatValues GenerateMasterValues(const Equipment& item, float level);
    void Refresh();

    void OnFrame() override;

private:
    bool _refreshDictionnary = true;
};
