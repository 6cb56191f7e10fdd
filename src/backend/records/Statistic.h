/*
 * Counts what a player has done and describes the achievements built on it. Totals are kept by
 * statistic; an achievement's config lists the values to reach, and AchievementData remembers how
 * far the player has claimed them.
 */
#pragma once
#include "backend/records/Records.h"

namespace Data::Statistic {

// The numbers serve as keys of AllStats, so append new values only: one inserted before FansHit
// would move it from 3 to 4 and leave its old totals under another name.
enum class Stat {
    InGameTime,
    OrbCollected,
    BoostPadUsed,
    FansHit,
    SlowCloudHit,
    WindZoneHit,
    ElectricFenceHit,
    MagnetCollected,
    CurrencyMultiplierCollected,
    GhostCollected,
    Chest,
    GameCompleted,
    DistanceTravelled,
    PowerupsCollected,
    RuvizazCollected,
    EventParticipations,
    FanChest,
    LoginRewards,
    Level,
    ParagonLevel,
    EquipmentPurchases,
    FriendChallenges,
    CheckpointsTotal,
    CheckpointsGold,
    CheckpointsSilver,
    ChestOpened,
    DailyObjectives,
    ItemEquipped,
    RagdollCreated,
    SweatNovaCollected,
    EventFinished,
    GameStarted,
};

struct Stats {
    OrderedMap<int, double> AllStats;      // total by Stat
    OrderedMap<int, int> CheckpointStats;  // checkpoints crossed by grade
};

struct StatProgressData {
    int StatID = 0;
    double Progress = 0;
};

struct AchievementData {
    Stat StatType{};
    bool HasUnclaimedReward = false;
    // A double like the keys of Milestones, with which it is compared by value.
    double LastClaimedMilestone = 0;
};

struct AchievementClaimData {
    std::vector<int> Stats;
};

}  // namespace Data::Statistic

namespace Data {

struct AchievementConfig {
    std::string Name;
    Statistic::Stat StatType{};
    OrderedMap<double, int> Milestones;  // value of the statistic -> reward
};
struct AchievementRewardConfig {
    int ID = 0;
    int RuvizazReward = 0, RezReward = 0;
};
struct AchievementsExportConfig {
    // Absent and empty are different states here, so test before use.
    std::optional<OrderedMap<int, Shared<AchievementConfig>>> Achievements;
    std::optional<OrderedMap<int, AchievementRewardConfig>> Rewards;
};

}  // namespace Data
