/*
 * Builds the requests that find players and manage friends, and names the reply fields of their
 * answers. All but one go through Ask as backend events; GetFacebookFriends uses a request kind of
 * its own and reads the reply itself. Accepting, rejecting and deleting answer with a bare
 * Response, so the changed lists have to be fetched with GetFriends and GetRequests.
 */
#include "backend/request/SocialRequests.h"

using Backend::Request::Response;
using namespace Backend::Request::Friend;

// Several of these replies put their content under data, whether it is one player or a list, so
// the Key is the same while the field types differ.
RECORD(FindPlayerByNameResponse, Response, (Players, Key("data")))
RECORD(FindPlayerByCodeResponse, Response, (Player, Key("data")))
RECORD(FindPublicDatasResponse, Response, (FriendsPublicData, Key("data")))
RECORD(GetRandomPlayersResponse, Response, Players)
RECORD(GetFacebookFriendsResponse, Response, Friends)
RECORD(GetFriendsResponse, Response, (UserFriends, Key("friendsData")))
RECORD(GetRequestsResponse, Response, Requests)
RECORD(RequestFriendResponse, Response, Request)

namespace Backend::Request::Friend {

RoutineOf<FindPlayerByNameResponse> FindPlayerByPlayerName(const std::string& name) {
    return Ask<FindPlayerByNameResponse>("Friend_FindFriendByName", name);
}
RoutineOf<FindPlayerByCodeResponse> FindPlayerByFriendCode(const std::string& friendCode) {
    return Ask<FindPlayerByCodeResponse>("Public_GetUserByCode", friendCode);
}
// Shares its answer type with FindPlayerByFriendCode, as both find a single player; only the event
// and the kind of identifier differ.
RoutineOf<FindPlayerByCodeResponse> FindPlayerByID(const std::string& id) {
    return Ask<FindPlayerByCodeResponse>("Public_GetUserByID", id);
}
RoutineOf<FindPublicDatasResponse> FindPublicDatas(const std::vector<std::string>& ids) {
    // MakeEvent takes text, integers and objects but no arrays, so the ids go in serialized form
    // as one value.
    return Ask<FindPublicDatasResponse>("Public_GetUsersByIDs", Json::Serialize(ids));
}
RoutineOf<GetRandomPlayersResponse> GetRandomPlayers() {
    return Ask<GetRandomPlayersResponse>("Friend_GetRandomPlayers");
}
// Since As is not used, script data is not required, and the answer's Json text stays empty: only
// As fills it.
RoutineOf<GetFacebookFriendsResponse> GetFacebookFriends() {
    // No event, so its members stand in the reply itself.
    return ToRoutine(BackendRequest::Of(BackendRequest::Kind::PlatformFriends),
                     [](const BackendReply& reply) { return Json::FromTree<GetFacebookFriendsResponse>(reply.Whole); });
}

RoutineOf<GetFriendsResponse> GetFriends() { return Ask<GetFriendsResponse>("Friend_GetFriends"); }
RoutineOf<GetRequestsResponse> GetRequests() { return Ask<GetRequestsResponse>("Friend_GetRequests"); }
// Creating takes a friend code, while the calls below that name a player take an ID. Both are
// text, so MakeEvent cannot tell one from the other.
RoutineOf<RequestFriendResponse> CreateRequest(const std::string& friendCode) {
    return Ask<RequestFriendResponse>("Friend_CreateRequestByCode", friendCode);
}
RoutineOf<Response> AcceptRequest(const std::string& friendID) {
    return Ask<Response>("Friend_AcceptRequest", friendID);
}
RoutineOf<Response> AcceptAllRequest() { return Ask<Response>("Friend_AcceptAll"); }
RoutineOf<Response> RejectRequest(const std::string& friendID) {
    return Ask<Response>("Friend_RejectRequest", friendID);
}
RoutineOf<Response> RejectAllRequest() { return Ask<Response>("Friend_RejectAll"); }
RoutineOf<Response> DeleteFriend(const std::string& friendID) { return Ask<Response>("Friend_Delete", friendID); }

}  // namespace Backend::Request::Friend
