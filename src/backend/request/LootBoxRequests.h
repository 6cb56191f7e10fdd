/*
 * Declares the loot box and fan chest operations, each beside the answer it gives. Calling one
 * only prepares a routine; the record reaches the caller after that routine has run. The answers
 * derive from Response, so the reply's text and time come with them.
 */
#pragma once
#include "backend/records/LootBox.h"
#include "backend/request/Request.h"

// Loot boxes and fan chests.
namespace Backend::Request::LootBox {

struct GetLootBoxesResponse : Response {
    Shared<Data::LootBox::UserLootBoxes> UserLootBoxes;
    Shared<Data::LootBox::LootBoxMissionData> NewMissionData;  // none: no new one
};
RoutineOf<GetLootBoxesResponse> GetLootBoxes();

struct StartUnlockingLootBoxResponse : Response {
    Shared<Data::LootBox::LootBoxData> LootBoxData;
};
RoutineOf<StartUnlockingLootBoxResponse> StartUnlockingLootBoxRequest(const std::string& lootBoxID);

struct OpenLootBoxResponse : Response {
    Shared<Data::LootBox::LootBoxDropData> DropData;
    Shared<Data::LootBox::LootBoxOpenedData> OpenedData;
};
RoutineOf<OpenLootBoxResponse> OpenLootBoxRequest(const std::string& lootBoxID, bool withRez, int price);

// The same kind of mission record as in GetLootBoxesResponse, but this reply holds it under data.
struct LootBoxGenerateMissionResponse : Response {
    Shared<Data::LootBox::LootBoxMissionData> NewMissionData;
};
RoutineOf<LootBoxGenerateMissionResponse> LootBoxGenerateMission();

struct LootBoxGenerateFanChestResponse : Response {
    OrderedMap<std::string, Shared<Data::LootBox::FanChestData>> FanChests;
    int64_t LastFanChestAvailableTime = 0, LastAdFanChestAvailableTime = 0;
};
RoutineOf<LootBoxGenerateFanChestResponse> GenerateFanChest(bool fromAd);

// Derives from the generating answer, so opening a chest also brings the FanChests map and both
// times, and code that refreshes them can take either answer.
struct OpenFanChestResponse : LootBoxGenerateFanChestResponse {
    Shared<Data::LootBox::LootBoxDropData> DropData;
    Shared<Data::LootBox::LootBoxOpenedData> OpenData;
};
RoutineOf<OpenFanChestResponse> OpenFanChest(const std::string& fanChestID);

}  // namespace Backend::Request::LootBox
