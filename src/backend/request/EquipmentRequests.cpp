/*
 * Turns calls about equipment and skins into backend events and names the reply members that fill
 * each response. Each function passes its event key and bare values to Ask and returns the routine
 * at once; the answer comes through that routine.
 */
#include "backend/request/EquipmentRequests.h"

using Backend::Request::Response;
using namespace Backend::Request::Equipment;
using Backend::Request::Skins::UnlockSkinResponse;

// Members are read under their own names unless a Key is given: Unequipped comes from
// "unequippedData". A new response member has to be added here as well as to its struct.
RECORD(UpgradeEquipmentResponse, Response, UpgradedEquipment, RuvizazBalance)
RECORD(EquippedStateResponse, Response, (EquipmentData, Key("equippedData")), (Unequipped, Key("unequippedData")))
RECORD(EquipmentResponse, Response, EquipmentData)
RECORD(UnlockSkinResponse, Response, Skin, RezSpent, RezBalance)

namespace Backend::Request {

RoutineOf<Equipment::UpgradeEquipmentResponse> Equipment::UpgradeEquipment(int equipmentID, int price) {
    return Ask<UpgradeEquipmentResponse>("Equipment_UpgradeEquipment", equipmentID, price);
}
RoutineOf<Equipment::EquippedStateResponse> Equipment::Equip(int equipmentID) {
    return Ask<EquippedStateResponse>("Equipment_Equip", equipmentID);
}
RoutineOf<Equipment::EquipmentResponse> Equipment::Unequip(int equipmentID) {
    return Ask<EquipmentResponse>("Equipment_Unequip", equipmentID);
}
RoutineOf<Equipment::EquipmentResponse> Equipment::SetSeen(int equipmentID) {
    return Ask<EquipmentResponse>("Equipment_SetSeen", equipmentID);
}

RoutineOf<Skins::UnlockSkinResponse> Skins::UnlockSkinRequest(int skinID, int price) {
    return Ask<UnlockSkinResponse>("Skins_Unlock", skinID, price);
}
RoutineOf<Response> Skins::SetSkinRequest(int skinID) { return Ask<Response>("Skins_Set", skinID); }

}  // namespace Backend::Request
