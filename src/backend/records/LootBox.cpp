/*
 * Lists the enumerators and fields of the loot box records for the registry macros. Boxes, fan
 * chests, missions and a user's whole collection pair each field with a Key; the records of a drop
 * and of an opened box use bare member names. Some Keys are shorter than their members, such as
 * "level" for LevelGUID.
 */
#include "backend/records/LootBox.h"

#include "engine/core/Registry.h"

using namespace Data;
using namespace Data::LootBox;

// The configuration's UnlockData map is keyed by the number of a LootBoxRarity, so reordering that
// enumeration would shift its entries.
ENUMERATION(LootBoxRarity, Bronze, Silver, Gold, Crystal, Fan1, Fan2, Fan3, Mystical, SilverShop, EquipmentShop)
ENUMERATION(LootBoxOrigin, Regular, Shop, Reward, Cheats)

RECORD(LootBoxData, void, (LootBoxID, Key("id")), (Origin, Key("origin")), (Rarity, Key("rarity")),
       (TimeStarted, Key("timeStarted")), (AdStartTimes, Key("adStartTimes")), (Slot, Key("slot")))
RECORD(FanChestData, void, (ID, Key("id")), (Progress, Key("progress")))
RECORD(UserLootBoxes, void, (BackendPlayerID, Key("backendPlayerID")), (Version, Key("version")),
       (LootBoxes, Key("lootBoxes")), (LastAdStartTime, Key("lastAdStartTime")), (FanChests, Key("fanChests")),
       (LastFanChestAvailableTime, Key("lastFanChestAvailableTime")),
       (LastAdFanChestAvailableTime, Key("lastAdFanChestAvailableTime")))
RECORD(LootBoxMissionData, void, (Id, Key("id")), (LevelGUID, Key("level")), (Rarity, Key("rarity")),
       (Distance, Key("distance")), (MissionFailCount, Key("missionFailCount")))
RECORD(LootBoxDropData, void, RuvizazDropped, RuvizazBalance, RezDropped, RezBalance, EquipmentDropped, SkinsDropped,
       XPEarned)
RECORD(LootBoxOpenedData, void, Rarity, Origin, TimeStarted, TimeRemaining, ActualUnlockTime)
