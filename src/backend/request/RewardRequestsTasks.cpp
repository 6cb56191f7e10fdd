// What is earned by doing something: videos and objectives.
#include "backend/request/RewardRequests.h"

using Backend::Request::Response;
using namespace Backend::Request::AdBoost;
using namespace Backend::Request::Objective;

// LootBoxData is read from lootBox, and fields without a Key are found by their own names. A field
// that is not listed in its record here keeps its initial value, whatever the reply holds.
RECORD(AdBoostLootBoxResponse, Response, (LootBoxData, Key("lootBox")), LastAdStartTime)
RECORD(AdBoostSessionResultResponse, Response, RuvizazAwarded, (NewRuvizazTotal, Key("ruvizazTotal")))
RECORD(AdBoostEventTicketResponse, Response, TotalTicketAmount, LastAdBoostTimestamp)
RECORD(AdBoostDailyObjectiveResponse, Response, Objective, RezSpent, RezBalance)
RECORD(GetObjectivesResponse, Response, Objectives)
RECORD(ClaimRewardResponse, Response, RuvizazAwarded, RuvizazBalance, XpEarned, Objective)
RECORD(CancelResponse, Response, Objective)
RECORD(RefillResponse, Response, Objective, RezSpent, RezBalance)

namespace Backend::Request {

using Data::AdBoost::AdContext;

// All the boosts in this namespace send the one AdBoost event, and only the AdContext value tells
// the backend which is meant. Another context would pass MakeEvent just as well, so the context
// and the answer type must be changed together.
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
// ClaimRewardRequest(2, true) sends 2 and 1. Both values are integers by then, so MakeEvent would
// not notice if they were swapped; the order here has to follow the event's table.
RoutineOf<Objective::ClaimRewardResponse> Objective::ClaimRewardRequest(int slot, bool isAdObjective) {
    return Ask<ClaimRewardResponse>("Objective_ClaimReward", slot, isAdObjective);
}
RoutineOf<Objective::CancelResponse> Objective::CancelRequest(int slot, bool isAdObjective) {
    return Ask<CancelResponse>("Objective_Cancel", slot, isAdObjective);
}
// The second value is the price, where claiming and cancelling send the ad flag. Both are
// integers, so mixing up the events would not fail on the kinds.
RoutineOf<Objective::RefillResponse> Objective::RefillRequest(int slot, int price) {
    return Ask<RefillResponse>("Objective_Refill", slot, price);
}

}  // namespace Backend::Request
