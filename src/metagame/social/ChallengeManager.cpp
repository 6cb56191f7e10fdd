#include "metagame/social/ChallengeManager.h"

#include "backend/request/Messages.h"
#include "backend/request/SocialRequests.h"
#include "backend/user/UserManager.h"
#include "metagame/Meta.h"
#include "metagame/MetaRun.h"
#include "metagame/shop/SkinsManager.h"
#include "metagame/social/ChallengeSide.h"
#include "metagame/social/FriendManager.h"
#include "platform/Analytics.h"

COMPONENT(ChallengeManager, Component, IsInitialized)

using namespace ChallengeSide;
namespace Challenges = Backend::Request::Challenge;

namespace {

// The profiles of friends are the friend manager's.
bool IsGuest(const std::string& playerID) {
    return Meta::Config().Challenges.IsGuestChallengeActive && !FriendManager::Instance()->Friends().contains(playerID);
}

// By then the backend has removed it.
DateTime ShortlyAfterExpiry(const Entry& challenge) {
    return TimeHelper::FromMilliseconds(double(challenge.ExpireDate) + 2000);
}

void FailWithoutRun(const FailureAnswer& onFailure) {
    Routine::Failure({FailureCodes::Challenge_RequestFail, {}}).Match(nullptr, onFailure).Run();
}

}  // namespace

void ChallengeManager::OnWake() {
    Singleton::OnWake();
    ListenToOpponents();
}

void ChallengeManager::OnFrame() {
    if (_nextRefreshTime >= TimeHelper::ServerTimeUpdated()) return;
    if (MetaRun::Current().IsInGame() || !UserManager::BackendIsAvailable()) return;
    _nextRefreshTime = NoRefresh;
    UpdateChallengesFromServer();
}

void ChallengeManager::ListenToOpponents() {
    auto withEntry = [this](std::string_view code, auto handle) {
        Backend::OnMessage(code, Ref<Object>(this), [handle](const JsonTree& data) {
            Challenge entry = Json::FromTree<Challenge>(data);
            if (entry && !entry->ChallengeID.empty()) handle(entry);
        });
    };
    withEntry("Challenge_Request", [this](const Challenge& entry) {
        _hasPendingIncomingChallenge = true;
        UpdateChallenge(entry, false);
    });
    withEntry("Challenge_End", [this](const Challenge& entry) { UpdateChallenge(entry, false); });
    withEntry("Challenge_RewardUpdate", [this](const Challenge& entry) { UpdateChallenge(entry, true); });

    auto withID = [this](std::string_view code, auto handle) {
        Backend::OnMessage(code, Ref<Object>(this), [this, handle](const JsonTree& data) {
            std::string id = Json::FromTree<Backend::ChallengeID>(data).challengeID;
            if (id.empty()) return;
            handle(id);
            ChallengeUpdated();
        });
    };
    withID("Challenge_Accept", [this](const std::string& id) { SetState(id, ChallengeState::Accepted); });
    withID("Challenge_Reject", [this](const std::string& id) { SetState(id, ChallengeState::Rejected); });
    withID("Challenge_Expired", [this](const std::string& id) { _challenges.erase(id); });
}

// ---- the list ----

ChallengeManager::Challenge ChallengeManager::FindChallengeFromUser(std::string_view playerID) const {
    // One that is over may still be listed when the backend has dropped it for a new one.
    Challenge found;
    for (const auto& [id, challenge] : _challenges) {
        const bool isWithHim = challenge->FromID == playerID || challenge->ToID == playerID;
        if (isWithHim && (!found || IsOver(*found))) found = challenge;
    }
    return found;
}

void ChallengeManager::SetState(const std::string& challengeID, ChallengeState state) {
    if (Challenge challenge = FindChallenge(challengeID)) challenge->State = state;
}

ChallengeManager::Handle ChallengeManager::UpdateChallengesFromServer() {
    auto take = [this](const Challenges::GetChallengeRequestResponse& response) {
        UpdateChallengeFromServerResponse(response.ChallengeEntries);
    };
    return Challenges::GetRequests().Run(this, take, [] { Log::Error("Error getting challenges."); });
}

void ChallengeManager::UpdateChallengeFromServerResponse(const std::vector<Challenge>& entries) {
    _challenges.clear();
    _nextRefreshTime = NoRefresh;
    std::vector<std::string> guests;
    for (const Challenge& entry : Meta::Present(entries)) {
        _challenges[entry->ChallengeID] = entry;
        if (entry->ExpireDate > Meta::ServerNow())
            _nextRefreshTime = std::min(_nextRefreshTime, ShortlyAfterExpiry(*entry));
        if (IsGuest(Opponent(*entry))) guests.push_back(Opponent(*entry));
    }
    UpdatePendingRewardsAndChallenges();
    if (guests.empty())
        ChallengeUpdated();
    else
        UpdateChallengerPublicData(guests, true);
    _isInitialized = true;
}

void ChallengeManager::UpdateChallenge(const Challenge& entry, bool isRewardUpdate) {
    if (!entry) return;
    _challenges[entry->ChallengeID] = entry;
    if (!IsSender(*entry) && IsGuest(entry->FromID)) UpdateChallengerPublicData({entry->FromID}, false);
    if (!isRewardUpdate && _nextRefreshTime == NoRefresh) _nextRefreshTime = ShortlyAfterExpiry(*entry);
    if (!isRewardUpdate && entry->State == ChallengeState::Done) {
        GameAnalytics::ChallengeCompleted(*entry);
        _hasPendingReward = HoldsReward(*entry);
    }
    ChallengeUpdated();
}

