/*
 * Declares the operations on other players in two namespaces, each operation beside its answer.
 * Friend covers finding players, the friend list and friend requests; Challenge covers finding an
 * opponent and the life of a challenge from request to reward. Some names, such as GetRequests and
 * GetRandomPlayersResponse, exist in both with different meanings, so using both namespaces at
 * once makes them ambiguous.
 */
#pragma once
#include "backend/records/Level.h"
#include "backend/records/Social.h"
#include "backend/request/Request.h"

// Other players: friends, and the challenges between them.
namespace Backend::Request::Friend {

// ---- finding players ----
struct FindPlayerByNameResponse : Response {
    std::vector<Shared<Data::User::Public>> Players;
};
RoutineOf<FindPlayerByNameResponse> FindPlayerByPlayerName(const std::string& name);

// One player, found by friend code or by ID; both searches answer with this type.
struct FindPlayerByCodeResponse : Response {
    Shared<Data::User::Public> Player;
};
RoutineOf<FindPlayerByCodeResponse> FindPlayerByFriendCode(const std::string& friendCode);
RoutineOf<FindPlayerByCodeResponse> FindPlayerByID(const std::string& id);

// The answer to a search by several IDs. To pair a result with its ID, go by the record itself, as
// nothing here promises the order of the request.
struct FindPublicDatasResponse : Response {
    std::vector<Shared<Data::User::Public>> FriendsPublicData;
};
RoutineOf<FindPublicDatasResponse> FindPublicDatas(const std::vector<std::string>& ids);

struct GetRandomPlayersResponse : Response {
    std::vector<Shared<Data::User::Public>> Players;
};
RoutineOf<GetRandomPlayersResponse> GetRandomPlayers();

// Filled straight from the whole reply and not from script data, unlike the other answers here.
struct GetFacebookFriendsResponse : Response {
    std::vector<Data::Social::FacebookGameFriend> Friends;  // those who play
};
RoutineOf<GetFacebookFriendsResponse> GetFacebookFriends();

// ---- friends and their requests ----
struct GetFriendsResponse : Response {
    // One object held by value, where the answers about requests hold Shared records.
    Data::Social::UserFriends UserFriends;
};
RoutineOf<GetFriendsResponse> GetFriends();

struct GetRequestsResponse : Response {
    std::vector<Shared<Data::Social::FriendRequest>> Requests;
};
RoutineOf<GetRequestsResponse> GetRequests();

// Carries the request just created, so a caller can show it without calling GetRequests.
struct RequestFriendResponse : Response {
    Shared<Data::Social::FriendRequest> Request;
};
RoutineOf<RequestFriendResponse> CreateRequest(const std::string& friendCode);
// Wants the friend's ID, not the friend code that CreateRequest takes.
RoutineOf<Response> AcceptRequest(const std::string& friendID);
RoutineOf<Response> AcceptAllRequest();
RoutineOf<Response> RejectRequest(const std::string& friendID);
RoutineOf<Response> RejectAllRequest();
RoutineOf<Response> DeleteFriend(const std::string& friendID);

}  // namespace Backend::Request::Friend

namespace Backend::Request::Challenge {

// A type apart from Friend::GetRandomPlayersResponse, though its field is the same; it too holds a
// list, even if the operation's name speaks of one player.
struct GetRandomPlayersResponse : Response {
    std::vector<Shared<Data::User::Public>> Players;
};
RoutineOf<GetRandomPlayersResponse> GetRandomPlayer();

struct ChallengeRequestResponse : Response {
    Shared<Data::Challenge::Entry> ChallengeEntry;
};
// The client version is filled in.
RoutineOf<ChallengeRequestResponse> Request(Data::Challenge::Request request);

// Accepting brings the entry, the rez amounts and the ghost in one answer, so no second request is
// needed for them.
struct AcceptChallengeResponse : Response {
    Shared<Data::Challenge::Entry> ChallengeEntry;
    int RezAwarded = 0, RezTotal = 0;
    Shared<Data::Level::GhostData> GhostData;  // the challenger's
};
RoutineOf<AcceptChallengeResponse> Accept(const std::string& challengeID);
RoutineOf<Response> Reject(const std::string& challengeID);

struct GetChallengeRequestResponse : Response {
    std::vector<Shared<Data::Challenge::Entry>> ChallengeEntries;
};
RoutineOf<GetChallengeRequestResponse> GetRequests();

// Carries the entry along with the amounts, so the caller can replace its own copy of the
// challenge after claiming.
struct ChallengeRewardResponse : Response {
    int RuvizazAwarded = 0, RuvizazTotal = 0;
    Shared<Data::Challenge::Entry> ChallengeEntry;
};
RoutineOf<ChallengeRewardResponse> ClaimReward(const std::string& challengeID);

}  // namespace Backend::Request::Challenge
