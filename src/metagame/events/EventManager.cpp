/*
 * Keeps the list of events from the backend, the player's and the guests' standings in them, and
 * an opponent for each event. UpdateEventsFromServer brings the list,
 * UpdateEventsFromServerResponse splits off the current events, plans the next fetch and then asks
 * for the player's standings, and OnFrame fetches again when the planned time has come. Opponents
 * are asked for separately and choose their row by whether the player has a standing, so standings
 * should be there first. Answers arrive later through callbacks, which is why the callbacks copy
 * the ids they need.
 */
#include "metagame/events/EventManager.h"

#include "backend/request/EventRequests.h"
#include "backend/user/UserManager.h"
#include "metagame/Meta.h"
#include "metagame/MetaRun.h"
#include "metagame/MetaUi.h"
#include "metagame/social/FriendManager.h"

RECORD(EventManager::MutatorEventData, void, Mutator, SpawnChances, CheckpointData)
COMPONENT(EventManager, Component, MutatorModeData, IsInitialized)

using Data::Event::EventData;
using Data::Event::EventState;
using Data::Event::Mode;
namespace Boards = Backend::Request::Leaderboard;

namespace {

// In milliseconds.
constexpr int64_t WaitWithoutEvents = 60'000;
constexpr int64_t WaitAfterEventEnd = 5000;  // so that the backend has begun the next one

const std::vector<std::string>& GuestIDs() { return Meta::Config().Leaderboard.GuestLBPlayerIDs; }
void LogMissingScores() { Log::Error("Error getting scores."); }

// Of a player's own entries, a number that is missing counts as 0.
LeaderboardEntry EntryOfStanding(Boards::Row row) {
    // The row is a copy, so filling the gaps doesn't touch the response. FromRow gives nothing
    // only without rank or score, and both are set here, which makes the dereference below valid.
    row.Rank = row.Rank.value_or(0);
    row.Score = row.Score.value_or(0);
    return *LeaderboardEntry::FromRow(row);
}

EventManager::EventPlayerInfo StandingOf(const LeaderboardEntry& entry) {
    // TotalPlayer is not part of a row and stays 0, not known, until someone fills it in.
    return {.Name = entry.Username,
            .BackendPlayerID = entry.UserId,
            .Score = entry.Score,
            .Rank = entry.Rank,
            .TorvekSkin = entry.TorvekSkin,
            .LunsaSkin = entry.LunsaSkin,
            .Loadout = entry.Loadout,
            .Level = entry.Level,
            .Tag = entry.Tag};
}

std::vector<std::string> BoardsOf(const std::vector<EventManager::Event>& events) {
    std::vector<std::string> boards;
    for (const auto& event : events) boards.push_back(EventManager::GetEventLeaderboardID(event->GUID, event->Mode));
    return boards;
}

Boards::Friends FriendsFilter(bool friendsOnly) {
    // No value means no limit to friends; an empty list of friends is still a value and so still a
    // filter.
    return friendsOnly ? Boards::Friends(FriendManager::Instance()->FriendIDs()) : std::nullopt;
}

// The row above the player's, or the last one while he has none.
RoutineOf<Boards::BoardResponse> AskForOpponent(const EventData& event, const EventManager::EventPlayerInfo* own) {
    if (event.Mode == Mode::Race)
        return own ? Boards::GetRaceRankAbove(own->Rank, event.GUID) : Boards::GetRaceLastRank(event.GUID);
    if (event.Mode == Mode::Timed)
        return own ? Boards::GetTimedRankAbove(own->Rank, event.GUID) : Boards::GetTimedLastRank(event.GUID);
    // Returned as a routine that fails, so the caller's onFailure is reached by the same path as
    // for a failed request.
    return Routine::Failure<Boards::BoardResponse>(
        {FailureCodes::LevelLeaderboard_FailedToFindEntry, "This event has no leaderboard."});
}

}  // namespace

void EventManager::OnWake() {
    Singleton::OnWake();
    BackendClient::Current().OnNewHighScore.Add(this, &EventManager::OnNewHighScore);
}

