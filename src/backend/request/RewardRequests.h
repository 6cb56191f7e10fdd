/*
 * Declares what can be asked about rewards, with one namespace per kind and each operation beside
 * its answer. The fields are filled through the RECORD tables in the source files, so a new field
 * must be named there as well before a reply can reach it. Operations that change something answer
 * with the resulting objects or amounts, which lets the caller update its own state without asking
 * again.
 */
#pragma once
#include "backend/records/Cheats.h"
#include "backend/records/LootBox.h"
#include "backend/records/Objective.h"
#include "backend/records/Social.h"
#include "backend/request/Request.h"

// Rewards of every kind: those that wait for the player, the daily one, watched videos, objectives.
namespace Backend::Request::Rewards {

struct GetRewardsResponse : Response {
    std::vector<Shared<Data::User::RewardData>> Rewards;
};
RoutineOf<GetRewardsResponse> GetRewards();

struct ClaimRewardsResponse : Response {
    Shared<Data::User::RewardResult> RewardResult;
};
RoutineOf<ClaimRewardsResponse> ClaimReward(const std::string& rewardID);

// What each bracket of ranks gets.
struct GetRewardBundleResponse : Response {
    std::vector<Data::User::RewardBundle> RewardBundle;
};
RoutineOf<GetRewardBundleResponse> GetRewardBundle();

// The brackets are inherited, so code that takes a GetRewardBundleResponse can take this answer
// too.
struct GetRewardWithPlayerCountResponse : GetRewardBundleResponse {
    int PlayerCount = 0;  // on the board
};
RoutineOf<GetRewardWithPlayerCountResponse> GetRewardsWithLeaderboardPlayerCount(const std::string& leaderboardCode);

}  // namespace Backend::Request::Rewards

namespace Backend::Request::DailyReward {

// DropData and OpenData are of the types that opening a loot box answers with, so the same code
// can handle both.
struct DailyRewardResponse : Response {
    int RuvizazBalance = 0, RezBalance = 0;
    Shared<Data::LootBox::LootBoxDropData> DropData;
    Shared<Data::LootBox::LootBoxOpenedData> OpenData;
};
RoutineOf<DailyRewardResponse> Claim();

}  // namespace Backend::Request::DailyReward

// After a rewarded video.
namespace Backend::Request::AdBoost {

struct AdBoostLootBoxResponse : Response {
    Shared<Data::LootBox::LootBoxData> LootBoxData;
    int64_t LastAdStartTime = 0;
};
// Like the other ad operations it takes no arguments: the function called decides which boost is
// asked for.
RoutineOf<AdBoostLootBoxResponse> ApplyAdBoostLootBoxRequest();

// NewRuvizazTotal is read from ruvizazTotal through a Key. RuvizazAwarded has none, so renaming
// that field would change what is looked for in the reply.
struct AdBoostSessionResultResponse : Response {
    int RuvizazAwarded = 0, NewRuvizazTotal = 0;
};
RoutineOf<AdBoostSessionResultResponse> ApplyAdBoostSessionResultRequest();

// Shared by the daily and the weekly request. No field says which of them was asked, so the caller
// has to know from its own call.
struct AdBoostEventTicketResponse : Response {
    int TotalTicketAmount = 0;
    int64_t LastAdBoostTimestamp = 0;
};
RoutineOf<AdBoostEventTicketResponse> ApplyAdBoostDailyTicketRequest();
RoutineOf<AdBoostEventTicketResponse> ApplyAdBoostWeeklyTicketRequest();

// Has the same three fields as RefillResponse but is a separate type, so a handler written for one
// does not take the other.
struct AdBoostDailyObjectiveResponse : Response {
    Shared<Data::Objective::ObjectiveData> Objective;
    int RezSpent = 0, RezBalance = 0;
};
RoutineOf<AdBoostDailyObjectiveResponse> ApplyAdBoostDailyObjective();

}  // namespace Backend::Request::AdBoost

namespace Backend::Request::Objective {

struct GetObjectivesResponse : Response {
    // Held by value, unlike the Shared records around it: copying the answer copies this object
    // too.
    Data::Objective::ObjectivesUserData Objectives;
};
RoutineOf<GetObjectivesResponse> GetObjectivesRequest();

struct ClaimRewardResponse : Response {
    int RuvizazAwarded = 0, RuvizazBalance = 0;
    int XpEarned = 0;
    Shared<Data::Objective::ObjectiveData> Objective;  // the slot's next one
};
// The slot is passed on as given, with no range check on this side.
RoutineOf<ClaimRewardResponse> ClaimRewardRequest(int slot, bool isAdObjective);

struct CancelResponse : Response {
    Shared<Data::Objective::ObjectiveData> Objective;
};
RoutineOf<CancelResponse> CancelRequest(int slot, bool isAdObjective);

struct RefillResponse : Response {
    Shared<Data::Objective::ObjectiveData> Objective;
    int RezSpent = 0, RezBalance = 0;
};
// Takes no ad flag, unlike claiming and cancelling, but sends the price along.
RoutineOf<RefillResponse> RefillRequest(int slot, int price);

}  // namespace Backend::Request::Objective

namespace Backend::Request::Tutorial {

struct ClaimTutorialFreeRezResponse : Response {
    int RezAwarded = 0, RezTotal = 0;
};
RoutineOf<ClaimTutorialFreeRezResponse> ClaimTutorialFreeRezRequest();

}  // namespace Backend::Request::Tutorial

namespace Backend::Request::Celebration {

struct CelebrationGetNextResponse : Response {
    Shared<Data::Celebration::CelebrationData> CelebrationData;
};
RoutineOf<CelebrationGetNextResponse> GetNext();

}  // namespace Backend::Request::Celebration
