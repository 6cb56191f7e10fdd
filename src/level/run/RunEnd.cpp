// From the last moment of a run to the backend's reply and the menu.
#include "backend/request/EventRequests.h"
#include "backend/request/LevelRequests.h"
#include "backend/request/RewardRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/FailurePopup.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "foundation/PoolManager.h"
#include "level/patterns/WorldContent.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "metagame/Meta.h"
#include "metagame/events/EventManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "metagame/progress/PlayerStatsManager.h"
#include "metagame/social/ChallengeManager.h"
#include "metagame/social/FriendManager.h"
#include "platform/Analytics.h"
#include "simulation/ghosts/GhostManager.h"
#include "simulation/powerups/PowerupManager.h"
#include "simulation/run/GameCamera.h"
#include "simulation/run/GameModeManager.h"
#include "simulation/run/RunUi.h"
#include "simulation/run/TimeScaleManager.h"

using Backend::Request::Level::EndResponse;
using Backend::Request::Level::PlayedRun;

// All that the reply needs of its run: by the time it comes, the next one may have begun.
struct LevelManager::EndedRun {
    // Closes a run: the recording stops, the run is frozen in a snapshot and reported, and the
    // backend's reply goes into wallet, result, missions and scores. EndGame takes the snapshot,
    // EndGameRoutine sends it once the user is authenticated, and OnLevelEnded works from it
    // rather than from the manager's current fields. _sessionID links these steps: without one,
    // EndGame reports nothing. A tutorial restart takes the same snapshot but skips the backend,
    // and ReturnToMainMenu clears what the run left behind.
    std::string SessionID;
    FinishReasons Reason{};
    PlayModes PlayMode{};
    std::shared_ptr<LevelData> Level;
    std::shared_ptr<const Data::Event::EventData> Event;  // none: a run of no event
    // Shared with the mode, not copied: what CompleteResult writes is seen by others who hold it,
    // and it outlives the mode.
    std::shared_ptr<GameResult> Result;
    Ref<BaseMode> Mode;  // gone once the level is cleared
    std::shared_ptr<const GameAnalytics::RunFacts> Facts;
    // Noted at the end of the run, since the mode that knows it may be gone when the reply comes.
    bool HasSucceeded = false;
    int Seed = 0;
    GhostManager::Recording AnalyticalGhost;  // none: it is not wanted

    void TellAnalytics(float xpEarned) const {
        GameAnalytics::LevelPlayed(Facts.get(), GameAnalytics::Finish(Reason), HasSucceeded, xpEarned);
    }
    void UploadAnalyticalGhost() const {
        GhostManager& ghosts = *GhostManager::Instance();
        // The upload below is not handed the recording. If a later run has recorded since, the
        // last one is no longer this run's, and nothing is sent.
        if (!AnalyticalGhost || AnalyticalGhost != ghosts.GetLastRecording()) return;
        ghosts.UploadAnalyticalGhost(Level->GUID, Seed, float(GameResult::DistanceFormula(Result->Distance)));
    }
};

namespace {
// Copies the values as they are at the call. It is used for the request and again after the reply,
// when the result already holds the backend's figures.
PlayedRun AsPlayed(const GameResult& result) {
    PlayedRun played{result.LootBoxCollected, result.Distance, result.GameTime, result.CheckpointPerformances};
    for (const auto& [stat, value] : result.Stats) played.Stats[Data::Statistic::Stat(stat)] = value;
    return played;
}

void TakeWallet(const EndResponse& reply) {
    using enum CurrencyUpdateReason;
    Currencies::UpdateCurrency(CurrencyType::Ruvizaz, reply.NewRuvizazTotal, LevelPlayed);
    Currencies::UpdateCurrency(CurrencyType::DailyTicket, reply.DailyTicket, LevelNotPlayed);
    Currencies::UpdateCurrency(CurrencyType::WeeklyTicket, reply.WeeklyTicket, LevelNotPlayed);
}

// The backend's figures replace those counted on the device, so this has to run before anything
// that shows, stores or reports the result.
void CompleteResult(GameResult& result, const EndResponse& reply, ThemeManager::ThemeType theme) {
    result.RuvizazCollected = reply.RuvizazAwarded;
    result.Score = float(reply.Score);
    result.Distance = reply.Distance;
    result.IsBest = reply.BestDistance;
    result.XpEarned = float(reply.XpEarned);
    result.IsAdBoostAllowed = reply.OfferAd && theme != ThemeManager::ThemeType::Tutorial;
    result.AdExtraRuvizaz = reply.AdExtraRuvizaz;
    // A chest was collected but the reply brings none home, which is taken to mean that there was
    // no place for it.
    result.IsShelfFull = !result.LootBoxCollected.empty() && reply.NewLootBoxes.empty();
    result.ChallengeData = reply.ChallengeData;
    // Counted before the user's stats are updated, so that this run is included in them.
    result.IncrementStat(Data::Statistic::Stat::GameCompleted, 1);
    result.UpdateUserStats();
}
}  // namespace

