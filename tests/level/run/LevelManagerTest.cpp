#include "level/run/LevelManager.h"

#include <gmock/gmock.h>

#include "backend/cache/LocalDataPersistor.h"
#include "backend/request/EventRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/UserManager.h"
#include "engine/data/Files.h"
#include "level/run/Level.h"
#include "level/run/LevelPatternGenerator.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/Meta.h"
#include "metagame/events/EventManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "metagame/social/ChallengeManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "services/StandIn.h"
#include "simulation/ball/Vazi.h"
#include "simulation/ghosts/GhostManager.h"
#include "simulation/ghosts/VaziPlaybackDataConverter.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/GameModeManager.h"
#include "support/NoScreens.h"
#include "support/StartedGame.h"

using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

class Runs : public StartedGame {
protected:
    using Reasons = LevelManager::FinishReasons;
    // The flags for transition and wait tell Begins when the screen is free. Told keeps messages
    // in order, with fixed words for the update notice and the ticket popups, so that one list can
    // be compared at the end.
    struct NotedScreens : NoScreens {
        bool IsCovered = false, IsWaiting = false, HasBanner = false;
        int Refreshes = 0;
        std::vector<std::string> Told, Boards;
        void ShowTransition() override { IsCovered = true; }
        void HideTransition() override { IsCovered = false; }
        void ShowWait() override { IsWaiting = true; }
        void HideWait() override { IsWaiting = false; }
        void ShowMessage(const std::string& text) override { Told.push_back(text); }
        void ShowUpdateMessage(const std::string& text) override { Told.push_back("update"); }
        void ShowTicketsPopup(bool isDaily) override { Told.push_back(isDaily ? "daily" : "weekly"); }
        void ShowEventBanner(const Data::Event::EventData&) override { HasBanner = true; }
        void RefreshResultInfo() override { ++Refreshes; }
        void SendLeaderboardScore(const std::string& board, int64_t) override { Boards.push_back(board); }
    };

    void SetUp() override {
        // The level and its countdown exist only once the game has booted, so this comes first.
        Boot();
        RunUi::Use(Screens);
        Level::Instance()->Countdown.CanShowCountdown = false;
    }
    void TearDown() override { RunUi::Use(nullptr); }

    static LevelManager& Levels() { return *LevelManager::Instance(); }
    // The name has to be in the list, as the result of the search is used without a check.
    static std::string GuidOf(const std::string& name) {
        return (*std::ranges::find(Levels().AllLevels(), name, &LevelData::Name))->GUID;
    }
    // Returns the manager's own event, not a copy. Tests change it in place, and one that changes
    // it for a single step must put it back.
    static Data::Event::EventData& EventOf(Data::Event::EventType type) {
        return **std::ranges::find(EventManager::Instance()->GetCurrentEvents(), type, &Data::Event::EventData::Type);
    }
    static Data::Event::EventData& DailyEvent() { return EventOf(Data::Event::EventType::Daily); }
    static std::string Text(std::string_view key) { return TranslationSystem::Instance().GetString(key); }

    // The run has begun, or was given up; nothing covers the screen.
    bool Begins() {
        // A start that fails ends in the same state as one that works, so InPlay is what tells
        // them apart. It is asked only after the waiting is over.
        EXPECT_TRUE(Until([&] { return !Levels().IsGameLoading && !Screens->IsWaiting && !Screens->IsCovered; }));
        return Levels().InPlay;
    }
    std::shared_ptr<GameResult> FlyAndQuit() {
        Input::Feed("key down Space");
        Wait(2);
        Input::Feed("key up Space");
        // Taken before the run is ended. The reply fills in this very result later, perhaps when
        // another run is already on and the current result is a different one.
        std::shared_ptr<GameResult> result = GameModeManager::ModeOfRun()->Result;
        Levels().EndGame(Reasons::Quit);
        return result;
    }

    std::shared_ptr<NotedScreens> Screens = std::make_shared<NotedScreens>();
};

TEST_F(Runs, ARunIsReportedOnceAndOnlyWhenThePlayerIsSignedIn) {
    Levels().StartGame(GuidOf("Kettle Hills"));
    ASSERT_TRUE(Begins());
    int coins = Currencies::Ruvizaz();
    Wait(3);
    // The name covers each request to the backend; "Backend.Level_End" further down is a single
    // one.
    StandIn::Set("Backend", {.Fail = "offline"});
    std::shared_ptr<GameResult> result = FlyAndQuit();
    // The run is over already, so this second call must not lead to a second report.
    Levels().EndGame(Reasons::Quit);
    Wait(3);
    EXPECT_EQ(Screens->Refreshes, 0);

    StandIn::Reset();
    // The report has waited and goes out by itself once the backend answers again. The three
    // seconds after it leave time for a second report to show, if there were one.
    ASSERT_TRUE(Until([&] { return Screens->Refreshes > 0; }));
    Wait(3);
    EXPECT_EQ(Screens->Refreshes, 1);
    EXPECT_GT(result->Score, 0);
    // The coins are booked once, with the one report.
    EXPECT_EQ(Currencies::Ruvizaz(), coins + int(result->RuvizazCollected));
    EXPECT_FALSE(RunUi::Current().IsPopupVisible());
}

