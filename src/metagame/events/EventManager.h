#pragma once
#include "backend/records/LevelCourse.h"
#include "backend/records/Social.h"
#include "foundation/Routine.h"
#include "metagame/Manager.h"
#include "metagame/events/LeaderboardEntry.h"

namespace Backend::Request::Leaderboard {
struct BoardResponse;
}

// Knows the daily and weekly events, where the player stands in them and whom he runs against.
class EventManager : public Singleton<EventManager>, public IManager {
public:
    using Event = Data::Shared<Data::Event::EventData>;
    using Rows = std::vector<Backend::Request::Leaderboard::Row>;

    // One player's standing on the board of one event.
    struct EventPlayerInfo {
        std::string Name;
        std::string BackendPlayerID;
        double Score = 0;         // as it is shown
        int64_t Rank = 0;         // 0: no entry
        int64_t TotalPlayer = 0;  // on the board; 0: not known
        int TorvekSkin = 0, LunsaSkin = 0;
        std::vector<Data::Equipment::EquipmentData> Loadout;
        int Level = 0;
        int Tag = 0;
    };
    using Standings = Data::OrderedMap<std::string, EventPlayerInfo>;  // by event

    // What a mutator puts in the place of a level's own.
    struct MutatorEventData {
        Data::Event::Mutators Mutator{};
        std::vector<LevelPatternDifficultySpawnChance> SpawnChances;
        ::CheckpointData CheckpointData;
    };
    std::vector<MutatorEventData> MutatorModeData;  // of several that match, the last counts

    Notice<> EventsUpdated;

    void Init() override;
    bool IsInitialized() const override { return _isInitialized; }
    bool IsFeatureActive() const;

    // ---- events ----
    std::shared_ptr<IRoutine> UpdateEventsFromServer();
    void UpdateEventsFromServerResponse(std::vector<Event> events);
    const std::vector<Event>& GetCurrentEvents() const { return IsFeatureActive() ? _currentEvents : _emptyList; }
    Event FindEvent(std::string_view eventID) const;
    Event GetPreviousEvent(Data::Event::EventType type) const;
    static std::string GetMutatorsName(const Data::Event::EventData& event);

    // ---- standings ----
    Standings& EventPlayerInfos() { return _eventPlayerInfos; }
    const Data::OrderedMap<std::string, Standings>& EventGuestInfos() const { return _guestPlayerInfos; }  // by guest
    bool IsGuestEventInfoReady() const;
    void UpdateUserEventScores();
    void UpdateGuestEventScores();
    void UpdateEventPlayerInfo(const std::string& eventID, const LeaderboardEntry& entry, int64_t entryCount);
    void UpdateEventGuestInfo(const std::string& eventID, const LeaderboardEntry& entry);
    static std::string GetEventLeaderboardID(const std::string& eventID, Data::Event::Mode mode);
    static std::string GetRankString(int64_t rank);
    // Of whichever kind the event has; a survival event has none, which is a failure.
    void RequestLeaderboard(const Data::Event::EventData& event, bool friendsOnly, Answer<const Rows&> onSuccess,
                            FailureAnswer onFailure);
    void RequestTimedLeaderboard(const Data::Event::EventData& event, bool friendsOnly, Answer<const Rows&> onSuccess,
                                 FailureAnswer onFailure);
    void RequestRaceLeaderboard(const Data::Event::EventData& event, bool friendsOnly, Answer<const Rows&> onSuccess,
                                FailureAnswer onFailure);

    // ---- opponents and their ghosts ----
    // The one ranked just above the player, or the last.
    void GetLeaderboardOpponent(const Data::Event::EventData& event, Answer<> onSuccess, FailureAnswer onFailure);
    std::shared_ptr<LeaderboardEntry> GetEventOpponent(std::string_view eventID) const;
    void LoadEventOpponentGhost(const std::string& eventID, int clientVersion, Answer<> onLoaded,
                                FailureAnswer onFailure);
    void LoadEventGhost(const std::string& eventID, const std::string& userID, int clientVersion, Answer<> onLoaded,
                        FailureAnswer onFailure, bool onMainVazi);

    void OnWake() override;
    void OnFrame() override;

private:
    void ScheduleRefresh();
    void RequestBoard(const RoutineOf<Backend::Request::Leaderboard::BoardResponse>& board,
                      Answer<const Rows&> onSuccess, FailureAnswer onFailure);
    void OnNewHighScore(const std::string& board, const JsonTree& row, int64_t globalRank);

    std::vector<Event> _events, _currentEvents;
    const std::vector<Event> _emptyList;
    Data::OrderedMap<std::string, Standings> _guestPlayerInfos;
    Data::OrderedMap<std::string, std::shared_ptr<LeaderboardEntry>> _eventOpponents;
    Standings _eventPlayerInfos;
    int _eventPlayerInfosReadyCount = 0;  // guests whose request has ended, well or not
    DateTime _nextEventUpdate = NoRefresh;
    bool _isInitialized = false;
};
