#pragma once
#include "backend/records/Equipment.h"
#include "backend/records/LootBox.h"
#include "backend/records/Objective.h"
#include "backend/records/Skins.h"
#include "backend/records/Statistic.h"

namespace Data {

// The numbers that the backend tunes the game with, one section per feature. The client only reads
// them. Names ending in MS are milliseconds; maps by rarity, tier or kind use the enumeration's number.
struct GameConfiguration {
    enum class GhostAnalyticMode { None, AllLevel, TutorialsOnly, FailuresOnly };
    enum class DailyRewardType { Ruvizaz, Rez, LootBoxBronze, LootBoxSilver, LootBoxGold };

    struct PlayerConfig {
        int MaxLevel = 0;  // above it levels count as paragon levels
        int MaxChallengeSentPerDay = 0, MaxActiveChallenge = 0;
        int MaxFriends = 0;
        int MinNameChar = 0, MaxNameChar = 0;
        int NameChangeRezPrice = 0;
        std::vector<int> RequiredXPToLevel;  // to leave each level
        int LinkReward = 0;                  // Rez, once

        // Paragon levels all need that of the highest level.
        int64_t ExperienceToLeave(int level) const;
    };
    struct CheckpointData {
        int CrateCount = 0;
    };
    struct ScoreMultiplierData {
        float Gold = 0, Silver = 0, Bronze = 0;  // score bonus per checkpoint
    };
    struct LevelConfig {
        float DistanceModifier = 0;  // from units to shown metres
        float TimeOrbsLifetimeModifier = 0;
        // Experience of a run in two tiers: factor * score ^ power + offset.
        float XPTier1BasePower = 0, XPTier1BaseFactor = 0, XPTier1Offset = 0;
        float XPTier2BasePower = 0, XPTier2BaseFactor = 0, XPTier2Offset = 0;
        float XPEventGainFactor = 0, XPNormalGainFactor = 0, XPTier2Threshold = 0;
        float RuvizazTier1BasePower = 0, RuvizazTier1BaseFactor = 0, RuvizazTier1Offset = 0;
        float RuvizazTier2BasePower = 0, RuvizazTier2BaseFactor = 0, RuvizazTier2Offset = 0;
        float RuvizazNormalFactor = 0, RuvizazEventFactor = 0, RuvizazTier2Threshold = 0;
        float RuvizazLevelBonusCompoundFactor = 0;
        int AdBoostExtraRuvizaz = 0;
        GameConfiguration::GhostAnalyticMode GhostAnalyticMode{};  // which runs upload a ghost
        std::vector<CheckpointData> CheckpointsData;               // by difficulty
        ScoreMultiplierData ScoreMultipliers;
    };
    struct PerRarityList {
        std::vector<float> PerRarity;
    };
    struct EquipmentUpgradeConfig {
        float DuplicateCostMultiplier = 0, DuplicateCostAddition = 0;
        std::vector<PerRarityList> RuvizazCostPerLevelPerRarity;
    };
    struct EquipmentConfig {
        bool IsActive = false;
        std::vector<float> BaseGameplayValues;                        // by stat
        std::vector<PerRarityList> MinTierModifier, MaxTierModifier;  // by tier
        std::vector<int> MaxLevelPerRarity, StatsPerRarity;
        std::vector<float> MinStatValues, MaxStatValues;  // by stat, at modifier 0 and 1
        EquipmentUpgradeConfig UpgradeConfig;
        OrderedMap<int, Shared<EquipmentConfigData>> EquipmentData;
        OrderedMap<int, std::vector<int>> Substats;
        std::vector<int> TierLevels;  // player level that unlocks each tier; beyond the list 0
    };
    struct EventUnlockLevels {
        int Daily1 = 0, Daily2 = 0, Daily3 = 0, Weekly1 = 0, Weekly2 = 0, Weekly3 = 0;
    };
    struct EventConfig {
        bool IsActive = false;
        int TicketRefillRezCost = 0;
        int MaxDailyEventTicket = 0, MaxWeeklyEventTicket = 0;
        int DailyTicketAdBoostAmount = 0, WeeklyTicketAdBoostAmount = 0;
        int64_t DailyTicketRechargeTimeMS = 0, WeeklyTicketRechargeTimeMS = 0;
        int64_t DailyTicketAdBoostWaitDelay = 0, WeeklyTicketAdBoostWaitDelay = 0;
        double LeaderboardPrecisionCompensator = 0;  // stored scores are divided by it
        float DefaultRaceTotalDuration = 0, DefaultRaceTotalDistance = 0;
        int MaxLeaderboardEntries = 0;
        EventUnlockLevels UnlockLevels;
        int RuvizazBonanzaFactor = 0, QuickLearnerFactor = 0;
    };
    struct FriendConfig {
        bool IsActive = false;
        int MaxFriends = 0;
    };
    struct ChallengeConfig {
        bool IsActive = false;
        bool IsGuestChallengeActive = false;  // against strangers when there is nobody to challenge
        int MaxChallengeSentPerDay = 0, MaxActiveChallenge = 0;
        float MinDistance = 0;
    };
    struct LootBoxUnlockData {
        int MinimumLevel = 0;
        int TimeToUnlock = 0;
        int InstantUnlockRezCost = 0;
        int RuvizazDropped = 0, RezDropped = 0, XPGain = 0;
        OrderedMap<int, int> EquipmentDropPerRarity, SkinDropPerRarity;
    };
    struct LootBoxConfig {
        bool IsActive = false;
        int MaxCount = 0;  // slots
        int MissionCount = 0;
        float FailDistanceReduction = 0, FailDistanceMaxReduction = 0;
        float MinDistanceIndicator = 0;
        float MinDistanceFailPercentage = 0;
        int AdBoostWaitDelay = 0, AdBoostTimeBonus = 0;
        float FanChestTotal = 0, FanChestReloadTimeMS = 0;
        OrderedMap<int, LootBoxUnlockData> UnlockData;  // by LootBoxRarity
    };
    struct SkinUnlockData {
        int RezCost = 0;
        int CopiesNeeded = 0;
    };
    struct SkinsConfig {
        bool IsActive = false;
        int DefaultTorvekSkinID = 0, DefaultLunsaSkinID = 0;
        OrderedMap<int, SkinUnlockData> UnlockDataPerRarity;
        OrderedMap<int, Shared<SkinConfigData>> SkinsData;
    };
    struct ObjectivesConfig {
        int DailyCount = 0;
        int RefreshDailyRezCost = 0;
        OrderedMap<int, Shared<ObjectiveConfigData>> ObjectivesData;
    };
    struct TutorialConfig {
        int FreeRezAmount = 0;
    };
    struct DailyRewardConfigData {
        DailyRewardType Type{};
        float Amount = 0;
    };
    struct DailyRewardsConfig {
        float RefreshTimeMS = 0;
        OrderedMap<int, DailyRewardConfigData> Rewards;  // by day
    };
    struct ShopEquipmentDetails {
        int MaxPurchase = 0;
        OrderedMap<int, int> CostByTier;
    };
    struct ShopConfig {
        bool IsActive = false;
        int UnlockLevel = 0;
        bool IsVariableShopActive = false;
        int EquipmentOfferDuration = 0, SkinOfferDuration = 0;
        int EquipmentItemsCount = 0;
        OrderedMap<int, ShopEquipmentDetails> EquipmentByRarity;
    };
    struct OfferWallConfig {
        bool IsActive = false;
    };
    struct LeaderboardConfig {
        bool GuestLBActive = false;
        std::vector<std::string> GuestLBPlayerIDs;  // stand on the boards as friends do
    };
    struct CelebrationConfig {
        bool IsActive = false;
        int64_t ShowPopupTimeMS = 0;
    };

    std::string ConfigType;
    bool IsCurrent = false;
    int CurrentClientVersion = 0;  // a lower one must update
    int CurrentPatternVersion = 0;
    PlayerConfig Player;
    LevelConfig Level;
    EquipmentConfig Equipment;
    EventConfig Events;
    FriendConfig Friends;
    ChallengeConfig Challenges;
    LootBoxConfig LootBox;
    SkinsConfig Skins;
    ObjectivesConfig Objectives;
    TutorialConfig Tutorial;
    DailyRewardsConfig DailyRewards;
    AchievementsExportConfig Achievements;
    ShopConfig Shop;
    OfferWallConfig OfferWall;
    LeaderboardConfig Leaderboard;
    CelebrationConfig Celebration;
};

}  // namespace Data
