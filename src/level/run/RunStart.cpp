// From the button in the menu to the countdown.
#include <algorithm>

#include "backend/request/LevelRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/FailurePopup.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "foundation/PoolManager.h"
#include "level/patterns/PatternDatabase.h"
#include "level/patterns/WorldContent.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "level/run/LevelPatternGenerator.h"
#include "metagame/Meta.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/events/EventManager.h"
#include "metagame/progress/PlayerStatsManager.h"
#include "metagame/rules/EquipmentRules.h"
#include "metagame/shop/SkinsManager.h"
#include "metagame/social/ChallengeManager.h"
#include "presentation/audio/MusicManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "presentation/windows/PopupStack.h"
#include "simulation/ghosts/GhostManager.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/RunUi.h"

using Data::Event::EventData;
using Data::Event::EventType;
using Data::Event::Mutators;

namespace {
// Events and challenges with a higher version ask for an update; analytical ghosts must match it
// exactly. It is also the pattern version of a run that has neither event nor challenge.
constexpr int ThisClient = GameConfigurationManager::ClientVersion;

void Tell(std::string_view key) { RunUi::Current().ShowMessage(TranslationSystem::Instance().GetString(key)); }

void AskForUpdate(std::string_view key) {
    RunUi::Current().ShowUpdateMessage(TranslationSystem::Instance().GetString(key));
}

// Turns a refusal by the backend into a message. Codes without a case of their own fall to the
// general text, which shows the name of the code.
void ExplainRefusal(const Failure& failure) {
    using enum FailureCodes;
    switch (failure.Code) {
        case Currency_NotEnoughDailyTicket: return Tell("UIEvent_NotEnoughDaily");
        case Currency_NotEnoughWeeklyTicket: return Tell("UIEvent_NotEnoughWeekly");
        case Event_IncompatibleClient: return AskForUpdate("UIEvent_Update");
        case Challenge_IncompatibleClient: return AskForUpdate("UIChallenge_Update");
        case Level_InvalidEvent:
            Tell("UIEvent_EventExpired");
            // The event was still in the local list when the player chose it, so the list is
            // fetched again.
            EventManager::Instance()->UpdateEventsFromServer();
            return;
        default:
            RunUi::Current().ShowMessage(
                TranslationSystem::Instance().FormatString("UILevel_ErrorStartingLevel", {NameOf(failure.Code)}));
    }
}

// Null when the event is not among the current ones; the caller has to check.
std::shared_ptr<EventData> FindCurrentEvent(const std::string& guid) {
    for (const auto& event : EventManager::Instance()->GetCurrentEvents())
        if (event->GUID == guid) return event;
    return nullptr;
}

// The menu marks the others as new.
void NoteAsPlayed(const EventData& event) {
    // One ID is kept for each kind, so a newer event replaces the older one. Whatever is not daily
    // counts as weekly.
    Data::User::Server& player = *UserManager::Instance()->User->Server;
    (event.Type == EventType::Daily ? player.LastPlayedDailyID : player.LastPlayedWeeklyID) = event.GUID;
}

// The next one is on its way from the moment in which there is less than the usual number.
void PayTicket(const EventData& event, const Data::User::CurrencyData& wallet) {
    using enum CurrencyUpdateReason;
    const auto& rules = Meta::Config().Events;
    Data::User::TicketData& times = Meta::Player().Tickets;
    auto pay = [](CurrencyType ticket, int left, CurrencyUpdateReason reason, int maximum, int64_t& belowMaximumSince) {
        // Stamps the time only when the balance crosses the maximum. With a maximum of 3, going
        // from 3 to 2 stamps it, while going from 2 to 1 keeps the earlier stamp. The old balance
        // has to be read before UpdateCurrency replaces it; "left" is the new balance from the
        // backend, not an amount to subtract.
        if (left < maximum && Currencies::GetCurrency(ticket) >= maximum) belowMaximumSince = Meta::ServerNow();
        Currencies::UpdateCurrency(ticket, left, reason);
    };
    if (event.Type == EventType::Daily)
        pay(CurrencyType::DailyTicket, wallet.DailyTicket, StartDailyEvent, rules.MaxDailyEventTicket,
            times.LastTimestampDailyTicketBelowMax);
    else
        pay(CurrencyType::WeeklyTicket, wallet.WeeklyTicket, StartWeeklyEvent, rules.MaxWeeklyEventTicket,
            times.LastTimestampWeeklyTicketBelowMax);
}

// What the backend does to the ball's values at the start of a run; a replay asks no backend.
void ApplyMutators(const EventData& event) {
    GameManager& game = *GameManager::Instance();
    // The rules work on a copy of the current values, with the base values beside it, and the
    // result goes back through the setter.
    std::vector<float> values = game.CurrentGameplayValues.Values;
    Rules::ApplyMutators(EquipmentManager::Config(), game.BaseGameplayValues.Values, event.Mutators, values);
    game.SetCurrentGameplayValues(values);
}

// The magnet wins when an event has both mutators. The caller passes true only for
// PlayModes::Event, so the replay of an event plays the music of its theme.
std::string MusicOfRun(ThemeManager::ThemeType theme, bool isEvent) {
    if (isEvent && LevelManager::HasMutator(Mutators::MagneticPersonality)) return "Powerup_Magnet";
    if (isEvent && LevelManager::HasMutator(Mutators::Haunted)) return "Powerup_Ghost";
    return ThemeManager::GetThemePrefix(theme);
}
}  // namespace

