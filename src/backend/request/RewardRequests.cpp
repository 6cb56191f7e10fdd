/*
 * Builds the requests for waiting rewards, the daily reward, the tutorial's rez and the next
 * celebration, and names the reply fields of their answers. The functions belong to several
 * namespaces and are defined from Backend::Request by qualified name. Inside a body the function's
 * own namespace is searched, so the answer types need a prefix only in front of the function name.
 */
#include "backend/request/RewardRequests.h"

using Backend::Request::Response;
using namespace Backend::Request::Rewards;
using Backend::Request::Celebration::CelebrationGetNextResponse;
using Backend::Request::DailyReward::DailyRewardResponse;
using Backend::Request::Tutorial::ClaimTutorialFreeRezResponse;

RECORD(GetRewardsResponse, Response, Rewards)
RECORD(ClaimRewardsResponse, Response, (RewardResult, Key("rewardData")))
RECORD(GetRewardBundleResponse, Response, (RewardBundle, Key("data")))
RECORD(GetRewardWithPlayerCountResponse, GetRewardBundleResponse, PlayerCount)
RECORD(DailyRewardResponse, Response, RuvizazBalance, RezBalance, DropData, OpenData)
RECORD(ClaimTutorialFreeRezResponse, Response, RezAwarded, RezTotal)
RECORD(CelebrationGetNextResponse, Response, CelebrationData)

namespace Backend::Request {

RoutineOf<Rewards::GetRewardsResponse> Rewards::GetRewards() { return Ask<GetRewardsResponse>("Rewards_Get"); }
RoutineOf<Rewards::ClaimRewardsResponse> Rewards::ClaimReward(const std::string& rewardID) {
    return Ask<ClaimRewardsResponse>("Rewards_Claim", rewardID);
}
RoutineOf<Rewards::GetRewardBundleResponse> Rewards::GetRewardBundle() {
    return Ask<GetRewardBundleResponse>("Rewards_GetBundleData");
}
// The record derives from GetRewardBundleResponse, so the brackets are read from data just as for
// GetRewardBundle, with PlayerCount beside them.
RoutineOf<Rewards::GetRewardWithPlayerCountResponse> Rewards::GetRewardsWithLeaderboardPlayerCount(
    const std::string& leaderboardCode) {
    return Ask<GetRewardWithPlayerCountResponse>("Rewards_GetBundleDataWithLeaderboardPlayerCount", leaderboardCode);
}

// The caller chooses nothing here: only the client version goes along.
RoutineOf<DailyReward::DailyRewardResponse> DailyReward::Claim() {
    return Ask<DailyRewardResponse>("DailyRewards_Claim", ClientVersion);
}

RoutineOf<Tutorial::ClaimTutorialFreeRezResponse> Tutorial::ClaimTutorialFreeRezRequest() {
    return Ask<ClaimTutorialFreeRezResponse>("Tutorial_ClaimFreeRez");
}
RoutineOf<Celebration::CelebrationGetNextResponse> Celebration::GetNext() {
    return Ask<CelebrationGetNextResponse>("Celebration_GetNext");
}

}  // namespace Backend::Request
