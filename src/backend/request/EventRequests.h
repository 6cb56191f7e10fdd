#pragma once
#include "backend/records/Social.h"
#include "backend/request/Request.h"

// Daily and weekly events, and the boards of events and levels.
namespace Backend::Request::Event {

struct EventGetResponse : Response {
    std::vector<Shared<Data::Event::EventData>> Events;
};
RoutineOf<EventGetResponse> GetCurrentEvents();

struct RefillEventTicketsResponse : Response {
    int TotalTicketAmount = 0;
    int RezBalance = 0;
};
RoutineOf<RefillEventTicketsResponse> RefillEventTicketsRequest(Data::Event::EventType eventType, int price);

RoutineOf<Response> UploadGhost(const std::string& eventID, const std::string& ghostData);

struct LeaderboardPlayerCountResponse : Response {
    int PlayerCount = 0;
};
RoutineOf<LeaderboardPlayerCountResponse> LeaderboardPlayerCount(const std::string& leaderboardCode);

}  // namespace Backend::Request::Event

namespace Backend::Request::Leaderboard {

// A row of a board. Which numbers it has depends on who wrote it.
struct Row {
    std::optional<int64_t> Rank;  // 1 is the best
    std::string UserId, UserName;
    std::optional<int64_t> Score;  // as stored
    std::string LevelID, EventID;  // the board's one of the two
    std::optional<int64_t> TorvekSkin, LunsaSkin;
    std::optional<int64_t> Level;
    std::string Loadout;  // a list of equipment as JSON text
    std::optional<int64_t> Tag;
};

struct BoardResponse {
    std::vector<Row> Data;         // the rows asked for
    std::vector<Row> First, Last;  // the top and the bottom, where asked for
};
// By level, only friends and himself: the ids of the friends come from the caller.
RoutineOf<BoardResponse> GetLevelLeaderboard(const std::string& levelID, std::vector<std::string> friendIds);
// Everybody, or with `onlyFriends` those and himself.
using Friends = std::optional<std::vector<std::string>>;
RoutineOf<BoardResponse> GetRaceLeaderboard(const std::string& eventID, const Friends& onlyFriends = {});
RoutineOf<BoardResponse> GetTimedLeaderboard(const std::string& eventID, const Friends& onlyFriends = {});
// In `Data`: the row just above the player's, or the first.
RoutineOf<BoardResponse> GetRaceRankAbove(int64_t playerRank, const std::string& eventID);
RoutineOf<BoardResponse> GetTimedRankAbove(int64_t playerRank, const std::string& eventID);
// In `Last`.
RoutineOf<BoardResponse> GetRaceLastRank(const std::string& eventID);
RoutineOf<BoardResponse> GetTimedLastRank(const std::string& eventID);
// In `Data`: the player's neighbours on any board.
RoutineOf<BoardResponse> GetAroundMe(const std::string& leaderboardCode, int entryCount);

// Where one player stands on several boards.
struct EntriesResponse {
    OrderedMap<std::string, Row> Entries;  // by board code, where he has one
    OrderedMap<std::string, int> Counts;   // how many rows each of the boards has
    bool HasScriptData = false;
};
RoutineOf<EntriesResponse> GetPlayerLeaderboardEntries(const std::vector<std::string>& leaderboardIDs);
RoutineOf<EntriesResponse> GetLeaderboardEntries(const std::string& playerID,
                                                 const std::vector<std::string>& leaderboardIDs);

}  // namespace Backend::Request::Leaderboard