// ---- the ways into a run ----

// Nothing of a start that was refused may stay.
void LevelManager::SetPlayMode(PlayModes mode) {
    // Has to run before the event or challenge of the new start is stored, since it drops both.
    // PatternVersion looks at these two and not at the mode, so one left behind would pick the
    // patterns for a later normal run.
    PlayMode = mode;
    CurrentEventData = nullptr;
    CurrentChallengeData = nullptr;
}

// Stores the mode and the level first, because the overload without arguments reads them from the
// members.
void LevelManager::StartGame(const std::string& levelGUID) {
    SetPlayMode(PlayModes::Normal);
    _currentLevelGUID = levelGUID;
    StartGame();
}

// An empty name stands for the first tutorial. A tutorial runs in the normal mode, like any other
// level.
void LevelManager::StartTutorial(const std::string& level) {
    std::string guid = level.empty() ? RunUi::Current().FirstTutorialLevel() : level;
    if (guid.empty()) return Log::Error("There is no level for the first tutorial");
    StartGame(guid);
}

// Checks in turn that the event is current, that this client can play it and that a ticket is
// there, then looks for an opponent. No ticket is taken here; that waits for the backend's consent
// in OnLevelBegun.
void LevelManager::TryStartEvent(const std::string& eventGUID) {
    SetPlayMode(PlayModes::Event);
    CurrentEventData = FindCurrentEvent(eventGUID);
    if (!CurrentEventData) return Log::Error("Event not found:{}", eventGUID);
    const EventData& event = *CurrentEventData;
    if (event.ClientVersion > ThisClient) return AskForUpdate("UIEvent_Update");

    bool isDaily = event.Type == EventType::Daily;
    // Only the local balance; the backend counts for itself and may still refuse, which
    // ExplainRefusal then reports.
    int tickets = isDaily ? Currencies::DailyTickets() : Currencies::WeeklyTickets();
    if (tickets < 1) return RunUi::Current().ShowTicketsPopup(isDaily);

    RunUi::Current().ShowWait();
    if (event.Mode == Data::Event::Mode::Survival) return StartEvent(false);  // it has no board
    // Finding no opponent does not stop the start: the failure leads to the same event without a
    // ghost.
    EventManager::Instance()->GetLeaderboardOpponent(event, {this, [this] { StartEvent(true); }},
                                                     {this, [this](const Failure&) { StartEvent(false); }});
}

