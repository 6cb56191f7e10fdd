/*
 * Keeps the rewards that wait for the player, claims them and tells which ranks earn what. A
 * message or a claim leads to a delayed fetch in OnFrame, whose answer fills _rewards without
 * those already taken. The Pop methods take a reward out and note its id in _collectedRewardsID;
 * ClaimReward then asks the backend for it and strikes the id out again if that fails. The reward
 * brackets are fetched separately and kept in _rewardBundle for later questions.
 */
#include "metagame/events/RewardManager.h"

#include "backend/request/EventRequests.h"
#include "backend/request/Messages.h"
#include "backend/request/RewardRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/UserManager.h"
#include "metagame/Meta.h"
#include "metagame/events/EventManager.h"
#include "metagame/progress/PlayerStatsManager.h"

COMPONENT(RewardManager, Component, IsInitialized)

namespace Rewards = Backend::Request::Rewards;

namespace {
void LogMissingRewards() { Log::Error("Error getting rewards."); }
void LogMissingBrackets() { Log::Error("Error getting reward bundle."); }
}  // namespace

void RewardManager::OnWake() {
    Singleton::OnWake();
    Backend::OnMessage("Reward_Acquired", this, &RewardManager::OnRewardAcquired);
}

// Rewards come in bunches, so the list is fetched once they have stopped coming.
void RewardManager::OnFrame() {
    // Counts only while below the limit, so each reset to 0 leads to one fetch; a reset during the
    // wait starts it over.
    if (_rewardAcquiredTime < _awaitTimeBeforeupdate) {
        _rewardAcquiredTime += Time::Step();
        if (_rewardAcquiredTime >= _awaitTimeBeforeupdate) _awaitingRewardUpdate = true;
    }
    // The flag stays set while the backend is out of reach, so the fetch is made up for later.
    if (!_awaitingRewardUpdate || !UserManager::BackendIsAvailable()) return;
    _awaitingRewardUpdate = false;
    UpdateRewardsFromServer();
}

// ---- what waits ----

std::shared_ptr<IRoutine> RewardManager::UpdateRewardsFromServer() {
    auto take = [this](const Rewards::GetRewardsResponse& reply) { UpdateRewardsFromServerResponse(reply.Rewards); };
    return Rewards::GetRewards().Run(this, take, LogMissingRewards);
}

void RewardManager::UpdateRewardsFromServerResponse(const std::vector<Reward>& rewards) {
    _rewards = Meta::Present(rewards);
    // Runs before the checks below, so a reward already taken is not offered a second time.
    std::erase_if(_rewards,
                  [this](const Reward& reward) { return std::ranges::count(_collectedRewardsID, reward->RewardID); });
    // A reward that stays unclaimed is passed on again with each new list.
    for (const Reward& reward : _rewards) PlayerStatsManager::Instance()->HandleNewRank(*reward);
    CheckForEventRewards();
    CheckForOfferWallRewards();
    _isInitialized = true;
}

bool RewardManager::IsEvent(RewardType type) {
    using enum Data::User::RewardType;
    // Every other type counts as an instant reward, so a new kind of event reward must be added
    // here to reach PopAvailableEventReward.
    return type == DailyEventRank || type == WeeklyEventRank || type == CelebrationDailyEventRank ||
           type == CelebrationWeeklyEventRank;
}

RewardManager::Reward RewardManager::Peek(bool ofEvent) const {
    // Gives the first match in the list's order and leaves it there.
    return Find(_rewards, [=](const Reward& reward) { return IsEvent(reward->Type) == ofEvent; });
}

RewardManager::Reward RewardManager::Pop(bool ofEvent) {
    Reward reward = Peek(ofEvent);
    std::erase(_rewards, reward);
    // A list that comes before it is claimed still holds it.
    if (reward) _collectedRewardsID.push_back(reward->RewardID);
    return reward;
}

RewardManager::Reward RewardManager::PopAvailableEventReward() {
    Reward reward = Pop(true);
    // The list has changed, so what is known about waiting event rewards must be worked out again.
    CheckForEventRewards();
    return reward;
}

RewardManager::Reward RewardManager::PopAvailableInstantReward() {
    Reward reward = Pop(false);
    CheckForOfferWallRewards();
    return reward;
}

// ---- claiming ----

