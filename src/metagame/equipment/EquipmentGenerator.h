#pragma once
#include "foundation/Singleton.h"
#include "metagame/equipment/Equipment.h"

// Turns the configuration's ranges into the values of items, and gives the ball its base values. It outlives all
// scenes.
class EquipmentGenerator : public Singleton<EquipmentGenerator> {
public:
    // By stat.
    std::vector<std::string> NamesPerStatList;  // text keys
    std::vector<StatApplication> ApplicationTypePerStat;

    static float TotalStatValue(Data::Equipment::Stats stat, float modifier);
    static Equipment::StatValues GenerateMasterValues(const Equipment& item, float level);
    void Refresh();

    void OnFrame() override;

private:
    bool _refreshDictionnary = true;
};
