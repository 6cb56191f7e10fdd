#pragma once
#include "backend/records/Social.h"
#include "backend/records/User.h"
#include "backend/request/Request.h"
#include "backend/request/SocialServices.h"

// The player's account.
namespace Backend::Request::User {

// ---- signing in: the reply has the player's UserId ----
RoutineOf<BackendReply> Register(const std::string& username, const std::string& password);
RoutineOf<BackendReply> Authenticate(const std::string& username, const std::string& password);
RoutineOf<BackendReply> SetUsernamePassword(const std::string& username, const std::string& password);
// By a sign-in service: the player it belongs to, or a new one.
RoutineOf<BackendReply> Connect(SocialServices::Services service);
// Adds a sign-in service to the signed-in player; signs in the one it belongs to when there is none.
RoutineOf<BackendReply> Link(SocialServices::Services service, bool defaultDisplayName);

// ---- his data ----
struct LoadUserResponse : Response {
    Shared<Data::User::Server> ServerData;
};
RoutineOf<LoadUserResponse> Load();
RoutineOf<LoadUserResponse> GuestAccountPresent();

struct GetInitDataResponse : Response {
    JsonTree Levels;  // the level list knows how to read them
    std::vector<Shared<Data::Event::EventData>> Events;
    Data::Social::UserFriends Friend;
    std::vector<Shared<Data::Social::FriendRequest>> FriendRequests;
    std::vector<Shared<Data::Challenge::Entry>> Challenges;
    std::vector<Shared<Data::User::RewardData>> Rewards;
    Shared<Data::Celebration::CelebrationData> Celebration;
};
RoutineOf<GetInitDataResponse> GetInitData();

struct LevelUpResponse : Response {
    Shared<Data::User::LevelUpData> LevelUpData;
    Shared<Data::LootBox::LootBoxMissionData> MissionData;  // none: no mission has changed
    Shared<Data::Shop::ShopItemInfo> OneTimeOffer;          // none: nothing is offered
};
RoutineOf<LevelUpResponse> RequestLevelUp();

struct ChangeNameResponse : Response {
    int RezBalance = 0;
};
RoutineOf<ChangeNameResponse> ChangeName(const std::string& name, int price);  // the first choice is free

struct ConsentSetResponse : Response {
    Consent Analytics{}, Ads{};
};
RoutineOf<ConsentSetResponse> UpdateConsent(Consent analytics, Consent ads);

RoutineOf<Response> SaveSettings(const Data::User::Settings& settings);

struct ClaimLinkRewardResponse : Response {
    int RezAwarded = 0, RezTotal = 0;
};
RoutineOf<ClaimLinkRewardResponse> ClaimLinkRewardRequest();

// ---- statistics ----
struct ClaimableAchievementResponse : Response {
    std::vector<Shared<Data::Statistic::AchievementData>> ClaimableAchievements;
};
RoutineOf<ClaimableAchievementResponse> UpdateStatsAndTutorials(const Data::Statistic::Stats& stats,
                                                                const Data::Tutorial::Tutorial& tutorial);

struct AchievementRewardResponse : Response {
    std::vector<Shared<Data::Statistic::AchievementData>> ClaimedAchievements;
    int RuvizazBalance = 0, RezBalance = 0;
};
RoutineOf<AchievementRewardResponse> ClaimAchievementRewards(const std::vector<int>& statsToClaim);

struct StatUpdateResponse : Response {
    Shared<Data::Statistic::AchievementData> Achievement;
};
RoutineOf<StatUpdateResponse> UpdateStat(Data::Statistic::Stat stat, double progress);

// Of "User_GetAchievements". The game has them from the player's record.
struct UserAchievementsResponse : Response {
    OrderedMap<int, Shared<Data::Statistic::AchievementData>> Achievements;  // by statistic
};

}  // namespace Backend::Request::User
