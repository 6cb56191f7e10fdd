/*
 * Turns the backend's rows into a sorted board. Rows that can be read become entries; for an
 * event, AddStandings then adds missing guests and the player, and may write his row back to
 * EventManager. Sorting comes last, so that added entries find their place among the others.
 */
#include "screens/social/events/BoardEntries.h"

#include "backend/request/EventRequests.h"
#include "metagame/Meta.h"

namespace {

using Entries = std::vector<LeaderboardEntry>;

LeaderboardEntry EntryOf(const EventManager::EventPlayerInfo& info, const std::string& name, const std::string& id) {
    return {.Username = name,
            .UserId = id,
            .Rank = info.Rank,
            .Score = info.Score,
            .TorvekSkin = info.TorvekSkin,
            .LunsaSkin = info.LunsaSkin,
            .Level = info.Level,
            .Tag = info.Tag,
            .Loadout = info.Loadout};
}

// The pointer leads into the vector and becomes invalid once entries are added that make it grow.
const LeaderboardEntry* FindEntry(const Entries& entries, const std::string& playerID) {
    const auto found = std::ranges::find(entries, playerID, &LeaderboardEntry::UserId);
    return found == entries.end() ? nullptr : &*found;
}

// Answers with the worst rank among those who were missing.
int64_t AddGuests(Entries& entries, const std::string& eventID) {
    int64_t worstRank = 0;
    for (const auto& [guest, standings] : EventManager::Instance()->EventGuestInfos()) {
        const EventManager::EventPlayerInfo* info = standings.Find(eventID);
        // A guest who already has a row is neither added twice nor counted in the worst rank.
        if (!info || FindEntry(entries, info->BackendPlayerID)) continue;
        entries.push_back(EntryOf(*info, info->Name, info->BackendPlayerID));
        worstRank = std::max(worstRank, info->Rank);
    }
    return worstRank;
}

void AddStandings(Entries& entries, int64_t rowCount, const std::string& eventID, bool isFriendLeaderboard) {
    EventManager& events = *EventManager::Instance();
    // The guests' ranks help to estimate how many players there are: 50 rows and a missing guest
    // at rank 120 give 120. The guests must be added before the player's entry is looked up, since
    // adding can move the entries.
    const int64_t playerCount = std::max(rowCount, AddGuests(entries, eventID));
    const EventManager::EventPlayerInfo* stored = events.EventPlayerInfos().Find(eventID);
    const LeaderboardEntry* own = FindEntry(entries, Meta::PlayerID());
    if (!own && stored) {
        entries.push_back(EntryOf(*stored, Meta::Player().DisplayName, Meta::PlayerID()));
        entries.back().Level = Meta::Player().Level;  // the results of an event tell none
    }
    // own is set when the player came with the rows, not when he was added from the stored
    // standing just above, so stored data is not written back as if it were new. The total passed
    // on is at least the stored one.
    if (own && !isFriendLeaderboard)
        events.UpdateEventPlayerInfo(eventID, *own, std::max(playerCount, stored ? stored->TotalPlayer : 0));
}

}  // namespace

Entries CompleteBoard(const EventManager::Rows& rows, const Data::Event::EventData* event, bool isFriendLeaderboard) {
    Entries entries;
    for (const auto& row : rows)
        if (std::optional<LeaderboardEntry> entry = LeaderboardEntry::FromRow(row)) entries.push_back(*entry);
    if (event) AddStandings(entries, int64_t(rows.size()), event->GUID, isFriendLeaderboard);

    // A rank below 1 means no place and sorts behind all real ranks. The stable sort keeps entries
    // of equal rank in the order in which they were added.
    auto place = [](const LeaderboardEntry& entry) { return entry.Rank < 1 ? INT64_MAX : entry.Rank; };
    std::ranges::stable_sort(entries, {}, place);
    return entries;
}
