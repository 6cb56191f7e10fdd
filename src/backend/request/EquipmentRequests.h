/*
 * Declares the requests that upgrade, wear and mark equipment and that unlock and choose skins,
 * with the typed responses their routines deliver. Where something is paid for, the caller passes
 * the price the player saw, and the response carries the new balance.
 */
#pragma once
#include "backend/records/Equipment.h"
#include "backend/records/Skins.h"
#include "backend/request/Request.h"

// What the ball and its rider wear.
namespace Backend::Request::Equipment {

struct UpgradeEquipmentResponse : Response {
    Shared<Data::Equipment::EquipmentData> UpgradedEquipment;
    int RuvizazBalance = 0;
};
RoutineOf<UpgradeEquipmentResponse> UpgradeEquipment(int equipmentID, int price);

// Putting on one piece can push out another, so both changed records come back and the caller can
// update the two together.
struct EquippedStateResponse : Response {
    Shared<Data::Equipment::EquipmentData> EquipmentData;
    Shared<Data::Equipment::EquipmentData> Unequipped;  // none: its place was free
};
RoutineOf<EquippedStateResponse> Equip(int equipmentID);

struct EquipmentResponse : Response {
    Shared<Data::Equipment::EquipmentData> EquipmentData;
};
RoutineOf<EquipmentResponse> Unequip(int equipmentID);
RoutineOf<EquipmentResponse> SetSeen(int equipmentID);

}  // namespace Backend::Request::Equipment

namespace Backend::Request::Skins {

struct UnlockSkinResponse : Response {
    Shared<Data::Skins::SkinData> Skin;
    int RezSpent = 0, RezBalance = 0;
};
RoutineOf<UnlockSkinResponse> UnlockSkinRequest(int skinID, int price);
RoutineOf<Response> SetSkinRequest(int skinID);

}  // namespace Backend::Request::Skins