void LevelManager::EndGame(FinishReasons reason) {
    GhostManager& ghosts = *GhostManager::Instance();
    // Stopped first, because the snapshot below asks for the last recording.
    ghosts.StopRecording();
    // Makes a second call harmless: InPlay is then already false, so the result is not ended twice
    // and no second report goes out.
    bool wasInPlay = std::exchange(InPlay, false);
    GameResult* result = GameModeManager::CurrentResult();
    if (wasInPlay && result) result->GameEnded();
    RunUi::Current().HideEventBanner();
    if (IsReplayMode()) ghosts.StopReplayOnMainVazi(true);
    if (HasOpponent()) ghosts.StopGhost();
    // The task runs on UserManager, because ResetWorld stops the tasks of this manager and would
    // cut off the report when the player goes back to the menu.
    if (wasInPlay && result && !_sessionID.empty())
        UserManager::Instance()->StartTask(EndGameRoutine(SnapshotOfRun(reason)));
}

std::shared_ptr<LevelManager::EndedRun> LevelManager::SnapshotOfRun(FinishReasons reason) const {
    // Must not be null. Both callers check beforehand, one through the current result and the
    // other through the mode.
    BaseMode* mode = GameModeManager::ModeOfRun();
    // The event is taken only in event mode, so event data still set in another mode does not make
    // this an event run. The ghost stays null when it is not wanted, which later skips its upload.
    return std::make_shared<EndedRun>(EndedRun{
        .SessionID = _sessionID,
        .Reason = reason,
        .PlayMode = PlayMode,
        .Level = CurrentLevelData,
        .Event = PlayMode == PlayModes::Event ? CurrentEventData : nullptr,
        .Result = mode->Result,
        .Mode = mode,
        .Facts = GameAnalytics::NoteRun(mode),
        .HasSucceeded = mode->HasSucceeded(),
        .Seed = mode->Seed,
        .AnalyticalGhost = IsAnalyticalGhostEnabled() ? GhostManager::Instance()->GetLastRecording() : nullptr,
    });
}

// ---- closing it on the backend ----

// It belongs to the account: who has been signed out comes back by loading the game anew, and the run waits for him.
Task LevelManager::EndGameRoutine(std::shared_ptr<EndedRun> run) {
    // Waits for the sign-in and for an initialized manager alike, and asks again every second
    // without giving up.
    while (!UserManager::BackendIsAuthenticated() || !Instance() || !Instance()->IsInitialized())
        co_await RealSeconds(1);
    // Fetched only after the wait, since the manager that ended the run may have been replaced by
    // then.
    LevelManager* levels = Instance();
    auto onFailure = [levels, run](const Failure& failure) {
        Popup(failure);
        // The run may have been counted all the same: here is what it paid, and the chest that came home with it.
        for (auto type : {FailureRepairType::UserServerData, FailureRepairType::LootBoxData}) TryRepair(failure, type);
        // While a game is loading, the transition stays up; otherwise nothing else would take it
        // away after a failure.
        if (!levels->IsGameLoading) RunUi::Current().HideTransition();
        // A failed report closes the session too, so the same run is not reported again.
        levels->CloseSession(run->SessionID);
    };
    // Both answers hold the snapshot by shared pointer, which keeps it alive until one of them has
    // run.
    Backend::Request::Level::End(run->SessionID, AsPlayed(*run->Result))
        .Run(levels, [levels, run](const EndResponse& reply) { levels->OnLevelEnded(*run, reply); }, onFailure);
}

void LevelManager::OnLevelEnded(const EndedRun& run, const EndResponse& reply) {
    GameResult& result = *run.Result;
    CloseSession(run.SessionID);
    TakeWallet(reply);
    CompleteResult(result, reply, run.Level->Theme);
    // Has to wait for the reply, because the experience earned is known only from CompleteResult
    // on.
    run.TellAnalytics(result.XpEarned);

    if (run.HasSucceeded) RunUi::Current().CompleteTutorial(run.Level->GUID);
    // Built from the completed result, so missions are checked against the distance that the
    // backend accepted.
    LootBoxManager::Instance()->CheckMissionResults(run.Level->GUID, AsPlayed(result), reply.NewLootBoxes,
                                                    reply.NewMissions);
    // The reference is null once the level has been cleared, and then there is no result on view
    // to refresh.
    if (run.Mode) RunUi::Current().RefreshResultInfo();

    using enum PlayModes;
    // Whether it is the best is the backend's word. Event runs leave the best scores of the level
    // alone.
    if (result.IsBest && run.PlayMode != Event) UpdateBestScores(*run.Level, result.Score, result.Distance);
    if (run.PlayMode == Challenge && reply.ChallengeData)
        ChallengeManager::Instance()->UpdateChallenge(reply.ChallengeData, false);
    else if (run.PlayMode == Challenge)
        Meta::ShowMessage("BackendError_603");  // it has expired meanwhile
    if (run.PlayMode == Event) {
        if (result.Distance > 0) Meta::Count(Data::Statistic::Stat::EventParticipations);  // as the backend does too
        EventManager::Instance()->UpdateUserEventScores();
        // An event that expires at this very moment already counts as over.
        if (run.Event && run.Event->ExpireDate <= Meta::ServerNow()) Meta::ShowMessage("BackendError_1201");  // no rank
    }

    // Saved after the wallet, missions and scores have changed, so one save covers them all.
    UserManager::Instance()->SaveLocal();
    PlayerStatsManager::Instance()->UpdateStatsAndTutorials();
    run.UploadAnalyticalGhost();
}

