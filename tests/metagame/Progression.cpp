/*
 * Runs the game's managers without its screens or levels, against a scripted backend that keeps
 * its data in a file. The constructor replaces clock, randomness and services, and the destructor
 * puts back what outlives a test. SignIn opens the backend and logs in, StartManagers builds the
 * managers and feeds them the first data, and Kill ends the program but leaves the files, so a
 * later Launch finds the same account. Time moves through Frames and Skip, and PlayRun takes a run
 * from its beginning to its rewards by requests alone.
 */
#include "metagame/Progression.h"

#include <filesystem>

#include "backend/request/UserRequests.h"
#include "backend/ScriptedClient.h"
#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "engine/data/Files.h"
#include "platform/AnalyticsService.h"
#include "presentation/localization/TranslationSystem.h"
#include "services/LocalWordFilter.h"
#include "simulation/ghosts/VaziPlaybackDataConverter.h"
#include "startup/analytics/AnalyticsDispatcher.h"
#include "support/GameContent.h"

namespace {

// Level-ups and the levels menu are free just while the menu is shown. Failure texts join the
// other messages on Screens, where tests look for them.
struct AccountAmongMenus : FakeSurroundings {
    explicit AccountAmongMenus(std::shared_ptr<SeenScreens> screens) : Screens(std::move(screens)) {}
    bool IsReadyForLevelUp() const override { return Screens->IsMenuShown; }
    bool IsLevelsMenuFree() const override { return Screens->IsMenuShown; }
    void AskForAnalyticsConsent(bool) override {}
    void ShowFailure(const std::string& text) override { Screens->ShowMessage(text); }
    std::shared_ptr<SeenScreens> Screens;
};

// Counts events by name in a map that belongs to the fixture. It holds a reference, so the service
// must be taken out of use before the fixture is gone, which the destructor does.
struct CountingAnalytics : AnalyticsService {
    explicit CountingAnalytics(std::map<std::string, int>& told) : Told(told) {}
    void CheckDependencies(Answer<Dependencies> answer) override { answer(Dependencies::Available); }
    void SetCollection(bool) override {}
    void SetUserId(const std::string&) override {}
    void SetUserProperty(const std::string&, const std::string&) override {}
    void LogEvent(const std::string& name, const std::vector<Parameter>&) override { ++Told[name]; }
    std::map<std::string, int>& Told;
};

std::string ShortestRecording() {
    return VaziPlaybackDataConverter::WriteJson({.Snapshots = {{.Time = 1}, {.Time = 2}}});
}

}  // namespace

// Passes the inner backend's messages on, so that listeners can subscribe to this object. Cheats
// are allowed because the tests obtain currency and chests through them.
WatchedBackend::WatchedBackend(const std::string& file) : _backend({.File = file, .AllowsCheats = true}, 0) {
    _backend.OnScriptMessage.AddForever([this](auto&&... message) { OnScriptMessage(message...); });
    _backend.OnNewHighScore.AddForever([this](auto&&... message) { OnNewHighScore(message...); });
}

void WatchedBackend::Send(const BackendRequest& request, Callback onReply, Callback onError) {
    // Counted before the forgery is looked up, so forged requests show in Sent as well.
    ++Sent[request.EventKey];
    auto forged = _forged.find(request.EventKey);
    // A forgery stays in the map after use and so applies to each later request with the same key.
    // Requests without one go through unchanged.
    if (forged == _forged.end()) return _backend.Send(request, std::move(onReply), std::move(onError));
    // A harmless question keeps its place in the order of the replies.
    auto answer = [=, reply = BackendReply{forged->second}](const BackendReply&) {
        (reply.Error() ? onError : onReply)(reply);
    };
    // The same answer serves success and failure, so the forged reply arrives however the question
    // ends. The original request never reaches the inner backend.
    _backend.Send(BackendRequest::Event("Celebration_GetNext"), answer, answer);
}

void PretendedRun::UploadChallengeGhost(const RecordedRun& run, Answer<> onSuccess, FailureAnswer onFailure) {
    ++Uploads;
    Data::Level::GhostDataRequest ghost{
        Data::Level::GhostDataType::Challenge, run.LevelGUID, run.Seed, 1, Backend::ClientVersion, Recording};
    // The first handler notes the new id in Ended, and the second hands the result to the caller.
    Backend::Request::Ghost::SaveGhost(ghost)
        .Match([this](const auto& saved) { Ended->GhostID = saved.GhostID; })
        .Match(onSuccess, onFailure)
        .Run();
}

