#pragma once
#include "backend/records/Social.h"
#include "foundation/Singleton.h"
#include "metagame/events/LeaderboardEntry.h"

// Starts and ends runs, and knows what is being played.
class LevelManager : public Singleton<LevelManager> {
public:
    enum class PlayModes { Normal, Event, Challenge, ReplayEvent, ReplayChallenge, ReplayAnalytical };
    enum class EndGameReason { Quit, Restart, Other };

    PlayModes PlayMode = PlayModes::Normal;
    std::shared_ptr<Data::Event::EventData> CurrentEventData;      // of event runs
    std::shared_ptr<Data::Challenge::Entry> CurrentChallengeData;  // of challenge runs
    std::shared_ptr<LeaderboardEntry> ReplayInfo;                  // whose run is replayed

    Notice<> OnStartLevel;  // a level is loaded

    void EndGame(EndGameReason reason) {}

    bool IsReplayMode() const { return PlayMode >= PlayModes::ReplayEvent; }
    // The present run is one of an event with this rule.
    static bool HasMutator(Data::Event::Mutators mutator);
};
