/*
 * Registers a player's totals and achievement progress under explicit JSON keys, and the
 * achievement configuration by bare member names, where a rename has no key string to absorb it.
 */
#include "backend/records/Statistic.h"

#include "engine/core/Registry.h"

using namespace Data;
using namespace Data::Statistic;

// Must name the same statistics as the enum in the header. "statID" is a plain number, while
// "statType" is declared as a Stat, so the two need not look alike in JSON.
ENUMERATION(Stat, InGameTime, OrbCollected, BoostPadUsed, FansHit, SlowCloudHit, WindZoneHit, ElectricFenceHit,
            MagnetCollected, CurrencyMultiplierCollected, GhostCollected, Chest, GameCompleted, DistanceTravelled,
            PowerupsCollected, RuvizazCollected, EventParticipations, FanChest, LoginRewards, Level, ParagonLevel,
            EquipmentPurchases, FriendChallenges, CheckpointsTotal, CheckpointsGold, CheckpointsSilver, ChestOpened,
            DailyObjectives, ItemEquipped, RagdollCreated, SweatNovaCollected, EventFinished, GameStarted)

RECORD(Data::Statistic::Stats, void, (AllStats, Key("allStats")), (CheckpointStats, Key("checkpoints")))
RECORD(StatProgressData, void, (StatID, Key("statID")), (Progress, Key("progress")))
RECORD(AchievementData, void, (StatType, Key("statType")), (HasUnclaimedReward, Key("hasUnclaimedReward")),
       (LastClaimedMilestone, Key("lastMilestone")))
RECORD(AchievementClaimData, void, (Stats, Key("stats")))
RECORD(AchievementConfig, void, Name, StatType, Milestones)
RECORD(AchievementRewardConfig, void, ID, RuvizazReward, RezReward)
RECORD(AchievementsExportConfig, void, Achievements, Rewards)
