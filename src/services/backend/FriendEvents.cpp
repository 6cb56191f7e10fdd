/*
 * Keeps friendships, requests and public profiles in the database. A friendship is two rows, one
 * for each direction, so a query needs to look at column `a` only; a request is one row from maker
 * to addressee that goes away when it is answered. The handlers check for obstacles and then call
 * the functions outside the unnamed namespace, which write the rows and tell the other player.
 * Those take ids instead of a loaded player, so they also work for somebody who has sent no event
 * himself.
 */
#include <algorithm>

#include "engine/data/Digest.h"
#include "engine/data/TextFormat.h"
#include "services/backend/Events.h"
#include "services/backend/SeededPlayers.h"
#include "services/backend/Social.h"

using Data::Social::FriendRequest;
using Data::User::Public;

namespace host {

namespace {

constexpr int MostFound = 20, MostSuggested = 10;
constexpr size_t MostProfiles = 200;

// Counts one direction only, which is complete because each friendship has a row from either side.
// COUNT yields a row even for a player without friends, so the result can be used untested.
int FriendCount(World& world, const std::string& player) {
    return int(world.Database.First("SELECT COUNT(*) FROM friend WHERE a = ?", player)->Integer(0));
}

// Looks in one direction only; to learn of any request between two players, ask twice with the ids
// exchanged.
bool HasRequest(World& world, const std::string& maker, const std::string& addressee) {
    return world.Database.First("SELECT 1 FROM friend_request WHERE maker = ? AND addressee = ?", maker, addressee)
        .has_value();
}

void RemoveRequest(World& world, const std::string& maker, const std::string& addressee) {
    world.Database.Run("DELETE FROM friend_request WHERE maker = ? AND addressee = ?", maker, addressee);
}

std::vector<Public> ReadProfiles(const std::vector<Store::Row>& rows) {
    std::vector<Public> profiles;
    for (const Store::Row& row : rows) profiles.push_back(ReadProfile(row));
    return profiles;
}

// The code is put into capitals before it is compared, so it is found in whatever case it was
// typed. Empty when nobody has it.
std::optional<Public> ProfileByCode(const Player& me, const Given& given) {
    auto row = me.Database().First("SELECT * FROM profile WHERE friend_code = upper(?)", given.Text("friendCode"));
    if (!row) return {};
    return ReadProfile(*row);
}

// ---- friends ----

Answer GetFriends(Player& me, const Given&) { return Answer().With("friendsData", FriendsOf(me)); }

// The other may have ended it already.
Answer Delete(Player& me, const Given& given) {
    // Both directions go in one statement. If one stayed, that side would still see the friend in
    // its list and in its count.
    me.Database().Run("DELETE FROM friend WHERE (a = ?1 AND b = ?2) OR (a = ?2 AND b = ?1)", me.Id,
                      given.Text("friendID"));
    return {};
}

// ---- requests ----

Answer GetRequests(Player& me, const Given&) { return Answer().With("requests", FriendRequestsOf(me)); }

// Shared by both ways of naming a player. The profile comes first because an unknown player has no
// id to test; the obstacles are then looked up before a row is written.
Answer CreateRequest(Player& me, const std::optional<Public>& other) {
    if (!other) return FailureCodes::Friend_UserDoesNotExist;
    const std::string& id = other->BackendPlayerID;
    if (id == me.Id) return FailureCodes::Friend_CannotFriendSelf;
    if (auto obstacle = ObstacleToRequest(me.Home(), me.Id, id)) return *obstacle;
    // A player who comes with the game has nobody to answer for him, so a moment some seconds
    // ahead is drawn and stored with the request. For everybody else it is 0.
    int64_t answerAt = IsSeeded(me.Home(), id) ? me.Now() + me.Draws().Next(5, 31) * Second : 0;
    return Answer().With("request",
                         FriendRequest{AddFriendRequest(me.Home(), me.Id, id, answerAt), id, me.Id, *other, me.Now()});
}

Answer CreateRequestByCode(Player& me, const Given& given) { return CreateRequest(me, ProfileByCode(me, given)); }
Answer CreateRequestByID(Player& me, const Given& given) {
    return CreateRequest(me, ProfileOf(me.Home(), given.Text("friendID")));
}

// The accepting player is loaded already, so his objectives advance on `me`. Those of the maker
// advance in AcceptFriendRequest, on a record of his own.
void Accept(Player& me, const std::string& maker) {
    AcceptFriendRequest(me.Home(), maker, me.Id);
    me.Advance(Data::ObjectiveType::AddFriend);
    me.Advance(Data::ObjectiveType::AcceptInvitation);
}

Answer AcceptRequest(Player& me, const Given& given) {
    std::string maker = given.Text("friendID");
    if (!HasRequest(me.Home(), maker, me.Id)) return FailureCodes::Friend_RequestDoesNotExist;
    // Tested again although the request was tested when it was made: either side may have filled
    // his list since. A refusal here leaves the request in place, so it can be accepted once there
    // is room.
    if (auto obstacle = ObstacleToFriendship(me.Home(), me.Id, maker)) return *obstacle;
    Accept(me, maker);
    return {};
}

Answer RejectRequest(Player& me, const Given& given) {
    std::string maker = given.Text("friendID");
    if (!HasRequest(me.Home(), maker, me.Id)) return FailureCodes::Friend_RequestDoesNotExist;
    RejectFriendRequest(me.Home(), maker, me.Id);
    return {};
}

// Reads all ids before anything is done with them, since accepting and rejecting delete rows of
// the same table. The oldest comes first, which decides who gets in when room is short.
std::vector<std::string> MakersOfRequests(const Player& me) {
    std::vector<std::string> makers;
    for (const Store::Row& row :
         me.Database().Select("SELECT maker FROM friend_request WHERE addressee = ? ORDER BY date", me.Id))
        makers.push_back(row.Text(0));
    return makers;
}

Answer AcceptAll(Player& me, const Given&) {
    std::vector<std::string> makers = MakersOfRequests(me);
    int accepted = 0;
    // The obstacle is looked up anew for each maker because each acceptance uses up a place. With
    // room for two and five requests from makers who have room themselves, the two oldest become
    // friends and three requests stay.
    for (const std::string& maker : makers)
        if (!ObstacleToFriendship(me.Home(), me.Id, maker)) Accept(me, maker), ++accepted;
    // Fails only when there were requests and none could be accepted. An empty list is a success,
    // and so is a part of them.
    if (!makers.empty() && accepted == 0) return FailureCodes::Friend_FailedToAccept;
    return {};
}

Answer RejectAll(Player& me, const Given&) {
    for (const std::string& maker : MakersOfRequests(me)) RejectFriendRequest(me.Home(), maker, me.Id);
    return {};
}

// ---- finding players ----

Answer FindByName(Player& me, const Given& given) {
    std::string part = engine::LowerCase(given.Text("name"), "en");
    // An empty text is contained in each name, so it would list players at random instead of
    // finding one.
    if (part.empty()) return Answer().With("data", std::vector<Public>());
    // `instr` takes the text literally, where LIKE would read a typed % or _ as a wildcard. The
    // text was put into lower case above to match `search_name`.
    return Answer().With(
        "data", ReadProfiles(me.Database().Select(
                    "SELECT * FROM profile WHERE instr(search_name, ?) > 0 AND id <> ? ORDER BY search_name LIMIT ?",
                    part, me.Id, MostFound)));
}

// Suggests players with whom there is no tie yet: not himself, no friends, and no one with an open
// request in either direction. The query bounds the candidates to 200 by id, and the drawing
// happens among those.
Answer GetRandomPlayers(Player& me, const Given&) {
    std::vector<Public> others = ReadProfiles(me.Database().Select(R"(SELECT * FROM profile WHERE id <> ?1
        AND id NOT IN (SELECT b FROM friend WHERE a = ?1) AND id NOT IN (SELECT maker FROM friend_request WHERE addressee = ?1)
        AND id NOT IN (SELECT addressee FROM friend_request WHERE maker = ?1) ORDER BY id LIMIT 200)",
                                                                   me.Id));
    std::vector<Public> players;
    // A drawn player is taken out of the candidates, so none is suggested twice. With only four
    // candidates the loop ends after four.
    while (!others.empty() && players.size() < size_t(MostSuggested)) {
        auto next = others.begin() + me.Draws().Next(int(others.size()));
        players.push_back(std::move(*next));
        others.erase(next);
    }
    return Answer().With("players", players);
}

Answer GetUser(const std::optional<Public>& user) {
    if (!user) return FailureCodes::Friend_UserDoesNotExist;
    return Answer().With("data", *user);
}
Answer GetUserByCode(Player& me, const Given& given) { return GetUser(ProfileByCode(me, given)); }
Answer GetUserByID(Player& me, const Given& given) {
    return GetUser(ProfileOf(me.Home(), given.Text("backendPlayerID")));
}

Answer GetUsersByIDs(Player& me, const Given& given) {
    // The ids arrive as one text that holds a JSON array, so the length limit for
    // `backendPlayerIDs` applies to all of them together.
    auto ids = engine::Json::Deserialize<std::vector<std::string>>(given.Text("backendPlayerIDs"));
    std::vector<Public> users;
    // Ids without a profile are left out but still use up a place of the limit. The answer can be
    // shorter than the question, so it must be matched by id and not by position.
    for (size_t i = 0; i < std::min(ids.size(), MostProfiles); ++i)
        if (auto user = ProfileOf(me.Home(), ids[i])) users.push_back(*user);
    return Answer().With("data", users);
}

}  // namespace

