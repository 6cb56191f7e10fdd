/*
 * Asks for events and reads leaderboards. Event calls go through Ask, while board calls build a
 * BackendRequest of their own kind. The public board functions turn a level or event id into a
 * board code, helpers add the row limit and filters, and AskBoard or AskEntries converts the reply
 * into typed rows. Limits and guest players come from GameConfigurationManager, so its
 * configuration has to be there before a level or event board is asked for.
 */
#include "backend/request/EventRequests.h"

#include "backend/user/GameConfigurationManager.h"

using Backend::Request::Response;
using namespace Backend::Request::Event;
using Backend::Request::Leaderboard::Row;

// The events arrive under "data", not under the member's name. Row has void in place of a base
// because it is part of a board reply and no Response itself.
RECORD(EventGetResponse, Response, (Events, Key("data")))
RECORD(RefillEventTicketsResponse, Response, TotalTicketAmount, RezBalance)
RECORD(LeaderboardPlayerCountResponse, Response, PlayerCount)
RECORD(Row, void, Rank, UserId, UserName, Score, LevelID, EventID, TorvekSkin, LunsaSkin, Level, Loadout, Tag)

namespace Backend::Request::Event {

RoutineOf<EventGetResponse> GetCurrentEvents() { return Ask<EventGetResponse>("Event_GetCurrentAndDone"); }
RoutineOf<RefillEventTicketsResponse> RefillEventTicketsRequest(Data::Event::EventType eventType, int price) {
    return Ask<RefillEventTicketsResponse>("Event_RefillTickets", eventType, price);
}
RoutineOf<Response> UploadGhost(const std::string& eventID, const std::string& ghostData) {
    return Ask<Response>("Event_UploadGhost", eventID, ghostData);
}
RoutineOf<LeaderboardPlayerCountResponse> LeaderboardPlayerCount(const std::string& leaderboardCode) {
    return Ask<LeaderboardPlayerCountResponse>("Event_LeaderboardPlayerCount", leaderboardCode);
}

}  // namespace Backend::Request::Event

