#include "backend/request/RewardRequests.h"

using Backend::Request::Response;
using namespace Backend::Request::Rewards;
using namespace Backend::Request::AdBoost;
using namespace Backend::Request::Objective;
using Backend::Request::Celebration::CelebrationGetNextResponse;
using Backend::Request::DailyReward::DailyRewardResponse;
using Backend::Request::Tutorial::ClaimTutorialFreeRezResponse;

RECORD(GetRewardsResponse, Response, Rewards)
RECORD(ClaimRewardsResponse, Response, (RewardResult, Key("rewardData")))
RECORD(GetRewardBundleResponse, Response, (RewardBundle, Key("data")))
RECORD(GetRewardWithPlayerCountResponse, GetRewardBundleResponse, PlayerCount)
RECORD(DailyRewardResponse, Response, RuvizazBalance, RezBalance, DropData, OpenData)
RECORD(AdBoostLootBoxResponse, Response, (LootBoxData, Key("lootBox")), LastAdStartTime)
RECORD(AdBoostSessionResultResponse, Response, RuvizazAwarded, (NewRuvizazTotal, Key("ruvizazTotal")))
RECORD(AdBoostEventTicketResponse, Response, TotalTicketAmount, LastAdBoostTimestamp)
RECORD(AdBoostDailyObjectiveResponse, Response, Objective, RezSpent, RezBalance)
RECORD(GetObjectivesResponse, Response, Objectives)
RECORD(ClaimRewardResponse, Response, RuvizazAwarded, RuvizazBalance, XpEarned, Objective)
RECORD(CancelResponse, Response, Objective)
RECORD(RefillResponse, Response, Objective, RezSpent, RezBalance)
RECORD(ClaimTutorialFreeRezResponse, Response, RezAwarded, RezTotal)
RECORD(CelebrationGetNextResponse, Response, CelebrationData)

namespace Backend::Request {

using Data::AdBoost::AdContext;

RoutineOf<Rewards::GetRewardsResponse> Rewards::GetRewards() { return Ask<GetRewardsResponse>("Rewards_Get"); }
RoutineOf<Rewards::ClaimRewardsResponse> Rewards::ClaimReward(const std::string& rewardID) {
    return Ask<ClaimRewardsResponse>("Rewards_Claim", rewardID);
}
RoutineOf<Rewards::GetRewardBundleResponse> Rewards::GetRewardBundle() {
    return Ask<GetRewardBundleResponse>("Rewards_GetBundleData");
}
RoutineOf<Rewards::GetRewardWithPlayerCountResponse>
Rewards::GetRewardsWithLeaderboardPlayerCount(const std::string& leaderboardCode) {
    return Ask<GetRewardWithPlayerCountResponse>("Rewards_GetBundleDataWithLeaderboardPlayerCount", leaderboardCode);
}

RoutineOf<DailyReward::DailyRewardResponse> DailyReward::Claim() {
    return Ask<DailyRewardResponse>("DailyRewards_Claim", ClientVersion);
}

RoutineOf<AdBoost::AdBoostLootBoxResponse> AdBoost::ApplyAdBoostLootBoxRequest() {
    return Ask<AdBoostLootBoxResponse>("AdBoost", AdContext::LootBoxAd);
}
RoutineOf<AdBoost::AdBoostSessionResultResponse> AdBoost::ApplyAdBoostSessionResultRequest() {
    return Ask<AdBoostSessionResultResponse>("AdBoost", AdContext::SessionResultAd);
}
RoutineOf<AdBoost::AdBoostEventTicketResponse> AdBoost::ApplyAdBoostDailyTicketRequest() {
    return Ask<AdBoostEventTicketResponse>("AdBoost", AdContext::DailyTicketAd);
}
RoutineOf<AdBoost::AdBoostEventTicketResponse> AdBoost::ApplyAdBoostWeeklyTicketRequest() {
    return Ask<AdBoostEventTicketResponse>("AdBoost", AdContext::WeeklyTicketAd);
}
RoutineOf<AdBoost::AdBoostDailyObjectiveResponse> AdBoost::ApplyAdBoostDailyObjective() {
    return Ask<AdBoostDailyObjectiveResponse>("AdBoost", AdContext::DailyObjectiveAd);
}

RoutineOf<Objective::GetObjectivesResponse> Objective::GetObjectivesRequest() {
    return Ask<GetObjectivesResponse>("Objective_GetObjectives");
}
RoutineOf<Objective::ClaimRewardResponse> Objective::ClaimRewardRequest(int slot, bool isAdObjective) {
    return Ask<ClaimRewardResponse>("Objective_ClaimReward", slot, isAdObjective);
}
RoutineOf<Objective::CancelResponse> Objective::CancelRequest(int slot, bool isAdObjective) {
    return Ask<CancelResponse>("Objective_Cancel", slot, isAdObjective);
}
RoutineOf<Objective::RefillResponse> Objective::RefillRequest(int slot) {
    return Ask<RefillResponse>("Objective_Refill", slot);
}

RoutineOf<Tutorial::ClaimTutorialFreeRezResponse> Tutorial::ClaimTutorialFreeRezRequest() {
    return Ask<ClaimTutorialFreeRezResponse>("Tutorial_ClaimFreeRez");
}
RoutineOf<Celebration::CelebrationGetNextResponse> Celebration::GetNext() {
    return Ask<CelebrationGetNextResponse>("Celebration_GetNext");
}

}  // namespace Backend::Request
