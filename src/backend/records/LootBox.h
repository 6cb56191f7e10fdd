#pragma once
#include "backend/records/Rewards.h"

namespace Data {

// The kinds of boxes.
enum class LootBoxRarity { Bronze, Silver, Gold, Crystal, Fan1, Fan2, Fan3, Mystical, SilverShop, EquipmentShop };

}  // namespace Data

namespace Data::LootBox {

enum class LootBoxOrigin { Regular, Shop, Reward, Cheats };

struct LootBoxData {
    std::string LootBoxID;
    LootBoxOrigin Origin{};
    LootBoxRarity Rarity{};
    int64_t TimeStarted = 0;            // of its unlocking; 0 before
    std::vector<int64_t> AdStartTimes;  // each shortens the unlocking
    int Slot = 0;
};

struct FanChestData {
    std::string ID;
    int Progress = 0;  // fans counted towards it
};

struct UserLootBoxes {
    std::string BackendPlayerID;
    int Version = 0;
    OrderedMap<std::string, Shared<LootBoxData>> LootBoxes;
    int64_t LastAdStartTime = 0;
    OrderedMap<std::string, Shared<FanChestData>> FanChests;
    int64_t LastFanChestAvailableTime = 0;
    int64_t LastAdFanChestAvailableTime = 0;
};

// A box that waits in a level at a distance.
struct LootBoxMissionData {
    std::string Id;
    std::string LevelGUID;
    LootBoxRarity Rarity{};
    float Distance = 0;
    int MissionFailCount = 0;
};

// What an opened box held. Balances are totals.
struct LootBoxDropData {
    int RuvizazDropped = 0, RuvizazBalance = 0;
    int RezDropped = 0, RezBalance = 0;
    std::vector<User::EquipmentRewardData> EquipmentDropped;
    std::vector<User::SkinRewardData> SkinsDropped;
    int XPEarned = 0;
};

struct LootBoxOpenedData {
    LootBoxRarity Rarity{};
    LootBoxOrigin Origin{};
    int64_t TimeStarted = 0, TimeRemaining = 0, ActualUnlockTime = 0;
};

}  // namespace Data::LootBox
