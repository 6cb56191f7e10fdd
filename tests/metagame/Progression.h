/*
 * Puts the progression on top of a working local backend and replaces only its edges: the
 * connection, the screens, the run and the clock. Requests pass through WatchedBackend, screen
 * calls land in SeenScreens, and questions about the run are answered from PretendedRun, whose
 * fields a test sets and reads directly. SignIn comes before StartManagers, and the manager
 * accessors are usable only after both. Answers need frames to arrive, which is why Try and Cheat
 * drive frames themselves.
 */
#pragma once
#include <gmock/gmock.h>

#include "backend/records/Cheats.h"
#include "backend/request/LevelRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "metagame/MetaRun.h"
#include "metagame/MetaUi.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/events/CelebrationManager.h"
#include "metagame/events/EventManager.h"
#include "metagame/events/RewardManager.h"
#include "metagame/lootboxes/DailyRewardManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "metagame/progress/ObjectiveManager.h"
#include "metagame/progress/PlayerStatsManager.h"
#include "metagame/shop/ShopManager.h"
#include "metagame/shop/SkinsManager.h"
#include "metagame/social/ChallengeManager.h"
#include "metagame/social/FriendManager.h"
#include "services/backend/LocalBackend.h"
#include "support/TemporaryFolder.h"

// The line to the real local backend: it counts what is sent, and can be cut or tampered with.
class WatchedBackend : public BackendClient {
public:
    explicit WatchedBackend(const std::string& file);

    // False makes Available report a cut line, while Authenticated still asks the local backend,
    // so being offline and being signed out stay separate cases.
    bool IsAvailable = true;
    // An event that was never sent has no entry; reading it with [] adds one with 0.
    std::map<std::string, int> Sent;  // by event

    // Until Mend, the event is answered with this whole reply instead.
    void Forge(const std::string& event, JsonTree reply) { _forged[event] = std::move(reply); }
    // The request is still answered, but with an error of code 100, unlike a line that is not
    // available at all.
    void Break(const std::string& event) { Forge(event, {{"error", {{"FAILURE", {{"code", 100}}}}}}); }
    // Drops the forged replies of all events together.
    void Mend() { _forged.clear(); }

    bool Available() const override { return IsAvailable; }
    bool Authenticated() const override { return _backend.Authenticated(); }
    void Send(const BackendRequest& request, Callback onReply, Callback onError) override;

private:
    LocalBackend _backend;
    std::map<std::string, JsonTree> _forged;
};

// Remembers what the player would have seen. Messages stay open until the test clears them.
struct SeenScreens : MetaUi {
    bool IsMenuShown = true;
    // Both kinds of message and the notice about missing Rez share this list in call order.
    // Duplicates stay, so counting a text tells how often it was shown.
    std::vector<std::string> Messages;
    std::vector<Data::LootBoxRarity> RewardPopups;
    int LinkReminders = 0;

    bool IsMainMenuVisible() const override { return IsMenuShown; }
    void ShowMessage(const std::string& text) override { Messages.push_back(text); }
    void ShowMessageWithRuvizaz(const std::string& text) override { Messages.push_back(text); }
    bool IsMessageOpen(const std::string& text) const override { return std::ranges::count(Messages, text) > 0; }
    // Stores the key itself, so a test must look for the key here and not for a translated text.
    void ShowNotEnoughRezAndGoToShop(const std::string& textKey) override { Messages.push_back(textKey); }
    void ShowLootBoxReward(const Data::LootBox::LootBoxDropData&, Data::LootBoxRarity rarity) override {
        RewardPopups.push_back(rarity);
    }
    void QueueLinkReminder() override { ++LinkReminders; }
    // Runs the screen at once instead of queueing it, so its effects are there when the call
    // returns.
    void ShowInTurn(std::function<void()> what) override { what(); }
};

// A run that is whatever the test says.
struct PretendedRun : MetaRun {
    // IsPlaying answers both InPlay and IsInGame, so the two cannot differ here.
    bool IsPlaying = false, IsNormal = true;
    std::string Level;
    float Reached = 0;
    std::vector<float> Base, Current;
    std::optional<RecordedRun> Ended;
    std::string Recording;
    int Uploads = 0;
    // Changing Level or IsPlaying does not raise this notice; a test that needs the listeners must
    // raise it itself.
    Notice<> LevelStarted;

    bool InPlay() const override { return IsPlaying; }
    bool IsInGame() const override { return IsPlaying; }
    bool IsNormalRun() const override { return IsNormal; }
    void OnStartLevel(Ref<Object> owner, std::function<void()> listener) override { LevelStarted.Add(owner, listener); }
    std::string LevelGUID() const override { return Level; }
    float NewestPatternStart() const override { return Reached; }
    Vector2 BallPosition() const override { return {0, 0}; }
    std::string DisplayDistance(double) const override { return {}; }
    std::vector<float> BaseGameplayValues() const override { return Base; }
    // Base and current values are kept apart so that both can be checked. The setters copy,
    // because a span does not own its elements.
    void SetBaseGameplayValues(std::span<const float> values) override { Base.assign(values.begin(), values.end()); }
    void SetCurrentGameplayValues(std::span<const float> values) override {
        Current.assign(values.begin(), values.end());
    }
    std::optional<RecordedRun> LastRun() const override { return Ended; }
    std::string LastRecording() const override { return Recording; }
    void UploadChallengeGhost(const RecordedRun& run, Answer<> onSuccess, FailureAnswer onFailure) override;
    // Fails before it returns, so callers go through their failure path synchronously and never
    // receive a ghost.
    void LoadGhost(const std::string&, int, bool, Answer<>, FailureAnswer onFailure) override {
        onFailure({FailureCodes::Unknown, {}});
    }
    void UpdateGhost(const std::string&, const Data::Shared<Data::Level::GhostData>&) override {}
};

