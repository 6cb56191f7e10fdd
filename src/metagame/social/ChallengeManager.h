#pragma once
#include "backend/records/Social.h"
#include "metagame/Manager.h"

namespace Backend::Request {
struct Response;
namespace Challenge {
struct GetRandomPlayersResponse;
struct ChallengeRequestResponse;
struct AcceptChallengeResponse;
struct ChallengeRewardResponse;
}  // namespace Challenge
}  // namespace Backend::Request

// Challenges between the player and others: one sends a run, the other plays the same course against its
// ghost. What accepting and claiming pay, their callers write into the wallet.
class ChallengeManager : public Singleton<ChallengeManager>, public IManager {
public:
    using Challenge = Data::Shared<Data::Challenge::Entry>;
    using Profiles = Data::OrderedMap<std::string, Data::Shared<Data::User::Public>>;
    using Handle = std::shared_ptr<IRoutine>;
    using GetRandomPlayersResponse = Backend::Request::Challenge::GetRandomPlayersResponse;
    using ChallengeRequestResponse = Backend::Request::Challenge::ChallengeRequestResponse;
    using AcceptChallengeResponse = Backend::Request::Challenge::AcceptChallengeResponse;
    using ChallengeRewardResponse = Backend::Request::Challenge::ChallengeRewardResponse;

    Notice<> ChallengeUpdated;  // the list, or the profiles of strangers in it

    void Init() override {}
    bool IsInitialized() const override { return _isInitialized; }

    // ---- the list ----
    const Data::OrderedMap<std::string, Challenge>& GetChallenges() const { return _challenges; }
    const Profiles& GetGuestChallengerPublicData() const { return _guestChallengerPublicData; }  // of non-friends
    Challenge FindChallenge(std::string_view challengeID) const { return _challenges.ValueOr(challengeID, nullptr); }
    Challenge FindChallengeFromUser(std::string_view playerID) const;
    bool HasPendingIncomingChallenge() const { return _hasPendingIncomingChallenge; }
    bool HasPendingReward() const { return _hasPendingReward; }

    Handle UpdateChallengesFromServer();
    void UpdateChallengeFromServerResponse(const std::vector<Challenge>& entries);
    void UpdateChallenge(const Challenge& entry, bool isRewardUpdate);
    void UpdateChallengerPublicData(const std::vector<std::string>& ids, bool refresh);
    void UpdatePendingRewardsAndChallenges();

    // ---- sending the run that has just ended ----
    Handle GetRandomPlayer(Answer<const GetRandomPlayersResponse&> onSuccess, FailureAnswer onFailure);
    // Uploads its ghost first, unless that is done.
    void ChallengePlayer(const std::string& playerID, Answer<const ChallengeRequestResponse&> onSuccess,
                         FailureAnswer onFailure);
    void RequestChallenge(const std::string& playerID, Answer<const ChallengeRequestResponse&> onSuccess,
                          FailureAnswer onFailure);

    // ---- answering ----
    Handle AcceptChallenge(const std::string& challengeID, Answer<const AcceptChallengeResponse&> onSuccess,
                           FailureAnswer onFailure);
    Handle RejectChallenge(const std::string& challengeID, Answer<const Backend::Request::Response&> onSuccess,
                           FailureAnswer onFailure);
    Handle ClaimReward(const std::string& challengeID, Answer<const ChallengeRewardResponse&> onSuccess,
                       FailureAnswer onFailure);

    void OnWake() override;
    void OnFrame() override;

private:
    void ListenToOpponents();
    void SetState(const std::string& challengeID, Data::Challenge::ChallengeState state);
    void TakeAccepted(const AcceptChallengeResponse& response);

    Data::OrderedMap<std::string, Challenge> _challenges;
    Profiles _guestChallengerPublicData;
    DateTime _nextRefreshTime = NoRefresh;
    bool _hasPendingIncomingChallenge = false, _hasPendingReward = false;
    bool _isInitialized = false;
};
