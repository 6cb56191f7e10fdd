/*
 * Checks the loot box manager against a backend that counts each request by its key and can be
 * broken, cut off or given a forged reply through Line. A test signs in and starts the managers,
 * or calls Launch for both, then makes chests with cheats or puts missions straight into the
 * manager. Answers arrive in later frames, so an action is followed by Frames, Wait or Succeeds
 * before its effect is checked. The results are read from the manager's own collections, the
 * messages on Screens and the counts in Line->Sent.
 */
#include "backend/request/LootBoxRequests.h"
#include "backend/user/FailurePopup.h"
#include "metagame/Progression.h"

using Data::LootBoxRarity;
using testing::ElementsAre;

namespace {

class Chests : public Progression {
protected:
    static constexpr const char* Fetch = "LootBox_GetLootBoxes";

    // The cheat makes the box in the backend, and the repair and four frames bring it into the
    // manager. The entry with the highest slot is taken for the new one, which holds as long as
    // slots fill upwards. The map must not be empty here, or std::prev has nothing to step back
    // to.
    LootBoxManager::Box NewBox(LootBoxRarity rarity) {
        Cheat(CheatType::GenerateChest, Data::Cheat::GenerateChestData{rarity});
        OnRepairLootBoxes();
        Frames(4);
        return std::prev(Boxes().LootBoxes().end())->second;
    }
    // The mission goes into the manager's map without asking the backend. The returned pointer
    // shares the stored object, so a test can compare identity and see later changes such as
    // MissionFailCount.
    static LootBoxManager::Mission AddMission(const std::string& id, float distance) {
        Data::LootBox::LootBoxMissionData mission{id, "hills", LootBoxRarity::Bronze, distance};
        return Boxes().LootBoxMission()[id] = std::make_shared<Data::LootBox::LootBoxMissionData>(mission);
    }
};

}  // namespace

TEST_F(Chests, AreFetchedOnceAndAfterAFailureEveryFiveSecondsOfPlay) {
    SignIn();
    Line->Break(Fetch);
    StartManagers();
    EXPECT_FALSE(Boxes().IsInitialized());
    // With the time scale at 0 the retry timer stands still, so eight real seconds add nothing to
    // the first request.
    Time::SetScale(0);
    Wait(8);
    EXPECT_EQ(Line->Sent[Fetch], 1);
    Time::SetScale(1);
    // Eleven seconds hold two waits of five, so the one request becomes three.
    Wait(11);
    EXPECT_EQ(Line->Sent[Fetch], 3);
    EXPECT_EQ(Screens->Messages.size(), 1u) << "the same message is still open";

    Line->Mend();
    // While the line is unavailable no retry is sent at all. The wait has long run out by the time
    // it returns, so the fourth request goes out within three frames.
    Line->IsAvailable = false;
    Wait(20);
    EXPECT_EQ(Line->Sent[Fetch], 3);
    Line->IsAvailable = true;
    Frames(3);
    EXPECT_TRUE(Boxes().IsInitialized());
    // An hour passes in steps of a minute, each with a second of frames in which a further request
    // could go out. The count stays at three failures and one success.
    for (int minute = 0; minute < 60; ++minute) Skip(60), Wait(1);
    EXPECT_EQ(Line->Sent[Fetch], 4);
}

TEST_F(Chests, SwitchedOffDoNotHoldUpTheStart) {
    SignIn();
    // This must stand between the two calls: SignIn loads the configuration from the server and
    // would overwrite it, and StartManagers already reads it.
    TunedConfig().LootBox.IsActive = false;
    StartManagers();
    EXPECT_TRUE(Boxes().IsInitialized());
    EXPECT_EQ(Line->Sent[Fetch], 0);
    // Without a failure answer the refusal is silent. The next call passes Popup, and so exactly
    // one message is expected from the two.
    EXPECT_FALSE(Boxes().ApplyAdBoostLootBox({}, {}));
    EXPECT_FALSE(Boxes().ApplyAdBoostLootBox({}, Popup));
    EXPECT_THAT(Screens->Messages, ElementsAre(Translated("UILootbox_FeatureDisabled")));
}