// Reads columns 0 to 10 by position from a `SELECT *`, so the order of columns in the table
// `profile` and the order of fields in `Public` have to change together.
Public ReadProfile(const Store::Row& row) {
    return {row.Text(0),         row.Text(1),         row.Text(2),         row.Text(3),
            int(row.Integer(4)), int(row.Integer(5)), int(row.Integer(6)), int(row.Integer(7)),
            row.Integer(8),      int(row.Integer(9)), int(row.Integer(10))};
}

std::optional<Public> ProfileOf(World& world, const std::string& player) {
    auto row = world.Database.First("SELECT * FROM profile WHERE id = ?", player);
    if (!row) return {};
    return ReadProfile(*row);
}

Data::Social::UserFriends FriendsOf(const Player& player) {
    Data::Social::UserFriends friends{player.Id, player.Notes.ChallengesToday, player.Notes.LastChallengeDay};
    // The name comes from the table `player` through the join, so a friend without a row there
    // does not appear.
    for (const Store::Row& row : player.Database().Select(
             "SELECT b, name, since FROM friend JOIN player ON id = b WHERE a = ? ORDER BY since", player.Id))
        friends.Friends[row.Text(0)] =
            std::make_shared<Data::Social::Friend>(Data::Social::Friend{row.Text(0), row.Text(1), row.Integer(2)});
    return friends;
}

