/*
 * Gives rewards their JSON form along their whole way: a RewardBundle says what a bracket of ranks
 * earns, RewardData carries such a bundle to one player together with its status, and RewardResult
 * reports the amounts awarded beside the new totals.
 */
#include "backend/records/Rewards.h"

#include "engine/core/Registry.h"

using namespace Data::User;

// One key can stand for different shapes: "equipments" is a map by rarity in RewardBundle but a
// list of items with counts in RewardResult. "skins" is optional in both, so having none differs
// from an empty collection.
ENUMERATION(RewardType, DailyEventRank, WeeklyEventRank, OfferWall, KelvanorGift, SupportGift,
            CelebrationDailyEventRank, CelebrationWeeklyEventRank)
ENUMERATION(RewardStatus, New, Claiming, Claimed)

RECORD(EquipmentRewardData, void, (Equipment, Key("equipment")), (Count, Key("count")))
RECORD(SkinRewardData, void, (Skin, Key("skin")), (Count, Key("count")), (RuvizazSubstitute, Key("ruvizazSubstitute")))
RECORD(RewardBundle, void, (Type, Key("type")), (Rank, Key("rank")), (FromPercentileRank, Key("rankPercentFrom")),
       (ToPercentileRank, Key("rankPercentTo")), (Rez, Key("rez")), (Ruvizaz, Key("ruvizaz")),
       (EquipmentsAreCopies, Key("equipCopies")), (Equipments, Key("equipments")), (Skins, Key("skins")))
RECORD(RewardData, void, (RewardID, Key("rewardID")), (BackendPlayerID, Key("backendPlayerID")),
       (ReferenceID, Key("referenceID")), (Type, Key("type")), (Status, Key("status")),
       (CelebrationType, Key("celebration")), (Reward, Key("reward")), (Rank, Key("rank")), (Score, Key("score")))
RECORD(RewardResult, void, (RezAwarded, Key("rezAwarded")), (RezTotal, Key("rezTotal")),
       (RuvizazAwarded, Key("ruvizazAwarded")), (RuvizazTotal, Key("ruvizazTotal")), (Equipments, Key("equipments")),
       (SkinsDropped, Key("skins")))