TEST_F(Chests, OpenForExactlyTheirPrice) {
    Launch();
    auto box = NewBox(LootBoxRarity::Silver);
    Give(CheatType::GainRez, LootBoxManager::RemainingRezCost(box) - 1);
    EXPECT_FALSE(Boxes().OpenLootBox(box, true, {}, {}));
    EXPECT_THAT(Screens->Messages, ElementsAre("UILootbox_NotEnoughRezToOpen"));
    // This asks the backend directly, past the manager's own check, to show that it refuses the
    // low wallet too.
    EXPECT_EQ(int(Try(Backend::Request::LootBox::OpenLootBoxRequest(box->LootBoxID, true, 100)).AsFailure().Code), 812);

    // One more Rez makes price - 1 into the exact price, so the wallet must end at 0.
    Give(CheatType::GainRez, 1);
    auto open = [&](auto done, auto failed) { Boxes().OpenLootBox(box, true, done, failed); };
    EXPECT_TRUE(Succeeds(open));
    EXPECT_EQ(Currencies::Rez(), 0);
    EXPECT_TRUE(Boxes().LootBoxes().empty());
    EXPECT_FALSE(Items().AllEquipment.empty());
}

TEST_F(Chests, UnlockOneAtATimeAlsoWhileTheGameIsClosed) {
    Launch();
    NewBox(LootBoxRarity::Bronze);
    auto second = NewBox(LootBoxRarity::Bronze);
    auto first = Boxes().LootBoxes().at(0);
    EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Boxes().StartUnlockingLootBox(first, done, failed); }));
    EXPECT_FALSE(Boxes().StartUnlockingLootBox(second, {}, {}));
    // The false asks to open without paying, which has to wait until the unlocking is over.
    EXPECT_FALSE(Boxes().OpenLootBox(first, false, {}, {}));
    EXPECT_THAT(Screens->Messages,
                ElementsAre(Translated("UILootbox_ErrorUnlockInProgress"), Translated("UILootbox_StillUnlocking")));

    Kill();
    // The hour passes while no manager exists. The new launch reads the same backend file, so the
    // start of the unlocking is still known there.
    Skip(Hour);
    Launch();
    EXPECT_TRUE(Boxes().HasCurrentlyOpeningLootBox());
    EXPECT_EQ(LootBoxManager::TimeRemaining(Boxes().LootBoxes().at(0)), 0);
    // The finished box still counts as the currently opening one, yet the next may start. The
    // pointer to the second box dates from before the restart and is still accepted.
    EXPECT_TRUE(Boxes().StartUnlockingLootBox(second, {}, {})) << "a ready one does not block";
}

TEST_F(Chests, AReplyWithoutItsDropLeavesTheWalletAndReloadsThePlayer) {
    Launch();
    auto box = NewBox(LootBoxRarity::Bronze);
    Give(CheatType::GainRez, 100);
    int reloads = Line->Sent["User_GetServerData"];
    // The forged reply has an empty scriptData, and the real request does not reach the backend.
    // The manager still reports success, keeps the 100 Rez and asks once more for the player's
    // data.
    Line->Forge("LootBox_OpenLootBox", {{"scriptData", JsonTree::object()}});
    EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Boxes().OpenLootBox(box, true, done, failed); }));
    EXPECT_EQ(Currencies::Rez(), 100);
    EXPECT_EQ(Line->Sent["User_GetServerData"], reloads + 1);
}