// The usual folder is remembered here, before SignIn points the data folder elsewhere.
Progression::Progression() : _usualFolder(Files::DataFolder()) {
    UseGameContent();
    Calendar->Start = DateTime::Of(2026, 3, 2, 9);  // a Monday between the seasons
    // The clock must be replaced before the next line reads it, or the server time would come from
    // the real date.
    Clock::Replace(Calendar);
    TimeHelper::SetServerTime(Clock::Utc());
    // The same seed for each test keeps its random choices repeatable.
    Random::Seed(1);
    GameConfigurationManager::Reset();
    WordFilter::Use(std::make_shared<LocalWordFilter>());
    AnalyticsService::Use(std::make_shared<CountingAnalytics>(Told));
    UserSurroundings::Use(std::make_shared<AccountAmongMenus>(Screens));
    MetaUi::Use(Screens);
    MetaRun::Use(TheRun);
}

// Kill comes first, so that the scene's objects end while the services they use are still in
// place.
Progression::~Progression() {
    Kill();
    SceneFile::Clear();
    MetaRun::Use(nullptr);
    MetaUi::Use(nullptr);
    UserSurroundings::Use(nullptr);
    AnalyticsService::Use(nullptr);
    Files::SetDataFolder(_usualFolder);
}

// ---- the program ----

void Progression::SignIn(const std::string& profile) {
    std::filesystem::create_directories(_folder.Path + "/" + profile);
    // Each profile has a data folder of its own, but the backend's file lies above them and is
    // shared. Two profiles thus act like two devices at one server.
    Files::SetDataFolder(_folder.Path + "/" + profile);
    Line = std::make_shared<WatchedBackend>(_folder.Path + "/backend.db");
    // The client has to be in place before UserManager is created, since that logs in at once.
    BackendClient::Use(Line);
    SceneObject::Create("User")->Add<UserManager>()->GuestLogin();
    SceneObject::Create("Analytics")->Add<Analytics>();
    Frames(10);
    ASSERT_TRUE(UserManager::BackendIsAuthenticated());
    GameConfigurationManager::UpdateConfigFromServer("default");
    Frames(3);
}

void Progression::StartManagers() {
    // The managers live on these templates, so they must be cloned before the list below takes
    // their addresses.
    for (const char* name : {"metagame/equipment_generator", "metagame/loot_boxes", "metagame/managers"})
        Clone(Scenes::Template(name));
    const std::vector<IManager*> managers = {&Events(), &Friends(), &Challenges(), &Rewards(),
                                             &Boxes(),  &Skins(),   &Items(),      &Statistics()};
    for (IManager* manager : managers) manager->Init();

    // A single reply feeds the managers, so each must have been through Init by now. The shop
    // follows when the others have their data.
    auto start = Ask(Backend::Request::User::GetInitData());
    Levels = start.Levels;
    Events().UpdateEventsFromServerResponse(start.Events);
    Friends().UpdateFriendsFromServerResponse(start.Friend);
    Friends().RefreshRequestsResponse(start.FriendRequests);
    Challenges().UpdateChallengeFromServerResponse(start.Challenges);
    Rewards().UpdateRewardsFromServerResponse(start.Rewards);
    CelebrationManager::Instance()->UpdateCelebrationFromServerResponse(start.Celebration);
    Shop().Init();
    Frames(8);
}

void Progression::Launch(const std::string& profile) {
    SignIn(profile);
    StartManagers();
}

void Progression::Kill() {
    Loop::Clear();
    BackendClient::Use(nullptr);
    // The counters and forgeries go with this object. After a relaunch Line->Sent starts from
    // zero, while the backend's file and the calendar carry on.
    Line = nullptr;
    GameConfigurationManager::Reset();
}

void Progression::Relaunch(const std::string& profile) {
    Kill();
    Launch(profile);
}

void Progression::Frames(int count) {
    while (count-- > 0) {
        // The calendar moves by the same step as the loop, so wall clock and game time stay
        // together.
        Calendar->Nanoseconds += Loop::FixedFrame;
        Loop::Frame(Loop::FixedFrame);
    }
}

void Progression::Skip(double seconds) {
    // The game sees the jump as one frame of ordinary length. Timers that add up frames hardly
    // move, while those that compare dates see the whole span.
    Calendar->Advance(seconds);
    Frames(1);
}

// ---- the player ----

