#pragma once
#include "foundation/Failure.h"
#include "foundation/IManager.h"
#include "foundation/Singleton.h"
#include "level/run/LevelData.h"
#include "metagame/events/LeaderboardEntry.h"
#include "platform/Answer.h"

namespace Backend::Request::AdBoost {
struct AdBoostSessionResultResponse;
}
namespace Backend::Request::Leaderboard {
struct BoardResponse;
}
namespace Backend::Request::Level {
struct BeginResponse;
struct EndResponse;
}  // namespace Backend::Request::Level
class IRoutine;
class Level;
class PatternLoader;

class ILevelManagerListener {
public:
    virtual ~ILevelManagerListener() = default;
    virtual void LevelsUpdated() = 0;  // the backend's list has replaced the local one
};

// Keeps the list of levels, starts and ends every run, and reports both to the backend.
class LevelManager : public Singleton<LevelManager>, public IManager {
public:
    enum class PlayModes { Normal, Event, Challenge, ReplayEvent, ReplayChallenge, ReplayAnalytical };
    enum class FinishReasons { Quit, Restart, Other };  // Other: the mode was over
    using FailureAnswer = Answer<const Failure&>;

    Ref<Level> CurrentLevel;
    Notice<> OnStartLevel;  // a level stands; InPlay follows

    bool InPlay = false;
    bool IsGameLoading = false;  // a start is under way; screens refuse a second one
    // Of the present run, or the last.
    PlayModes PlayMode = PlayModes::Normal;
    std::shared_ptr<LevelData> CurrentLevelData;               // its own copy
    std::shared_ptr<Data::Event::EventData> CurrentEventData;  // until the menu is back, as the next
    std::shared_ptr<Data::Challenge::Entry> CurrentChallengeData;
    std::shared_ptr<LeaderboardEntry> ReplayInfo;  // whose run is replayed
    Data::Equipment::EquipmentLoadout CurrentLoadout;
    ThemeManager::ThemeType CurrentTheme{};

    const std::string& CurrentLevelGUID() const { return _currentLevelGUID; }
    bool IsBetweenRuns() const { return !InPlay && _sessionID.empty(); }  // and the last one is settled
    bool IsReplayMode() const { return PlayMode >= PlayModes::ReplayEvent; }
    bool HasOpponent() const { return PlayMode == PlayModes::Event || PlayMode == PlayModes::Challenge; }
    // The present run is one of an event with this rule.
    static bool HasMutator(Data::Event::Mutators mutator);

    // ---- the list of levels, in LevelManager.cpp ----
    void Init() override;
    bool IsInitialized() const override { return _levelsLoaded && _patternsLoaded; }
    const LevelList& AllLevels();
    std::shared_ptr<LevelData> FindLevel(std::string_view id);  // or none
    std::string TitleOf(std::string_view id);                   // for the player; empty for one that is not listed
    void RegisterListener(ILevelManagerListener* listener);     // a component
    void UnregisterListener(ILevelManagerListener* listener);
    void UpdateLevelsFromServerResponse(LevelList levels);
    void UpdateLevelsFromServerResponse(const JsonTree& levels);  // as a reply has them
    std::shared_ptr<IRoutine> UpdateLevelsFromServer();
    static std::shared_ptr<PatternData> LoadPatternDataFromResources(const std::string& path);

    // ---- starting, in RunStart.cpp ----
    void StartGame(const std::string& levelGUID);
    void StartTutorial(const std::string& level);  // empty: the first
    void TryStartEvent(const std::string& eventGUID);
    bool StartChallenge(const std::string& challengeGUID);  // false: unknown, or for a newer client
    void StartEventReplay(const Data::Event::EventData& eventData, const LeaderboardEntry& replayInfo);
    void StartAnalyticalReplay(const std::string& ghostID);
    void RestartGame();  // at once, unknown to the backend
    // The same for a level that need not be listed. Its theme's patterns must be loaded.
    bool TryOut(std::shared_ptr<LevelData> level);
    void OnGhostLoadFail(const Failure& failure);

    // ---- ending, in RunEnd.cpp ----
    void EndGame(FinishReasons reason);  // the level stays, behind the results
    void TutorialLevelRestart();
    void ReturnToMainMenu();
    void ApplyAdBoostSessionResult(Answer<const Backend::Request::AdBoost::AdBoostSessionResultResponse&> onSuccess,
                                   FailureAnswer onFailure);
    bool IsAnalyticalGhostEnabled() const;

    // ---- best runs ----
    void UpdateBestScores(const LevelData& levelData, float score, float distance);
    static std::string GetLeaderboardName(const LevelData& levelData);
    static int64_t GetLeaderboardDistance(float distance);  // in hundredths of what is shown
    void RequestLevelLeaderboard(const LevelData& levelData,
                                 Answer<const Backend::Request::Leaderboard::BoardResponse&> onLevelSuccess,
                                 FailureAnswer onFailure);

    void OnWake() override;
    void OnFrame() override;

private:
    struct EndedRun;

    void UpdateDatabases();
    void LoadLevels();
    void LoadLevelsDatabase();
    void LoadDefaultLevelsDatabase();

    void StartGame();
    void StartEvent(bool loadGhost);
    void StartEventReplay();
    void SetPlayMode(PlayModes mode);
    Task LoadLevelRoutine();
    Task StartReplayRoutine();
    void StartReplay();
    bool PrepareLoading();
    Task LoadLevelPatterns();
    void OnLevelBegun(const Backend::Request::Level::BeginResponse& reply);
    void OnLevelRefused(const Failure& failure);
    bool LoadLevel();
    bool ChooseLevelData();
    void TrySetMutatorsToLevelData();
    bool BuildLevel();
    void StartGhostsAndMusic();
    Task PlayMusicOfRun(std::string name);
    PatternLoader& GetPatternsByVersion(int version) const;
    int PatternVersion() const;

    std::shared_ptr<EndedRun> SnapshotOfRun(FinishReasons reason) const;
    static Task EndGameRoutine(std::shared_ptr<EndedRun> run);
    void OnLevelEnded(const EndedRun& run, const Backend::Request::Level::EndResponse& reply);
    void CloseSession(const std::string& sessionID);
    void ResetWorld();

    LevelList _levelDatabase;  // empty until it is loaded
    std::vector<Ref<ILevelManagerListener>> _listeners;
    bool _levelsLoaded = false, _patternsLoaded = false;

    std::string _currentLevelGUID, _currentEventGUID, _currentChallengeGUID;
    std::string _sessionID;  // while a run is open on the backend
    int _analyticalGhostSeed = 0;
};