TEST_F(Runs, WhatARunHasBroughtIsThereAlsoIfTheReplyIsLost) {
    const LootBoxManager& chests = *LootBoxManager::Instance();
    const size_t shelved = chests.LootBoxes().size();
    const int coins = Currencies::Ruvizaz();
    Levels().StartGame(GuidOf("Kettle Hills"));
    ASSERT_TRUE(Begins());
    // Puts the level's chest into the running result, as if the ball had picked it up.
    GameModeManager::CurrentResult()->LootBoxCollected = {chests.CurrentLevelLootBox(GuidOf("Kettle Hills"))};
    // The reply does not arrive, yet the coins and the chest must reach the player all the same.
    // The chest may follow the coins by up to a second.
    StandIn::Set("Backend.Level_End", {.Lost = true});
    FlyAndQuit();
    ASSERT_TRUE(Until([&] { return Currencies::Ruvizaz() > coins; }));
    EXPECT_TRUE(Until([&] { return chests.LootBoxes().size() > shelved; }, 1));
}

TEST_F(Runs, ALateReplyBelongsToItsOwnRun) {
    // He has only just unlocked the first, so any run there is his best.
    std::string first = GuidOf("Halloween"), second = GuidOf("Kettle Hills");
    // Returns a copy of the scores as they are at the moment of the call, so a value taken before
    // can be compared with one taken after.
    auto bestScores = [] { return UserManager::Instance()->User->Server->BestScores; };
    double bestOfSecond = bestScores().ValueOr(second, {}).Score;

    Levels().StartGame(first);
    ASSERT_TRUE(Begins());
    // Three seconds are enough to leave the first level and begin the second before the answer
    // comes.
    StandIn::Set("Backend.Level_End", {.Late = 3});
    std::shared_ptr<GameResult> late = FlyAndQuit();
    Frames(2);
    Levels().ReturnToMainMenu();
    Levels().StartGame(second);
    ASSERT_TRUE(Begins());
    // The late answer goes into the result of the first run, to its best score and its
    // leaderboard. The second level's best score stays as it was.
    ASSERT_TRUE(Until([&] { return late->Score > 0; }));
    EXPECT_EQ(bestScores().ValueOr(first, {}).Score, late->Score);
    EXPECT_EQ(bestScores().ValueOr(second, {}).Score, bestOfSecond);
    EXPECT_THAT(Screens->Boards, ElementsAre(LevelManager::GetLeaderboardName(*Levels().FindLevel(first))));
    // Another run is being flown by now, so no result screen may be refreshed.
    EXPECT_EQ(Screens->Refreshes, 0);

    // The run that was on when the late reply came still gets a score of its own.
    std::shared_ptr<GameResult> next = FlyAndQuit();
    EXPECT_TRUE(Until([&] { return next->Score > 0; }));
}

TEST_F(Runs, AStartThatFailsLeavesTheMenuUsable) {
    // Four starts with ids that do not exist. Between them they tell the player just one thing,
    // that the ghost is not available.
    Levels().StartGame("no such level");
    EXPECT_FALSE(Begins());
    Levels().StartAnalyticalReplay("no such ghost");
    EXPECT_FALSE(Begins());
    EXPECT_FALSE(Levels().StartChallenge("no such challenge"));
    Levels().StartEventReplay({.GUID = "no such event"}, {});
    EXPECT_FALSE(Begins());

    Data::Event::EventData& event = DailyEvent();
    // One version up and the event asks for an update. The version is put back at once, so that
    // the next attempt can fail only for want of a ticket.
    ++event.ClientVersion;
    Levels().TryStartEvent(event.GUID);
    --event.ClientVersion;
    Currencies::UpdateCurrency(CurrencyType::DailyTicket, 0, CurrencyUpdateReason::Cheats);
    Levels().TryStartEvent(event.GUID);
    EXPECT_FALSE(Begins());

    StandIn::Set("Backend.Level_Begin", {.Fail = "broken"});
    Levels().StartGame(GuidOf("Kettle Hills"));
    // The earlier attempts were at events, and none of that may stay behind when an ordinary level
    // is started.
    EXPECT_FALSE(Levels().CurrentEventData);
    EXPECT_FALSE(Begins());
    // A backend that answers with an error and one that cannot be reached lead to different
    // messages, the last two in the list.
    StandIn::Set("Backend", {.Fail = "offline"});
    Levels().StartGame(GuidOf("Kettle Hills"));
    EXPECT_FALSE(Begins());
    EXPECT_THAT(Screens->Told, ElementsAre(Text("Ghost_NotAvailable"), "update", "daily",
                                           Text("UILevel_ErrorStartingLevel"), Text("UILevel_CannotStartNoInternet")));
}