namespace Backend::Request::Leaderboard {

namespace {

using Kind = BackendRequest::Kind;

// Other players have written the rows: one that cannot be read is left out.
std::optional<Row> ReadRow(const JsonTree& row) {
    // Only a JsonError turns into an empty result; other exceptions still reach the caller.
    try {
        return Json::FromTree<Row>(row);
    } catch (const JsonError&) {
        return {};
    }
}
// A missing list and one that is no array both give no rows. Since unreadable rows are dropped, an
// index here is no measure of rank; use the row's Rank.
std::vector<Row> ReadRows(const JsonTree* list) {
    std::vector<Row> rows;
    if (!list || !list->is_array()) return rows;
    for (const JsonTree& given : *list)
        if (std::optional<Row> row = ReadRow(given)) rows.push_back(std::move(*row));
    return rows;
}

// The kind is no Event, so Set leaves flags as true and false instead of turning them into 0 and
// 1.
BackendRequest BoardOf(const std::string& code, int entryCount, Kind kind = Kind::LeaderboardData) {
    return BackendRequest::Of(kind).Set("leaderboardShortCode", code).Set("entryCount", entryCount);
}
RoutineOf<BoardResponse> AskBoard(BackendRequest request) {
    return ToRoutine(std::move(request), [](const BackendReply& reply) {
        return BoardResponse{ReadRows(reply.Member("data")), ReadRows(reply.Member("first")),
                             ReadRows(reply.Member("last"))};
    });
}

// No list and an empty list differ: without one the request covers everybody and sends no
// friendIds, while an empty one still sets "social" and sends the empty list.
RoutineOf<BoardResponse> EventBoard(const std::string& code, const Friends& onlyFriends) {
    BackendRequest request = BoardOf(code, GameConfigurationManager::Instance()->Events.MaxLeaderboardEntries);
    request.Set("social", onlyFriends.has_value()).Set("dontErrorOnNotSocial", true);
    if (onlyFriends) request.Set("friendIds", *onlyFriends);
    return AskBoard(std::move(request));
}
RoutineOf<BoardResponse> RankAbove(const std::string& code, int64_t playerRank) {
    BackendRequest request = BoardOf(code, 1);
    // The offset counts the rows to skip. For rank 5 it is 3, which skips ranks 1 to 3 and leaves
    // rank 4. Rank 3 gives 1 and so rank 2. From rank 2 down to 1 no offset is sent and the first
    // row comes back, which for rank 1 is the player's own.
    if (playerRank >= 3) request.Set("offset", playerRank - 2);
    return AskBoard(std::move(request));
}
RoutineOf<BoardResponse> LastRank(const std::string& code) { return AskBoard(BoardOf(code, 1).Set("includeLast", 1)); }

RoutineOf<EntriesResponse> AskEntries(BackendRequest request, const std::vector<std::string>& codes) {
    request.Set("leaderboards", codes);
    // The codes are captured as a copy, because the reply comes in a later frame, when the
    // caller's vector may be gone.
    return ToRoutine(std::move(request), [codes](const BackendReply& reply) {
        EntriesResponse response;
        const JsonTree* data = reply.ScriptData();
        response.HasScriptData = data && data->is_object();
        const JsonTree* counts = data ? Json::Member(*data, "counts") : nullptr;
        for (const std::string& code : codes) {
            // Each code asked for gets a count, 0 if the reply has no counts at all. Entries gets
            // a code only if its row is present and readable, so look there to learn whether the
            // player has a standing.
            response.Counts[code] = counts ? int(Json::Integer(*counts, code)) : 0;
            const JsonTree* entry = reply.Member(code);
            if (std::optional<Row> row = entry ? ReadRow(*entry) : std::nullopt)
                response.Entries[code] = std::move(*row);
        }
        return response;
    });
}

}  // namespace

// The list is taken by value, so adding the guests leaves the caller's own list as it was.
RoutineOf<BoardResponse> GetLevelLeaderboard(const std::string& levelID, std::vector<std::string> friendIds) {
    auto configuration = GameConfigurationManager::Instance();
    const auto& guests = configuration->Leaderboard;
    if (guests.GuestLBActive)
        friendIds.insert(friendIds.end(), guests.GuestLBPlayerIDs.begin(), guests.GuestLBPlayerIDs.end());
    // One row more than the friend limit makes room for the player: a limit of 50 asks for 51
    // rows.
    return AskBoard(BoardOf(LevelBoard(levelID), configuration->Friends.MaxFriends + 1)
                        .Set("social", true)
                        .Set("friendIds", friendIds)
                        .Set("dontErrorOnNotSocial", true));
}
RoutineOf<BoardResponse> GetRaceLeaderboard(const std::string& eventID, const Friends& onlyFriends) {
    return EventBoard(RaceBoard(eventID), onlyFriends);
}
RoutineOf<BoardResponse> GetTimedLeaderboard(const std::string& eventID, const Friends& onlyFriends) {
    return EventBoard(TimedBoard(eventID), onlyFriends);
}
RoutineOf<BoardResponse> GetRaceRankAbove(int64_t playerRank, const std::string& eventID) {
    return RankAbove(RaceBoard(eventID), playerRank);
}
RoutineOf<BoardResponse> GetTimedRankAbove(int64_t playerRank, const std::string& eventID) {
    return RankAbove(TimedBoard(eventID), playerRank);
}
RoutineOf<BoardResponse> GetRaceLastRank(const std::string& eventID) { return LastRank(RaceBoard(eventID)); }
RoutineOf<BoardResponse> GetTimedLastRank(const std::string& eventID) { return LastRank(TimedBoard(eventID)); }
// Takes a finished board code, not an event id, so the caller builds it with LevelBoard, RaceBoard
// or TimedBoard.
RoutineOf<BoardResponse> GetAroundMe(const std::string& leaderboardCode, int entryCount) {
    return AskBoard(BoardOf(leaderboardCode, entryCount, Kind::LeaderboardAroundMe));
}

RoutineOf<EntriesResponse> GetPlayerLeaderboardEntries(const std::vector<std::string>& leaderboardIDs) {
    return AskEntries(BackendRequest::Of(Kind::LeaderboardEntries), leaderboardIDs);
}
RoutineOf<EntriesResponse> GetLeaderboardEntries(const std::string& playerID,
                                                 const std::vector<std::string>& leaderboardIDs) {
    return AskEntries(BackendRequest::Of(Kind::LeaderboardEntries).Set("player", playerID), leaderboardIDs);
}

}  // namespace Backend::Request::Leaderboard
