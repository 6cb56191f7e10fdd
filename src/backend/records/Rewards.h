#pragma once
#include "backend/records/Equipment.h"
#include "backend/records/Skins.h"

namespace Data::User {

enum class RewardType {
    DailyEventRank,
    WeeklyEventRank,
    OfferWall,
    KelvanorGift,
    SupportGift,
    CelebrationDailyEventRank,
    CelebrationWeeklyEventRank,
};
enum class RewardStatus { New, Claiming, Claimed };

struct EquipmentRewardData {
    Shared<Equipment::EquipmentData> Equipment = std::make_shared<Data::Equipment::EquipmentData>();
    int Count = 0;
};

struct SkinRewardData {
    Shared<Skins::SkinData> Skin;
    int Count = 0;
    int RuvizazSubstitute = 0;  // given in place of a skin that is complete
};

// What a bracket of ranks gets.
struct RewardBundle {
    RewardType Type{};
    int Rank = 0;
    int FromPercentileRank = 0, ToPercentileRank = 0;
    int Rez = 0, Ruvizaz = 0;
    bool EquipmentsAreCopies = false;
    OrderedMap<int, int> Equipments;            // by rarity
    std::optional<OrderedMap<int, int>> Skins;  // by rarity; none for a bracket without skins
};

// A reward that waits for the player.
struct RewardData {
    std::string RewardID;
    std::string BackendPlayerID;
    std::string ReferenceID;
    RewardType Type{};
    RewardStatus Status{};
    Data::CelebrationType CelebrationType{};
    RewardBundle Reward;
    int Rank = 0;
    int64_t Score = 0;
};

struct RewardResult {
    int RezAwarded = 0, RezTotal = 0;
    int RuvizazAwarded = 0, RuvizazTotal = 0;
    std::vector<EquipmentRewardData> Equipments;
    std::optional<std::vector<SkinRewardData>> SkinsDropped;
};

}  // namespace Data::User