TEST_F(Chests, OfAnotherAccountAreNeverShown) {
    Launch();
    NewBox(LootBoxRarity::Gold);
    UserManager::Instance()->SwitchAccount(UserManager::Services::Guest);
    Boxes().Init();
    EXPECT_FALSE(Boxes().IsInitialized());
    EXPECT_TRUE(Boxes().LootBoxes().empty());

    // Logging in is enough to fill the manager for the new account, without another call of Init.
    // The gold chest stays with the account before.
    UserManager::Instance()->GuestLogin();
    Wait(1);
    EXPECT_TRUE(Boxes().IsInitialized());
    EXPECT_TRUE(Boxes().LootBoxes().empty());
}

TEST_F(Chests, PickupsStandForTheReachedMissionsInTheirOrder) {
    Launch();
    // With 1000 reached, B at exactly 1000 counts and C at 1001 does not. The first two pickups
    // therefore get B and A, and the third gets none.
    auto b = AddMission("B", 1000), a = AddMission("A", 900), far = AddMission("C", 1001);
    TheRun->Level = "hills";
    TheRun->Reached = 1000;
    auto pickupAt = [](float x) {
        SceneObject* node = SceneObject::Create("Chest");
        node->SetPosition({x, 0});
        return node->Add<SpriteRenderer>();
    };
    Component *first = pickupAt(500), *second = pickupAt(300);
    EXPECT_EQ(Boxes().LinkMissionToLootBox(*first), b);
    EXPECT_EQ(Boxes().LinkMissionToLootBox(*second), a);
    EXPECT_EQ(Boxes().LinkMissionToLootBox(*pickupAt(100)), nullptr);

    // The pickup at 100 has no mission and is passed over despite its smaller x. Hidden and
    // destroyed pickups drop out as well, so in the end nothing is left.
    EXPECT_EQ(Boxes().ClosestLootBox(), second);
    second->Node().SetActive(false);
    EXPECT_EQ(Boxes().ClosestLootBox(), first);
    Destroy(&first->Node());
    EXPECT_EQ(Boxes().ClosestLootBox(), nullptr);

    Boxes().Reset();
    TheRun->IsNormal = false;
    EXPECT_FALSE(Boxes().CanSpawnLootBox());
}

TEST_F(Chests, ComeNearerWithEachNormalRunThatGotHalfWay) {
    Launch();
    auto mission = AddMission("A", 1000);
    // The rows share one mission, so the count carries over. 500 of 1000 is exactly half and adds
    // nothing, 501 adds one, and 900 in a run that is not normal leaves it at one.
    for (auto [distance, isNormal, fails] : {std::tuple(500.f, true, 0), {501.f, true, 1}, {900.f, false, 1}}) {
        TheRun->IsNormal = isNormal;
        Boxes().CheckMissionResults("hills", {.Distance = distance}, {}, {});
        EXPECT_EQ(mission->MissionFailCount, fails) << distance;
    }
    // One counted failure brings the chest from 1000 to 900.
    EXPECT_FLOAT_EQ(Boxes().LootBoxDistance(*mission), 900);
}

TEST_F(Chests, OneThatIsBroughtHomeTakesItsSlotAndMakesWayForTheNextMission) {
    Launch();
    EXPECT_TRUE(Boxes().LootBoxMission().empty()) << "not before the second lesson";
    FinishLessons();
    ASSERT_TRUE(Boxes().HasMissionsForLevel(LevelID(2)));
    // PlayRun collects each mission it has reached, so 900 has to be far enough for the one in
    // this level.
    PlayRun({.LevelID = LevelID(2)}, 900);
    EXPECT_TRUE(Boxes().LootBoxes().contains(0));
    EXPECT_FALSE(Boxes().HasMissionsForLevel(LevelID(2)));
    EXPECT_TRUE(Boxes().HasMissionsForLevel(LevelID(FirstLevel)));
    EXPECT_EQ(Line->Sent["LootBox_GenerateMission"], 2);
}