std::shared_ptr<IRoutine> RewardManager::ClaimReward(const std::string& rewardID,
                                                     Answer<const ClaimRewardsResponse&> onSuccess,
                                                     FailureAnswer onFailure) {
    auto take = [this](const ClaimRewardsResponse& response) {
        Meta::ReloadPlayer();
        // Starts the wait in OnFrame, so the list is fetched anew after a claim, and only once for
        // several claims in a row.
        _rewardAcquiredTime = 0;
        if (response.RewardResult) UpdateGiveDrop(*response.RewardResult);
    };
    auto giveBack = [this, rewardID] {
        // The reward is not put back into _rewards; without its id in the way, the next list that
        // holds it can offer it again.
        std::erase(_collectedRewardsID, rewardID);
        LogMissingRewards();
    };
    // The manager's own handling comes first, so the caller's onSuccess finds the currencies
    // updated.
    return Rewards::ClaimReward(rewardID).Match(this, take, giveBack).Match(onSuccess, onFailure).Run();
}

void RewardManager::UpdateGiveDrop(const Data::User::RewardResult& result) {
    // Passes on the totals from the answer, not the amounts won.
    Currencies::UpdateCurrency(CurrencyType::Ruvizaz, result.RuvizazTotal, CurrencyUpdateReason::EventReward);
    Currencies::UpdateCurrency(CurrencyType::Rez, result.RezTotal, CurrencyUpdateReason::EventReward);
    Meta::Deliver(result.Equipments, result.SkinsDropped.value_or(std::vector<Data::User::SkinRewardData>()));
}

// ---- which ranks earn what ----

RewardManager::Brackets RewardManager::BracketsOf(RewardType type) const {
    // Works on a copy, so the kept bundle still has the brackets of the other types.
    Brackets brackets = _rewardBundle;
    std::erase_if(brackets, [=](const Data::User::RewardBundle& bracket) { return bracket.Type != type; });
    return brackets;
}

std::shared_ptr<IRoutine> RewardManager::GetRewardBracket(RewardType type, Answer<const Brackets&> onSuccess,
                                                          FailureAnswer onFailure) {
    // An empty bundle means not fetched yet. Otherwise onSuccess runs before this method returns,
    // and the finished routine gives the caller something to wait for in both cases.
    if (!_rewardBundle.empty()) {
        onSuccess(BracketsOf(type));
        return Routine::Success().Run();
    }
    auto take = [=, this](const Rewards::GetRewardBundleResponse& response) {
        _rewardBundle = response.RewardBundle;
        onSuccess(BracketsOf(type));
    };
    // Success passes nullptr because take has already called onSuccess.
    return Rewards::GetRewardBundle().Match(this, take, LogMissingBrackets).Match(nullptr, onFailure).Run();
}

std::shared_ptr<IRoutine> RewardManager::GetRewardBracket(const Data::Event::EventData& event, RewardType type,
                                                          Answer<const Brackets&, int> onSuccess,
                                                          FailureAnswer onFailure) {
    std::string board = EventManager::GetEventLeaderboardID(event.GUID, event.Mode);
    // Shared by both paths below. The player count also goes into the player's own standing, if he
    // has one, which is looked up only when the answer is there.
    auto answer = [=, this, eventID = event.GUID](int players) {
        if (auto* own = EventManager::Instance()->EventPlayerInfos().Find(eventID)) own->TotalPlayer = players;
        onSuccess(BracketsOf(type), players);
    };
    // Brackets and count come in a single request the first time.
    if (_rewardBundle.empty()) {
        auto takeBoth = [this, answer](const Rewards::GetRewardWithPlayerCountResponse& response) {
            _rewardBundle = response.RewardBundle;
            answer(response.PlayerCount);
        };
        return Rewards::GetRewardsWithLeaderboardPlayerCount(board)
            .Match(this, takeBoth, LogMissingBrackets)
            .Match(nullptr, onFailure)
            .Run();
    }
    // The brackets are kept, but the number of players changes, so it is asked for each time.
    auto takeCount = [answer](const Backend::Request::Event::LeaderboardPlayerCountResponse& response) {
        answer(response.PlayerCount);
    };
    return Backend::Request::Event::LeaderboardPlayerCount(board)
        .Match(this, takeCount, [] { Log::Error("Error getting leaderboard player count."); })
        .Match(nullptr, onFailure)
        .Run();
}
