// A player's first week, through the requests alone: no screens, no levels, a clock moved by hand.
#include <filesystem>

#include <gmock/gmock.h>
#include <sys/mman.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include "backend/request/EquipmentRequests.h"
#include "backend/request/LevelRequests.h"
#include "backend/request/LootBoxRequests.h"
#include "backend/request/ShopRequests.h"
#include "backend/request/SocialRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "backend/user/UserSurroundings.h"
#include "engine/core/Loop.h"
#include "engine/data/Files.h"
#include "services/LocalWordFilter.h"
#include "services/backend/LocalBackend.h"
#include "simulation/ghosts/PlaybackData.h"
#include "support/GameContent.h"
#include "support/TemporaryFolder.h"

using namespace Backend::Request;
using Data::Shared;

namespace {

constexpr double Hour = 3600;

class MenusOpen : public UserSurroundings {
    bool IsMainMenuVisible() const override { return true; }
    bool IsLevelsMenuFree() const override { return true; }
};

class FirstWeek : public testing::Test {
protected:
    // Data folder, clock and random numbers are fixed before the first Launch, so that every test
    // begins with an empty folder and the same luck.
    FirstWeek() {
        UseGameContent();
        Files::SetDataFolder(_folder.Path);
        Clock::Replace(_clock);
        Random::Seed(1);
        WordFilter::Use(std::make_shared<LocalWordFilter>());
        UserSurroundings::Use(std::make_shared<MenusOpen>());
    }
    ~FirstWeek() override {
        // The program ends first, since it works with the clock and the folder that are taken away
        // below. The temporary folder itself goes last, with the members.
        Kill();
        UserSurroundings::Use(nullptr);
        Clock::Replace(nullptr);
        Resources::SetRoots({});
        Files::SetDataFolder(_before);
    }

    // ---- the program ----
    void Launch() {
        // Starts the program on whatever the folder holds: the first time a new database, after a
        // Kill the one left behind. The order matters, as the configuration and the first data are
        // asked for by a player who is logged in. A failed login ends only this function, not the
        // test.
        host::Server::Options options{.File = File("backend.db"), .AllowsCheats = true};
        BackendClient::Use(std::make_shared<LocalBackend>(options, 0.f));
        SceneObject::Create("user")->Add<UserManager>()->GuestLogin();
        Frames(10);
        ASSERT_TRUE(UserManager::BackendIsAuthenticated());
        GameConfigurationManager::UpdateConfigFromServer("default");
        Frames(3);
        // Read anew at every launch. The tests take the levels from it, and the game takes the
        // backend's time.
        Start = Ask(User::GetInitData());
        TimeHelper::SetServerTime(Start.Date());
    }
    // Nobody saves anything or says goodbye.
    void Kill() {
        // The game's objects go first, then the backend, then the configuration, so nothing in the
        // scene is left without the other two.
        Loop::Clear();
        BackendClient::Use(nullptr);
        GameConfigurationManager::Reset();
    }
    std::string File(const std::string& name) const { return _folder.Path + "/" + name; }
    void Frames(int count) {
        while (count-- > 0) {
            _clock->Advance(1 / 60.0);
            Loop::Frame(Loop::FixedFrame);
        }
    }
    void Wait(double seconds) {
        // One leap of the clock and a single frame, unlike Frames: 8.5 hours pass in one step, and
        // whatever needs several frames has not happened yet.
        _clock->Advance(seconds);
        Frames(1);
    }

    // ---- asking ----
    template <class T>
    ResultOf<T> Try(const RoutineOf<T>& operation) {
        // Turns the game's frames into a plain call that waits. It has no limit, so the operation
        // must resolve at some time, with success or failure.
        auto run = operation.Run();
        while (!run->IsResolved()) Frames(1);
        return run->Result();
    }
    template <class T>
    T Ask(const RoutineOf<T>& operation) {
        // For requests that must succeed. A refusal fails the test with its code and message; use
        // Try where a refusal is a normal answer.
        ResultOf<T> result = Try(operation);
        EXPECT_TRUE(result.IsSuccess()) << NameOf(result.AsFailure().Code) << " " << result.AsFailure().Message;
        return result.AsValue();
    }
    // Something that can be had once: `show` writes what the reply says into the wallet.
    template <class T, class F>
    T Claim(const std::string& what, const RoutineOf<T>& operation, F show) {
        // Claims, shows and compares, then sends the very same request again. That one must be
        // refused and must leave the wallet as it is, which catches a reward that is paid twice as
        // well as one that is refused but still paid. The operation therefore has to be one that
        // can be run twice.
        T given = Ask(operation);
        show(given);
        ExpectSameWallet(what);
        EXPECT_TRUE(Try(operation).IsFailure()) << what << " again";
        ExpectSameWallet(what + " again");
        ++Done[what];
        return given;
    }

