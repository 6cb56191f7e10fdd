#include "metagame/social/FriendManager.h"

#include "backend/request/Messages.h"
#include "backend/request/SocialRequests.h"
#include "metagame/Meta.h"

COMPONENT(FriendManager, Component, IsInitialized, ChallengesRemaining)

namespace People = Backend::Request::Friend;

namespace {
int64_t Today() { return (TimeHelper::ServerTimeUpdated() - TimeHelper::Epoch) / DateTime::TicksPerDay; }
}  // namespace

void FriendManager::OnWake() {
    Singleton::OnWake();
    Backend::OnMessage("Friend_AcceptRequest", this, &FriendManager::OnRequestAccepted);
    Backend::OnMessage("Friend_CreateRequest", this, &FriendManager::OnRequestReceived);
}

void FriendManager::OnRequestAccepted() {
    RefreshRequests();
    UpdateFriendsFromServer();
}

void FriendManager::OnRequestReceived() {
    RequestsReceived();
    _hasPendingRequests = true;
}

// ---- friends ----

std::vector<std::string> FriendManager::FriendIDs() const {
    std::vector<std::string> ids;
    for (const auto& [id, person] : _friends) ids.push_back(id);
    return ids;
}

FriendManager::Profile FriendManager::GetPublicData(std::string_view playerID) const {
    const Profile* known = _friendPublicData.Find(playerID);
    return known ? *known : std::make_shared<Data::User::Public>();
}

int FriendManager::MaxFriends() const { return Meta::Config().Friends.MaxFriends; }

int FriendManager::ChallengesRemaining() const {
    if (!_friendsInitialized) return 0;
    return Meta::Config().Challenges.MaxChallengeSentPerDay - (_dayOfChallenges == Today() ? _challengesSent : 0);
}

void FriendManager::DecrementChallengesRemaining() {
    if (std::exchange(_dayOfChallenges, Today()) != Today()) _challengesSent = 0;
    if (ChallengesRemaining() > 0) ++_challengesSent;
    FriendsUpdated();
}

FriendManager::Handle FriendManager::UpdateFriendsFromServer() {
    auto take = [this](const People::GetFriendsResponse& reply) { UpdateFriendsFromServerResponse(reply.UserFriends); };
    return People::GetFriends().Run(this, take, [] { Log::Error("Error getting friends."); });
}

void FriendManager::UpdateFriendsFromServerResponse(const Data::Social::UserFriends& friends) {
    _friends = friends.Friends;
    _challengesSent = friends.ChallengeSentToday;
    _dayOfChallenges = friends.LastChallengeDay;
    if (!_friends.empty()) UpdateFriendsPublicData();
    _friendsInitialized = true;
}

FriendManager::Handle FriendManager::UpdateFriendsPublicData() {
    auto take = [this](const People::FindPublicDatasResponse& response) {
        _friendPublicData.clear();
        for (const Profile& profile : Meta::Present(response.FriendsPublicData))
            _friendPublicData[profile->BackendPlayerID] = profile;
        FriendsUpdated();
    };
    auto log = [] { Log::Error("Error getting friends public data."); };
    return People::FindPublicDatas(FriendIDs()).Run(this, take, log);
}

FriendManager::Handle FriendManager::DeleteFriend(const std::string& playerID, Answer<const Response&> onSuccess,
                                                  FailureAnswer onFailure) {
    auto forget = [this, playerID] { _friends.erase(playerID); };
    return People::DeleteFriend(playerID).Match(this, forget).Match(onSuccess, onFailure).Run();
}

// ---- requests: each goes to its BackendPlayerID and comes from its FriendID ----

std::vector<FriendManager::FriendRequest> FriendManager::IncomingRequests() const {
    std::vector<FriendRequest> requests = _requests;
    std::erase_if(requests, [](const FriendRequest& request) { return request->BackendPlayerID != Meta::PlayerID(); });
    return requests;
}

std::vector<FriendManager::FriendRequest> FriendManager::OutgoingRequests() const {
    std::vector<FriendRequest> requests = _requests;
    std::erase_if(requests, [](const FriendRequest& request) { return request->FriendID != Meta::PlayerID(); });
    return requests;
}

bool FriendManager::HasAsked(std::string_view playerID) const {
    return std::ranges::find(_outgoingRequestIDs, playerID) != _outgoingRequestIDs.end();
}

FriendManager::Handle FriendManager::RefreshRequests() {
    auto take = [this](const People::GetRequestsResponse& response) { RefreshRequestsResponse(response.Requests); };
    return People::GetRequests().Run(this, take, [] { Log::Error("Error getting requests."); });
}

