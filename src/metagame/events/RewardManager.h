#pragma once
#include <limits>

#include "backend/records/Rewards.h"
#include "backend/records/Social.h"
#include "metagame/Manager.h"

namespace Backend::Request::Rewards {
struct ClaimRewardsResponse;
}

// Rewards that wait for the player: for his ranks in events, and gifts that are his at once.
class RewardManager : public Singleton<RewardManager>, public IManager {
public:
    using Reward = Data::Shared<Data::User::RewardData>;
    using RewardType = Data::User::RewardType;
    using Brackets = std::vector<Data::User::RewardBundle>;
    using ClaimRewardsResponse = Backend::Request::Rewards::ClaimRewardsResponse;

    void Init() override {}
    bool IsInitialized() const override { return _isInitialized; }

    // ---- what waits ----
    const std::vector<Reward>& AllRewards() const { return _rewards; }
    std::shared_ptr<IRoutine> UpdateRewardsFromServer();
    void UpdateRewardsFromServerResponse(const std::vector<Reward>& rewards);
    static bool IsEvent(RewardType type);
    bool HasEventRewardsToClaim() const { return _hasEventRewardsToClaim; }
    bool HasInstantRewardsToClaim() const { return _hasInstantRewardsToClaim; }
    void CheckForEventRewards() { _hasEventRewardsToClaim = PeekAvailableEventReward() != nullptr; }
    void CheckForOfferWallRewards() { _hasInstantRewardsToClaim = PeekAvailableInstantReward() != nullptr; }

    // ---- a screen takes one out, shows it and claims it ----
    Reward PeekAvailableEventReward() const { return Peek(true); }
    Reward PeekAvailableInstantReward() const { return Peek(false); }
    Reward PopAvailableEventReward();
    Reward PopAvailableInstantReward();
    std::shared_ptr<IRoutine> ClaimReward(const std::string& rewardID, Answer<const ClaimRewardsResponse&> onSuccess,
                                          FailureAnswer onFailure);
    void UpdateGiveDrop(const Data::User::RewardResult& result);

    // ---- which ranks earn what ----
    const Brackets& AllRewardBrackets() const { return _rewardBundle; }
    // Once they are known, this one answers inside the call.
    std::shared_ptr<IRoutine> GetRewardBracket(RewardType type, Answer<const Brackets&> onSuccess,
                                               FailureAnswer onFailure = {});
    std::shared_ptr<IRoutine> GetRewardBracket(const Data::Event::EventData& event, RewardType type,
                                               Answer<const Brackets&, int /*players*/> onSuccess,
                                               FailureAnswer onFailure);

    void OnWake() override;
    void OnFrame() override;

private:
    static constexpr float _awaitTimeBeforeupdate = 5;

    Reward Peek(bool ofEvent) const;
    Reward Pop(bool ofEvent);
    Brackets BracketsOf(RewardType type) const;
    void OnRewardAcquired() { _rewardAcquiredTime = 0; }

    std::vector<Reward> _rewards;
    Brackets _rewardBundle;
    std::vector<std::string> _collectedRewardsID;  // a late list must not bring them back
    bool _hasEventRewardsToClaim = false, _hasInstantRewardsToClaim = false;
    bool _isInitialized = false;
    float _rewardAcquiredTime = std::numeric_limits<float>::max();  // seconds since one came or was claimed
    bool _awaitingRewardUpdate = false;
};
