#pragma once
#include <limits>

#include "backend/records/GameConfiguration.h"
#include "backend/records/User.h"
#include "backend/request/RewardRequests.h"
#include "metagame/Manager.h"

// The gift for coming back: a cycle of rewards, one for each day.
class DailyRewardManager : public Singleton<DailyRewardManager> {
public:
    using DailyRewardResponse = Backend::Request::DailyReward::DailyRewardResponse;

    Data::User::Server& UserServer() const;
    const Data::GameConfiguration::DailyRewardsConfig& RewardsConfig() const;
    int CurrentIndex() const;
    float TimeUntilClaim() const;  // seconds; negative once it is due
    bool CanClaim() const { return TimeUntilClaim() <= 0; }

    void ClaimReward(Answer<const DailyRewardResponse&> onSuccess, FailureAnswer onFailure);
    void CollectReward(const DailyRewardResponse& response);

    void OnFrame() override;

private:
    // The wait is read from the clock once for each claim, and counted down from there.
    mutable int64_t _lastDailyReward = std::numeric_limits<int64_t>::min();
    mutable float _timeUntilClaim = float(std::numeric_limits<int64_t>::min());
};