TEST_F(Runs, AnEventTakesATicketAndItsReplayFliesTheSameRoad) {
    // A copy, as it is used until the end of the test, across the return to the menu.
    Data::Event::EventData event = DailyEvent();
    int tickets = Currencies::DailyTickets();
    Levels().TryStartEvent(event.GUID);
    ASSERT_TRUE(Begins());
    EXPECT_EQ(Currencies::DailyTickets(), tickets - 1);
    // The next one is on its way.
    EXPECT_NEAR(Meta::Player().Tickets.LastTimestampDailyTicketBelowMax, Meta::ServerNow(), 1000);
    EXPECT_TRUE(Screens->HasBanner);
    EXPECT_EQ(GameModeManager::ModeOfRun()->Seed, event.LevelSeed);
    EXPECT_EQ(UserManager::Instance()->User->Server->LastPlayedDailyID, event.GUID);
    // Road and values are noted just after the start. The replay is looked at in the same moment,
    // so the two lists of patterns must be equal and not merely begin alike.
    std::string road = Level::Instance()->PatternGenerator->GeneratedPatterns;
    std::vector<float> values = GameManager::Instance()->StartingGameplayValues.Values;
    std::shared_ptr<GameResult> result = FlyAndQuit();
    ASSERT_TRUE(Until([&] { return Screens->Refreshes == 1; }));

    // The recording is uploaded by hand, so that the replay has a ghost to fetch for this player
    // and event.
    Ask(Backend::Request::Event::UploadGhost(
        event.GUID, VaziPlaybackDataConverter::WriteJson(*GhostManager::Instance()->GetLastRecording())));
    LeaderboardEntry row{.UserId = UserManager::Instance()->User->BackendPlayerID};
    // The starting values depend on the equipment, so the row carries what was worn in the run.
    // From it the replay must arrive at the same values, up to rounding.
    for (const auto& item : EquipmentManager::Instance()->CurrentEquipment) row.Loadout.push_back(*item->Data);
    Levels().ReturnToMainMenu();

    Levels().StartEventReplay(event, row);
    ASSERT_TRUE(Begins());
    EXPECT_EQ(Level::Instance()->PatternGenerator->GeneratedPatterns, road);
    EXPECT_THAT(GameManager::Instance()->StartingGameplayValues.Values, Pointwise(FloatNear(0.001f), values));
    // Nobody ends the replay; it stops by itself when the recording is used up.
    ASSERT_TRUE(Until([] { return !Levels().InPlay; }));
    EXPECT_NEAR(GameModeManager::CurrentResult()->Distance, result->Distance, 350);  // its last moment is lost
    Wait(1);
    EXPECT_EQ(Screens->Refreshes, 1);  // the backend hears nothing of a replay
}

TEST_F(Runs, TheRivalOfARefusedStartDoesNotFlyInTheNextEvent) {
    // Looks below the ghost manager's node, and among inactive objects too, since a rival that is
    // not flying may be switched off.
    auto rival = [] { return GhostManager::Instance()->Node().GetInChildren<Vazi>(Inactive::Include); };
    StandIn::Set("Backend.Level_Begin", {.Fail = "broken"});
    // The rival is fetched before the backend refuses the start, so he is left behind. Without
    // that the check at the end would prove nothing.
    Levels().TryStartEvent(EventOf(Data::Event::EventType::Weekly).GUID);
    EXPECT_FALSE(Begins());
    ASSERT_TRUE(rival());

    StandIn::Reset();
    Levels().TryStartEvent(DailyEvent().GUID);  // which he leads
    ASSERT_TRUE(Begins());
    EXPECT_FALSE(rival());
}

TEST_F(Runs, AnEventOfAnEarlierClientIsFlownOnThePatternsThatAreHere) {
    // One version behind is allowed, other than one ahead, which asks the player to update.
    DailyEvent().ClientVersion = Backend::ClientVersion - 1;
    Levels().TryStartEvent(DailyEvent().GUID);
    EXPECT_TRUE(Begins());
}