// Counts all guests as done, so nobody waits for guest standings before they have been asked for.
void EventManager::Init() { _eventPlayerInfosReadyCount = int(GuestIDs().size()); }

void EventManager::OnFrame() {
    // Waits for the end of a run, so the events don't change under the player while he is in one.
    if (_nextEventUpdate >= TimeHelper::ServerTimeUpdated() || MetaRun::Current().InPlay()) return;
    if (MetaUi::Current().IsMainMenuVisible() && UserManager::BackendIsAvailable()) UpdateEventsFromServer();
}

bool EventManager::IsFeatureActive() const {
    return UserManager::BackendIsAuthenticated() && Meta::Config().Events.IsActive;
}

// ---- events ----

std::shared_ptr<IRoutine> EventManager::UpdateEventsFromServer() {
    // Stops OnFrame from sending a request every frame while this one is out; ScheduleRefresh sets
    // the next time when the answer comes.
    _nextEventUpdate = NoRefresh;
    auto take = [this](const Backend::Request::Event::EventGetResponse& response) {
        UpdateEventsFromServerResponse(response.Events);
    };
    return Backend::Request::Event::GetCurrentEvents().Run(this, take, [] { Log::Error("Error getting events."); });
}

void EventManager::UpdateEventsFromServerResponse(std::vector<Event> events) {
    // Opponents were chosen for the old standings, so they have to be asked for again.
    _eventOpponents.clear();
    // _events keeps those that are over as well, for FindEvent, GetPreviousEvent and the player's
    // standings. Entries are dereferenced without a check from here on, so none may be null.
    _currentEvents = _events = Meta::Present(std::move(events));
    std::erase_if(_currentEvents, [](const Event& event) { return event->State != EventState::Current; });
    // Lists and refresh time are settled before EventsUpdated, so its listeners see the new state.
    ScheduleRefresh();
    if (!_events.empty()) {
        EventsUpdated();
        if (Meta::Player().Level >= Meta::Config().Events.UnlockLevels.Daily1) UpdateUserEventScores();
    }
    // Also set for an empty list: it means that an answer has come, not that there are events. On
    // the first answer, listeners of EventsUpdated still find it false.
    _isInitialized = true;
}

void EventManager::ScheduleRefresh() {
    const int64_t now = Meta::ServerNow();
    // With no events there is no end to wait for, so the backend is asked again a minute later.
    if (_events.empty()) _nextEventUpdate = TimeHelper::FromMilliseconds(double(now + WaitWithoutEvents));
    for (const Event& event : _currentEvents) {
        // An event that has already expired counts as ending now: at 500,000 with an ExpireDate of
        // 400,000 the refresh comes at 505,000, not in the past.
        const int64_t end = std::max(event->ExpireDate, now);
        // The fetch left NoRefresh here, so the minimum yields the earliest end among the current
        // events.
        _nextEventUpdate = std::min(_nextEventUpdate, TimeHelper::FromMilliseconds(double(end + WaitAfterEventEnd)));
    }
}

EventManager::Event EventManager::FindEvent(std::string_view eventID) const {
    // Searches all events of the last answer, even while the feature is inactive, unlike
    // GetCurrentEvents.
    return Find(_events, [=](const Event& event) { return event->GUID == eventID; });
}

EventManager::Event EventManager::GetPreviousEvent(Data::Event::EventType type) const {
    return Find(_events, [=](const Event& event) {
        // Takes the first match in the backend's order, so that order decides when several events
        // of the type are over.
        return event->Type == type && (event->State == EventState::Done || event->State == EventState::Rewarding);
    });
}

std::string EventManager::GetMutatorsName(const EventData& event) {
    std::string names;
    for (Data::Event::Mutators mutator : event.Mutators) {
        // The separator goes before each name but the first, so a single mutator stands alone and
        // an event without any gives an empty text.
        if (!names.empty()) names += " - ";
        names += Meta::Translate("Mutator_" + NameOf(mutator));
    }
    return names;
}

// ---- standings ----

