// What the progression does to the real ball on a real road.
#include <gmock/gmock.h>

#include "backend/request/LevelRequests.h"
#include "backend/request/SocialRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/UserManager.h"
#include "devtools/autopilot/Autopilot.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "level/run/LevelPatternGenerator.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/events/EventManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "metagame/shop/SkinsManager.h"
#include "metagame/social/ChallengeManager.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/ghosts/GhostManager.h"
#include "simulation/ghosts/VaziPlaybackDataConverter.h"
#include "simulation/powerups/LootBox.h"
#include "simulation/rider/Lunsa.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/rider/LunsaSkin.h"
#include "simulation/rider/VaziSkin.h"
#include "simulation/run/GameModeManager.h"
#include "support/StartedGame.h"

namespace {

// Runs real levels through LevelManager. Waiting is done in game time with Wait, Frames or Until,
// since both the road and the backend's answers need frames to move on.
class InRun : public StartedGame {
protected:
    void SetUp() override {
        Boot();
        // Without the countdown a run gets going at once.
        Level::Instance()->Countdown.CanShowCountdown = false;
    }

    static LevelManager& Driver() { return *LevelManager::Instance(); }
    static Vazi& Ball() { return *Level::Instance()->Vazi; }
    // The fourth entry; the lessons come before it.
    static std::string FirstLevel() { return Driver().AllLevels()[3]->GUID; }
    static Data::Event::EventData& RunningEvent() { return *EventManager::Instance()->GetCurrentEvents().front(); }

    // Being in play is not enough, because a level can still be paused at that point.
    bool Begins() {
        return Until([] { return Driver().InPlay && !Level::Instance()->IsPaused(); });
    }
    // Returns nothing, as ASSERT_TRUE requires; a failed assertion leaves this helper and not the
    // test that called it.
    void Play(const std::string& level) {
        Driver().StartGame(level);
        ASSERT_TRUE(Begins());
    }
    void Quit() {
        Driver().EndGame(LevelManager::FinishReasons::Quit);
        // Gives the end of the run time to reach the backend and its answer time to come back.
        Wait(1);
    }
    // Flies for longer than any event or challenge lasts.
    void OutlastIt() {
        ASSERT_TRUE(Begins());
        Autopilot::Engage(*Pilot::Find("good"));
        Wait(3);
        // Eight days are 691,200 seconds. They pass in the middle of the run, so the start was
        // still valid and only the result comes too late, which the popup then has to say.
        Skip(8 * 24 * 3600);
        Quit();
        EXPECT_TRUE(Until([] { return FindShown("PopupMessage") != nullptr; }));
    }
    // Flies on until a chest stands on the road.
    Component* FindChest(const LootBoxManager::Mission& mission) {
        Play(mission->LevelGUID);
        Autopilot::Engage(*Pilot::Find("good"));
        // EXPECT and not ASSERT, since this function returns a value. When no chest appears the
        // result is null, so callers check it.
        EXPECT_TRUE(Until([] { return LootBoxManager::Instance()->ClosestLootBox() != nullptr; }));
        return LootBoxManager::Instance()->ClosestLootBox();
    }
};

}  // namespace

TEST_F(InRun, AChestOnTheRoadIsBroughtHomeToTheShelf) {
    LootBoxManager& chests = *LootBoxManager::Instance();
    // Opens what is ready, to make room on the shelf for the chest to come. The loop uses a copy
    // because opening changes the original.
    for (auto shelf = chests.LootBoxes(); const auto& [slot, box] : shelf)
        if (LootBoxManager::TimeRemaining(box) == 0) chests.OpenLootBox(box, false, {}, {});
    // The answers have to be in before the boxes are counted.
    Wait(1);
    size_t before = chests.LootBoxes().size();
    LootBoxManager::Mission mission = chests.LootBoxMission().begin()->second;
    // Changes the manager's own mission, so the chest stands early on the road and the flight
    // stays short.
    mission->Distance = 2000;
    auto* chest = dynamic_cast<LootBox*>(FindChest(mission));
    ASSERT_TRUE(chest);
    EXPECT_EQ(chest->Sprite->Sprite, chests.GetLootBoxSprite(mission->Rarity));

    // The chest is brought to the ball, which spares the test from steering; the frames let the
    // contact be noticed.
    chest->Node().SetPosition(Ball().Position());
    Frames(3);
    EXPECT_FALSE(chest->Node().IsActive());
    Quit();
    // Only after the run has ended is the mission used up and the box on the shelf.
    EXPECT_FALSE(chests.LootBoxMission().contains(mission->Id));
    EXPECT_EQ(chests.LootBoxes().size(), before + 1);
}