    // ---- the player ----
    static const Data::GameConfiguration& Config() { return *GameConfigurationManager::Instance(); }
    Data::User::Server& Shown() { return *UserManager::Instance()->User->Server; }
    Shared<Data::User::Server> AtTheBackend() { return Ask(User::Load()).ServerData; }
    // The amount is the new total, not what was added: callers pass the balances from the replies.
    // An addition would go wrong as soon as the game had already shown part of it.
    static void Show(CurrencyType type, int amount) {
        Currencies::UpdateCurrency(type, amount, CurrencyUpdateReason::LevelPlayed);
    }
    static void Show(int ruvizaz, int rez) {
        Show(CurrencyType::Ruvizaz, ruvizaz);
        Show(CurrencyType::Rez, rez);
    }
    void ExpectSameWallet(const std::string& after) {
        // Runs at least 130 frames, and another 130 as long as a level can be gained, so that both
        // sides have come to rest before they are compared.
        do Frames(130);  // tickets come back, levels are reached
        while (UserManager::Instance()->CanLevelUp());
        auto stored = AtTheBackend();
        auto amounts = [](const Data::User::Server& player) {
            const Data::User::CurrencyData& wallet = player.Currencies;
            return std::tuple(wallet.Ruvizaz, wallet.Rez, wallet.DailyTicket, wallet.WeeklyTicket, player.XP,
                              player.Level);
        };
        // The game's copy against a fresh load. Experience and level are compared as well, because
        // a level reached on one side only would soon make the wallets differ.
        EXPECT_EQ(amounts(Shown()), amounts(*stored)) << after;
    }

    // ---- a day's doings ----
    Level::EndResponse PlayRun(Data::Level::StartLevelData start, float distance);
    void OpenBoxes();
    void ImproveEquipment();
    void GoShopping();
    void PlayEvents();
    void MeetPeople();
    void ClaimObjectives();
    void ClaimAchievements();