// All managers of the progression with the real local backend, without screens or levels.
class Progression : public testing::Test {
protected:
    using CheatType = Data::Cheat::CheatType;
    using Stat = Data::Statistic::Stat;
    // In seconds, the unit of Wait and Skip.
    static constexpr double Hour = 3600;

    Progression();
    ~Progression() override;

    // ---- the program ----
    void SignIn(const std::string& profile = "ada");  // with the configuration, and no manager yet
    void StartManagers();
    void Launch(const std::string& profile = "ada");
    void Kill();  // nobody saves anything
    void Relaunch(const std::string& profile = "ada");
    void Frames(int count);
    // Counts 60 frames to the second and cuts off the remainder: 0.5 gives 30 frames, 0.01 gives
    // none. An hour would take 216,000 frames, so long spans go through Skip.
    void Wait(double seconds) { Frames(int(seconds * 60)); }
    void Skip(double seconds);  // of the calendar, in one frame

    // ---- asking ----
    template <class T>
    ResultOf<T> Try(const RoutineOf<T>& request) {
        // The run holds both the state and the result, so it is kept until the result is read. A
        // request that is resolved at once costs no frame; one that never resolves would keep this
        // loop going.
        auto run = request.Run();
        while (!run->IsResolved()) Frames(1);
        return run->Result();
    }
    template <class T>
    T Ask(const RoutineOf<T>& request) {
        // For requests that must succeed; an expected failure goes through Try. The failure is
        // read only when the check fails, since the macro evaluates the streamed text only then.
        ResultOf<T> result = Try(request);
        EXPECT_TRUE(result.IsSuccess()) << NameOf(result.AsFailure().Code) << " " << result.AsFailure().Message;
        return result.AsValue();
    }
    // Whether the operation, given these two answers, ends well: `Succeeds([&](auto done, auto failed) { ... })`.
    bool Succeeds(const std::function<void(Answer<> done, FailureAnswer failed)>& operation);
    template <class T>
    void Cheat(CheatType type, const T& data) {
        // The cheat goes to the backend past UserManager, so the user has to be loaded again, and
        // the frames give that load time to arrive before the test looks at the data.
        Ask(Backend::Request::Ask<Backend::Request::Response>("Cheats", type, data));
        UserManager::Instance()->Load(UserManager::Providers::Server);
        Frames(4);
    }
    // InventoryData takes the id first, so the two numbers change places here.
    void Give(CheatType what, int amount, int id = 0) { Cheat(what, Data::Cheat::InventoryData{id, amount}); }
    void Become(int level) { Cheat(CheatType::SetPlayerLevel, Data::Cheat::IntValueData{level}); }
    void FinishLessons();

    // Reports a run as the level's driver does; it takes all chests that wait within its distance.
    Backend::Request::Level::EndResponse PlayRun(Data::Level::StartLevelData start, float distance);

    // ---- the player ----
    static const Data::GameConfiguration& Config() { return *GameConfigurationManager::Instance(); }
    // Writes go into the shared configuration instance, so whoever reads that instance afterwards
    // sees them, not just the caller.
    static Data::GameConfiguration& TunedConfig() { return const_cast<Data::GameConfiguration&>(Config()); }
    static Data::User::Server& Shown() { return *UserManager::Instance()->User->Server; }
    static std::string Translated(std::string_view key);
    // Levels must be filled and the index within it. Indices 0 to 2 are the lessons.
    std::string LevelID(size_t index) const { return Json::Text(Levels[index], "GUID"); }
    static constexpr size_t FirstLevel = 3;  // after the lessons

    // These accessors look up the instance at each call, so they can be used again after a
    // Relaunch. They do not check for null.
    static LootBoxManager& Boxes() { return *LootBoxManager::Instance(); }
    static EquipmentManager& Items() { return *EquipmentManager::Instance(); }
    static SkinsManager& Skins() { return *SkinsManager::Instance(); }
    static ShopManager& Shop() { return *ShopManager::Instance(); }
    static EventManager& Events() { return *EventManager::Instance(); }
    static RewardManager& Rewards() { return *RewardManager::Instance(); }
    static FriendManager& Friends() { return *FriendManager::Instance(); }
    static ChallengeManager& Challenges() { return *ChallengeManager::Instance(); }
    static PlayerStatsManager& Statistics() { return *PlayerStatsManager::Instance(); }
    static ObjectiveManager& Objectives() { return *ObjectiveManager::Instance(); }

    // Null until it is assigned, unlike the three doubles below. The test framework builds a new
    // fixture for each test, so counts and messages do not carry over.
    std::shared_ptr<WatchedBackend> Line;
    std::shared_ptr<SeenScreens> Screens = std::make_shared<SeenScreens>();
    std::shared_ptr<PretendedRun> TheRun = std::make_shared<PretendedRun>();
    std::shared_ptr<ManualClock> Calendar = std::make_shared<ManualClock>();
    std::map<std::string, int> Told;  // analytics events by name
    Failure LastFailure;
    JsonTree Levels;

private:
    std::string _usualFolder;
    TemporaryFolder _folder;
};
