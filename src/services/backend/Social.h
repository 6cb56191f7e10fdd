#pragma once
#include "backend/records/Social.h"
#include "foundation/FailureCodes.h"
#include "services/backend/Player.h"

namespace host {

// ---- what players see of each other ----
Data::User::Public ReadProfile(const Store::Row& row);  // of SELECT * FROM profile
std::optional<Data::User::Public> ProfileOf(World& world, const std::string& player);

// ---- friends ----
Data::Social::UserFriends FriendsOf(const Player& player);
std::vector<Data::Social::FriendRequest> FriendRequestsOf(const Player& player);  // received and sent
bool AreFriends(World& world, const std::string& a, const std::string& b);
// Why the player cannot become the other's friend now, and why he cannot ask for it.
std::optional<FailureCodes> ObstacleToFriendship(World& world, const std::string& player, const std::string& other);
std::optional<FailureCodes> ObstacleToRequest(World& world, const std::string& player, const std::string& other);
// Each tells the other side. `answerAt`: when a player who comes with the game says yes; answers with the request's id.
std::string AddFriendRequest(World& world, const std::string& maker, const std::string& addressee,
                             int64_t answerAt = 0);
void AcceptFriendRequest(World& world, const std::string& maker, const std::string& addressee);
void RejectFriendRequest(World& world, const std::string& maker, const std::string& addressee);

// ---- challenges ----
std::vector<Data::Challenge::Entry> ChallengesOf(const Player& player);
std::optional<Data::Challenge::Entry> FindChallenge(World& world, const std::string& id);
// `moveAt`: when a player who comes with the game goes on with it.
void SaveChallenge(World& world, const Data::Challenge::Entry& challenge, int64_t moveAt = 0);
// The addressee has played; tells the maker. None when it was not open.
std::optional<Data::Challenge::Entry> FinishChallenge(World& world, const std::string& id, double distance);

constexpr int64_t TimeToAnswer = Day;  // and to play
constexpr int64_t PauseAfterChallenge = 12 * Hour;

}  // namespace host
