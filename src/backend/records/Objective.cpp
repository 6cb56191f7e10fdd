/*
 * Ties the members of the objective records to the JSON keys that the backend shares, so a member
 * can be renamed in the header as long as its key string here stays.
 */
#include "backend/records/Objective.h"

#include "engine/core/Registry.h"

using namespace Data;
using namespace Data::Objective;

// Repeats the header's names in the header's order; a new type of objective has to be added to
// both lists.
ENUMERATION(ObjectiveType, PickupChest, PickupOrbs, PlayDailyEvent, CrossCheckpoints, ToppleFans, OpenFanChest,
            AddFriend, AcceptInvitation, SendChallenge, AcceptChallenge, UseAllEventTickets, UpgradeEquipment,
            ChangeSkin, WatchAd, RefreshObjective, PurchaseEquipment, TravelAccumulatedDistance, UseMagnet,
            UseStopwatch, UseGhost, GetGold, ClaimDailyObjective)

RECORD(ObjectiveConfigData, void, ID, Type, Count, RuvizazAwarded, XpGained)
RECORD(ObjectiveData, void, (ID, Key("id")), (Progress, Key("progress")), (NextPayRefillTime, Key("nextPayRefillTime")))
RECORD(ObjectivesUserData, void, (DailyObjectives, Key("dailyObjectives")), (AdObjective, Key("adObjective")),
       (NextDailyRefillTime, Key("nextDailyRefillTime")))