TEST_F(InRun, TheLastLessonHasItsChestAndTheFallenRiderCanStillTakeIt) {
    LootBoxManager::Mission mission = LootBoxManager::Instance()->LootBoxMission().begin()->second;
    mission->LevelGUID = Driver().AllLevels()[2]->GUID;
    mission->Distance = 500;  // as the backend's first one
    Component* chest = FindChest(mission);
    ASSERT_TRUE(chest);
    // Valid only once LastRagdoll is set, which is why the wait below tests that first.
    auto rider = [] { return Ball().LastRagdoll->BodyTorso->Node().Position(); };
    Ball().Kill();
    // With more than 80 between rider and ball, it can only be the rider who touches the chest.
    ASSERT_TRUE(Until([&] { return Ball().LastRagdoll && glm::distance(rider(), Ball().Position()) > 80; }));
    chest->Node().SetPosition(rider());
    Frames(3);
    EXPECT_EQ(GameModeManager::CurrentResult()->LootBoxCollected.size(), 1u);
}

TEST_F(InRun, AnItemMakesTheBallQuickerAndSkinsAreWorn) {
    // Flies the same half second each time, so that two results differ only by what is worn.
    auto speedAfterHalfASecond = [&] {
        Play(FirstLevel());
        Input::Feed("key down Right");
        Input::Feed("key down Space");
        Wait(1);  // she has run around the ball
        // Lifts the ball and stops it, which gives both measurements the same start however the
        // first second went.
        Ball().SetStartingPosition(Ball().Position() + Vector2(0, 100));
        Ball().SoftBody->SetVelocity({0, 0});
        Wait(0.5f);
        float speed = Ball().SoftBody->Velocity().x;
        // Keys that stay down would reach into the next run.
        Input::Clear();
        Quit();
        Driver().ReturnToMainMenu();
        return speed;
    };
    EquipmentManager& items = *EquipmentManager::Instance();
    // The plain speed has to be measured with nothing worn that could help.
    items.Unequip(items.GetTorvekEquipped(), {}, {});
    Wait(1);
    float plain = speedAfterHalfASecond();

    auto sharp = std::ranges::find_if(items.AllEquipment, [](const EquipmentManager::Item& item) {
        return item->Stats().contains(Data::Equipment::Stats::SharperTurns);
    });
    ASSERT_NE(sharp, items.AllEquipment.end());
    items.Equip(*sharp, {}, {});
    SkinsManager& skins = *SkinsManager::Instance();
    // One skin for the ball and one for the rider. Each is unlocked before it is put on.
    for (int id : {1002, 2002}) {
        skins.UnlockSkin(id, {}, {});
        skins.SetSkin(id, {}, {});
    }
    Wait(1);
    // Asks for more than one percent: a plain speed of 200 has to become more than 202.
    EXPECT_GT(speedAfterHalfASecond(), plain * 1.01f);
    EXPECT_EQ(Ball().VaziSkin->CurrentSkin, skins.GetSkinConfigFromID(1002)->TextureName);
    EXPECT_EQ(Ball().Lunsa->LunsaSkin->CurrentSkin, skins.GetSkinConfigFromID(2002)->TextureName);
}

TEST_F(InRun, MutatorsOfTheRoadBuildItOfTheirOwnPatterns) {
    for (const EventManager::MutatorEventData& road : EventManager::Instance()->MutatorModeData) {
        SCOPED_TRACE(NameOf(road.Mutator));
        int wanted = 0;
        // Difficulties are bits. Chances of 1 and 4 give 5, so a pattern of 4 passes (4 & 5 is 4)
        // and one of 2 does not (2 & 5 is 0).
        for (const auto& chance : road.SpawnChances) wanted |= chance.Difficulty;
        // Each kind of event has tickets for three of them.
        size_t turn = size_t(&road - EventManager::Instance()->MutatorModeData.data());
        // Takes the first two events in turn, 0, 1, 0, 1, so that neither runs out of tickets
        // before the sixth mutator. The index comes from the address, so road has to stay a
        // reference into the vector.
        Data::Event::EventData& event = *EventManager::Instance()->GetCurrentEvents().at(turn % 2);
        // Replaces the event's own mutators, so only the one under test shapes the road.
        event.Mutators = {road.Mutator};
        Driver().TryStartEvent(event.GUID);
        ASSERT_TRUE(Begins());
        const Pattern& newest = *Level::Instance()->PatternGenerator->Last();
        EXPECT_TRUE(int(newest.Difficulty) & wanted) << newest.Data->Name;
        EXPECT_FALSE(LootBoxManager::Instance()->CanSpawnLootBox());
        Quit();
        Driver().ReturnToMainMenu();
    }
}