TEST_F(Runs, AnAnalyticGhostBringsItsLevelAndSeed) {
    Levels().StartGame(GuidOf("Kettle Hills"));
    ASSERT_TRUE(Begins());
    int seed = GameModeManager::ModeOfRun()->Seed;
    FlyAndQuit();
    // The id of the recording is there only after its upload, and it is all that the replay is
    // given. Level and seed have to come with the ghost.
    ASSERT_TRUE(Until([] { return !GhostManager::Instance()->LastRecordingGhostID.empty(); }));
    Levels().ReturnToMainMenu();

    Levels().StartAnalyticalReplay(GhostManager::Instance()->LastRecordingGhostID);
    ASSERT_TRUE(Begins());
    EXPECT_EQ(GameModeManager::ModeOfRun()->Seed, seed);
    EXPECT_TRUE(Level::Instance()->Vazi->IsReplay);
}

TEST_F(Runs, AChallengeIsFlownOnItsSeedSettledAndReplayed) {
    ChallengeManager& challenges = *ChallengeManager::Instance();
    std::string me = UserManager::Instance()->User->BackendPlayerID, id;
    // Looks for a challenge sent to this player and not answered yet. If there are several, the
    // last one is taken.
    for (const auto& [key, entry] : challenges.GetChallenges())
        if (entry->ToID == me && entry->State == Data::Challenge::ChallengeState::Pending) id = key;
    auto accepted = challenges.AcceptChallenge(id, {}, {});
    ASSERT_TRUE(Until([&] { return accepted->IsResolved(); }));

    ASSERT_TRUE(Levels().StartChallenge(id));
    ASSERT_TRUE(Begins());
    EXPECT_EQ(GameModeManager::ModeOfRun()->Seed, challenges.FindChallenge(id)->Seed);
    std::shared_ptr<GameResult> result = FlyAndQuit();
    // The challenge's data comes with the reply, so only then can its state be Done.
    ASSERT_TRUE(Until([&] { return result->ChallengeData != nullptr; }));
    EXPECT_EQ(challenges.FindChallenge(id)->State, Data::Challenge::ChallengeState::Done);

    // Its replay has the same road, and is neither recorded nor reported.
    std::string road = Level::Instance()->PatternGenerator->GeneratedPatterns;
    GhostManager::Instance()->ClearGhost();
    // RestartGame goes by PlayMode, so the mode is set first.
    Levels().PlayMode = LevelManager::PlayModes::ReplayChallenge;
    Levels().RestartGame();
    ASSERT_TRUE(Begins());
    // The first road was noted after the flight and may have grown by some patterns. The replay
    // has only just begun, so its road must be the beginning of the other.
    EXPECT_THAT(road, testing::StartsWith(Level::Instance()->PatternGenerator->GeneratedPatterns));
    EXPECT_EQ(GameModeManager::ModeOfRun()->Seed, challenges.FindChallenge(id)->Seed);
    EXPECT_FALSE(GhostManager::Instance()->IsRecording());
    FlyAndQuit();
    Wait(1);
    // Still the one refresh of the first flight, although the replay has ended too.
    EXPECT_EQ(Screens->Refreshes, 1);

    // Without the challenge's record there is nothing to replay.
    Levels().ReturnToMainMenu();
    Levels().RestartGame();
    EXPECT_FALSE(Begins());
}

TEST_F(Runs, TheListOfLevelsSurvivesBrokenCachesAndReplies) {
    size_t count = Levels().AllLevels().size();
    std::string cached = LocalDataPersistor::LoadLocal("levels.json");
    // The cache holds the list just as Serialize writes it, so a fresh manager can read it back.
    EXPECT_EQ(cached, Json::Serialize(Levels().AllLevels()));
    // An object, an empty list, and a list without a single level: none may replace the list in
    // use.
    for (const char* broken : {"{}", "[]", "[null, 3]"}) {
        Levels().UpdateLevelsFromServerResponse(Json::Parse(broken));
        EXPECT_EQ(Levels().AllLevels().size(), count);
    }
    // One good level is enough for the reply to count. The other has a theme that does not exist
    // and is left out, so the list shrinks to 1.
    Levels().UpdateLevelsFromServerResponse(Json::Parse(R"([{"Name": "sound"}, {"Theme": 40}])"));
    EXPECT_EQ(Levels().AllLevels().size(), 1u);

    // A newly made manager stands for the next start of the game: it has only the cache to go by.
    // The list is returned as a copy.
    auto freshList = [] { return SceneObject::Create("Levels")->Add<LevelManager>()->AllLevels(); };
    EXPECT_EQ(freshList().size(), 1u);
    // A cache that cannot be used leads back to the full list from before the replies.
    LocalDataPersistor::SaveLocal("{\"no\": \"list\"}", "levels.json");
    EXPECT_EQ(freshList().size(), count);
}