void LevelManager::StartEvent(bool loadGhost) {
    // Held locally so that the event outlives the calls below, even if CurrentEventData is
    // replaced before NoteAsPlayed reads it. It can also be empty by now, since the answer about
    // the opponent may come after another start has cleared it.
    std::shared_ptr<EventData> event = CurrentEventData;
    if (!event) {
        RunUi::Current().HideWait();
        return Log::Error("No Event Set...");
    }
    IsGameLoading = true;
    _currentEventGUID = event->GUID;
    _currentLevelGUID = event->LevelGUID;

    EventManager& events = *EventManager::Instance();
    const EventManager::EventPlayerInfo* standing = events.EventPlayerInfos().Find(event->GUID);
    // A player without a standing yet gets rank 0.
    RunUi::Current().PresetRank(standing ? standing->Rank : 0);
    GhostManager::Instance()->ClearGhost();  // a rival of an earlier start, if that was refused
    if (loadGhost) {
        // The game starts only once the ghost is there. Unlike a missing opponent, a ghost that
        // fails to load ends the start.
        events.LoadEventOpponentGhost(event->GUID, event->ClientVersion, {this, [this] { StartGame(); }},
                                      {this, [this](const Failure& failure) { OnGhostLoadFail(failure); }});
    } else {
        Log::Warning("No Opponent found.");
        StartGame();
    }
    // The event counts as played once its start is under way; neither the ghost nor the backend is
    // waited for.
    NoteAsPlayed(*event);
}

// True means that the start was passed on, not that a level stands: StartGame can still give up,
// and the backend can still refuse later.
bool LevelManager::StartChallenge(const std::string& challengeGUID) {
    SetPlayMode(PlayModes::Challenge);
    CurrentChallengeData = ChallengeManager::Instance()->FindChallenge(challengeGUID);
    if (!CurrentChallengeData) {
        Log::Error("Challenge not found:{}", challengeGUID);
        return false;
    }
    if (CurrentChallengeData->ClientVersion > ThisClient) {
        AskForUpdate("UIChallenge_Update");
        return false;
    }
    _currentChallengeGUID = challengeGUID;
    _currentLevelGUID = CurrentChallengeData->LevelGUID;
    StartGame();
    return true;
}

// Builds the level again at once, without asking the backend, so the mode, event, session and
// gameplay values of the run carry over and no ticket is paid. The loadout is made anew in case
// the equipment has changed.
void LevelManager::RestartGame() {
    EquipmentManager& equipment = *EquipmentManager::Instance();
    CurrentLoadout = equipment.CreateLoadout();
    InPlay = LoadLevel();
    equipment.ApplyEquipments();
}

// Plays the given data itself instead of a clone from the list, so ChooseLevelData is skipped and
// the seed stays as it is. The GUID has to be read before the move empties the pointer. There is
// no session, as no backend was asked.
bool LevelManager::TryOut(std::shared_ptr<LevelData> level) {
    SetPlayMode(PlayModes::Normal);
    _sessionID.clear();
    _currentLevelGUID = level->GUID;
    CurrentLevelData = std::move(level);
    return InPlay = BuildLevel();
}

// ---- opening it on the backend ----

void LevelManager::StartGame() {
    // Normal runs, events and challenges meet here, with the mode and _currentLevelGUID already
    // set. The loadout is fixed now because the request to the backend carries it.
    CurrentLoadout = EquipmentManager::Instance()->CreateLoadout();
    RunUi::Current().AllowControls(true);
    // Also takes back the flag that StartEvent has raised, when there is no login and the start
    // ends here.
    IsGameLoading = UserManager::BackendIsAuthenticated();
    if (IsGameLoading) {
        StartTask(LoadLevelRoutine());
    } else {
        RunUi::Current().HideWait();
        Tell("UILevel_CannotStartNoInternet");
    }
}

Task LevelManager::LoadLevelRoutine() {
    if (!PrepareLoading()) co_return;
    co_await LoadLevelPatterns();

    const SkinsManager& skins = *SkinsManager::Instance();
    // The GUIDs of earlier events and challenges stay in their members, so each is sent only in
    // its own mode.
    Data::Level::StartLevelData start{
        .LevelID = _currentLevelGUID,
        .EventID = PlayMode == PlayModes::Event ? _currentEventGUID : "",
        .ChallengeID = PlayMode == PlayModes::Challenge ? _currentChallengeGUID : "",
        .TorvekSkin = skins.CurrentTorvekSkinID(),
        .LunsaSkin = skins.CurrentLunsaSkinID(),
        .EquipmentLoadout = CurrentLoadout,
    };
    // The routine ends with the request. The level is built only in OnLevelBegun, so a refusal has
    // no level to take down.
    Backend::Request::Level::Begin(start).Run(
        this, [this](const Backend::Request::Level::BeginResponse& reply) { OnLevelBegun(reply); },
        [this](const Failure& failure) { OnLevelRefused(failure); });
}