void LevelManager::CloseSession(const std::string& sessionID) {
    // A late reply for run A must not close run B: if B's id is stored by then, it differs and
    // stays.
    if (_sessionID == sessionID) _sessionID.clear();
}

bool LevelManager::IsAnalyticalGhostEnabled() const {
    const GameResult* result = GameModeManager::CurrentResult();
    if (PlayMode != PlayModes::Normal || !CurrentLevelData || !result) return false;
    auto mode = GameConfigurationManager::Instance()->Level.GhostAnalyticMode;
    using Modes = decltype(mode);
    switch (mode) {
        case Modes::AllLevel: return true;
        // Tutorials are told by not being used for events, not by their theme.
        case Modes::TutorialsOnly: return !CurrentLevelData->UseForEvent;
        // Failure here means that no chest was collected, which is a different test from
        // HasSucceeded.
        case Modes::FailuresOnly: return result->LootBoxCollected.empty();
        default: return false;
    }
}

void LevelManager::ApplyAdBoostSessionResult(
    Answer<const Backend::Request::AdBoost::AdBoostSessionResultResponse&> onSuccess, FailureAnswer onFailure) {
    auto takeBoost = [onSuccess](const Backend::Request::AdBoost::AdBoostSessionResultResponse& reply) {
        // The wallet is updated before the caller is told, so the caller already sees the new
        // total.
        Currencies::UpdateCurrency(CurrencyType::Ruvizaz, reply.NewRuvizazTotal,
                                   CurrencyUpdateReason::SessionResultAdBoost);
        onSuccess(reply);
    };
    Backend::Request::AdBoost::ApplyAdBoostSessionResultRequest().Run(this, takeBoost, onFailure);
}

// ---- what follows it ----

// The backend hears nothing: the next attempt goes on under the same session.
void LevelManager::TutorialLevelRestart() {
    if (!GameModeManager::ModeOfRun()) return;
    GhostManager::Instance()->StopRecording();
    // Taken before LoadLevel, which sets up the next attempt, and after the recording has stopped,
    // so that it holds this attempt's ghost.
    std::shared_ptr<EndedRun> attempt = SnapshotOfRun(FinishReasons::Restart);
    // A restart counts as not succeeded, whatever the mode says.
    attempt->HasSucceeded = false;
    // No reply will come to complete this result, so the stats are updated here, without counting
    // a completed game.
    attempt->Result->UpdateUserStats();
    attempt->TellAnalytics(0);
    attempt->UploadAnalyticalGhost();
    // The next attempt is in play only if the level could be loaded.
    InPlay = LoadLevel();
}

void LevelManager::ReturnToMainMenu() {
    if (HasOpponent()) GhostManager::Instance()->ClearGhost();
    CurrentChallengeData = nullptr;
    CurrentEventData = nullptr;
    InPlay = false;
    // A report still under way does not need it: it carries its own id, and CloseSession then
    // finds nothing to clear.
    _sessionID.clear();
    ResetWorld();
    PoolManager::Instance()->RecycleAll();
    CurrentLevel->Clear();
    WorldContent::Unload();
}

// Also stops music that was about to begin.
void LevelManager::ResetWorld() {
    StopTasks();
    GhostManager& ghosts = *GhostManager::Instance();
    if (ghosts.IsRecording()) ghosts.StopRecording();  // of a run that nobody has ended
    TimeScaleManager::Instance()->Reset();
    PowerupManager::Instance()->Initialize();
    GameCamera::Instance()->Initialize();
}

// ---- best runs ----

void LevelManager::UpdateBestScores(const LevelData& levelData, float score, float distance) {
    // Replaces the stored score without comparing; the caller has to make sure that the run was
    // the best.
    UserManager::Instance()->User->Server->BestScores[levelData.GUID] = {.Score = score, .Distance = distance};
    RunUi::Current().SendLeaderboardScore(GetLeaderboardName(levelData), GetLeaderboardDistance(distance));
}

std::string LevelManager::GetLeaderboardName(const LevelData& levelData) {
    // The name holds the theme and not the level, so levels of one theme share a leaderboard.
    return "LB_" + ThemeManager::GetThemePrefix(levelData.Theme) + "_Distance";
}

int64_t LevelManager::GetLeaderboardDistance(float distance) { return GameResult::HundredthsOfMetres(distance); }

void LevelManager::RequestLevelLeaderboard(const LevelData& levelData,
                                           Answer<const Backend::Request::Leaderboard::BoardResponse&> onLevelSuccess,
                                           FailureAnswer onFailure) {
    // Asks by the level's own id and the ids of friends, unlike the score sent above, which goes
    // to the board of the theme.
    Backend::Request::Leaderboard::GetLevelLeaderboard(levelData.GUID, FriendManager::Instance()->FriendIDs())
        .Run(this, onLevelSuccess, onFailure);
}
