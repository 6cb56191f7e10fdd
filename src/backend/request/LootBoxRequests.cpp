/*
 * Names the reply fields of the loot box and fan chest answers and builds the routines that ask
 * for them. Each function hands an event name and its values to Ask, which checks them against the
 * event's table right away and later reads the reply into the record given as its template
 * argument.
 */
#include "backend/request/LootBoxRequests.h"

using Backend::Request::Response;
using namespace Backend::Request::LootBox;

// A Key gives the reply's name for a field where the two differ: UserLootBoxes is read from
// userLootBoxData, while NewMissionData is found under its own name.
RECORD(GetLootBoxesResponse, Response, (UserLootBoxes, Key("userLootBoxData")), NewMissionData)
RECORD(StartUnlockingLootBoxResponse, Response, (LootBoxData, Key("lootBox")))
RECORD(OpenLootBoxResponse, Response, DropData, (OpenedData, Key("openData")))
RECORD(LootBoxGenerateMissionResponse, Response, (NewMissionData, Key("data")))
RECORD(LootBoxGenerateFanChestResponse, Response, FanChests, LastFanChestAvailableTime, LastAdFanChestAvailableTime)
RECORD(OpenFanChestResponse, LootBoxGenerateFanChestResponse, DropData, OpenData)

namespace Backend::Request::LootBox {

RoutineOf<GetLootBoxesResponse> GetLootBoxes() { return Ask<GetLootBoxesResponse>("LootBox_GetLootBoxes"); }
RoutineOf<StartUnlockingLootBoxResponse> StartUnlockingLootBoxRequest(const std::string& lootBoxID) {
    return Ask<StartUnlockingLootBoxResponse>("LootBox_StartUnlockLootBox", lootBoxID);
}
RoutineOf<OpenLootBoxResponse> OpenLootBoxRequest(const std::string& lootBoxID, bool withRez, int price) {
    // The values must stand in the order of the event's attributes. ToAttribute makes withRez 1 or
    // 0, since no attribute kind is a boolean.
    return Ask<OpenLootBoxResponse>("LootBox_OpenLootBox", lootBoxID, withRez, ClientVersion, price);
}
RoutineOf<LootBoxGenerateMissionResponse> LootBoxGenerateMission() {
    return Ask<LootBoxGenerateMissionResponse>("LootBox_GenerateMission");
}
RoutineOf<LootBoxGenerateFanChestResponse> GenerateFanChest(bool fromAd) {
    return Ask<LootBoxGenerateFanChestResponse>("LootBox_GenerateFanChest", fromAd);
}
RoutineOf<OpenFanChestResponse> OpenFanChest(const std::string& fanChestID) {
    return Ask<OpenFanChestResponse>("LootBox_OpenFanChest", fanChestID, ClientVersion);
}

}  // namespace Backend::Request::LootBox
