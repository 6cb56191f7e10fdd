/*
 * Lists the sections of the game configuration for the registry macros and looks up the experience
 * that a level needs. Small structs come before the section that holds them, and the whole
 * configuration comes last, with its sections as fields. The fields carry no Key, so a member's
 * own name is the only one given here. The one piece of logic, ExperienceToLeave, reads nothing
 * but the player section and changes nothing.
 */
#include "backend/records/GameConfiguration.h"

#include "engine/core/Registry.h"

using Config = Data::GameConfiguration;

// Both enumerations are nested in the configuration, hence the Config alias in front of their
// names. Daily rewards and the ghost mode are stored as these types.
ENUMERATION(Config::GhostAnalyticMode, None, AllLevel, TutorialsOnly, FailuresOnly)
ENUMERATION(Config::DailyRewardType, Ruvizaz, Rez, LootBoxBronze, LootBoxSilver, LootBoxGold)

RECORD(Config::PlayerConfig, void, MaxLevel, MaxChallengeSentPerDay, MaxActiveChallenge, MaxFriends, MinNameChar,
       MaxNameChar, NameChangeRezPrice, RequiredXPToLevel, LinkReward)
RECORD(Config::CheckpointData, void, CrateCount)
RECORD(Config::ScoreMultiplierData, void, Gold, Silver, Bronze)
RECORD(Config::LevelConfig, void, DistanceModifier, TimeOrbsLifetimeModifier, XPTier1BasePower, XPTier1BaseFactor,
       XPTier1Offset, XPTier2BasePower, XPTier2BaseFactor, XPTier2Offset, XPEventGainFactor, XPNormalGainFactor,
       XPTier2Threshold, RuvizazTier1BasePower, RuvizazTier1BaseFactor, RuvizazTier1Offset, RuvizazTier2BasePower,
       RuvizazTier2BaseFactor, RuvizazTier2Offset, RuvizazNormalFactor, RuvizazEventFactor, RuvizazTier2Threshold,
       RuvizazLevelBonusCompoundFactor, AdBoostExtraRuvizaz, GhostAnalyticMode, CheckpointsData, ScoreMultipliers)
RECORD(Config::PerRarityList, void, PerRarity)
RECORD(Config::EquipmentUpgradeConfig, void, DuplicateCostMultiplier, DuplicateCostAddition,
       RuvizazCostPerLevelPerRarity)
RECORD(Config::EquipmentConfig, void, IsActive, BaseGameplayValues, MinTierModifier, MaxTierModifier, MaxLevelPerRarity,
       StatsPerRarity, MinStatValues, MaxStatValues, UpgradeConfig, EquipmentData, Substats, TierLevels)
RECORD(Config::EventUnlockLevels, void, Daily1, Daily2, Daily3, Weekly1, Weekly2, Weekly3)
RECORD(Config::EventConfig, void, IsActive, TicketRefillRezCost, MaxDailyEventTicket, MaxWeeklyEventTicket,
       DailyTicketAdBoostAmount, WeeklyTicketAdBoostAmount, DailyTicketRechargeTimeMS, WeeklyTicketRechargeTimeMS,
       DailyTicketAdBoostWaitDelay, WeeklyTicketAdBoostWaitDelay, LeaderboardPrecisionCompensator,
       DefaultRaceTotalDuration, DefaultRaceTotalDistance, MaxLeaderboardEntries, UnlockLevels, RuvizazBonanzaFactor,
       QuickLearnerFactor)
RECORD(Config::FriendConfig, void, IsActive, MaxFriends)
RECORD(Config::ChallengeConfig, void, IsActive, IsGuestChallengeActive, MaxChallengeSentPerDay, MaxActiveChallenge,
       MinDistance)
RECORD(Config::LootBoxUnlockData, void, MinimumLevel, TimeToUnlock, InstantUnlockRezCost, RuvizazDropped, RezDropped,
       XPGain, EquipmentDropPerRarity, SkinDropPerRarity)
RECORD(Config::LootBoxConfig, void, IsActive, MaxCount, MissionCount, FailDistanceReduction, FailDistanceMaxReduction,
       MinDistanceIndicator, MinDistanceFailPercentage, AdBoostWaitDelay, AdBoostTimeBonus, FanChestTotal,
       FanChestReloadTimeMS, UnlockData)
RECORD(Config::SkinUnlockData, void, RezCost, CopiesNeeded)
RECORD(Config::SkinsConfig, void, IsActive, DefaultTorvekSkinID, DefaultLunsaSkinID, UnlockDataPerRarity, SkinsData)
RECORD(Config::ObjectivesConfig, void, DailyCount, RefreshDailyRezCost, ObjectivesData)
RECORD(Config::TutorialConfig, void, FreeRezAmount)
RECORD(Config::DailyRewardConfigData, void, Type, Amount)
RECORD(Config::DailyRewardsConfig, void, RefreshTimeMS, Rewards)
RECORD(Config::ShopEquipmentDetails, void, MaxPurchase, CostByTier)
RECORD(Config::ShopConfig, void, IsActive, UnlockLevel, IsVariableShopActive, EquipmentOfferDuration, SkinOfferDuration,
       EquipmentItemsCount, EquipmentByRarity)
RECORD(Config::OfferWallConfig, void, IsActive)
RECORD(Config::LeaderboardConfig, void, GuestLBActive, GuestLBPlayerIDs)
RECORD(Config::CelebrationConfig, void, IsActive, ShowPopupTimeMS)
RECORD(Config, void, ConfigType, IsCurrent, CurrentClientVersion, CurrentPatternVersion, Player, Level, Equipment,
       Events, Friends, Challenges, LootBox, Skins, Objectives, Tutorial, DailyRewards, Achievements, Shop, OfferWall,
       Leaderboard, Celebration)

int64_t Data::GameConfiguration::PlayerConfig::ExperienceToLeave(int level) const {
    // Without a table there is no entry to return, and the lookup below would read past the end.
    // The largest 64-bit number serves as a requirement out of reach; the table's own int entries
    // are widened to the same return type.
    if (RequiredXPToLevel.empty()) return std::numeric_limits<int64_t>::max();  // no level-ups
    // The last usable entry is set by the level cap or by the table's end, whichever comes first.
    // With MaxLevel 50 and 10 entries it is 9; with 60 entries it is 50. The size is cast to int
    // so that both sides of the comparison are signed.
    int last = std::min(MaxLevel, int(RequiredXPToLevel.size()) - 1);
    // Levels above the last entry share it: with last at 50, level 63 reads entry 50. Levels below
    // 0 read entry 0. The inner max covers a negative MaxLevel, because std::clamp is undefined
    // when its upper bound lies under the lower one.
    return RequiredXPToLevel[size_t(std::clamp(level, 0, std::max(last, 0)))];
}
