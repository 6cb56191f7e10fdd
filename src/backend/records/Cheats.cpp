/*
 * Lists the enumerators and record fields of the cheat header for the registry macros, the fields
 * without a separate Key.
 */
#include "backend/records/Cheats.h"

#include "engine/core/Registry.h"

using namespace Data::Cheat;
using Data::AdBoost::AdContext;

// The names repeat the header's enumerations in the same order; a new enumerator belongs in both
// places.
ENUMERATION(AdContext, LootBoxAd, SessionResultAd, DailyTicketAd, WeeklyTicketAd, DailyObjectiveAd, Cheats)
ENUMERATION(CheatType, GainRez, GainRuvizaz, GainXP, GenerateChest, GenerateFanChest, AddFanToFanChest,
            GenerateChestByLevel, AddEquipment, GiveAllEquipment, UnlockAllSkins, AddSkinCopy, ResetObjectivesToStart,
            GetMoreObjectives, SetPlayerLevel, SetAlmostLevelUp, RefreshDailyRewardsTime, EventControl,
            CycleVariableShopItems)

RECORD(GenerateChestData, void, Rarity)
RECORD(InventoryData, void, ID, Amount)
RECORD(IntValueData, void, Value)
RECORD(EventControlData, void, OpCode, StrValue, NumValue)
RECORD(VersionNameData, void, Version, Name)
RECORD(VersionData, void, Version)
