/*
 * Runs the daily reward cycle from two values in the player record, the time of the last claim and
 * the index of the next reward. The wait is worked out from them at each call, so no timer is kept
 * here. A claim changes nothing until the backend replies; CollectReward then writes the balances,
 * passes the drop to LootBoxManager and moves time and index on together.
 */
#include "metagame/lootboxes/DailyRewardManager.h"

#include "backend/request/RewardRequests.h"
#include "backend/user/Currencies.h"
#include "metagame/Meta.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "platform/Analytics.h"

COMPONENT(DailyRewardManager, Component)

Data::User::Server& DailyRewardManager::UserServer() const { return Meta::Player(); }
int DailyRewardManager::CurrentIndex() const { return UserServer().DailyRewardCount; }

const Data::GameConfiguration::DailyRewardsConfig& DailyRewardManager::RewardsConfig() const {
    return Meta::Config().DailyRewards;
}

float DailyRewardManager::TimeUntilClaim() const {
    double next = double(UserServer().LastDailyReward) + RewardsConfig().RefreshTimeMS;
    return float((TimeHelper::FromMilliseconds(next) - TimeHelper::ServerTimeUpdated()) / DateTime::TicksPerSecond);
}

void DailyRewardManager::ClaimReward(Answer<const DailyRewardResponse&> onSuccess, FailureAnswer onFailure) {
    Backend::Request::DailyReward::Claim()
        .Match(this, [this](const DailyRewardResponse& response) { CollectReward(response); })
        .Match(onSuccess, onFailure)
        .Run();
}

void DailyRewardManager::CollectReward(const DailyRewardResponse& response) {
    Currencies::UpdateCurrency(CurrencyType::Ruvizaz, response.RuvizazBalance, CurrencyUpdateReason::DailyReward);
    Currencies::UpdateCurrency(CurrencyType::Rez, response.RezBalance, CurrencyUpdateReason::DailyReward);
    if (response.DropData) LootBoxManager::Instance()->UpdateGiveDrop(response.DropData);
    if (response.OpenData) GameAnalytics::LootboxUnlockEnd(*response.OpenData);

    Data::User::Server& player = UserServer();
    player.LastDailyReward = response.Time;
    int next = player.DailyRewardCount + 1;
    // The index wraps at the end of the cycle: with 7 rewards, 5 becomes 6 and 6 becomes 0. An
    // empty reward list also gives 0.
    player.DailyRewardCount = next < int(RewardsConfig().Rewards.size()) ? next : 0;
    Meta::Count(Data::Statistic::Stat::LoginRewards);
}
