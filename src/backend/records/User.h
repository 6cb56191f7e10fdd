#pragma once
#include "backend/records/LootBox.h"
#include "backend/records/Objective.h"
#include "backend/records/Shop.h"
#include "backend/records/Statistic.h"
#include "backend/records/Tutorial.h"

// What the player has answered to a question of privacy.
enum class Consent { Unspecified, Accepted, Rejected };

namespace Data {

// Of this device only.
struct LocalSettings {
    float UIScale = 0.5f;  // size of the control buttons
    int LastReminderCelebration = 0;
    int64_t LastReminderCelebrationMS = 0;
    Consent UnsentAnalyticsConsent{};  // his last answer, until the backend knows it too; else Unspecified
};

}  // namespace Data

namespace Data::User {

struct TicketData {
    // Since when the count has been below its maximum: the start of the running recharge.
    int64_t LastTimestampDailyTicketBelowMax = 0, LastTimestampWeeklyTicketBelowMax = 0;
    int64_t LastTimestampDailyTicketAdBoost = 0, LastTimestampWeeklyTicketAdBoost = 0;
};

struct CurrencyData {
    int Ruvizaz = 0, Rez = 0;
    int DailyTicket = 0, WeeklyTicket = 0;
};

struct LevelResult {
    double Score = 0;
    double Distance = 0;
    std::string GhostID;
};

struct LevelUpData {
    int Level = 0, ParagonLevel = 0;
    int64_t XP = 0;
    int RezTotal = 0, RezAwarded = 0;
};

struct ConsentHistory {
    std::string BackendPlayerID;
    int64_t TimeStamp = 0;
    int State = 0;
};

struct Settings {
    int Language = -1;  // 0 or below: the device's
    float MusicVolume = 1, SFXVolume = 1, VoiceVolume = 1;
    bool operator==(const Settings&) const = default;
};

// The backend's record of the player; the client's copy is replaced whole at every reload.
struct Server {
    std::string BackendPlayerID;
    std::string DisplayName;
    std::string FriendCode;
    bool IsValid = false;
    int Level = 1;
    int ParagonLevel = 0;
    int64_t XP = 0;
    TicketData Tickets;
    OrderedMap<std::string, LevelResult> BestScores;  // by level
    CurrencyData Currencies;
    OrderedMap<std::string, std::string> ExternalIDs;  // linked sign-in services: "GP", "GC", "FB"
    OrderedMap<int, Shared<Equipment::EquipmentData>> Equipment;
    std::string LastMissionLevelID;
    int LastMissionLevelCheck = 0;
    OrderedMap<std::string, Shared<LootBox::LootBoxMissionData>> LootBoxMissions;
    Skins::SkinsUserData Skins;
    Statistic::Stats Stats;
    Tutorial::Tutorial Tutorials;
    Objective::ObjectivesUserData Objectives;
    int DailyRewardCount = 0;  // index of the next daily reward
    int64_t LastDailyReward = 0;
    int MaxFriends = 0;
    OrderedMap<int, Shared<Statistic::AchievementData>> Achievements;  // by statistic
    User::Settings Settings;
    int Tag = 0;
    bool HasGuestAccount = false;
    int BestDailyRank = 0, BestWeeklyRank = 0;  // 0: none yet
    Consent ConsentAnalytics{}, ConsentAds{};
    std::string LastPlayedDailyID, LastPlayedWeeklyID;
    bool ClaimedLinkReward = false;
};

// All that this device keeps of its player.
struct User {
    std::string BackendPlayerID;
    std::string Username, Password;  // of the guest account
    Shared<Data::User::Server> Server = std::make_shared<Data::User::Server>();
    std::vector<int> Services;  // sign-in services used here, as SocialServices::Services
    bool HasSeenLinkReminder = false;
    std::optional<Shop::ShopState> LastShopState;  // when the shop was last left
    Data::LocalSettings LocalSettings;
};

}  // namespace Data::User