std::string EventManager::GetEventLeaderboardID(const std::string& eventID, Mode mode) {
    if (mode == Mode::Race) return Backend::RaceBoard(eventID);
    // Survival events have no board and get an empty name.
    return mode == Mode::Timed ? Backend::TimedBoard(eventID) : "";
}

void EventManager::UpdateUserEventScores() {
    auto take = [this](const Boards::EntriesResponse& response) {
        // Such an answer leaves the standings known so far in place.
        if (!response.HasScriptData) return;
        // Removes standings of events that the answer no longer mentions.
        _eventPlayerInfos.clear();
        // The count is kept by board while the standing is kept by event, hence both keys; a
        // missing count becomes 0, not known.
        for (const auto& [board, row] : response.Entries)
            UpdateEventPlayerInfo(row.EventID, EntryOfStanding(row), response.Counts.ValueOr(board, 0));
    };
    // Also of those that are over: what is fetched of their boards may end above him.
    const std::vector<std::string> boards = BoardsOf(IsFeatureActive() ? _events : _emptyList);
    Boards::GetPlayerLeaderboardEntries(boards).Run(this, take, LogMissingScores);
}

void EventManager::UpdateEventPlayerInfo(const std::string& eventID, const LeaderboardEntry& entry,
                                         int64_t entryCount) {
    // The whole standing is replaced, so nothing from an earlier fetch survives in it.
    EventPlayerInfo& own = _eventPlayerInfos[eventID] = StandingOf(entry);
    // The player's own data wins over what the board's row says, so his present name shows even if
    // the row holds another.
    own.Name = Meta::Player().DisplayName;
    own.BackendPlayerID = Meta::PlayerID();
    own.TotalPlayer = entryCount;
    own.Tag = 0;
}

// With no guests configured this is 0 >= 0, thus ready at once.
bool EventManager::IsGuestEventInfoReady() const { return _eventPlayerInfosReadyCount >= int(GuestIDs().size()); }

void EventManager::UpdateGuestEventScores() {
    if (!Meta::Config().Leaderboard.GuestLBActive) {
        // Nothing will be fetched, so whoever waits for readiness must not be kept waiting.
        _eventPlayerInfosReadyCount = int(GuestIDs().size());
        return;
    }
    // Reset before the first request starts, since each one that ends adds to it.
    _eventPlayerInfosReadyCount = 0;
    for (const std::string& guest : GuestIDs()) {
        auto take = [this, guest](const Boards::EntriesResponse& response) {
            // Cleared by the configured id but filled by the row's UserId in UpdateEventGuestInfo;
            // the two must agree for old standings to go away.
            _guestPlayerInfos[guest].clear();
            for (const auto& [board, row] : response.Entries) UpdateEventGuestInfo(row.EventID, EntryOfStanding(row));
        };
        Boards::GetLeaderboardEntries(guest, BoardsOf(GetCurrentEvents()))
            .Match(this, take, LogMissingScores)
            .Do(this, [this] { ++_eventPlayerInfosReadyCount; })
            .Run();
    }
}

void EventManager::UpdateEventGuestInfo(const std::string& eventID, const LeaderboardEntry& entry) {
    _guestPlayerInfos[entry.UserId][eventID] = StandingOf(entry);
}

std::string EventManager::GetRankString(int64_t rank) {
    // Rank 0 stands for no entry. Ranks 1 to 3 have translated names, and 4 becomes "#4".
    if (rank <= 0) return "----";
    if (rank == 1) return Meta::Translate("UIEventRewards_First");
    if (rank == 2) return Meta::Translate("UIEventRewards_Second");
    if (rank == 3) return Meta::Translate("UIEventRewards_Third");
    return "#" + std::to_string(rank);
}

void EventManager::RequestLeaderboard(const EventData& event, bool friendsOnly, Answer<const Rows&> onSuccess,
                                      FailureAnswer onFailure) {
    using enum Data::Event::Mode;
    switch (event.Mode) {
        case Timed: return RequestTimedLeaderboard(event, friendsOnly, onSuccess, onFailure);
        case Race: return RequestRaceLeaderboard(event, friendsOnly, onSuccess, onFailure);
        // There is nothing to ask the backend, so the failure is reported before this method
        // returns.
        case Survival: return onFailure({FailureCodes::LevelLeaderboard_FailedToFindEntry, {}});
    }
}