// Draws the curtain, or gives the start up when there is no such level.
bool LevelManager::PrepareLoading() {
    if (FindLevel(_currentLevelGUID)) {
        RunUi::Current().ShowTransition();
        return true;
    }
    Log::Error("Level not found:{}", _currentLevelGUID);
    IsGameLoading = false;
    RunUi::Current().HideWait();
    return false;
}

Task LevelManager::LoadLevelPatterns() {
    // The level is used without a check, so PrepareLoading must have returned true before.
    ThemeManager::ThemeType theme = FindLevel(_currentLevelGUID)->Theme;
    Ref<PatternLoader> loader = &GetPatternsByVersion(PatternVersion());
    // Asks again in each frame until the theme is there. If the first call is enough, the loop
    // body never runs and no waiting sign appears.
    for (loader->LoadThemePatterns(theme); !loader->IsThemeLoaded(theme); loader->LoadThemePatterns(theme)) {
        RunUi::Current().ShowWait();
        co_await NextFrame();
    }
    RunUi::Current().HideWait();
    // The menu gives way to the level behind the curtain.
    while (RunUi::Current().IsTransitionMoving()) co_await NextFrame();

    // BuildLevel asks for the same content and drains it in one go; loading it here first spreads
    // that work over frames behind the curtain.
    co_await WorldContent::LoadWhileFramesGoOn(theme, loader->PatternData);
}

// SetPlayMode clears both records and a start stores at most one, so their order here does not
// matter. Events and challenges keep the version they were made with, because their seed gives the
// same road only with the same patterns.
int LevelManager::PatternVersion() const {
    if (CurrentEventData) return CurrentEventData->ClientVersion;
    return CurrentChallengeData ? CurrentChallengeData->ClientVersion : ThisClient;
}

PatternLoader& LevelManager::GetPatternsByVersion(int version) const {
    const PatternDatabase& database = *PatternDatabase::Instance();
    // A version that is not found falls back to the current patterns, so the caller gets a usable
    // loader in either case.
    if (PatternLoader* loader = database.FindVersion(version)) return *loader;
    Log::WarningOnce("Error getting pattern list for version {}. Using all available patterns.", version);
    return *database.CurrentVersion;
}

// The backend has agreed, so what the run costs and counts is booked now: the skins' statistics
// and, for an event, the ticket. The gameplay values of the reply are set before the level is
// built.
void LevelManager::OnLevelBegun(const Backend::Request::Level::BeginResponse& reply) {
    _sessionID = reply.SessionID;
    IsGameLoading = false;
    GameManager::Instance()->SetCurrentGameplayValues(reply.CurrentGameplayValues);
    const SkinsManager& skins = *SkinsManager::Instance();
    PlayerStatsManager::Instance()->IncrementSkinStats(skins.CurrentTorvekSkinID(), skins.CurrentLunsaSkinID());
    if (PlayMode == PlayModes::Event && CurrentEventData) PayTicket(*CurrentEventData, reply.Currencies);

    // If building fails, InPlay becomes false, and the curtain is lifted all the same.
    InPlay = LoadLevel();
    RunUi::Current().HideTransition();
}

// Tickets and statistics are touched only in OnLevelBegun, so there is nothing of them to give
// back.
void LevelManager::OnLevelRefused(const Failure& failure) {
    RunUi::Current().HideTransition();
    _sessionID.clear();
    IsGameLoading = false;
    ExplainRefusal(failure);
}

// ---- replays ----

