/*
 * Keeps what an objective asks for and pays apart from how far one player has come with it; the ID
 * in ObjectiveData leads to the ObjectiveConfigData whose Count its Progress is measured against.
 */
#pragma once
#include "backend/records/Records.h"

namespace Data {

// A value-initialised type is PickupChest, so an unset one looks like a real one.
enum class ObjectiveType {
    PickupChest,
    PickupOrbs,
    PlayDailyEvent,
    CrossCheckpoints,
    ToppleFans,
    OpenFanChest,
    AddFriend,
    AcceptInvitation,
    SendChallenge,
    AcceptChallenge,
    UseAllEventTickets,
    UpgradeEquipment,
    ChangeSkin,
    WatchAd,
    RefreshObjective,
    PurchaseEquipment,
    TravelAccumulatedDistance,
    UseMagnet,
    UseStopwatch,
    UseGhost,
    GetGold,
    ClaimDailyObjective,
};

struct ObjectiveConfigData {
    int ID = 0;
    ObjectiveType Type{};
    int Count = 0;  // the target
    int RuvizazAwarded = 0;
    int XpGained = 0;
};

}  // namespace Data

namespace Data::Objective {

struct ObjectiveData {
    int ID = 0;  // 0: an empty slot
    int Progress = 0;
    int64_t NextPayRefillTime = 0;
};

struct ObjectivesUserData {
    OrderedMap<int, Shared<ObjectiveData>> DailyObjectives;  // by slot
    // Null until one is assigned, whereas a daily slot can also be empty through a record with ID
    // 0.
    Shared<ObjectiveData> AdObjective;
    int64_t NextDailyRefillTime = 0;
};

}  // namespace Data::Objective
