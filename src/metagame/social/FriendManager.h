/*
 * Keeps the friends, their public profiles and the requests as members, so the inline getters
 * answer from memory. Operations that return a Handle or take onSuccess and onFailure report later
 * through these, while the two methods ending in Response are handed the records directly. Friends
 * and requests are two halves with a flag each, and the notices tell listeners which half to read
 * again.
 */
#pragma once
#include "backend/records/Social.h"
#include "metagame/Manager.h"

namespace Backend::Request {
// The callbacks below take these responses by reference, so declarations are enough here. A caller
// whose callback reads a field must include the full definition.
struct Response;
namespace Friend {
struct FindPlayerByNameResponse;
struct FindPlayerByCodeResponse;
struct RequestFriendResponse;
}  // namespace Friend
}  // namespace Backend::Request

// The player's friends, the requests between him and others, and finding more of them. Other players chose
// their names: escape them where they are shown.
class FriendManager : public Singleton<FriendManager>, public IManager {
public:
    using Profile = Data::Shared<Data::User::Public>;
    using FriendRequest = Data::Shared<Data::Social::FriendRequest>;
    using Handle = std::shared_ptr<IRoutine>;
    using Response = Backend::Request::Response;
    using FindPlayerByNameResponse = Backend::Request::Friend::FindPlayerByNameResponse;
    using FindPlayerByCodeResponse = Backend::Request::Friend::FindPlayerByCodeResponse;
    using RequestFriendResponse = Backend::Request::Friend::RequestFriendResponse;

    struct FacebookFriendPublicData {
        Data::Social::FacebookGameFriend FacebookData;
        Profile PublicData;  // none where the backend has none
    };
    using FacebookFriends = Data::OrderedMap<std::string, FacebookFriendPublicData>;

    Notice<> FriendsUpdated;  // their profiles, or the challenges left for today
    Notice<> RequestsUpdated;
    Notice<> RequestsReceived;  // there is a new one, not listed yet

    // Loads nothing. Both flags start false, so a new manager still reports itself as not
    // initialized after this call.
    void Init() override {}
    bool IsInitialized() const override { return _friendsInitialized && _requestsInitialized; }

    // ---- friends ----
    const Data::OrderedMap<std::string, Data::Shared<Data::Social::Friend>>& Friends() const { return _friends; }
    std::vector<std::string> FriendIDs() const;
    Profile GetPublicData(std::string_view playerID) const;  // an empty one where none is known
    int MaxFriends() const;
    // A list longer than the limit counts as full too: with a limit of 50, both 50 and 52 friends
    // give true. The cast keeps the comparison signed.
    bool HasMaxFriend() const { return int(_friends.size()) >= MaxFriends(); }
    // Since it can fall below zero, test for <= 0 rather than == 0 to see whether none are left.
    int ChallengesRemaining() const;  // today; may be negative
    void DecrementChallengesRemaining();

    Handle UpdateFriendsFromServer();
    void UpdateFriendsFromServerResponse(const Data::Social::UserFriends& friends);
    Handle UpdateFriendsPublicData();
    Handle DeleteFriend(const std::string& playerID, Answer<const Response&> onSuccess, FailureAnswer onFailure);

    // ---- requests ----
    const std::vector<FriendRequest>& Requests() const { return _requests; }
    // Returned by value, unlike Requests(), so the caller can loop over the result while the
    // manager's own list changes.
    std::vector<FriendRequest> IncomingRequests() const;
    std::vector<FriendRequest> OutgoingRequests() const;
    // A reference to the member, as with Friends() and Requests(): copy it before a loop whose
    // body may change the list.
    const std::vector<std::string>& OutgoingRequestIDs() const { return _outgoingRequestIDs; }  // whom he has asked
    bool HasAsked(std::string_view playerID) const;
    // Reads a flag of its own, not the size of _requests, so the two may differ, as when a new
    // request is not listed yet.
    bool HasPendingRequests() const { return _hasPendingRequests; }

    Handle RefreshRequests();
    void RefreshRequestsResponse(std::vector<FriendRequest> requests);
    // Takes the friend code, whereas accepting, rejecting and deleting take the player's ID. Both
    // are plain strings, so the compiler does not notice a mix-up.
    Handle SendFriendRequest(const std::string& friendCode, Answer<const RequestFriendResponse&> onSuccess,
                             FailureAnswer onFailure);
    Handle AcceptFriendRequest(const std::string& playerID, Answer<const Response&> onSuccess, FailureAnswer onFailure);
    Handle RejectFriendRequest(const std::string& playerID, Answer<const Response&> onSuccess, FailureAnswer onFailure);
    Handle AcceptAllFriendRequest(Answer<const Response&> onSuccess, FailureAnswer onFailure);
    Handle RejectAllFriendRequest(Answer<const Response&> onSuccess, FailureAnswer onFailure);

    // ---- finding players ----
    Handle FindPlayerByPlayerName(const std::string& name, Answer<const FindPlayerByNameResponse&> onSuccess,
                                  FailureAnswer onFailure);
    Handle FindPlayerByFriendCode(const std::string& friendCode, Answer<const FindPlayerByCodeResponse&> onSuccess,
                                  FailureAnswer onFailure);
    Handle FindPlayerByID(const std::string& playerID, Answer<const FindPlayerByCodeResponse&> onSuccess,
                          FailureAnswer onFailure);
    // This and the next return no Handle, unlike the finders above: the callbacks are all the
    // caller gets.
    void GetRandomPlayers(Answer<const std::vector<Profile>&> onSuccess, FailureAnswer onFailure);
    void GetFacebookFriendPlayers(Answer<const FacebookFriends&> onSuccess, FailureAnswer onFailure);  // not his yet

    void OnWake() override;

private:
    void ForgetRequestOf(const std::string& playerID);
    void ForgetAllRequests();
    void OnRequestAccepted();
    void OnRequestReceived();

    Data::OrderedMap<std::string, Data::Shared<Data::Social::Friend>> _friends;
    // Held apart from _friends, so an entry there does not ensure a profile here.
    Data::OrderedMap<std::string, Profile> _friendPublicData;
    std::vector<FriendRequest> _requests;
    // Stored beside _requests rather than worked out from it by the getter, so whatever changes
    // the requests must keep both in step.
    std::vector<std::string> _outgoingRequestIDs;
    bool _friendsInitialized = false, _requestsInitialized = false;
    bool _hasPendingRequests = false;
    // Means something only together with _dayOfChallenges: 3 sent on day 20000 say nothing about
    // day 20001.
    int _challengesSent = 0;
    int64_t _dayOfChallenges = 0;  // on which they were sent, since 1970
};