void LevelManager::StartEventReplay(const EventData& eventData, const LeaderboardEntry& replayInfo) {
    EventData event = eventData;  // it may be the record that is dropped next
    SetPlayMode(PlayModes::ReplayEvent);
    EventManager& events = *EventManager::Instance();
    CurrentEventData = events.FindEvent(event.GUID);
    if (!CurrentEventData) return OnGhostLoadFail({FailureCodes::Ghost_NotCompatible, "The event is gone"});

    IsGameLoading = true;
    _currentEventGUID = event.GUID;
    _currentLevelGUID = CurrentEventData->LevelGUID;
    // A copy, since StartEventReplay reads the loadout only after the ghost has loaded, when the
    // caller's entry may be gone.
    ReplayInfo = std::make_shared<LeaderboardEntry>(replayInfo);
    // The player only watches; StartGame() allows the controls again for the next run.
    RunUi::Current().AllowControls(false);
    RunUi::Current().ShowWait();
    events.LoadEventGhost(event.GUID, ReplayInfo->UserId, event.ClientVersion, {this, [this] { StartEventReplay(); }},
                          {this, [this](const Failure& failure) { OnGhostLoadFail(failure); }}, true);
}

void LevelManager::StartEventReplay() {
    // With SkillzOnly the span is cut to zero entries, so the replay wears nothing. The mutators
    // are applied after the equipment and work on the values current at that point.
    std::span<const Data::Equipment::EquipmentData> worn = ReplayInfo->Loadout;
    EquipmentManager::Instance()->ApplyEquipments(HasMutator(Mutators::SkillzOnly) ? worn.first(0) : worn);
    if (CurrentEventData) ApplyMutators(*CurrentEventData);
    StartTask(StartReplayRoutine());
}

// The ghost itself names the level and the seed, so both are known only after loading. SetPlayMode
// has dropped event and challenge, so the road is built with this client's patterns.
void LevelManager::StartAnalyticalReplay(const std::string& ghostID) {
    SetPlayMode(PlayModes::ReplayAnalytical);
    IsGameLoading = true;
    RunUi::Current().AllowControls(false);
    auto onLoaded = [this](const GhostManager::GhostData& ghost) {
        if (!ghost) return OnGhostLoadFail({FailureCodes::Ghost_FailedToLoad, "The ghost is empty"});
        if (ghost->ClientVersion != ThisClient)  // its road was made of other patterns
            return OnGhostLoadFail({FailureCodes::Ghost_NotCompatible, "Incompatible pattern version."});
        _currentLevelGUID = ghost->LevelID;
        _analyticalGhostSeed = ghost->Seed;
        StartTask(StartReplayRoutine());
    };
    GhostManager::Instance()->LoadAnalyticalGhost(
        ghostID, {this, onLoaded}, {this, [this](const Failure& failure) { OnGhostLoadFail(failure); }}, true);
}

// The same way as LoadLevelRoutine, but with no request at its end: the level is built straight
// after the patterns.
Task LevelManager::StartReplayRoutine() {
    if (!PrepareLoading()) co_return;
    co_await LoadLevelPatterns();
    StartReplay();
}

void LevelManager::StartReplay() {
    _sessionID.clear();  // of a run whose end was never sent
    InPlay = LoadLevel();
    RunUi::Current().HideTransition();
    IsGameLoading = false;
}

void LevelManager::OnGhostLoadFail(const Failure& failure) {
    IsGameLoading = false;
    RunUi::Current().HideWait();
    if (PopupStack* popups = PopupStack::Instance()) popups->AddPopupToDisplayStack(popups->GetCurrentPopup());
    // An event that is gone reports the same code as a ghost of another version, so the player
    // reads the same short message for both. Other failures get the failure popup.
    if (failure.Code == FailureCodes::Ghost_NotCompatible)
        Tell("Ghost_NotAvailable");
    else
        Popup(failure);
}

// ---- building the level ----

// Whether a level stands afterwards.
bool LevelManager::LoadLevel() {
    // Callers store the result in InPlay. The data is chosen before anything is cleared, so a
    // missing level or event is noticed while the old level still stands.
    if (ChooseLevelData()) return BuildLevel();
    ReturnToMainMenu();
    return false;
}