    User::GetInitDataResponse Start;
    std::map<std::string, int> Done;  // how often each thing succeeded

private:
    // Must take the folder in use before the constructor's body replaces it.
    std::string _before = Files::DataFolder();
    TemporaryFolder _folder;
    std::shared_ptr<ManualClock> _clock = std::make_shared<ManualClock>();
};

// Plays one run from beginning to end without a level. It begins a session, lets the time pass,
// reports the result, shows the totals and sends the same result again, which must be refused.
// What the run brings, such as boxes and points for objectives, is used by the day's other
// functions.
Level::EndResponse FirstWeek::PlayRun(Data::Level::StartLevelData start, float distance) {
    start.TorvekSkin = Shown().Skins.TorvekCurrentSkin;
    start.LunsaSkin = Shown().Skins.LunsaCurrentSkin;
    Level::BeginResponse begun = Ask(Level::Begin(start));
    EXPECT_EQ(begun.CurrentGameplayValues.size(), 31u);
    Level::PlayedRun run{
        .Distance = distance,
        .GameTime = distance / 250,
        .CheckpointPerformances = {Data::Level::CheckpointGrade::Gold, Data::Level::CheckpointGrade::Silver}};
    using Data::Statistic::Stat;
    run.Stats = {{Stat::FansHit, 20},
                 {Stat::OrbCollected, 60},
                 {Stat::MagnetCollected, 2},
                 {Stat::GhostCollected, 1},
                 {Stat::CurrencyMultiplierCollected, 2},
                 {Stat::EventFinished, 1}};
    auto player = AtTheBackend();
    // Brings home the boxes of all missions set for this level. They are what OpenBoxes finds
    // afterwards.
    for (const auto& [id, mission] : player->LootBoxMissions)
        if (mission->LevelGUID == start.LevelID) run.LootBoxCollected.push_back(mission);
    // The clock moves by just the time that the run reports.
    Wait(run.GameTime);

    Level::EndResponse end = Ask(Level::End(begun.SessionID, run));
    Show(CurrencyType::Ruvizaz, end.NewRuvizazTotal);
    // Runs of events use up tickets, so these totals are shown too; otherwise the wallets would
    // differ after each event.
    Show(CurrencyType::DailyTicket, end.DailyTicket);
    Show(CurrencyType::WeeklyTicket, end.WeeklyTicket);
    ExpectSameWallet("a run");
    EXPECT_TRUE(Try(Level::End(begun.SessionID, run)).IsFailure());
    ExpectSameWallet("the same run again");
    // Only ordinary runs leave a ghost, not those of events and challenges. Its distance is scaled
    // by the configuration's modifier, while the run itself reports the plain one.
    if (start.EventID.empty() && start.ChallengeID.empty())
        Ask(Ghost::SaveGhost({.Type = Data::Level::GhostDataType::Analytic,
                              .LevelID = start.LevelID,
                              .Seed = 7,
                              .Distance = Config().Level.DistanceModifier * distance,
                              .ClientVersion = 160,
                              .Ghost = PlaybackData::VaziPlaybackData{.Snapshots = {{.Time = 1}}}.Write()}));
    if (end.OfferAd)
        Claim("boost of a run", AdBoost::ApplyAdBoostSessionResultRequest(),
              [](const auto& boost) { Show(CurrencyType::Ruvizaz, boost.NewRuvizazTotal); });
    ++Done["run"];
    return end;
}

// Opens all boxes one after another, then the full fan chests, and at last takes missions until
// the backend refuses one. Those missions give the next runs something to collect.
void FirstWeek::OpenBoxes() {
    auto boxes = Ask(LootBox::GetLootBoxes()).UserLootBoxes;
    for (const auto& [id, box] : boxes->LootBoxes) {
        Ask(LootBox::StartUnlockingLootBoxRequest(id));
        // Too early, right after the unlocking began, and so it must be refused. After 8.5 hours
        // the same box opens. Since each box waits by itself, three of them take 25.5 hours and
        // the date can change within one round of the day.
        EXPECT_TRUE(Try(LootBox::OpenLootBoxRequest(id, false)).IsFailure());
        Wait(8.5 * Hour);
        Claim("box", LootBox::OpenLootBoxRequest(id, false),
              [](const auto& opened) { Show(opened.DropData->RuvizazBalance, opened.DropData->RezBalance); });
    }
    for (const auto& [id, chest] : boxes->FanChests)
        if (float(chest->Progress) >= Config().LootBox.FanChestTotal)
            Claim("fan chest", LootBox::OpenFanChest(id),
                  [](const auto& opened) { Show(opened.DropData->RuvizazBalance, opened.DropData->RezBalance); });
    // Judged by the list read at the top, before any chest was opened.
    if (boxes->FanChests.empty()) Ask(LootBox::GenerateFanChest(false));
    while (Try(LootBox::LootBoxGenerateMission()).IsSuccess()) ++Done["mission"];
}

void FirstWeek::ImproveEquipment() {
    auto player = AtTheBackend();
    // The list was loaded before the changes, so each item is tried once. Every item is put on in
    // turn and the last one stays on.
    for (const auto& [id, item] : player->Equipment) {
        Ask(Equipment::Equip(id));
        auto upgrade = Try(Equipment::UpgradeEquipment(id));
        // A refusal is normal here, for instance when the Ruvizaz does not suffice. The week as a
        // whole must still bring one upgrade.
        if (upgrade.IsFailure()) continue;
        Show(CurrencyType::Ruvizaz, upgrade.AsValue().RuvizazBalance);
        ExpectSameWallet("an upgrade");
        ++Done["upgrade"];
    }
}

// Buys the first good that the backend agrees to sell, follows it through to its delivery, and
// then tries every offered piece of equipment. Payment and delivery are separate requests, and the
// wallet is compared after each.
void FirstWeek::GoShopping() {
    auto shop = Ask(Shop::ListAvailableItemsRequest());
    for (const auto& item : shop.Items) {
        auto bought = Try(Shop::BuyGoodRequest(*item));
        if (bought.IsFailure()) continue;
        Show(bought.AsValue().RuvizazBalance, bought.AsValue().RezBalance);
        ExpectSameWallet(item->Name);
        // Every odd purchase, so the first, third and fifth, loses the program between the two
        // requests. The delivery must come just the same after the relaunch. The shop's list is
        // held here and outlives the Kill.
        if (++Done["purchase"] % 2) Kill(), Launch();  // paid, and not yet delivered
        auto delivery = Ask(Shop::ConsumePurchasedGoodsRequest());
        // Exactly the one just bought: more would mean that an earlier purchase had been left
        // over, none that this one was lost.
        ASSERT_EQ(delivery.GoodsData.size(), 1u) << item->Name;
        Show(delivery.GoodsData[0]->RuvizazBalance, delivery.GoodsData[0]->RezBalance);
        ExpectSameWallet("the delivery of " + item->Name);
        // A second request finds nothing, so a delivery is handed out once.
        EXPECT_TRUE(Ask(Shop::ConsumePurchasedGoodsRequest()).GoodsData.empty());
        // One good a day is enough. Refused ones do not get here, so the search goes on past them.
        break;
    }
    for (const auto& [index, offer] : shop.Data->ShopEquipment) {
        auto bought = Try(Shop::BuyEquipmentRequest(index, 1));
        if (bought.IsFailure()) continue;
        Show(CurrencyType::Ruvizaz, bought.AsValue().RuvizazBalance);
        ExpectSameWallet("an offered item");
        ++Done["offered item"];
    }
}

void FirstWeek::PlayEvents() {
    for (const auto& event : Ask(Event::GetCurrentEvents()).Events) {
        bool isOpen = event->State == Data::Event::EventState::Current && Shown().Level >= event->UnlockPlayerLevel;
        // An event is played only with both kinds of tickets in hand. The check reads the wallet
        // anew for every event, since each run may have used one up.
        if (!isOpen || Shown().Currencies.DailyTicket == 0 || Shown().Currencies.WeeklyTicket == 0) continue;
        PlayRun({.LevelID = event->LevelGUID, .EventID = event->GUID}, 9000);
        ++Done["event"];
        // The price is checked beforehand because Claim takes a refusal for a failure. Claim also
        // sees to it that a second refill right afterwards is refused.
        if (event->Type == Data::Event::EventType::Daily &&
            Shown().Currencies.Rez >= Config().Events.TicketRefillRezCost)
            Claim("refill", Event::RefillEventTicketsRequest(event->Type), [](const auto& refill) {
                Show(CurrencyType::DailyTicket, refill.TotalTicketAmount);
                Show(CurrencyType::Rez, refill.RezBalance);
            });
    }
    // Rewards are asked for after the day's events, so the list is as fresh as it can be. Each is
    // claimed by its own ID.
    for (const auto& reward : Ask(Rewards::GetRewards()).Rewards)
        Claim("event's reward", Rewards::ClaimReward(reward->RewardID),
              [](const auto& claimed) { Show(claimed.RewardResult->RuvizazTotal, claimed.RewardResult->RezTotal); });
}

// Answers the requests that wait, sends new ones to strangers, challenges a friend and works
// through the challenges. Much of this only bears fruit on later days, and so the counts in Done
// are checked after the whole week.
void FirstWeek::MeetPeople() {
    std::string self = UserManager::Instance()->User->BackendPlayerID;
    for (const auto& request : Ask(Friend::GetRequests()).Requests)
        if (request->BackendPlayerID == self) Ask(Friend::AcceptRequest(request->FriendID)), ++Done["friend"];
    for (const auto& player : Ask(Friend::GetRandomPlayers()).Players) Ask(Friend::CreateRequest(player->FriendCode));

    // One friend is challenged; the others have a hand free for a challenge of their own.
    std::string level = Json::Text(Start.Levels[3], "GUID");
    for (const auto& [id, known] : Ask(Friend::GetFriends()).UserFriends.Friends) {
        // A refusal is passed over, since a challenge may not be possible each day.
        if (Try(Challenge::Request({.FriendID = id, .LevelGUID = level, .Score = 3000})).IsSuccess())
            ++Done["challenge sent"];
        break;
    }
    using Data::Challenge::ChallengeState;
    for (const auto& challenge : Ask(Challenge::GetRequests()).ChallengeEntries) {
        if (challenge->State == ChallengeState::Pending && challenge->ToID == self) {
            Claim("challenge accepted", Challenge::Accept(challenge->ChallengeID),
                  [](const auto& accepted) { Show(CurrencyType::Rez, accepted.RezTotal); });
            // The list still has the state from before the run. The new one from the reply is
            // written into it, so that a challenge finished by this very run passes the checks
            // below and its reward is claimed at once.
            challenge->State = PlayRun({.LevelID = challenge->LevelGUID, .ChallengeID = challenge->ChallengeID}, 5000)
                                   .ChallengeData->State;
        }
        // Counts challenges that this player sent and someone else has finished; the reward below
        // is claimed for both directions.
        if (challenge->State == ChallengeState::Done && challenge->FromID == self) ++Done["challenge answered"];
        if (challenge->State == ChallengeState::Done)
            Claim("challenge's reward", Challenge::ClaimReward(challenge->ChallengeID),
                  [](const auto& reward) { Show(CurrencyType::Ruvizaz, reward.RuvizazTotal); });
    }
}

void FirstWeek::ClaimObjectives() {
    const auto& kinds = Config().Objectives.ObjectivesData;
    for (const auto& [slot, objective] : Ask(Objective::GetObjectivesRequest()).Objectives.DailyObjectives) {
        // An ID of 0 has to be sorted out first, as at() is then not asked for it. An objective is
        // claimable once its progress has reached the count of its kind.
        if (objective->ID == 0 || objective->Progress < kinds.at(objective->ID)->Count) continue;
        Claim("objective", Objective::ClaimRewardRequest(slot, false),
              [](const auto& claimed) { Show(CurrencyType::Ruvizaz, claimed.RuvizazBalance); });
    }
}

// Sends the statistics and gets back what can be claimed. All of it is claimed in one request,
// which Claim then repeats and expects to be refused.
void FirstWeek::ClaimAchievements() {
    std::vector<int> reached;
    for (const auto& achievement :
         Ask(User::UpdateStatsAndTutorials(Shown().Stats, Shown().Tutorials)).ClaimableAchievements)
        // What is paid counts for this one, which can then be claimed again.
        if (achievement->StatType != Data::Statistic::Stat::RuvizazCollected)
            reached.push_back(int(achievement->StatType));
    // With nothing reached there is nothing that could be refused the second time, so no request
    // is made.
    if (!reached.empty())
        Claim("achievement", User::ClaimAchievementRewards(reached),
              [](const auto& paid) { Show(paid.RuvizazBalance, paid.RezBalance); });
}

}  // namespace