void ChallengeManager::UpdateChallengerPublicData(const std::vector<std::string>& ids, bool refresh) {
    auto take = [this, refresh](const Backend::Request::Friend::FindPublicDatasResponse& response) {
        if (refresh) _guestChallengerPublicData.clear();
        for (const auto& profile : Meta::Present(response.FriendsPublicData))
            _guestChallengerPublicData[profile->BackendPlayerID] = profile;
        ChallengeUpdated();
    };
    auto log = [] { Log::Error("Error getting challenger public data."); };
    Backend::Request::Friend::FindPublicDatas(ids).Run(this, take, log);
}

void ChallengeManager::UpdatePendingRewardsAndChallenges() {
    _hasPendingIncomingChallenge = _hasPendingReward = false;
    for (const auto& [id, challenge] : _challenges) {
        if (WaitsForAnswer(*challenge)) _hasPendingIncomingChallenge = true;
        if (HoldsReward(*challenge)) _hasPendingReward = true;
    }
}

// ---- sending the run that has just ended ----

ChallengeManager::Handle ChallengeManager::GetRandomPlayer(Answer<const GetRandomPlayersResponse&> onSuccess,
                                                           FailureAnswer onFailure) {
    return Challenges::GetRandomPlayer().Match(onSuccess, onFailure).Run();
}

void ChallengeManager::ChallengePlayer(const std::string& playerID, Answer<const ChallengeRequestResponse&> onSuccess,
                                       FailureAnswer onFailure) {
    std::optional<MetaRun::RecordedRun> run = MetaRun::Current().LastRun();
    if (!run) return FailWithoutRun(onFailure);
    auto request = [=, this] { RequestChallenge(playerID, onSuccess, onFailure); };
    if (!run->GhostID.empty()) return request();
    MetaRun::Current().UploadChallengeGhost(*run, {this, request}, onFailure);
}

void ChallengeManager::RequestChallenge(const std::string& playerID, Answer<const ChallengeRequestResponse&> onSuccess,
                                        FailureAnswer onFailure) {
    std::optional<MetaRun::RecordedRun> run = MetaRun::Current().LastRun();
    if (!run) return FailWithoutRun(onFailure);
    Data::Challenge::Request request{.FriendID = playerID,
                                     .LevelGUID = run->LevelGUID,
                                     .Seed = run->Seed,
                                     .Loadout = run->Loadout,
                                     .TorvekSkin = SkinsManager::Instance()->CurrentTorvekSkinID(),
                                     .LunsaSkin = SkinsManager::Instance()->CurrentLunsaSkinID(),
                                     .Score = run->Distance,
                                     .GhostID = run->GhostID};
    auto remember = [this](const ChallengeRequestResponse& response) {
        if (const Challenge& sent = response.ChallengeEntry) {
            _challenges[sent->ChallengeID] = sent;
            if (IsGuest(sent->ToID)) UpdateChallengerPublicData({sent->ToID}, false);  // or he would have no row
            GameAnalytics::ChallengeSent(*sent);
        }
        FriendManager::Instance()->DecrementChallengesRemaining();
        Meta::Count(Data::Statistic::Stat::FriendChallenges);
    };
    Challenges::Request(request).Match(this, remember).Match(onSuccess, onFailure).Run();
}

// ---- answering ----

ChallengeManager::Handle ChallengeManager::AcceptChallenge(const std::string& challengeID,
                                                           Answer<const AcceptChallengeResponse&> onSuccess,
                                                           FailureAnswer onFailure) {
    auto take = [this](const AcceptChallengeResponse& response) {
        if (response.ChallengeEntry) TakeAccepted(response);
        UpdatePendingRewardsAndChallenges();
    };
    return Challenges::Accept(challengeID).Match(this, take).Match(onSuccess, onFailure).Run();
}

void ChallengeManager::TakeAccepted(const AcceptChallengeResponse& response) {
    const Entry& accepted = *response.ChallengeEntry;
    if (Challenge stored = FindChallenge(accepted.ChallengeID)) {
        stored->State = accepted.State;
        GameAnalytics::ChallengeAcceptOrReject(accepted);
    }
    if (response.GhostData && !accepted.GhostIDFrom.empty())
        MetaRun::Current().UpdateGhost(accepted.GhostIDFrom, response.GhostData);
}

ChallengeManager::Handle ChallengeManager::RejectChallenge(const std::string& challengeID,
                                                           Answer<const Backend::Request::Response&> onSuccess,
                                                           FailureAnswer onFailure) {
    auto mark = [this, challengeID] {
        if (Challenge stored = FindChallenge(challengeID)) {
            stored->State = ChallengeState::Rejected;
            GameAnalytics::ChallengeAcceptOrReject(*stored);
        }
        UpdatePendingRewardsAndChallenges();
    };
    return Challenges::Reject(challengeID).Match(this, mark).Match(onSuccess, onFailure).Run();
}

ChallengeManager::Handle ChallengeManager::ClaimReward(const std::string& challengeID,
                                                       Answer<const ChallengeRewardResponse&> onSuccess,
                                                       FailureAnswer onFailure) {
    auto take = [this, challengeID](const ChallengeRewardResponse& response) {
        const Challenge& claimed = response.ChallengeEntry;
        if (claimed && _challenges.contains(claimed->ChallengeID)) _challenges[challengeID] = claimed;
        UpdatePendingRewardsAndChallenges();
    };
    return Challenges::ClaimReward(challengeID).Match(this, take).Match(onSuccess, onFailure).Run();
}