TEST_F(InRun, TheRecordingGoesWithAChallengeAndWithABetterScore) {
    Autopilot::Engage(*Pilot::Find("good"));
    Play(FirstLevel());
    Wait(8);  // far enough for a challenge
    Quit();
    // Kept as text, so that it can be compared with what the backend returns.
    const std::string recording = VaziPlaybackDataConverter::WriteJson(*GhostManager::Instance()->GetLastRecording());
    auto ghostOf = [&](const std::string& id) { return Ask(Backend::Request::Ghost::GetGhost(id)).GhostData->Ghost; };

    ChallengeManager& challenges = *ChallengeManager::Instance();
    std::string rival = Ask(Backend::Request::Challenge::GetRandomPlayer()).Players.at(0)->BackendPlayerID;
    const float distance = GameModeManager::CurrentResult()->Distance;
    // Sends the run just flown: its seed, its score and its recording are checked below.
    challenges.ChallengePlayer(rival, {}, {});
    ASSERT_TRUE(Until([&] { return challenges.FindChallengeFromUser(rival) != nullptr; }));
    const Data::Challenge::Entry& sent = *challenges.FindChallengeFromUser(rival);
    EXPECT_EQ(sent.Seed, GameModeManager::ModeOfRun()->Seed);
    // The score is the distance cut to a whole number: 812.7 counts as 812.
    EXPECT_EQ(sent.ScoreFrom, int(distance));
    // Comparing inside EXPECT_TRUE keeps the long recording out of a failure's output.
    EXPECT_TRUE(ghostOf(sent.GhostIDFrom) == recording);

    // Plays the backend's message of a new high score by hand; the client answers by storing the
    // recording under the event and the player.
    BackendClient::Current().OnNewHighScore("TIMED_EVENT", {{"eventID", RunningEvent().GUID}}, 1);
    Wait(1);
    EXPECT_TRUE(ghostOf("EV" + RunningEvent().GUID + "-" + sent.FromID) == recording);
}

TEST_F(InRun, AnEventCostsOneOfItsOwnTickets) {
    const int daily = Currencies::DailyTickets(), weekly = Currencies::WeeklyTickets();
    // The expectation below takes a ticket from the daily ones, so the event must be of that kind.
    ASSERT_EQ(RunningEvent().Type, Data::Event::EventType::Daily);
    Driver().TryStartEvent(RunningEvent().GUID);
    ASSERT_TRUE(Begins());
    Autopilot::Engage(*Pilot::Find("good"));
    Wait(3);
    Quit();
    EXPECT_EQ(std::pair(Currencies::DailyTickets(), Currencies::WeeklyTickets()), std::pair(daily - 1, weekly));
}

TEST_F(InRun, AnEventThatEndsMeanwhileIsSaidToBeOver) {
    Driver().TryStartEvent(RunningEvent().GUID);
    OutlastIt();
    EXPECT_THAT(TextOf("PopupMessage/LabelMessage"), testing::HasSubstr("event is over"));
}

TEST_F(InRun, AChallengeThatExpiresMeanwhileIsSaidToBeGone) {
    ChallengeManager& challenges = *ChallengeManager::Instance();
    auto isNew = [](const auto& each) { return each.second->State == Data::Challenge::ChallengeState::Pending; };
    // Relies on the started game having a pending challenge.
    const std::string id = std::ranges::find_if(challenges.GetChallenges(), isNew)->first;
    const auto accepted = challenges.AcceptChallenge(id, {}, {});
    // The run may start only when the backend has answered the acceptance.
    ASSERT_TRUE(Until([&] { return accepted->IsResolved(); }));
    ASSERT_TRUE(Driver().StartChallenge(id));
    OutlastIt();
    EXPECT_THAT(TextOf("PopupMessage/LabelMessage"), testing::HasSubstr("challenge is gone"));
}