void FriendManager::RefreshRequestsResponse(std::vector<FriendRequest> requests) {
    _requests = Meta::Present(std::move(requests));
    _outgoingRequestIDs.clear();
    for (const FriendRequest& request : OutgoingRequests()) _outgoingRequestIDs.push_back(request->BackendPlayerID);
    RequestsUpdated();
    _requestsInitialized = true;
    _hasPendingRequests = !IncomingRequests().empty();
}

FriendManager::Handle FriendManager::SendFriendRequest(const std::string& friendCode,
                                                       Answer<const RequestFriendResponse&> onSuccess,
                                                       FailureAnswer onFailure) {
    auto remember = [this](const RequestFriendResponse& response) {
        if (!response.Request) return;
        _requests.push_back(response.Request);
        _outgoingRequestIDs.push_back(response.Request->BackendPlayerID);
    };
    return People::CreateRequest(friendCode).Match(this, remember).Match(onSuccess, onFailure).Run();
}

FriendManager::Handle FriendManager::AcceptFriendRequest(const std::string& playerID, Answer<const Response&> onSuccess,
                                                         FailureAnswer onFailure) {
    auto forget = [this, playerID] { ForgetRequestOf(playerID); };
    return People::AcceptRequest(playerID).Match(this, forget).Match(onSuccess, onFailure).Run();
}

FriendManager::Handle FriendManager::RejectFriendRequest(const std::string& playerID, Answer<const Response&> onSuccess,
                                                         FailureAnswer onFailure) {
    auto forget = [this, playerID] { ForgetRequestOf(playerID); };
    return People::RejectRequest(playerID).Match(this, forget).Match(onSuccess, onFailure).Run();
}

FriendManager::Handle FriendManager::AcceptAllFriendRequest(Answer<const Response&> onSuccess,
                                                            FailureAnswer onFailure) {
    return People::AcceptAllRequest().Match(this, [this] { ForgetAllRequests(); }).Match(onSuccess, onFailure).Run();
}

FriendManager::Handle FriendManager::RejectAllFriendRequest(Answer<const Response&> onSuccess,
                                                            FailureAnswer onFailure) {
    return People::RejectAllRequest().Match(this, [this] { ForgetAllRequests(); }).Match(onSuccess, onFailure).Run();
}

void FriendManager::ForgetRequestOf(const std::string& playerID) {
    auto request = std::ranges::find(_requests, playerID, &Data::Social::FriendRequest::FriendID);
    if (request != _requests.end()) _requests.erase(request);
    _hasPendingRequests = !IncomingRequests().empty();
}

void FriendManager::ForgetAllRequests() {
    _requests.clear();
    _hasPendingRequests = false;
}

// ---- finding players ----

FriendManager::Handle FriendManager::FindPlayerByPlayerName(const std::string& name,
                                                            Answer<const FindPlayerByNameResponse&> onSuccess,
                                                            FailureAnswer onFailure) {
    return People::FindPlayerByPlayerName(name).Match(onSuccess, onFailure).Run();
}

FriendManager::Handle FriendManager::FindPlayerByFriendCode(const std::string& friendCode,
                                                            Answer<const FindPlayerByCodeResponse&> onSuccess,
                                                            FailureAnswer onFailure) {
    return People::FindPlayerByFriendCode(friendCode).Match(onSuccess, onFailure).Run();
}

FriendManager::Handle FriendManager::FindPlayerByID(const std::string& playerID,
                                                    Answer<const FindPlayerByCodeResponse&> onSuccess,
                                                    FailureAnswer onFailure) {
    return People::FindPlayerByID(playerID).Match(onSuccess, onFailure).Run();
}

void FriendManager::GetRandomPlayers(Answer<const std::vector<Profile>&> onSuccess, FailureAnswer onFailure) {
    auto answer = [onSuccess](const People::GetRandomPlayersResponse& response) { onSuccess(response.Players); };
    People::GetRandomPlayers().Match(answer, onFailure).Run();
}

void FriendManager::GetFacebookFriendPlayers(Answer<const FacebookFriends&> onSuccess, FailureAnswer onFailure) {
    auto askForProfiles = [=, this](const People::GetFacebookFriendsResponse& response) {
        FacebookFriends players;
        for (const Data::Social::FacebookGameFriend& player : response.Friends)
            if (!_friends.contains(player.BackendPlayerID)) players[player.BackendPlayerID] = {player};
        std::vector<std::string> ids;
        for (const auto& [id, player] : players) ids.push_back(id);

        auto answer = [players, onSuccess](const People::FindPublicDatasResponse& found) mutable {
            for (const Profile& profile : Meta::Present(found.FriendsPublicData))
                if (auto* player = players.Find(profile->BackendPlayerID)) player->PublicData = profile;
            onSuccess(players);
        };
        People::FindPublicDatas(ids).Match(answer, onFailure).Run();
    };
    People::GetFacebookFriends().Run(this, askForProfiles, onFailure);
}