TEST_F(FirstWeek, IsShownAsTheBackendHasItAndPaidOnce) {
    Launch();
    std::string player = UserManager::Instance()->User->BackendPlayerID;
    Ask(User::UpdateConsent(Consent::Accepted, Consent::Rejected));
    Ask(User::ChangeName("Ada"));
    // The first three levels are played once each as lessons; the days below begin with the
    // fourth.
    for (int lesson = 0; lesson < 3; ++lesson)
        PlayRun({.LevelID = Json::Text(Start.Levels[size_t(lesson)], "GUID")}, 400);
    // The finished lessons are sent to the backend before the gift of free Rez is claimed.
    Shown().Tutorials.CompletedTutorials = Data::Tutorial::TutorialSection(1 + 2 + 4 + 1024 + 2048);
    Ask(User::UpdateStatsAndTutorials(Shown().Stats, Shown().Tutorials));
    Claim("free Rez", Tutorial::ClaimTutorialFreeRezRequest(),
          [](const auto& gift) { Show(CurrencyType::Rez, gift.RezTotal); });

    // Runs and events come first, because they bring the boxes, objectives and achievements that
    // are claimed later in the same day.
    for (int day = 0; day < 7; ++day) {
        SCOPED_TRACE(day);
        Claim("daily reward", DailyReward::Claim(),
              [](const auto& reward) { Show(reward.RuvizazBalance, reward.RezBalance); });
        // The level is read for each entry, so one that is unlocked by the run before it is played
        // on the same day. Distances grow from 4000 on the first day to 7000 on the seventh.
        for (size_t i = 3; i < Start.Levels.size(); ++i)
            if (Json::Integer(Start.Levels[i], "UnlockLevel") <= Shown().Level &&
                Json::Integer(Start.Levels[i], "Celebration") == 0)
                PlayRun({.LevelID = Json::Text(Start.Levels[i], "GUID")}, 4000 + 500.f * float(day));
        PlayEvents();
        OpenBoxes();
        ImproveEquipment();
        GoShopping();
        MeetPeople();
        ClaimObjectives();
        ClaimAchievements();

        // The night passes while no program runs: the clock moves between Kill and Launch, and the
        // next day is first noticed at the login.
        Kill();
        Wait(24 * Hour);
        Launch();
        ExpectSameWallet("the night");
    }
    EXPECT_EQ(UserManager::Instance()->User->BackendPlayerID, player);
    EXPECT_GE(Shown().Level, 5);
    // Most of the above is skipped or refused without a failure when it is not possible. This list
    // makes sure that each thing really happened at least once in the week.
    for (const char* what : {"run", "boost of a run", "box", "mission", "upgrade", "purchase", "offered item", "event",
                             "event's reward", "friend", "challenge sent", "challenge answered", "challenge accepted",
                             "objective", "challenge's reward", "fan chest", "refill", "achievement"})
        EXPECT_GT(Done[what], 0) << what;
}

