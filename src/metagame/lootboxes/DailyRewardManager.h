#pragma once
#include "backend/records/GameConfiguration.h"
#include "backend/records/User.h"
#include "metagame/Manager.h"

namespace Backend::Request::DailyReward {
struct DailyRewardResponse;
}

// The gift for coming back: a cycle of rewards, one for each day.
class DailyRewardManager : public Singleton<DailyRewardManager> {
public:
    using DailyRewardResponse = Backend::Request::DailyReward::DailyRewardResponse;

    Data::User::Server& UserServer() const;
    const Data::GameConfiguration::DailyRewardsConfig& RewardsConfig() const;
    int CurrentIndex() const;
    float TimeUntilClaim() const;  // whole seconds; negative once it is due
    bool CanClaim() const { return TimeUntilClaim() <= 0; }

    void ClaimReward(Answer<const DailyRewardResponse&> onSuccess, FailureAnswer onFailure);
    void CollectReward(const DailyRewardResponse& response);
};
