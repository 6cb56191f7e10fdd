/*
 * Declares the reasons for showing an ad, the kinds of cheat, and small plain records whose fields
 * start at zero or empty.
 */
#pragma once
#include "backend/records/LootBox.h"

// Why a rewarded video is shown, and the developers' event.
namespace Data::AdBoost {

enum class AdContext { LootBoxAd, SessionResultAd, DailyTicketAd, WeeklyTicketAd, DailyObjectiveAd, Cheats };

}

namespace Data::Cheat {

// No enumerator has an explicit value, so the numbers follow the order: GainRez is 0,
// CycleVariableShopItems 17. Inserting one in the middle renumbers those after it.
enum class CheatType {
    GainRez,
    GainRuvizaz,
    GainXP,
    GenerateChest,
    GenerateFanChest,
    AddFanToFanChest,
    GenerateChestByLevel,
    AddEquipment,
    GiveAllEquipment,
    UnlockAllSkins,
    AddSkinCopy,
    ResetObjectivesToStart,
    GetMoreObjectives,
    SetPlayerLevel,
    SetAlmostLevelUp,
    RefreshDailyRewardsTime,
    EventControl,
    CycleVariableShopItems,
};
struct GenerateChestData {
    LootBoxRarity Rarity{};
};
struct InventoryData {
    int ID = 0, Amount = 0;
};
struct IntValueData {
    int Value = 0;
};
struct EventControlData {
    int OpCode = 0;
    std::string StrValue;
    int NumValue = 0;
};
struct VersionNameData {
    int Version = 0;
    std::string Name;
};
struct VersionData {
    int Version = 0;
};

}  // namespace Data::Cheat