TEST_F(FirstWeek, TheFirstStepsCanBeBrokenOffAnywhere) {
    Launch();
    // The program ends before the backend has seen the request, and again before the game has used the answer.
    auto step = [&]<class T>(const std::function<RoutineOf<T>()>& operation) {
        // Compared as text, so any field that changed shows, not only the wallet. The first run is
        // started and gets no frame, so it must leave no trace. After the second, the answer is
        // dropped with the program, and the relaunched game must know the result from the backend.
        std::string before = Json::Serialize(*AtTheBackend());
        operation().Run();
        Kill(), Launch();
        EXPECT_EQ(Json::Serialize(Shown()), before);
        T answer = Ask(operation());
        Kill(), Launch();
        EXPECT_EQ(Json::Serialize(Shown()), Json::Serialize(*AtTheBackend()));
        return answer;
    };
    auto once = [&]<class F>(F operation) {
        // The std::function gives step the type to deduce T from. After step has succeeded once, a
        // further try has to be refused.
        auto answer = step(std::function(operation));
        EXPECT_TRUE(Try(operation()).IsFailure());
        return answer;
    };
    auto play = [&](size_t level, Level::PlayedRun run) {
        // The session outlives two relaunches before its end is accepted.
        std::string session = Ask(Level::Begin({.LevelID = Json::Text(Start.Levels[level], "GUID")})).SessionID;
        return once([&] { return Level::End(session, run); });
    };
    step(std::function([] { return User::UpdateConsent(Consent::Accepted, Consent::Rejected); }));
    int earned = play(0, {.Distance = 50, .GameTime = 9}).RuvizazAwarded +
                 play(1, {.Distance = 50, .GameTime = 9}).RuvizazAwarded;
    auto mission = step(std::function([] { return LootBox::LootBoxGenerateMission(); })).NewMissionData;
    Level::EndResponse third = play(2, {.LootBoxCollected = {mission}, .Distance = 900, .GameTime = 9});
    ASSERT_EQ(third.NewLootBoxes.size(), 1u);
    std::string box = third.NewLootBoxes[0]->LootBoxID;
    step(std::function([] { return User::ChangeName("Ada"); }));
    once([&] { return LootBox::StartUnlockingLootBoxRequest(box); });
    once([] { return Tutorial::ClaimTutorialFreeRezRequest(); });
    // Opened with true right after the unlocking began, so without the 8.5 hours, and paid for in
    // Rez.
    auto drop = once([&] { return LootBox::OpenLootBoxRequest(box, true); }).DropData;
    step(std::function([&] { return Equipment::Equip(drop->EquipmentDropped.at(0).Equipment->EquipmentID); }));
    // Collects every source of Ruvizaz: four runs and the chest. The wallet below must hold
    // exactly this sum.
    earned += third.RuvizazAwarded + drop->RuvizazDropped + play(3, {.Distance = 6000, .GameTime = 25}).RuvizazAwarded;

    ExpectSameWallet("the lessons");
    EXPECT_EQ(Shown().DisplayName, "Ada");
    EXPECT_EQ(Shown().Level, 2);
    EXPECT_EQ(Shown().Currencies.Ruvizaz, earned);
    EXPECT_EQ(Shown().Currencies.Rez, 10 - 5 + 2);  // the gift, the chest, the level
    EXPECT_EQ(Shown().Equipment.size(), 2u);
}