bool Progression::Succeeds(const std::function<void(Answer<>, FailureAnswer)>& operation) {
    // Empty means no answer yet. The state is shared because an answer may come after this method
    // has returned, when a local variable would be gone.
    auto outcome = std::make_shared<std::optional<bool>>();
    operation([outcome] { *outcome = true; },
              [outcome, this](const Failure& failure) {
                  *outcome = false;
                  // Kept for the test to examine. A later success does not clear it.
                  LastFailure = failure;
              });
    // Callers may rely on an answer coming after the call has returned, so an immediate one is
    // reported. No answer within ten frames counts as a failure.
    EXPECT_FALSE(outcome->has_value()) << "answered inside the call";
    Frames(10);
    return outcome->value_or(false);
}

void Progression::FinishLessons() {
    // Sets these five flags together and replaces whatever was recorded before. The update without
    // arguments then passes the record on.
    Shown().Tutorials.CompletedTutorials = Data::Tutorial::TutorialSection(1 + 2 + 4 + 1024 + 2048);
    Statistics().UpdateStatsAndTutorials();
    Frames(6);
}

std::string Progression::Translated(std::string_view key) { return TranslationSystem::Instance().GetString(key); }

Backend::Request::Level::EndResponse Progression::PlayRun(Data::Level::StartLevelData start, float distance) {
    using enum CurrencyType;
    using Data::Level::CheckpointGrade;
    // Skins and loadout come from what the player has chosen now, whatever the caller has put into
    // start.
    start.TorvekSkin = Skins().CurrentTorvekSkinID();
    start.LunsaSkin = Skins().CurrentLunsaSkinID();
    start.EquipmentLoadout = Items().CreateLoadout();
    auto begun = Ask(Backend::Request::Level::Begin(start));
    Statistics().IncrementSkinStats(start.TorvekSkin, start.LunsaSkin);
    // A run for an event or a challenge is not normal, and the loot boxes read this to decide
    // whether it counts for missions.
    TheRun->IsNormal = start.EventID.empty() && start.ChallengeID.empty();
    TheRun->Level = start.LevelID;
    TheRun->Reached = distance;
    TheRun->Ended = {start.LevelID, 7, distance, start.EquipmentLoadout};
    TheRun->Recording = ShortestRecording();

    // These figures are the same for each run, and tests build on them: three runs make 60
    // FansHit. The time follows from the distance, so 500 takes 2 seconds.
    Backend::Request::Level::PlayedRun run{.Distance = distance,
                                           .GameTime = distance / 250,
                                           .CheckpointPerformances = {CheckpointGrade::Gold, CheckpointGrade::Silver},
                                           .Stats = {{Stat::FansHit, 20},
                                                     {Stat::OrbCollected, 60},
                                                     {Stat::MagnetCollected, 2},
                                                     {Stat::GhostCollected, 1},
                                                     {Stat::CurrencyMultiplierCollected, 2},
                                                     {Stat::EventFinished, 1}}};
    // Reset frees the links of the run before. The manager itself then serves as the pickup, again
    // and again, until no reached mission is left. Level and Reached must be set by now, as they
    // decide which missions count.
    Boxes().Reset();
    while (auto mission = Boxes().LinkMissionToLootBox(Boxes())) run.LootBoxCollected.push_back(mission);
    // The backend's clock must have moved on by the length of the run before the run is ended.
    Calendar->Advance(run.GameTime);

    auto end = Ask(Backend::Request::Level::End(begun.SessionID, run));
    for (auto [type, amount] : {std::pair(Ruvizaz, end.NewRuvizazTotal), std::pair(DailyTicket, end.DailyTicket),
                                std::pair(WeeklyTicket, end.WeeklyTicket)})
        Currencies::UpdateCurrency(type, amount, CurrencyUpdateReason::LevelPlayed);
    // Takes the collected missions out, brings in the new boxes and missions, and counts the fans
    // for the fan chest.
    Boxes().CheckMissionResults(start.LevelID, run, end.NewLootBoxes, end.NewMissions);
    Challenges().UpdateChallenge(end.ChallengeData, false);
    if (!start.EventID.empty()) Events().UpdateUserEventScores();
    // The figures are added one by one and then passed on by a single call without arguments.
    for (const auto& [stat, value] : run.Stats) Statistics().UpdateStatsAndTutorials(stat, value);
    Statistics().UpdateStatsAndTutorials();
    Frames(6);
    // A session can be ended once. The backend must refuse the repeat, or a resent run would pay
    // twice.
    EXPECT_TRUE(Try(Backend::Request::Level::End(begun.SessionID, run)).IsFailure()) << "the same run again";
    return end;
}