// Holds requests in both directions, those he made and those made to him, oldest first.
std::vector<FriendRequest> FriendRequestsOf(const Player& player) {
    std::vector<FriendRequest> requests;
    for (const Store::Row& row : player.Database().Select(
             "SELECT id, maker, addressee, date FROM friend_request WHERE maker = ?1 OR addressee = ?1 ORDER BY date",
             player.Id)) {
        // The profile shown is that of the other side: the addressee if the player made the
        // request, otherwise the maker. If that profile is gone, an empty one takes its place and
        // the request stays in the list.
        const std::string& other = row.Text(1) == player.Id ? row.Text(2) : row.Text(1);
        requests.push_back({row.Text(0), row.Text(2), row.Text(1), ProfileOf(player.Home(), other).value_or(Public()),
                            row.Integer(3)});
    }
    return requests;
}

bool AreFriends(World& world, const std::string& a, const std::string& b) {
    return world.Database.First("SELECT 1 FROM friend WHERE a = ? AND b = ?", a, b).has_value();
}

// The first obstacle found is the one told, so a full list of the player himself is reported
// before that of the other. With a limit of 50, the fiftieth friend still gets in and the next
// does not.
std::optional<FailureCodes> ObstacleToFriendship(World& world, const std::string& player, const std::string& other) {
    if (AreFriends(world, player, other)) return FailureCodes::Friend_AlreadyHasFriend;
    int most = world.Config().Friends.MaxFriends;
    if (FriendCount(world, player) >= most) return FailureCodes::Friend_MaxFriendReached;
    if (FriendCount(world, other) >= most) return FailureCodes::Friend_OtherUserMaxFriendReached;
    return {};
}