TEST_F(FirstWeek, BeginsAnewWithoutTheDatabaseOrWithoutThePlayersFile) {
    auto remove = [&](std::string_view start) {
        // Files can only be replaced under a program that has ended. The start of the name also
        // takes in files that lie beside the database under a longer name.
        Kill();
        for (const auto& file : std::filesystem::directory_iterator(File("")))
            if (file.path().filename().string().starts_with(start)) std::filesystem::remove(file);
        Launch();
    };
    Launch();
    std::string name = UserManager::Instance()->User->Username;
    Ask(Tutorial::ClaimTutorialFreeRezRequest());
    remove("backend.db");
    // The player's file brings back the name, but the account behind it is new and the gift of Rez
    // is gone with the database. Losing game.json instead leads to another name.
    EXPECT_EQ(UserManager::Instance()->User->Username, name);
    EXPECT_EQ(UserManager::Instance()->User->BackendPlayerID, AtTheBackend()->BackendPlayerID);
    EXPECT_EQ(Shown().Currencies.Rez, 0);
    remove("game.json");
    EXPECT_NE(UserManager::Instance()->User->Username, name);
}

TEST_F(FirstWeek, AKilledProgramLosesNothingAndGetsNothingTwice) {
    Launch();
    std::string player = UserManager::Instance()->User->BackendPlayerID;
    // A million Rez lasts for all rounds, and every later count of purchases is worked out from
    // it.
    Ask(Backend::Request::Ask<Response>("Cheats", Data::Cheat::CheatType::GainRez,
                                        Data::Cheat::InventoryData{.Amount = 1'000'000}));
    Kill();
    // The killed program counts here what the backend has confirmed to it.
    void* shared = mmap(nullptr, sizeof(int), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    auto& bought = *new (shared) std::atomic<int>(0);
    // Ever later, and at least until it has got as far as buying something.
    for (int delay = 10; delay <= 230 || bought == 0; delay += delay < 230 ? 20 : delay) {
        // Twelve delays from 10 to 230 ms in steps of 20, then doubled for as long as no purchase
        // has been confirmed on this machine.
        ASSERT_LT(delay, 30'000) << "nothing can be bought";
        pid_t program = fork();
        if (program == 0) {
            // Fires once, since the interval is zero. 230 ms become 0 s and 230'000 microseconds.
            itimerval timer{{}, {delay / 1000, delay % 1000 * 1000}};  // its signal ends the process
            setitimer(ITIMER_REAL, &timer, nullptr);
            for (Launch(); !HasFailure();) {
                // 100 Ruvizaz for 10 Rez
                Ask(Shop::BuyGoodRequest({.ShortCode = "Bundle_Ruvizaz_Small", .CurrencyCode = "REZ"}));
                // Stands between payment and delivery, so the signal can strike before the
                // payment, before the count, or before the delivery, and each must come out right.
                if (!HasFailure()) ++bought;
                Ask(Shop::ConsumePurchasedGoodsRequest());
            }
            // The child must not return into the test, where it would clean up the folder that the
            // parent still needs.
            _exit(1);
        }
        int status = 0;
        waitpid(program, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGALRM) << "it ended by itself, with " << status;

        // Continues from the files as the signal left them, and fetches any purchase that was paid
        // but not handed over.
        Launch();
        Ask(Shop::ConsumePurchasedGoodsRequest());
        Data::User::CurrencyData wallet = AtTheBackend()->Currencies;
        // With 999'970 Rez left, 3 purchases were paid and 300 Ruvizaz must be there. The sums run
        // over all rounds, because the wallet is carried on from one to the next.
        int paid = (1'000'000 - wallet.Rez) / 10;
        EXPECT_EQ(UserManager::Instance()->User->BackendPlayerID, player);
        EXPECT_THAT(paid - bought, testing::AnyOf(0, 1)) << delay;  // the last reply may not have arrived
        EXPECT_EQ(wallet.Ruvizaz, paid * 100) << delay;
        // Starts the next round from the true number, so that a reply lost in this one is not
        // counted against it again.
        bought = paid;
        Kill();
    }
    munmap(shared, sizeof(int));
}