TEST_F(Chests, TheFansChestFillsOpensAndComesBackAlsoWhileTheGameIsPaused) {
    Launch();
    ASSERT_EQ(Boxes().FanChests().size(), 1u);
    auto chest = Boxes().FanChests().begin()->second;
    // The fraction is cut off, not rounded: 7.9 fans give a progress of 7.
    Boxes().CheckMissionResults("", {.Stats = {{Stat::FansHit, 7.9}}}, {}, {});
    EXPECT_EQ(chest->Progress, 7);
    EXPECT_FALSE(Boxes().OpenFanChest(chest, {}, {}));
    EXPECT_FALSE(Boxes().TryGenerateFanChest(true)) << "one at a time";

    // Each PlayRun reports 20 FansHit, and three of them fill the chest.
    for (int run = 0; run < 3; ++run) PlayRun({.LevelID = LevelID(FirstLevel)}, 500);
    // This shortens the wait for the game alone. The backend keeps its own, which is why the
    // request after four seconds brings no chest.
    TunedConfig().LootBox.FanChestReloadTimeMS = 4000;
    EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Boxes().OpenFanChest(chest, done, failed); }));
    EXPECT_NEAR(LootBoxManager::TimeReloadRemaining(), 4000, 200);
    Time::SetScale(0);
    // Three seconds are less than the four of the reload and two more exceed them, although the
    // time scale is 0.
    Wait(3);
    EXPECT_EQ(Line->Sent["LootBox_GenerateFanChest"], 1);
    Wait(2);
    EXPECT_EQ(Line->Sent["LootBox_GenerateFanChest"], 2);
    EXPECT_TRUE(Boxes().FanChests().empty()) << "the backend's own wait is not over";
    for (int video = 0; video < 2; ++video) {
        EXPECT_TRUE(Succeeds([](auto done, auto failed) { Boxes().TryGenerateFanChest(true, done, failed); }));
        ASSERT_EQ(Boxes().FanChests().size(), 1u);
        // The opened chest is gone and a new object has taken its place, so the pointer must be
        // fetched again in each round.
        chest = Boxes().FanChests().begin()->second;
        for (int run = 0; run < 3; ++run) PlayRun({.LevelID = LevelID(FirstLevel)}, 500);
        EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Boxes().OpenFanChest(chest, done, failed); }));
    }
}

TEST_F(Chests, AndGiftsAreDueAfterANightThatTheGameHasSlept) {
    Launch();
    const DailyRewardManager& gifts = *DailyRewardManager::Instance();
    for (int run = 0; run < 3; ++run) PlayRun({.LevelID = LevelID(FirstLevel)}, 500);
    auto chest = Boxes().FanChests().begin()->second;
    EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Boxes().OpenFanChest(chest, done, failed); }));
    EXPECT_TRUE(Succeeds([](auto done, auto failed) { DailyRewardManager::Instance()->ClaimReward(done, failed); }));
    EXPECT_FALSE(gifts.CanClaim());
    // The day passes in one jump with a single frame, as for a device that was asleep while the
    // game stayed open.
    Skip(24 * Hour);
    EXPECT_TRUE(gifts.CanClaim());
    Frames(3);
    EXPECT_EQ(Boxes().FanChests().size(), 1u);
}

TEST_F(Chests, LookLikeThatOfEventsWhereTheyHaveNoLookOfTheirOwn) {
    using ChestType = LootBoxManager::ChestType;
    Launch();
    // Christmas has its own entry, while Valentines has none and falls back to Event. Once
    // pop_back has removed Event there is no fallback, and the answer is null.
    Boxes().ChestsData = {{ChestType::Christmas}, {ChestType::Event}};
    EXPECT_EQ(Boxes().FindEventChest("Christmas")->Type, ChestType::Christmas);
    EXPECT_EQ(Boxes().FindEventChest("Valentines")->Type, ChestType::Event);
    Boxes().ChestsData.pop_back();
    EXPECT_EQ(Boxes().FindEventChest(ChestType::Gold), nullptr);
    EXPECT_EQ(Boxes().GetLootBoxSprite(LootBoxRarity(99)), nullptr);
}