// A request in either direction is an obstacle, so two players cannot have crossing requests. The
// limits on friends apply already when asking.
std::optional<FailureCodes> ObstacleToRequest(World& world, const std::string& player, const std::string& other) {
    if (HasRequest(world, player, other) || HasRequest(world, other, player))
        return FailureCodes::Friend_AlreadyHasRequest;
    return ObstacleToFriendship(world, player, other);
}

// Writes without a check, so the caller has to ask ObstacleToRequest first.
std::string AddFriendRequest(World& world, const std::string& maker, const std::string& addressee, int64_t answerAt) {
    std::string id = engine::NewIdentifier();
    world.Database.Run("INSERT INTO friend_request VALUES (?, ?, ?, ?, ?)", id, maker, addressee, world.Now(),
                       answerAt);
    world.Tell(addressee, "Friend_CreateRequest");
    return id;
}

// Expects that the caller has ruled out obstacles. Both rows of the friendship get the same date.
void AcceptFriendRequest(World& world, const std::string& maker, const std::string& addressee) {
    RemoveRequest(world, maker, addressee);
    world.Database.Run("INSERT INTO friend VALUES (?1, ?2, ?3), (?2, ?1, ?3)", maker, addressee, world.Now());
    // The maker is loaded, advanced and saved on the spot, so a caller must not hold the same
    // player in memory: his copy would lack this advance. If he cannot be loaded, the friendship
    // stands all the same.
    if (std::optional<Player> player = Player::Load(world, maker)) {
        player->Advance(Data::ObjectiveType::AddFriend);
        player->Save();
    }
    world.Tell(maker, "Friend_AcceptRequest");
}

void RejectFriendRequest(World& world, const std::string& maker, const std::string& addressee) {
    RemoveRequest(world, maker, addressee);
    world.Tell(maker, "Friend_RejectRequest");
}

const Feature FriendEvents = {
    [](const Data::GameConfiguration& config) { return config.Friends.IsActive; },
    {
        {"Friend_GetFriends", FailureCodes::Friend_FailedToGet, GetFriends},
        {"Friend_GetRequests", FailureCodes::Friend_FailedToGet, GetRequests},
        {"Friend_CreateRequestByCode", FailureCodes::Friend_FailedToRequest, CreateRequestByCode},
        {"Friend_CreateRequestByID", FailureCodes::Friend_FailedToRequest, CreateRequestByID},
        {"Friend_AcceptRequest", FailureCodes::Friend_FailedToAccept, AcceptRequest},
        {"Friend_RejectRequest", FailureCodes::Friend_FailedToReject, RejectRequest},
        {"Friend_AcceptAll", FailureCodes::Friend_FailedToAccept, AcceptAll},
        {"Friend_RejectAll", FailureCodes::Friend_FailedToReject, RejectAll},
        {"Friend_Delete", FailureCodes::Friend_FailedToGet, Delete},
        {"Friend_FindFriendByName", FailureCodes::Friend_FailedToGet, FindByName},
        {"Friend_GetRandomPlayers", FailureCodes::Friend_FailedToGet, GetRandomPlayers},
    }};

// Without a switch of its own, so profiles can still be looked up while friends are turned off.
const Feature ProfileEvents = {
    nullptr,
    {
        {"Public_GetUserByCode", FailureCodes::Server_FailedToGetUserPublicData, GetUserByCode},
        {"Public_GetUserByID", FailureCodes::Server_FailedToGetUserPublicData, GetUserByID},
        {"Public_GetUsersByIDs", FailureCodes::Server_FailedToGetUserPublicData, GetUsersByIDs},
    }};

}  // namespace host
