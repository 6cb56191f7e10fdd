#pragma once
#include "backend/records/Equipment.h"
#include "backend/records/Objective.h"
#include "backend/records/Skins.h"

// The backend's own tables, which no client reads.
namespace Data {

struct EquipmentExportConfig {
    OrderedMap<int, EquipmentConfigData> Equipment;
    OrderedMap<int, OrderedMap<int, std::vector<int>>> IdsByTierAndRarity;
};
struct SkinsExportConfig {
    OrderedMap<int, SkinConfigData> Skins;
    OrderedMap<int, std::vector<int>> IdsByRarity;
};
struct ObjectiveExportConfig {
    OrderedMap<int, ObjectiveConfigData> Objectives;
    std::vector<int> RegularIds, StartingIds, UserRefreshableIds, AdRefreshableIds;
};

// Comes with the chance Occurence in Parts, and at least once after Guaranteed failures in a row.
struct DropRate {
    int Occurence = 0, Parts = 0, Skip = 0, Guaranteed = 0;
};
struct RarityDrop {
    DropRate Rate;
    int Copies = 0;
};
struct LootBoxRewardData {
    int MinimumLevel = 0;
    Data::DropRate DropRate;
    int Distance = 0, DistanceLevelModifier = 0;  // of the mission that gives the box
    int TimeToUnlock = 0, InstantUnlockRezCost = 0;
    int Ruvizaz = 0;
    Data::DropRate TripleRuvizazRate;
    int RezDropped = 0;
    int XPGain = 0;
    OrderedMap<int, RarityDrop> EquipmentDropPerRarity;
    OrderedMap<int, OrderedMap<int, Data::DropRate>> TierRatesPerLevel;  // from this player level on
    OrderedMap<int, RarityDrop> SkinDropPerRarity;
};
struct LootBoxRewardConfig {
    std::string ConfigType;
    bool IsCurrent = false;
    OrderedMap<int, LootBoxRewardData> LootBoxReward;  // by LootBoxRarity
};
struct GainAmountData {
    int Amount = 0;
};

}  // namespace Data