void EventManager::RequestTimedLeaderboard(const EventData& event, bool friendsOnly, Answer<const Rows&> onSuccess,
                                           FailureAnswer onFailure) {
    RequestBoard(Boards::GetTimedLeaderboard(event.GUID, FriendsFilter(friendsOnly)), onSuccess, onFailure);
}

void EventManager::RequestRaceLeaderboard(const EventData& event, bool friendsOnly, Answer<const Rows&> onSuccess,
                                          FailureAnswer onFailure) {
    RequestBoard(Boards::GetRaceLeaderboard(event.GUID, FriendsFilter(friendsOnly)), onSuccess, onFailure);
}

void EventManager::RequestBoard(const RoutineOf<Boards::BoardResponse>& board, Answer<const Rows&> onSuccess,
                                FailureAnswer onFailure) {
    // Started alongside the board and not waited for: onSuccess may run before the guests are
    // there, which IsGuestEventInfoReady tells.
    UpdateGuestEventScores();
    board.Match([onSuccess](const Boards::BoardResponse& response) { onSuccess(response.Data); }, onFailure).Run();
}

// ---- opponents and their ghosts ----

void EventManager::GetLeaderboardOpponent(const EventData& event, Answer<> onSuccess, FailureAnswer onFailure) {
    const EventPlayerInfo* own = _eventPlayerInfos.Find(event.GUID);
    // Only whether there is a standing is captured, not the pointer, because the standings may be
    // cleared before the answer comes. The id is copied for the same reason, as the event is a
    // reference.
    auto choose = [this, eventID = event.GUID, isRanked = own != nullptr](const Boards::BoardResponse& response) {
        const Rows& rows = isRanked ? response.Data : response.Last;
        // No row is not a failure: no new opponent is stored, and onSuccess is still called.
        if (rows.empty()) return;
        if (auto opponent = LeaderboardEntry::FromRow(rows.front()))
            _eventOpponents[eventID] = std::make_shared<LeaderboardEntry>(std::move(*opponent));
    };
    // The first Match stores the opponent before the second tells the caller, so onSuccess can
    // already use GetEventOpponent.
    AskForOpponent(event, own).Match(this, choose).Match(onSuccess, onFailure).Run();
}

std::shared_ptr<LeaderboardEntry> EventManager::GetEventOpponent(std::string_view eventID) const {
    // The shared pointer keeps the entry alive for its holder even after a new list of events has
    // cleared the map.
    return _eventOpponents.ValueOr(eventID, nullptr);
}

void EventManager::LoadEventOpponentGhost(const std::string& eventID, int clientVersion, Answer<> onLoaded,
                                          FailureAnswer onFailure) {
    auto opponent = GetEventOpponent(eventID);
    // Having nobody to run against is normal, so the caller goes on as if the loading were done.
    if (!opponent) return onLoaded();
    LoadEventGhost(eventID, opponent->UserId, clientVersion, std::move(onLoaded), std::move(onFailure), false);
}

void EventManager::LoadEventGhost(const std::string& eventID, const std::string& userID, int clientVersion,
                                  Answer<> onLoaded, FailureAnswer onFailure, bool onMainVazi) {
    MetaRun::Current().LoadGhost(Backend::EventGhost(eventID, userID), clientVersion, onMainVazi, std::move(onLoaded),
                                 std::move(onFailure));
}

void EventManager::OnNewHighScore(const std::string& board, const JsonTree& row, int64_t) {
    // Ghosts are uploaded for event boards only; scores on the level boards end here.
    if (board == Backend::LevelBoards) return;
    // Taken at once, while the last recording is still that of the run which made the score.
    std::string recording = MetaRun::Current().LastRecording();
    if (recording.empty()) return;
    Backend::Request::Event::UploadGhost(Json::Text(row, "eventID"), recording)
        .Match(nullptr, [] { Meta::ShowMessage("UIEvent_ErrorUploadingGhost"); })
        .Run();
}