bool LevelManager::ChooseLevelData() {
    using enum PlayModes;
    bool isEvent = PlayMode == Event || PlayMode == ReplayEvent;
    bool isChallenge = PlayMode == Challenge || PlayMode == ReplayChallenge;
    if ((isEvent && !CurrentEventData) || (isChallenge && !CurrentChallengeData)) {
        Log::Error("Event not found:{}", isEvent ? _currentEventGUID : _currentChallengeGUID);
        return false;
    }
    std::shared_ptr<LevelData> listed = FindLevel(_currentLevelGUID);
    if (!listed) {
        Log::Error("{}{}",
                   isEvent || isChallenge ? "Level for event not found:" : "Level not found:", _currentLevelGUID);
        return false;
    }

    // The seed and the mutators are written into this clone. Written into the listed level, they
    // would stay there for later runs.
    CurrentLevelData = listed->Clone();
    // Events, challenges and analytical replays bring their own seed, so a restart gives the same
    // one again; a normal run keeps the seed of its level.
    if (isEvent) CurrentLevelData->PatternsSeed = CurrentEventData->LevelSeed;
    if (isChallenge) CurrentLevelData->PatternsSeed = CurrentChallengeData->Seed;
    if (PlayMode == ReplayAnalytical) CurrentLevelData->PatternsSeed = _analyticalGhostSeed;
    if (isEvent) TrySetMutatorsToLevelData();
    return true;
}

void LevelManager::TrySetMutatorsToLevelData() {
    // If the event has several of the listed mutators, the last one in the list decides, for each
    // overwrites the chance and the checkpoints of the one before.
    for (const EventManager::MutatorEventData& change : EventManager::Instance()->MutatorModeData) {
        if (!HasMutator(change.Mutator)) continue;
        CurrentLevelData->PatternSpawnChance = change.SpawnChances;
        CurrentLevelData->Checkpoints = change.CheckpointData;
    }
}

bool LevelManager::BuildLevel() {
    // The old level and world go first, and the pools are ready before Init fills the new level.
    CurrentLevel->Clear();
    ResetWorld();
    PoolManager::Instance()->Initialize();

    const PatternList& patterns = GetPatternsByVersion(PatternVersion()).PatternData;
    WorldContent::Load(CurrentLevelData->Theme, patterns).Drain();
    CurrentLevel->Init(CurrentLevelData, CurrentEventData.get(), patterns);
    // Without a first pattern there is no road. Leaving here, before OnStartLevel, means that no
    // listener hears of the run and no recording begins.
    if (!CurrentLevel->PatternGenerator->Current()) {
        ReturnToMainMenu();
        Popup({FailureCodes::Level_PatternLoadFail, "The level has no first pattern"});
        return false;
    }

    // Listeners are told once the level stands, but before recording and countdown begin.
    OnStartLevel();
    if (!IsReplayMode()) GhostManager::Instance()->StartRecording();
    CurrentLevel->Countdown.StartGame();
    if (PlayMode == PlayModes::Event && CurrentEventData) RunUi::Current().ShowEventBanner(*CurrentEventData);
    StartGhostsAndMusic();
    CurrentTheme = CurrentLevelData->Theme;
    return true;
}

void LevelManager::StartGhostsAndMusic() {
    GhostManager& ghosts = *GhostManager::Instance();
    // An opponent's ghost runs beside the player; in the two replay modes below, the recording
    // drives the main ball instead.
    if (HasOpponent()) ghosts.PlayGhost();
    if (PlayMode == PlayModes::ReplayEvent || PlayMode == PlayModes::ReplayAnalytical) {
        ghosts.PlayReplayOnMainVazi();
        RunUi::Current().HideWait();
    }
    StartTask(PlayMusicOfRun(MusicOfRun(CurrentLevelData->Theme, PlayMode == PlayModes::Event)));
}

// It is read from its file when it begins, and this frame has a level to build and to draw.
Task LevelManager::PlayMusicOfRun(std::string name) {
    // Goes by the frame count, so being resumed within the same frame does not end the wait. The
    // name is taken by value because the caller's temporary is gone by the time the task goes on.
    for (int64_t frame = Time::FrameCount(); Time::FrameCount() == frame;) co_await NextFrame();
    MusicManager::Instance()->PlayMusic(name);
}
