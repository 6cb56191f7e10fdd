/*
 * Plays through the backend's rules as a game would: programs sign in on one shared file, send
 * events and runs, move the test's clock with `Wait`, and compare replies, records and messages.
 * `Ask` is for requests that should succeed, while `Refusal` gives the error's number, or 0 if
 * there was none. `Messages` hands over the codes gathered since its last call, so some tests call
 * it just to empty it before the step that matters. Several programs on one file stand for several
 * players, and assigning a new `Start()` to `Ada` stands for closing the game and opening it
 * again. Where the content tunes a number, the expected value is mostly computed from the
 * configuration.
 */
#include "metagame/rules/EquipmentRules.h"
#include "metagame/rules/PriceRules.h"
#include "metagame/rules/RunRules.h"
#include "services/backend/BackendTest.h"
#include "services/backend/Ghosts.h"

using Data::Cheat::CheatType;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;
using Kind = BackendRequest::Kind;

namespace {

using host::Second, host::Minute, host::Hour, host::Day;

// The helpers take the program as an argument, so that ada and bob can both use them.
class Play : public BackendTest {
protected:
    // What the content tunes is read from there.
    const Data::GameConfiguration& Config() const { return Content->Configuration; }
    // Sets the level directly. Tests about levelling up still have to add experience and request
    // the step.
    void ReachLevel(Program& player, int level) { player.Cheat(CheatType::SetPlayerLevel, {{"Value", level}}); }
    JsonTree Boxes(Program& player) { return player.Ask("LootBox_GetLootBoxes")["userLootBoxData"]["lootBoxes"]; }
    JsonTree Challenge(Program& maker, const std::string& addressee, double score = 3000,
                       const std::string& ghost = "") {
        // The inner `requestData` of the reply is returned, which holds the challenge with its id.
        return maker.Ask("Challenge_Request", {{"requestData",
                                                {{"friendID", addressee},
                                                 {"levelGUID", LevelId("Kettle Hills")},
                                                 {"score", score},
                                                 {"ghostID", ghost},
                                                 {"ClientVersion", Backend::ClientVersion}}}})["requestData"];
    }
    // Of a run of 4,200 units; answers with the ghost's id.
    std::string Record(Program& player, const std::string& level) {
        // The distance of a ghost is given in hundreds of units: 42.0 for 4,200.
        return player.Ask("Ghost_SaveGhost", {{"ghostData",
                                               {{"type", 3},
                                                {"level", LevelId(level)},
                                                {"seed", 9},
                                                {"distance", 42.0},
                                                {"patternVersion", Backend::ClientVersion},
                                                {"ghost", Recording}}}})["ghostID"];
    }
};

}  // namespace

TEST_F(Play, CatchesUpAfterAWeekAway) {
    ReachLevel(*Ada, 10);
    // One run in the daily and one in the weekly event, and an objective cancelled below: each
    // leaves something that has to be settled or refilled while she is away.
    for (int type : {0, 1}) Ada->Enter(Ada->Event(type));
    Ada->Ask("Objective_Cancel", {{"slot", 0}, {"isAdObjective", 0}});
    JsonTree before = Ada->Record(), shop = Ada->Ask("Shop_GetUserData");
    EXPECT_EQ(before["currencies"]["dailyTicket"], Config().Events.MaxDailyEventTicket - 1);
    // Drops what the preparation caused, so that the messages after the wait are those of the
    // catching up.
    Ada->Messages();

    // Longer than a week, so that the weekly event is over as well as the daily one.
    Wait(8 * Day);
    JsonTree data = Ada->Ask("User_GetInitData"), after = Ada->Record();
    EXPECT_THAT(Ada->Messages(), ElementsAre("Reward_Acquired", "Reward_Acquired"));
    EXPECT_THAT(data["rewards"], SizeIs(2));
    EXPECT_THAT(data["events"], SizeIs(4));  // two run, two are over
    EXPECT_EQ(after["currencies"]["dailyTicket"], Config().Events.MaxDailyEventTicket);
    EXPECT_EQ(after["currencies"]["weeklyTicket"], Config().Events.MaxWeeklyEventTicket);
    EXPECT_GT(after["bestDailyRank"], 0);
    // The cancelled slot has been filled again.
    EXPECT_GT(after["objectives"]["dailyObjectives"]["0"]["id"], 0);
    JsonTree now = Ada->Ask("Shop_GetUserData");
    EXPECT_NE(now["userShopData"]["shopEquipment"], shop["userShopData"]["shopEquipment"]);
    int64_t time = now["time"];
    // Eight days hold several refills. Moving on by a single period would leave this time in the
    // past, and the same goes for the two shop offers below.
    EXPECT_GT(after["objectives"]["nextDailyRefillTime"], time);
    EXPECT_GT(now["lastEquipmentShopUpdateTime"].get<int64_t>() + Content->Configuration.Shop.EquipmentOfferDuration,
              time);
    EXPECT_GT(now["lastSkinShopUpdateTime"].get<int64_t>() + Content->Configuration.Shop.SkinOfferDuration, time);

    Wait(Day);
    EXPECT_THAT(Ada->Ask("Event_GetCurrentAndDone")["data"], SizeIs(5)) << "also the one whose reward still waits";
}

TEST_F(Play, TimeRunsOnWhenTheComputersClockIsSetBack) {
    auto time = [&] { return Ada->Ask("User_GetServerData")["time"].get<int64_t>(); };
    int64_t before = time();
    // The server's time stands still instead of going back, and then runs on from there: the hour
    // that follows counts in full, though the clock is still days behind.
    Wait(-8 * Day);
    EXPECT_EQ(time(), before);
    Wait(Hour);
    EXPECT_EQ(time(), before + Hour);
    Wait(Second);
    before = time();
    // The time reached so far is kept in the file, so a new start does not fall back to the
    // clock's.
    Ada = Start();
    Ada->SignUp("ada");
    EXPECT_EQ(time(), before);
}

TEST_F(Play, TimeNeitherStopsNorGrowsByAWrongClock) {
    // What the computer's clock does while the game is closed, and how much time that is.
    const std::pair<int64_t, int64_t> steps[] = {{365 * Day, 365 * Day},
                                                 {-365 * Day, 0},
                                                 {7 * Day, 7 * Day},  // a year ahead once, then a week of rest
                                                 {-2 * Day, 0},
                                                 {2 * Day, 0},
                                                 {Hour, Hour},  // back, and right again
                                                 {-Day, 0},
                                                 {-Day, 0},
                                                 {2 * Day + Minute, Minute}};
    auto time = [&] { return Ada->Ask("User_GetServerData")["time"].get<int64_t>(); };
    // The steps build on each other, so their order is part of the test. After the fall by a year
    // a week counts in full. Of the last three, the two days back count nothing, and of two days
    // and a minute forward just the minute counts, as the clock first has to return to where it
    // was.
    for (auto [step, passed] : steps) {
        int64_t before = time();
        Wait(step);
        // Started anew after each step, because the clock is supposed to change while the game is
        // closed.
        Ada = Start();
        Ada->SignUp("ada");
        EXPECT_EQ(time() - before, passed) << step / Hour;
    }
}

TEST_F(Play, ARunThatNeverMovesCountsForNothing) {
    ReachLevel(*Ada, 10);
    // The statistic has no entry until the first event counts, hence the default of 0.
    auto participations = [&] {
        auto record = Json::FromTree<Data::User::Server>(Ada->Record());
        return record.Stats.AllStats.ValueOr(int(Data::Statistic::Stat::EventParticipations), 0);
    };
    // A distance of 0 means that the player never set off.
    Ada->Enter(Ada->Event(0), 0);
    EXPECT_EQ(participations(), 0);
    Ada->Enter(Ada->Event(0));
    EXPECT_EQ(participations(), 1);

    JsonTree other = Ada->Ask("Challenge_GetRandomPlayer")["players"][0]["backendPlayerID"];
    const int least = int(Config().Challenges.MinDistance);
    // The least distance itself is enough, and one unit less is not. The accepted case stands last
    // because it leaves an open challenge with this player.
    for (auto [score, refusal] : {std::pair(0, 600), {least - 1, 600}, {least, 0}}) {
        JsonTree request = {{"friendID", other}, {"levelGUID", Ada->Event(0)["levelGUID"]}, {"score", score}};
        EXPECT_EQ(Ada->Refusal("Challenge_Request", {{"requestData", request}}), refusal) << score;
    }
}

TEST_F(Play, AnswersWhatTheGameMayAskInGoodFaith) {
    // A name that nobody has gives an empty list and no error.
    EXPECT_EQ(Ada->Ask("Friend_FindFriendByName", {{"name", std::string(40, 'x')}})["data"], JsonTree::array());
    Ada->Ask("DailyRewards_Claim", {{"clientVersion", Backend::ClientVersion}});
    Wait(Day - 2 * Second);
    EXPECT_EQ(Ada->Refusal("DailyRewards_Claim", {{"clientVersion", Backend::ClientVersion}}), 1600);
    // Together with the wait above this is a day less 999 milliseconds. The claim is accepted
    // within the last second, since the player already sees 0 by then.
    Wait(Second + 1);  // the button's countdown reads 0
    EXPECT_EQ(Ada->Refusal("DailyRewards_Claim", {{"clientVersion", Backend::ClientVersion}}), 0);
}

TEST_F(Play, PaysEachRewardOnce) {
    ReachLevel(*Ada, 10);
    Ada->Enter(Ada->Event(0));
    // Linking an identity is what the link reward below is paid for.
    Ada->Send(Kind::ConnectFacebook, "", {{"accessToken", "ada@example"}, {"doNotCreateNewPlayer", true}});
    // The event ends, and its reward is there to be claimed.
    Wait(Day);
    std::string reward = Ada->Ask("Rewards_Get")["rewards"][0]["rewardID"];
    // The number is the refusal that the second claim has to meet.
    const std::tuple<const char*, JsonTree, int> claims[] = {
        {"DailyRewards_Claim", {{"clientVersion", Backend::ClientVersion}}, 1600},
        {"Tutorial_ClaimFreeRez", JsonTree::object(), 1700},
        {"User_ClaimLinkReward", JsonTree::object(), 280},
        {"Rewards_Claim", {{"rewardID", reward}}, 1402},
    };
    // The first claim has to change the currencies. The second has to be refused with its own code
    // and leave them as they are.
    for (const auto& [event, attributes, code] : claims) {
        JsonTree before = Ada->Record()["currencies"];
        Ada->Ask(event, attributes);
        JsonTree after = Ada->Record()["currencies"];
        EXPECT_NE(after, before) << event;
        EXPECT_EQ(Ada->Refusal(event, attributes), code);
        EXPECT_EQ(Ada->Record()["currencies"], after) << event;
    }
}

TEST_F(Play, DailyRewardsGoRoundInACircle) {
    const auto& rewards = Config().DailyRewards.Rewards;
    // One day more than there are rewards, so that the last round proves the return to the start:
    // with seven of them, day 7 is at place 7 % 7 = 0 again.
    for (size_t day = 0; day <= rewards.size(); ++day, Wait(Day)) {
        int place = int(day % rewards.size());
        EXPECT_EQ(Ada->Record()["dailyRewardCount"], place);
        JsonTree claim = Ada->Ask("DailyRewards_Claim", {{"clientVersion", Backend::ClientVersion}});
        // Relies on the order of the enumeration, in which the boxes stand from bronze on. Another
        // kind of reward added behind them would be taken for a box here.
        bool isBox = rewards.at(place).Type >= Data::GameConfiguration::DailyRewardType::LootBoxBronze;
        EXPECT_EQ(claim.contains("dropData"), isBox);
        EXPECT_EQ(claim["ruvizazBalance"], Ada->Record()["currencies"]["ruvizaz"]);
        // The second claim of the same day must not move the place, which the next round checks.
        EXPECT_EQ(Ada->Refusal("DailyRewards_Claim", {{"clientVersion", Backend::ClientVersion}}), 1600);
    }
}

TEST_F(Play, DeliversGoodsOnceAlsoAfterARestart) {
    Ada->Cheat(CheatType::GainRuvizaz, {{"Amount", 5000}});
    Ada->Ask(
        "Shop_BuyGood",
        {{"shortCode", "Bundle_Rez_B"}, {"currencyShortCode", "RUVIZAZ"}, {"clientVersion", Backend::ClientVersion}});
    Ada->Ask("Shop_BuyGood", {{"shortCode", "LootChest_Silver"},
                              {"currencyShortCode", "RUVIZAZ"},
                              {"clientVersion", Backend::ClientVersion}});
    // Paid for but not delivered yet: the rez arrives with `Shop_ConsumeGoods`.
    EXPECT_EQ(Ada->Record()["currencies"]["rez"], 0);

    // Between payment and delivery the game is closed, and the goods have to survive that.
    Ada = Start();
    Ada->SignUp("ada");
    JsonTree delivery = Ada->Ask("Shop_ConsumeGoods", {{"clientVersion", Backend::ClientVersion}});
    EXPECT_THAT(delivery["virtualGoodDropData"], SizeIs(2));
    EXPECT_THAT(delivery["lootBoxOpenData"], SizeIs(1));
    // The first pack of rez holds a multiple of what the good itself says.
    EXPECT_EQ(Ada->Record()["currencies"]["rez"],
              Rules::FirstRezPackFactor * Content->FindGood("Bundle_Rez_B")->Item.RezAwarded);
    // A second delivery brings nothing, though the pack is still remembered as bought.
    JsonTree nothing = Ada->Ask("Shop_ConsumeGoods", {{"clientVersion", Backend::ClientVersion}});
    EXPECT_THAT(nothing["virtualGoodDropData"], IsEmpty());
    EXPECT_THAT(nothing["rezOffersBought"], ElementsAre("Bundle_Rez_B"));
    EXPECT_EQ(Ada->Refusal("Shop_BuyGood", {{"shortCode", "Bundle_Rez_B"},
                                            {"currencyShortCode", "REZ"},
                                            {"clientVersion", Backend::ClientVersion}}),
              1817);
    EXPECT_EQ(Ada->Refusal("Shop_BuyGood", {{"shortCode", "Bundle_Tier_3"},
                                            {"currencyShortCode", "REZ"},
                                            {"clientVersion", Backend::ClientVersion}}),
              1814);
}

TEST_F(Play, RunsAreTunedByWhatIsWorn) {
    // She has to own the item before she can wear it.
    Ada->Cheat(CheatType::AddEquipment, {{"ID", 10002}, {"Amount", 1}});
    JsonTree begun = Ada->Begin(LevelId("Kettle Hills"), {{"equipmentLoadout", {{"base", 10002}, {"powerUp", 0}}}});
    const auto& config = Content->Configuration.Equipment;
    // The expected values come from this one item, so the power-up of 0 in the loadout must add
    // nothing.
    Rules::WornItem worn{Content->FindItem(10002), 1};
    EXPECT_EQ(Json::FromTree<std::vector<float>>(begun["currentGameplayValues"]),
              Rules::TuningValues(config, config.BaseGameplayValues, {&worn, 1}));
    // The comparison above would also hold if items had no effect at all. This one shows that the
    // item has one.
    EXPECT_GT(begun["currentGameplayValues"][0], config.BaseGameplayValues[0]);  // sharper turns bring acceleration
}

TEST_F(Play, RunsEarnByTheRulesAndTellOfExperienceAfterwards) {
    Ada->Messages();
    JsonTree result =
        Ada->End(Ada->Begin(LevelId("Kettle Hills")), 6000, 25, {{"performance", {3, 2}}, {"orbsCollected", 10}});
    // The same medals as the 3 and 2 that were sent with the run.
    Data::Level::CheckpointGrade medals[] = {Data::Level::CheckpointGrade::Gold, Data::Level::CheckpointGrade::Silver};
    float score = Rules::RunScore(Content->Configuration.Level, 6000, medals);
    // The score is cut to a whole number for the reply, while the experience is computed from the
    // uncut one.
    EXPECT_EQ(result["score"], int(score));
    EXPECT_EQ(result["xpEarned"], Rules::RunExperience(Content->Configuration.Level, score, false, 1));
    EXPECT_TRUE(result["bestDistance"].get<bool>());
    EXPECT_FALSE(result.contains("challengeData"));
    // The order counts: objectives first, then the high score, and experience last.
    EXPECT_THAT(Ada->Messages(), ElementsAre("User_ProgressObjective", "User_ProgressObjective",
                                             "User_ProgressObjective", "NewHighScore", "User_GainXP"));
    EXPECT_EQ(Ada->Record()["scores"][LevelId("Kettle Hills")]["distance"], 6000);

    // A shorter run on the same level is no best distance.
    EXPECT_FALSE(Ada->End(Ada->Begin(LevelId("Kettle Hills")), 5000, 25)["bestDistance"].get<bool>());
    JsonTree open = Ada->Begin(LevelId("Kettle Hills"));
    // Less than nothing, a text in place of a number, and ten million units within 1,000
    // milliseconds.
    for (JsonTree impossible : {JsonTree(-1), JsonTree("Infinity"), JsonTree(1e7)})
        EXPECT_EQ(Ada->Refusal(
                      "Level_End",
                      {{"endLevelData", {{"sessionID", open["sessionID"]}, {"distance", impossible}, {"time", 1000}}}}),
                  1000);
    // At 0.1 units a millisecond this is slower than the run of 6,000 in 25 seconds that was
    // accepted above. Looking at speed alone would let it through.
    EXPECT_EQ(Ada->Refusal(
                  "Level_End",
                  {{"endLevelData", {{"sessionID", open["sessionID"]}, {"distance", 1e17}, {"time", int64_t(1e18)}}}}),
              1000);
    // The refusals have left the session open, so the run can still end properly. After that it is
    // closed, and ending it again has a code of its own.
    Ada->End(open, 10, 1);
    EXPECT_EQ(Ada->Refusal("Level_End",
                           {{"endLevelData", {{"sessionID", open["sessionID"]}, {"distance", 10}, {"time", 1000}}}}),
              1003);
}

TEST_F(Play, LevelsNeedMoreThanTheirExperience) {
    // The experience is now just what the level asks for, and that is not enough. One more point
    // lifts her to level 2 and is what remains afterwards.
    Ada->Cheat(CheatType::SetAlmostLevelUp);
    EXPECT_EQ(Ada->Refusal("User_RequestLevelUp", {{"clientVersion", Backend::ClientVersion}}), 315);
    Ada->Cheat(CheatType::GainXP, {{"Amount", 1}});
    JsonTree up = Ada->Ask("User_RequestLevelUp", {{"clientVersion", Backend::ClientVersion}})["levelUpData"];
    EXPECT_EQ(up["level"], 2);
    EXPECT_EQ(up["xp"], 1);
    EXPECT_EQ(up["rezAwarded"], 2);
    EXPECT_EQ(Ada->Record()["stats"]["allStats"]["18"], 2);
    // Somebody has heard of it.
    EXPECT_THAT(Ada->Ask("Friend_GetRequests")["requests"], SizeIs(1));

    // The fifth level pays 10 rez instead of 2 and brings an offer, which the step after it does
    // not repeat.
    ReachLevel(*Ada, 4);
    Ada->Cheat(CheatType::GainXP, {{"Amount", 100'000}});
    JsonTree fifth = Ada->Ask("User_RequestLevelUp", {{"clientVersion", Backend::ClientVersion}});
    EXPECT_EQ(fifth["levelUpData"]["rezAwarded"], 10);
    EXPECT_EQ(fifth["oneTimeOffer"]["ShortCode"], "Bundle_Once_1");
    EXPECT_FALSE(Ada->Ask("User_RequestLevelUp", {{"clientVersion", Backend::ClientVersion}}).contains("oneTimeOffer"));

    // Level 50 is the last. Experience beyond it raises the paragon level instead.
    ReachLevel(*Ada, 50);
    JsonTree beyond = Ada->Ask("User_RequestLevelUp", {{"clientVersion", Backend::ClientVersion}})["levelUpData"];
    EXPECT_EQ(beyond["level"], 50);
    EXPECT_EQ(beyond["paragonLevel"], 1);
}

TEST_F(Play, FirstChestsWaitWhereTheLessonsNeedThem) {
    // The first mission does not depend on chance: it always lies in the third tutorial, at 500
    // units, and a run of 900 passes it.
    JsonTree mission = Ada->Ask("LootBox_GenerateMission")["data"];
    EXPECT_EQ(mission["level"], LevelId("Tutorial 3"));
    EXPECT_EQ(mission["distance"], 500);
    // The run reports the mission's id as collected, which turns the mission into a box.
    JsonTree result = Ada->End(Ada->Begin(mission["level"]), 900, 10, {{"lootBoxCollected", {mission["id"]}}});
    ASSERT_THAT(result["awardedLootBoxes"], SizeIs(1));
    EXPECT_THAT(Ada->Record()["missions"], IsEmpty());
    std::string box = result["awardedLootBoxes"][0]["id"];

    Ada->Ask("LootBox_StartUnlockLootBox", {{"lootBoxID", box}});
    // This gift pays for opening the box at once. The balance checked below is the gift less that
    // cost.
    Ada->Ask("Tutorial_ClaimFreeRez");
    JsonTree opened = Ada->Ask("LootBox_OpenLootBox",
                               {{"lootBoxID", box}, {"withRez", 1}, {"clientVersion", Backend::ClientVersion}});
    std::vector<int> ids;
    for (const JsonTree& item : opened["dropData"]["EquipmentDropped"]) ids.push_back(item["equipment"]["id"]);
    ASSERT_THAT(ids, SizeIs(3));  // and a rare one
    // The order within the drop matters here: the first item is numbered below the rider's items
    // and the second is one of them.
    EXPECT_LT(ids[0], Rules::FirstRiderItem);
    EXPECT_GE(ids[1], Rules::FirstRiderItem);
    EXPECT_EQ(opened["dropData"]["RezBalance"],
              Config().Tutorial.FreeRezAmount - Config().LootBox.UnlockData.at(0).InstantUnlockRezCost);
    EXPECT_THAT(Boxes(*Ada), IsEmpty());

    // With the first chest collected, the next mission lies in the first real level.
    EXPECT_EQ(Ada->Ask("LootBox_GenerateMission")["data"]["level"], LevelId("Kettle Hills"));
}

TEST_F(Play, MissedChestsAndFullSlotsLeaveTheMission) {
    // The first mission belongs to the tutorial. The second call gives the one that this test is
    // about.
    Ada->Ask("LootBox_GenerateMission");
    JsonTree mission = Ada->Ask("LootBox_GenerateMission")["data"];  // in the first level
    // A chest counts as missed once the run has gone beyond this share of the way to it. With a
    // chest at 1,000 and a share of 0.5, a run of 500 would not count and one of 501 would.
    double counts = mission["distance"].get<double>() * Config().LootBox.MinDistanceFailPercentage;
    EXPECT_THAT(Ada->End(Ada->Begin(mission["level"]), counts, 10)["missionsData"], IsEmpty());
    EXPECT_EQ(Ada->End(Ada->Begin(mission["level"]), counts + 1, 10)["missionsData"][0]["missionFailCount"], 1);

    // With all slots taken, even a collected chest is not awarded. The mission stays and counts as
    // failed once more, and no further mission is given.
    for (int slot = 0; slot < Config().LootBox.MaxCount; ++slot) Ada->Cheat(CheatType::GenerateChest, {{"Rarity", 0}});
    JsonTree result = Ada->End(Ada->Begin(mission["level"]), 3000, 10, {{"lootBoxCollected", {mission["id"]}}});
    EXPECT_THAT(result["awardedLootBoxes"], IsEmpty());
    EXPECT_EQ(result["missionsData"][0]["missionFailCount"], 2);
    EXPECT_EQ(Ada->Refusal("LootBox_GenerateMission"), 811);
}

TEST_F(Play, OneBoxUnlocksAtATime) {
    for (int box = 0; box < 2; ++box) Ada->Cheat(CheatType::GenerateChest, {{"Rarity", 1}});
    std::vector<std::string> ids;
    // Kept in a variable of its own, since `items()` merely refers to the tree and a temporary
    // would be gone during the loop.
    JsonTree boxes = Boxes(*Ada);
    for (const auto& [id, box] : boxes.items()) ids.push_back(id);
    // From here on the second box has to wait until the first one is opened.
    Ada->Ask("LootBox_StartUnlockLootBox", {{"lootBoxID", ids[0]}});
    EXPECT_EQ(Ada->Refusal("LootBox_StartUnlockLootBox", {{"lootBoxID", ids[1]}}), 803);
    // The request takes the choice as the number 0 or 1.
    auto open = [&](bool withRez) {
        return JsonTree{{"lootBoxID", ids[0]}, {"withRez", int(withRez)}, {"clientVersion", Backend::ClientVersion}};
    };
    // Too early without rez, and with rez she cannot afford it. The two refusals have different
    // codes.
    EXPECT_EQ(Ada->Refusal("LootBox_OpenLootBox", open(false)), 807);
    EXPECT_EQ(Ada->Refusal("LootBox_OpenLootBox", open(true)), 812);
    // A video shortens the wait by its bonus, once for this box.
    EXPECT_THAT(Ada->Ask("AdBoost", {{"context", 0}})["lootBox"]["adStartTimes"], SizeIs(1));
    EXPECT_EQ(Ada->Refusal("AdBoost", {{"context", 0}}), 813);
    // Exactly the rest of the time, so the box has to be ready at its very moment and not just
    // after it.
    Wait(Config().LootBox.UnlockData.at(1).TimeToUnlock - Config().LootBox.AdBoostTimeBonus);
    EXPECT_EQ(Ada->Refusal("LootBox_OpenLootBox", open(false)), 0);
    // An opened box is gone, which also frees the way for the second one.
    EXPECT_EQ(Ada->Refusal("LootBox_OpenLootBox", open(false)), 804);
    EXPECT_EQ(Ada->Refusal("LootBox_StartUnlockLootBox", {{"lootBoxID", ids[1]}}), 0);
}

TEST_F(Play, TicketsComeBackOneByOne) {
    const auto& events = Config().Events;
    ReachLevel(*Ada, events.UnlockLevels.Daily1);
    JsonTree event = Ada->Event(0);
    // Uses up all the tickets, so that the next run is refused.
    for (int run = 0; run < events.MaxDailyEventTicket; ++run) Ada->Enter(event);
    EXPECT_EQ(
        Ada->Refusal(
            "Level_Begin",
            {{"startLevelData",
              {{"levelID", event["levelGUID"]}, {"eventID", event["id"]}, {"clientVersion", Backend::ClientVersion}}}}),
        52);
    // One and a half periods give one ticket. The half that is left over is not lost: another half
    // completes the second ticket.
    Wait(events.DailyTicketRechargeTimeMS * 3 / 2);
    EXPECT_EQ(Ada->Record()["currencies"]["dailyTicket"], 1);
    Wait(events.DailyTicketRechargeTimeMS / 2);
    EXPECT_EQ(Ada->Record()["currencies"]["dailyTicket"], 2);
    EXPECT_EQ(Ada->Enter(event, 0)["dailyTicket"], 2);  // a run that never began costs nothing

    Wait(events.DailyTicketRechargeTimeMS * events.MaxDailyEventTicket);
    // Asked for again, because the waiting may have carried the clock into another day's event.
    event = Ada->Event(0);
    const JsonTree begun = Ada->Begin(event["levelGUID"], {{"eventID", event["id"]}});
    // The run has taken one of a full set of tickets, and that one grows back while it lasts.
    // Handing back the ticket of a run that never moved must not lead beyond the maximum.
    Wait(events.DailyTicketRechargeTimeMS);
    EXPECT_EQ(Ada->End(begun, 0, 30)["dailyTicket"], events.MaxDailyEventTicket);
}

TEST_F(Play, BoardsKeepTheBestOfEach) {
    std::unique_ptr<Program> bob = Start();
    bob->SignUp("bob");
    std::string code = "LEVELS.levelID." + LevelId("Kettle Hills");
    // Scores on the board are in thousandths of a unit, so this becomes 5,000,250. The weaker run
    // after it must not replace it.
    Ada->End(Ada->Begin(LevelId("Kettle Hills")), 5000.25, 25);
    Ada->End(Ada->Begin(LevelId("Kettle Hills")), 4000, 25);
    bob->End(bob->Begin(LevelId("Kettle Hills")), 9000, 40);
    // Set after her runs on purpose: the row shows the level she has now.
    ReachLevel(*Ada, 7);

    // The list of friends names bob alone, yet the asking player gets a row too.
    JsonTree social = {
        {"leaderboardShortCode", code}, {"entryCount", 50}, {"social", true}, {"friendIds", {bob->Player}}};
    JsonTree rows = Ada->Send(Kind::LeaderboardData, "", social)["data"];
    ASSERT_THAT(rows, SizeIs(2));
    EXPECT_EQ(rows[0]["userId"], bob->Player);
    EXPECT_EQ(rows[1]["score"], 5'000'250);
    EXPECT_EQ(rows[1]["loadout"], "[]");
    EXPECT_EQ(rows[1]["level"], 7) << "as every other screen says";
    EXPECT_LT(rows[0]["rank"], rows[1]["rank"]);

    // Skipping one entry and taking one gives the second place. The last entry comes along
    // separately.
    JsonTree all = Ada->Send(Kind::LeaderboardData, "",
                             {{"leaderboardShortCode", code}, {"entryCount", 1}, {"offset", 1}, {"includeLast", 1}});
    EXPECT_EQ(all["data"][0]["rank"], 2);
    EXPECT_EQ(all["last"][0]["rank"], 62);  // sixty come with the game
    // A board without an entry of hers is left out of the reply, but its count is still given as
    // 0.
    JsonTree entries = Ada->Send(Kind::LeaderboardEntries, "", {{"leaderboards", {code, "TIMED_EVENT.eventID.none"}}});
    EXPECT_EQ(entries[code]["userName"], Ada->Record()["displayName"]);
    EXPECT_FALSE(entries.contains("TIMED_EVENT.eventID.none"));
    // The extra parentheses keep the commas of the list from splitting the macro's arguments.
    EXPECT_EQ(entries["scriptData"]["counts"], (JsonTree{{code, 62}, {"TIMED_EVENT.eventID.none", 0}}));
}

TEST_F(Play, FriendsHearOfEachOther) {
    std::unique_ptr<Program> bob = Start();
    bob->SignUp("bob");
    // Empties both lists, so that what follows comes from the friendship alone.
    Ada->Messages(), bob->Messages();
    Ada->Ask("Friend_CreateRequestByCode", {{"friendCode", bob->Record()["friendCode"]}});
    // Refused with 502 while the first request is open, and with 501 below once they are friends.
    // It makes no difference that one was made by code and the other by id.
    EXPECT_EQ(Ada->Refusal("Friend_CreateRequestByID", {{"friendID", bob->Player}}), 502);
    EXPECT_THAT(bob->Messages(), ElementsAre("Friend_CreateRequest"));
    // Told from the reader's side: `backendPlayerID` is bob himself, and `friendID` is the one who
    // asked.
    JsonTree request = bob->Ask("Friend_GetRequests")["requests"][0];
    EXPECT_EQ(request["backendPlayerID"], bob->Player);
    EXPECT_EQ(request["friendID"], Ada->Player);
    EXPECT_EQ(request["friendPublicData"]["backendPlayerID"], Ada->Player);
    bob->Ask("Friend_AcceptRequest", {{"friendID", Ada->Player}});
    EXPECT_THAT(Ada->Messages(), ElementsAre("Friend_AcceptRequest"));
    EXPECT_TRUE(Ada->Ask("Friend_GetFriends")["friendsData"]["friends"].contains(bob->Player));
    EXPECT_EQ(Ada->Refusal("Friend_CreateRequestByID", {{"friendID", bob->Player}}), 501);

    // Each may end it, though the other has done so.
    Ada->Ask("Friend_Delete", {{"friendID", bob->Player}});
    bob->Ask("Friend_Delete", {{"friendID", Ada->Player}});
    EXPECT_THAT(bob->Ask("Friend_GetFriends")["friendsData"]["friends"], IsEmpty());
}

TEST_F(Play, ChallengesGoToTheFartherOne) {
    std::unique_ptr<Program> bob = Start();
    bob->SignUp("bob");
    Ada->Messages(), bob->Messages();
    // The fractions are chosen to make a tie: her 3000.9 counts as 3000, and so does his 2999.995.
    std::string id = Challenge(*Ada, bob->Player, 3000.9, Record(*Ada, "Kettle Hills"))["challengeID"];
    EXPECT_THAT(bob->Messages(), ElementsAre("Challenge_Request"));
    JsonTree accepted = bob->Ask("Challenge_Accept", {{"challengeID", id}});
    // Accepting earns him a rez, and he receives the recording that belongs to the challenge.
    EXPECT_EQ(accepted["rezTotal"], 1);
    EXPECT_EQ(accepted["ghostData"]["ghost"], Recording);
    JsonTree result =
        bob->End(bob->Begin(LevelId("Kettle Hills"), {{"challengeID", id}}), 2999.995, 20)["challengeData"];
    EXPECT_EQ(result["scoreTo"], 3000);        // his results show it so
    EXPECT_EQ(result["winner"], Ada->Player);  // a tie stays with the maker
    EXPECT_THAT(Ada->Messages(), ElementsAre("User_AchievementReached", "Challenge_Accept", "Challenge_End"));
    // The winner gets 150 and, further down, the loser 30. Each of them claims for themselves, and
    // a second claim is refused.
    EXPECT_EQ(Ada->Ask("Challenge_GetReward", {{"challengeID", id}})["ruvizazAwarded"], 150);
    EXPECT_EQ(Ada->Refusal("Challenge_GetReward", {{"challengeID", id}}), 610);

    // A new one would hide the reward that he has not claimed.
    Wait(13 * Hour);
    EXPECT_EQ(Ada->Refusal("Challenge_Request",
                           {{"requestData",
                             {{"friendID", bob->Player}, {"levelGUID", LevelId("Kettle Hills")}, {"score", 3000}}}}),
              602);
    EXPECT_EQ(bob->Ask("Challenge_GetReward", {{"challengeID", id}})["ruvizazAwarded"], 30);
    // Possible now that both rewards are claimed.
    Challenge(*Ada, bob->Player);
    bob->Messages();
    // Nobody accepts within a day: the challenge leaves her list, and he is told that it has
    // expired.
    Wait(Day);
    EXPECT_THAT(Ada->Ask("Challenge_GetRequests")["requests"], IsEmpty());
    EXPECT_THAT(bob->Messages(), ElementsAre("Challenge_Expired"));
}

TEST_F(Play, PlayersWhoComeWithTheGameAnswer) {
    const std::string pip = "local-pip";
    Ada->Ask("Friend_CreateRequestByID", {{"friendID", pip}});
    // Not yet after 4 seconds, but certainly after 31: the answer comes with a delay, as if a
    // person had to see the request first.
    Wait(4 * Second);
    EXPECT_THAT(Ada->Ask("Friend_GetFriends")["friendsData"]["friends"], IsEmpty());
    Wait(27 * Second);
    EXPECT_TRUE(Ada->Ask("Friend_GetFriends")["friendsData"]["friends"].contains(pip));

    std::string id = Challenge(*Ada, pip, 5000)["challengeID"];
    // Enough time for him to accept and finish his run.
    Wait(7 * Minute);
    JsonTree challenge = Ada->Ask("Challenge_GetRequests")["requests"][0];
    EXPECT_EQ(challenge["challengeID"], id);
    EXPECT_EQ(challenge["state"], 3);
    // He reaches between about 70 and 115 percent of her 5,000, so either of them may win.
    EXPECT_GE(challenge["scoreTo"], 3499);
    EXPECT_LE(challenge["scoreTo"], 5750);
    EXPECT_THAT(Ada->Messages(), Contains("Challenge_End"));

    // He sends one himself as soon as she has come far enough in a level.
    Wait(Day);
    Ada->Ask("Challenge_GetReward", {{"challengeID", id}});
    // A run in a tutorial is not enough to make him send one, however far it goes.
    Ada->End(Ada->Begin(LevelId("Tutorial 1")), 4200, 20);
    EXPECT_THAT(Ada->Ask("Challenge_GetRequests")["requests"], IsEmpty());
    Ada->End(Ada->Begin(LevelId("Kettle Hills")), 4200, 20);
    Wait(Hour);
    JsonTree received = Ada->Ask("Challenge_GetRequests")["requests"];
    ASSERT_THAT(received, SizeIs(1));
    EXPECT_EQ(received[0]["fromID"], pip);
    // His distance keeps to her 4,200 as well: from 3,350 to 4,450, which is about 80 to 106
    // percent.
    EXPECT_NEAR(received[0]["scoreFrom"], 3900, 550);
    EXPECT_TRUE(Ada->Ask("Challenge_Accept", {{"challengeID", received[0]["challengeID"]}}).contains("ghostData"));
}

TEST_F(Play, EventsHaveRivalsWithinReach) {
    ReachLevel(*Ada, 10);
    // The test's clock starts at midnight, so this is the evening of the event's day.
    Wait(20 * Hour);
    // These runs tell the backend what is usual for her, and the rivals are measured by that.
    for (int run = 0; run < 5; ++run) Ada->End(Ada->Begin(LevelId("Kettle Hills")), 9000, 30);  // 300 units a second
    JsonTree event = Ada->Event(0);
    // In a race `raceTotal` is the distance, and what counts is the time. Otherwise it is the
    // time, and what counts is the distance. The run is built for whichever of the two the day
    // has.
    bool isRace = event["mode"] == 2;
    std::string code = BoardOf(event);
    double total = event["raceTotal"];
    // In a race of 6,000 units she takes 8,000 / 300, or about 26.7 seconds. In the other mode she
    // covers 300 units in each of the seconds given.
    Ada->End(Ada->Begin(event["levelGUID"], {{"eventID", event["id"]}}), isRace ? total : 300 * total,
             isRace ? (total + 2000) / 300 : total, {{"eventSuccess", true}});
    JsonTree rows = Ada->Send(Kind::LeaderboardData, "", {{"leaderboardShortCode", code}, {"entryCount", 50}})["data"];
    // Stays 0 if she has no row, and the check for more than 1 then fails as it should.
    int64_t rank = 0;
    for (const JsonTree& row : rows)
        if (row["userId"] == Ada->Player) rank = row["rank"];
    // Somebody is ahead of her and somebody behind.
    EXPECT_GT(rank, 1);
    EXPECT_LT(rank, int64_t(rows.size()));
    // A rival on the board has a run to show.
    EXPECT_EQ(Ada->Ask("Ghost_Get", {{"ghostID", "EV" + event["id"].get<std::string>() +
                                                     "-local-moss"}})["ghostData"]["backendPlayerID"],
              "local-moss");
    // An event that does not exist has no runs, even if the rival does.
    EXPECT_EQ(Ada->Refusal("Ghost_Get", {{"ghostID", "EVnone-local-moss"}}), 1202);
}

TEST_F(Play, RivalsFollowWhatIsUsualAndCanBeBeaten) {
    ReachLevel(*Ada, 10);
    Wait(20 * Hour);
    auto board = [&](const std::string& code) {
        return Ada->Send(Kind::LeaderboardData, "", {{"leaderboardShortCode", code}, {"entryCount", 100}})["data"];
    };
    // The same speed of 480 units a second at any distance, so the two runs differ in length
    // alone.
    auto run = [&](double distance) { Ada->End(Ada->Begin(LevelId("Kettle Hills")), distance, distance / 480); };
    const std::string level = "LEVELS.levelID." + LevelId("Kettle Hills");
    // One long run does not put her first, as the rivals go along with it. The shorter second run
    // lowers what is usual for her and so brings them down, while her own best stays on the board.
    run(30'000);
    EXPECT_NE(board(level)[0]["userId"], Ada->Player);
    run(15'000);
    EXPECT_EQ(board(level)[0]["userId"], Ada->Player);  // the others have come down with her

    // She is usually faster than the ball's top speed; at that speed she still wins.
    JsonTree event = Ada->Event(0);
    bool isRace = event["mode"] == 2;
    double total = event["raceTotal"];
    // At 450 units a second, slower than the 480 of her runs above.
    Ada->End(Ada->Begin(event["levelGUID"], {{"eventID", event["id"]}}), isRace ? total : 450 * total,
             isRace ? (total + 2500) / 450 : total, {{"eventSuccess", true}});
    JsonTree rows = board(BoardOf(event));
    // First place would mean little on a board with few rows.
    EXPECT_GE(rows.size(), 40u);
    EXPECT_EQ(rows[0]["userId"], Ada->Player);
}

TEST_F(Play, KeepsTheNewestRecordingsAndThoseOfChallenges) {
    std::string shown = Record(*Ada, "Kettle Hills");
    // The oldest recording now belongs to a challenge, which is what has to keep it from being
    // removed.
    Challenge(*Ada, "local-pip", 3000, shown);
    std::vector<std::string> ids;
    // One more than is kept: the first of the six is gone, while the second and the last are still
    // there.
    for (int run = 0; run < 6; ++run) ids.push_back(Record(*Ada, "Kettle Hills"));
    EXPECT_EQ(Ada->Refusal("Ghost_Get", {{"ghostID", ids[0]}}), 1202);
    for (const std::string& id : {shown, ids[1], ids[5]})
        EXPECT_EQ(Ada->Ask("Ghost_Get", {{"ghostID", id}})["ghostData"]["ghost"], Recording);
    // None of these is accepted as a recording, not even the one that is a proper JSON object.
    for (const char* broken : {"", "[]", R"({"version":1})"})
        EXPECT_EQ(Ada->Refusal("Event_UploadGhost", {{"eventID", Ada->Event(0)["id"]}, {"ghost", broken}}), 1200)
            << broken;
}

TEST_F(Play, TwoPlayersMeetOnAnEventsBoard) {
    std::unique_ptr<Program> bob = Start();
    bob->SignUp("bob");
    for (Program* player : {Ada.get(), bob.get()}) ReachLevel(*player, Config().Events.UnlockLevels.Daily1);
    JsonTree event = Ada->Event(0);
    // Both get the same event, without which there would be no common board.
    EXPECT_EQ(bob->Event(0), event);
    const JsonTree board = {{"leaderboardCode", BoardOf(event)}};
    // A run without distance must not put her on the board.
    Ada->Enter(event, 0);  // never began
    EXPECT_EQ(Ada->Ask("Event_LeaderboardPlayerCount", board)["playerCount"], 0);

    // Others replay the run with what was worn in it.
    Ada->Cheat(CheatType::AddEquipment, {{"ID", 10002}, {"Amount", 1}});
    JsonTree begun =
        Ada->Begin(event["levelGUID"], {{"eventID", event["id"]}, {"equipmentLoadout", {{"base", 10002}}}});
    Ada->End(begun, 4000, 40, {{"eventSuccess", true}});
    Ada->Ask("Event_UploadGhost", {{"eventID", event["id"]}, {"ghost", Recording}});
    bob->Enter(event, 5000);
    // Taken from the backend itself, since `Messages` gives just the codes and the contents are
    // needed here.
    std::vector<host::Server::Message> news = bob->Backend.TakeMessages();
    auto best = std::ranges::find(news, host::NewHighScoreMessage, &host::Server::Message::Code);
    // Has to stop the test if nothing was found, as the iterator is dereferenced below.
    ASSERT_NE(best, news.end());
    EXPECT_EQ(best->Data["board"], BoardOf(event));
    EXPECT_EQ(best->Data["row"]["eventID"], event["id"]);
    EXPECT_EQ(best->Data["rank"], 1);

    JsonTree reply =
        bob->Send(Kind::LeaderboardData, "", {{"leaderboardShortCode", BoardOf(event)}, {"entryCount", 50}});
    EXPECT_GT(reply["scriptData"]["time"], 0);
    ASSERT_THAT(reply["data"], SizeIs(2));
    EXPECT_EQ(reply["data"][1]["userId"], Ada->Player);
    // The loadout is JSON written as text within the reply, so it has to be parsed once more.
    EXPECT_EQ(Json::Parse(reply["data"][1]["loadout"].get<std::string>())[0]["id"], 10002);
    // The id of an event's ghost is made of "EV", the event and the player.
    JsonTree ghost =
        bob->Ask("Ghost_Get", {{"ghostID", "EV" + event["id"].get<std::string>() + "-" + Ada->Player}})["ghostData"];
    // Her recording carries the seed and pattern version of the event, so bob replays it on the
    // same course.
    EXPECT_EQ(std::tuple(ghost["seed"], ghost["patternVersion"]), std::tuple(event["seed"], event["patternVersion"]));

    Wait(Day);
    // The order of the board carries over to the rewards: bob, who went farther, has the smaller
    // rank.
    EXPECT_LT(bob->Ask("Rewards_Get")["rewards"][0]["rank"], Ada->Ask("Rewards_Get")["rewards"][0]["rank"]);
}

TEST_F(Play, ChestsAndRewardsHoldWhatTheyPromiseOfTheTiersReached) {
    ReachLevel(*Ada, 18);
    // Pays for opening all the chests at once instead of waiting for them.
    Ada->Cheat(CheatType::GainRez, {{"Amount", 10'000}});
    std::set<int> tiersInChests, tiersInRewards;
    // Adds up the copies under their rarity and notes the tiers as it goes. The keys are texts so
    // that the result can be compared directly with the promise: 2 and 1 copies of rarity 0 give
    // {"0": 3}.
    auto copiesByRarity = [&](const JsonTree& items, std::set<int>& tiers) {
        JsonTree copies = JsonTree::object();
        for (const JsonTree& item : items) {
            const Data::EquipmentConfigData& definition = *Content->FindItem(item["equipment"]["id"]);
            std::string rarity = std::to_string(int(definition.Rarity));
            copies[rarity] = copies.value(rarity, 0) + item["count"].get<int>();
            tiers.insert(int(definition.Tier));
        }
        return copies;
    };
    for (int day = 0; day < 20; ++day) {
        // Twenty rounds go through the ten rarities twice.
        int rarity = day % 10;
        Ada->Cheat(CheatType::GenerateChest, {{"Rarity", rarity}});
        // Each round opens its chest straight away, so the first box in the list is the one just
        // made. Paying with rez works here without starting to unlock it.
        JsonTree drop = Ada->Ask("LootBox_OpenLootBox", {{"lootBoxID", Boxes(*Ada).begin().key()},
                                                         {"withRez", 1},
                                                         {"clientVersion", Backend::ClientVersion}})["dropData"];
        const auto& promise = Content->Configuration.LootBox.UnlockData.at(rarity);
        EXPECT_EQ(copiesByRarity(drop["EquipmentDropped"], tiersInChests),
                  Json::ToTree(promise.EquipmentDropPerRarity));
        EXPECT_THAT(drop["SkinsDropped"], SizeIs(promise.SkinDropPerRarity.size()));
        EXPECT_EQ(drop["XPEarned"], promise.XPGain);

        Ada->Enter(Ada->Event(0));
        Wait(Day);
        // What the reward says before the claim is compared with what the claim really hands out.
        JsonTree reward = Ada->Ask("Rewards_Get")["rewards"][0];
        JsonTree result = Ada->Ask("Rewards_Claim", {{"rewardID", reward["rewardID"]}})["rewardData"];
        EXPECT_EQ(copiesByRarity(result["equipments"], tiersInRewards), reward["reward"]["equipments"]);
    }
    // Which tier drops is left to chance, so this looks at all the rounds together: the three
    // lowest tiers all turn up, and none above them.
    EXPECT_THAT(tiersInChests, ElementsAre(0, 1, 2));
    EXPECT_THAT(tiersInRewards, ElementsAre(0, 1, 2));
    EXPECT_EQ(Ada->Record()["stats"]["allStats"]["25"], 20);
}

TEST_F(Play, UpgradesTakeTheirCopiesOnce) {
    Ada->Cheat(CheatType::AddEquipment, {{"ID", 10001}, {"Amount", 7}});  // the item and six copies
    const JsonTree item = {{"equipmentID", 10001}};
    // Enough copies but no money. The refused try must not use up any of them, which the 4 that
    // remain after the real upgrade confirm.
    EXPECT_EQ(Ada->Refusal("Equipment_UpgradeEquipment", item), 703);
    Ada->Cheat(CheatType::GainRuvizaz, {{"Amount", 1000}});
    JsonTree upgrade = Ada->Ask("Equipment_UpgradeEquipment", item);
    EXPECT_EQ(upgrade["upgradedEquipment"]["quantity"], 4);
    EXPECT_EQ(upgrade["ruvizazBalance"],
              1000 - Rules::UpgradeRuvizaz(Config().Equipment, Content->FindItem(10001)->Rarity, 1));
    EXPECT_EQ(Ada->Record()["equipments"]["10001"], upgrade["upgradedEquipment"]);
    Ada->Ask("Equipment_UpgradeEquipment", item);
    // The second upgrade has taken so many that a third is refused, with a different code than for
    // lack of money.
    EXPECT_EQ(Ada->Refusal("Equipment_UpgradeEquipment", item), 705);
}

TEST_F(Play, TheShopKnowsWeekendsMonthsAndLevels) {
    auto codes = [&] {
        std::vector<std::string> all;
        JsonTree items = Ada->Ask("Shop_ListAvailableItems", {{"clientVersion", Backend::ClientVersion}})["items"];
        for (const JsonTree& item : items) all.push_back(item["ShortCode"]);
        return all;
    };
    ReachLevel(*Ada, 2);
    Ada->Cheat(CheatType::GainXP, {{"Amount", 300}});
    Ada->Ask("User_RequestLevelUp", {{"clientVersion", Backend::ClientVersion}});
    // Ends one millisecond before Friday at 18:00, when the weekend begins for the shop.
    Wait(Day + 18 * Hour - 1);  // from Thursday, the first of January
    EXPECT_THAT(codes(), testing::IsSupersetOf({"Bundle_Starter", "Bundle_Monthly", "LootChest_Mystical"}));
    Wait(1);
    EXPECT_THAT(codes(), Contains("LootChest_Mystical_Weekend"));
    // While the weekend's version is on sale, the ordinary chest cannot be bought.
    EXPECT_EQ(Ada->Refusal("Shop_BuyGood", {{"shortCode", "LootChest_Mystical"},
                                            {"currencyShortCode", "REZ"},
                                            {"clientVersion", Backend::ClientVersion}}),
              1821);
    // Leads from Friday at 18:00 to Monday at 0:00, by which time the offers for the weekend, the
    // start and the month have ended.
    Wait(2 * Day + 6 * Hour);
    EXPECT_THAT(codes(),
                testing::Each(Not(testing::AnyOf("Bundle_Starter", "Bundle_Monthly", "LootChest_Mystical_Weekend"))));
    // The second of February: a new month brings its bundle again.
    Wait(28 * Day);
    EXPECT_THAT(codes(), Contains("Bundle_Monthly"));
}

TEST_F(Play, SkinsComeInPairsAndTurnIntoRuvizaz) {
    Ada->Cheat(CheatType::GainRez, {{"Amount", 2000}});
    // Which skin is on offer changes with the days, so this goes on until one of the wanted rarity
    // comes up.
    while (Content->FindSkin(Ada->Ask("Shop_GetUserData")["currentSkinID"])->Rarity != Data::SkinRarity::ShopExclusive)
        Wait(Day);
    JsonTree bought = Ada->Ask("Shop_BuySkinFromShop", Ada->OfferedSkin());
    EXPECT_THAT(bought["skins"], SizeIs(2));
    EXPECT_EQ(bought["rezSpent"], Config().Skins.UnlockDataPerRarity.at(int(Data::SkinRarity::ShopExclusive)).RezCost);
    // The offer is still the same, and its skins are already hers.
    EXPECT_EQ(Ada->Refusal("Shop_BuySkinFromShop", Ada->OfferedSkin()), 1311);
    int skin = bought["skins"][0]["id"];
    Ada->Ask("Skins_Set", {{"skinID", skin}});
    EXPECT_EQ(Ada->Record()["skins"]["torvekCurrentSkin"], skin);

    int64_t ruvizaz = Ada->Record()["currencies"]["ruvizaz"];
    // Read from the skin's own rarity, as the value of a copy depends on it.
    const auto& unlocking = Config().Skins.UnlockDataPerRarity.at(int(Content->FindSkin(1001)->Rarity));
    Ada->Cheat(CheatType::AddSkinCopy, {{"ID", 1001}, {"Amount", 1}});
    // A copy beyond those needed is turned into twice its share of the cost: at 100 rez and 10
    // copies that would be 20 ruvizaz.
    EXPECT_EQ(Ada->Record()["currencies"]["ruvizaz"], ruvizaz + 2 * unlocking.RezCost / unlocking.CopiesNeeded);
}

TEST_F(Play, VideosGiveTicketsAndAnObjectiveAfterTheirWait) {
    ReachLevel(*Ada, 6);
    // Two weekly tickets are gone, so the amount that the video adds can be told from a plain
    // refill.
    for (int run = 0; run < 2; ++run) Ada->Enter(Ada->Event(1));
    EXPECT_EQ(Ada->Refusal("AdBoost", {{"context", 1}}), 903);  // not after an event
    EXPECT_EQ(Ada->Ask("AdBoost", {{"context", 3}})["totalTicketAmount"],
              Config().Events.MaxWeeklyEventTicket - 2 + Config().Events.WeeklyTicketAdBoostAmount);
    EXPECT_EQ(Ada->Refusal("AdBoost", {{"context", 3}}), 317);

    // The objective that comes with a video is drawn from a list of its own.
    EXPECT_THAT(Content->Objectives.AdRefreshableIds,
                Contains(Ada->Ask("AdBoost", {{"context", 4}})["objective"]["id"].get<int>()));
    // Refused with 1504 while the last one is still open. Once it is cancelled the wait alone
    // stands in the way, and that is 1505.
    EXPECT_EQ(Ada->Refusal("AdBoost", {{"context", 4}}), 1504);
    Ada->Ask("Objective_Cancel", {{"slot", 0}, {"isAdObjective", 1}});
    EXPECT_EQ(Ada->Refusal("AdBoost", {{"context", 4}}), 1505);
    Wait(Hour);
    // After an hour both kinds of video are available again.
    for (int context : {3, 4}) Ada->Ask("AdBoost", {{"context", context}});
}

TEST_F(Play, AVideoIsPaidAlsoIfATicketCameBackWhileItPlayed) {
    const auto& events = Config().Events;
    ReachLevel(*Ada, events.UnlockLevels.Daily1);
    JsonTree event = Ada->Event(0);
    Ada->Enter(event);
    // The ticket has come back, so she is at the maximum when the video ends. Its tickets are
    // added on top of that.
    Wait(events.DailyTicketRechargeTimeMS);
    const int more = events.MaxDailyEventTicket + events.DailyTicketAdBoostAmount;
    EXPECT_EQ(Ada->Ask("AdBoost", {{"context", 2}})["totalTicketAmount"], more);
    EXPECT_EQ(Ada->Enter(event, 0)["dailyTicket"], more);  // a run that never began costs none of these either
    EXPECT_EQ(Ada->Enter(event)["dailyTicket"], more - 1);
}

TEST_F(Play, StatisticsOnlyGrowAndPayEachMilestone) {
    // Sends statistics and finished lessons together, as one request carries both.
    auto upload = [&](const JsonTree& numbers, int lessons) {
        return Ada->Ask("User_UpdateStatsAndTutorials",
                        {{"stats", {{"allStats", numbers}}}, {"tutorials", {{"completeTutorials", lessons}}}});
    };
    // The number for "14" is not taken over: the record below knows nothing of it.
    EXPECT_THAT(upload({{"1", 600}, {"14", 99'999}}, 1)["achievementsReached"], SizeIs(1));  // orbs: 100, then 500 more
    // A smaller number than before leaves the 600 as it is. The lessons add up: 1 and then 2 give
    // 3.
    upload({{"1", 5}}, 2);
    EXPECT_EQ(Ada->Record()["stats"]["allStats"], (JsonTree{{"18", 1}, {"1", 600}}));
    EXPECT_EQ(Ada->Record()["tutorials"]["completeTutorials"], 3);
    JsonTree paid = Ada->Ask("User_ClaimAchievementRewards", {{"stats", {{"stats", {1}}}}});
    // Two milestones are paid with one claim, 50 for the first and 150 for the second.
    EXPECT_EQ(paid["ruvizazBalance"], 50 + 150);
    EXPECT_EQ(paid["updatedAchievements"][0]["lastMilestone"], 500);
    Ada->Cheat(CheatType::GainRuvizaz, {{"Amount", 800}});
    // There is a single message here: what the upload had reached was told in its own reply.
    EXPECT_THAT(Ada->Messages(), ElementsAre("User_AchievementReached"));
    Ada->Cheat(CheatType::AddEquipment, {{"ID", 10001}, {"Amount", 1}});
    Ada->Ask("Equipment_Equip", {{"equipmentID", 10001}});
    EXPECT_THAT(Ada->Messages(), ElementsAre("User_AchievementReached"));
}

TEST_F(Play, FriendsAndChallengesHaveLimits) {
    // Works on a copy, since the content is shared and the limits are to be narrow in this test
    // alone.
    auto narrow = std::make_shared<host::Content>(*Content);
    narrow->Configuration.Friends.MaxFriends = narrow->Configuration.Challenges.MaxActiveChallenge = 1;
    Content = narrow;
    // A program takes the content when it starts, so the one already running would still have the
    // old limits.
    Ada = Start();
    std::unique_ptr<Program> bob = Start();
    Ada->SignUp("ada"), bob->SignUp("bob");
    // Two requests, but room for one friend: the second must not come through when it is answered.
    for (const char* other : {"local-pip", "local-moss"}) Ada->Ask("Friend_CreateRequestByID", {{"friendID", other}});
    Wait(Minute);
    EXPECT_THAT(Ada->Ask("Friend_GetFriends")["friendsData"]["friends"], SizeIs(1));
    // 510 when the asking player's own list is full, 511 when it is the other's.
    EXPECT_EQ(Ada->Refusal("Friend_CreateRequestByID", {{"friendID", bob->Player}}), 510);
    EXPECT_EQ(bob->Refusal("Friend_CreateRequestByID", {{"friendID", Ada->Player}}), 511);

    auto refusal = [&](Program& maker, const std::string& addressee) {
        return maker.Refusal(
            "Challenge_Request",
            {{"requestData", {{"friendID", addressee}, {"levelGUID", LevelId("Kettle Hills")}, {"score", 3000}}}});
    };
    // Fills up her side and that of the players addressed. The codes below tell the cases apart:
    // ada with pip is 601, ada with bob is 608, and bob, who has sent none so far, gets 609 with
    // pip.
    for (size_t other = 0; other < 5; ++other) Challenge(*Ada, Content->Players[other].Id);
    EXPECT_EQ(refusal(*Ada, "local-pip"), 601);
    EXPECT_EQ(refusal(*Ada, bob->Player), 608);
    EXPECT_EQ(refusal(*bob, "local-pip"), 609);
}

TEST_F(Play, SeasonsComeWithTheirEvents) {
    // Days from the first of January on; the season that is named, and whether it runs.
    const std::tuple<int, int, bool> days[] = {{0, 2, true},   {7, 3, false},  {37, 3, true},
                                               {47, 1, false}, {289, 1, true}, {306, 2, false}};
    int today = 0;
    for (const auto& [day, season, isRunning] : days) {
        // Waits for the difference to the day before in the table: from 7 to 37 that is 30 days.
        // The exchange gives back the old day and stores the new one.
        Wait((day - std::exchange(today, day)) * Day);
        EXPECT_EQ(Ada->Ask("Celebration_GetNext")["celebrationData"]["Celebration"], season) << day;
        JsonTree event = Ada->Event(0);
        // Between the seasons the next one is already named, but the events do not belong to it
        // yet.
        EXPECT_EQ(event["celebration"], isRunning ? season : 0) << day;
        EXPECT_EQ(int(Content->FindLevel(event["levelGUID"])->Celebration), event["celebration"]) << day;
    }
}

TEST_F(Play, SeasonsGoByTheCalendarAlsoAfterTheComputersClockWasWrong) {
    Wait(120 * Day);
    // The server has to see the wrong clock, or there would be nothing for it to recover from.
    Ada->Ask("User_GetServerData");
    Wait(-119 * Day);
    Ada->Ask("User_GetServerData");
    // 120 - 119 + 1 days lead to the second of January. The server's own time is still months
    // ahead, yet the season has to be that of the calendar.
    Wait(Day);
    EXPECT_EQ(Ada->Ask("Celebration_GetNext")["celebrationData"]["Celebration"], 2);
    EXPECT_EQ(Ada->Event(0)["celebration"], 2);
}

TEST_F(Play, ASeasonsEventsBringItsOwnSkinsAlsoOnceItIsOver) {
    ReachLevel(*Ada, Config().Events.UnlockLevels.Weekly1);
    for (int day = 0; day < 5; ++day) {
        // A long distance, for a good place and with it a better reward.
        for (int type : {0, 1}) Ada->Enter(Ada->Event(type), 50'000);
        Wait(Day);
    }
    // The rewards are claimed when the season has long been over, and must still be those of the
    // time in which they were earned.
    Wait(30 * Day);
    std::map<Data::CelebrationType, int> copies;
    const JsonTree rewards = Ada->Ask("Rewards_Get")["rewards"];
    for (const JsonTree& reward : rewards) {
        const JsonTree result = Ada->Ask("Rewards_Claim", {{"rewardID", reward["rewardID"]}})["rewardData"];
        for (const JsonTree& skin : result["skins"]) ++copies[Content->FindSkin(skin["skin"]["id"])->Celebration];
    }
    // One pair and no other: at least six copies, and none from outside the season.
    EXPECT_THAT(copies, ElementsAre(testing::Pair(Data::CelebrationType::Christmas, testing::Ge(6))));
}

TEST_F(Play, TwoCopiesOfAnOfferedItemRaiseItsPriceTwice) {
    Ada->Cheat(CheatType::GainRuvizaz, {{"Amount", 100'000}});
    auto buy = [&](int copies) {
        JsonTree item = Ada->OfferedItem();
        // The price sent lies far above the real one. What counts is the sum that the server
        // reports as spent.
        item["amount"] = copies, item["price"] = 100'000;
        return Ada->Ask("Shop_BuyEquipment", item)["ruvizazSpent"].get<int>();
    };
    int firstAndSecond = buy(2);  // at the price, and at twice the price
    // At a price of 100 the first two cost 100 + 200, and the third alone costs 300.
    EXPECT_EQ(buy(1), firstAndSecond);
}

TEST_F(Play, EachCheatDoesSomething) {
    // Something claimed, some money and a purchase, so that the cheats that reset or take away
    // find something to change.
    Ada->Ask("DailyRewards_Claim", {{"clientVersion", Backend::ClientVersion}});
    Ada->Cheat(CheatType::GainRuvizaz, {{"Amount", 1000}});
    Ada->Ask("Shop_BuyEquipment", Ada->OfferedItem());
    // Runs up to the last cheat of the enumeration. One that is added behind it has to be named
    // here to be tried.
    for (int type = 0; type <= int(CheatType::CycleVariableShopItems); ++type) {
        bool isAboutObjectives =
            type == int(CheatType::ResetObjectivesToStart) || type == int(CheatType::GetMoreObjectives);
        // With all the objectives in place these two would change nothing.
        if (isAboutObjectives) Ada->Ask("Objective_Cancel", {{"slot", 0}, {"isAdObjective", 0}});
        std::string before = Ada->Everything();
        // All the cheats get the same data and take from it what they need. Just the id differs,
        // since skins and equipment have their own numbers.
        Ada->Cheat(CheatType(type),
                   {{"Amount", 3}, {"Value", 3}, {"ID", type == int(CheatType::AddSkinCopy) ? 1004 : 10001}});
        EXPECT_TRUE(Ada->Everything() != before) << type;
    }
    // A server that is set up without anything beyond the file refuses cheats, even to a player
    // who is properly signed in.
    host::Server forPlayers({File()}, Content);
    forPlayers.Answer(Kind::Authentication, "", R"({"userName": "ada", "password": "secret"})");
    EXPECT_THAT(forPlayers.Answer(Kind::Event, "Cheats", R"({"cheatType": 0, "cheatData": {}})"),
                testing::HasSubstr("102"));
}

// ---- signing in ----

TEST_F(Play, TellsUnknownPlayersFromWrongPasswords) {
    auto error = [&](Kind kind, const JsonTree& data) { return Ada->Send(kind, "", data)["error"].dump(); };
    // The game has to tell the two cases apart: an unknown name is called unrecognised, a wrong
    // password is not.
    EXPECT_THAT(error(Kind::Authentication, {{"userName", "eve"}, {"password", "secret"}}),
                testing::HasSubstr("UNRECOGNISED"));
    EXPECT_THAT(error(Kind::Authentication, {{"userName", "ada"}, {"password", "guess"}}),
                Not(testing::HasSubstr("UNRECOGNISED")));
    // A name that is taken cannot be registered with another password. With the right one,
    // registering simply leads to the player who is already there.
    EXPECT_THAT(error(Kind::Registration, {{"userName", "ada"}, {"password", "guess"}}),
                Not(testing::HasSubstr("UNRECOGNISED")));
    EXPECT_EQ(Ada->Send(Kind::Registration, "", {{"userName", "ada"}, {"password", "secret"}})["userId"], Ada->Player);
    EXPECT_EQ(Ada->Record()["backendPlayerID"], Ada->Player);  // still signed in

    // This program ends with the statement, but bob stays in the file, and so his name is taken.
    Start()->SignUp("bob");
    EXPECT_THAT(error(Kind::ChangeDetails, {{"userName", "bob"}, {"newPassword", "new"}}), testing::HasSubstr("taken"));
    Ada->Send(Kind::ChangeDetails, "", {{"userName", "adalyn"}, {"newPassword", "nobody knows"}});
    EXPECT_EQ(Ada->Send(Kind::Authentication, "", {{"userName", "adalyn"}, {"password", "nobody knows"}})["userId"],
              Ada->Player);
    // The new password must not be found anywhere in what is stored, although signing in with it
    // works.
    EXPECT_THAT(Ada->Everything(), Not(testing::HasSubstr("nobody knows")));
    using std::filesystem::perms;
    // The log holds the same data as the file, so it too must be closed to everybody but its
    // owner.
    for (const char* end : {"", "-wal"})
        EXPECT_EQ(std::filesystem::status(File() + end).permissions(), perms::owner_read | perms::owner_write);
}

TEST_F(Play, IdentitiesLeadToTheirPlayer) {
    JsonTree identity = {{"code", "ada@example"}}, link = {{"code", "ada@example"}, {"doNotCreateNewPlayer", true}};
    std::unique_ptr<Program> phone = Start();
    // Has to come before ada links the identity: as yet it leads to nobody, and the request
    // forbids making a new player for it.
    EXPECT_THAT(phone->Send(Kind::ConnectGooglePlay, "", link)["error"].dump(),
                testing::HasSubstr("PLAYER_NOT_CREATED"));
    // For a program that is signed in, the same request ties the identity to its player.
    EXPECT_EQ(Ada->Send(Kind::ConnectGooglePlay, "", link)["userId"], Ada->Player);
    EXPECT_TRUE(Ada->Record()["externalIDs"].contains("GP"));
    EXPECT_EQ(phone->Send(Kind::ConnectGooglePlay, "", link)["userId"], Ada->Player);  // recovered there
    // The player now belongs to the phone, and the program that had her before is signed out.
    EXPECT_FALSE(Ada->Backend.KeepsLogin());
    EXPECT_EQ(Ada->Refusal("User_GetServerData"), 101);

    std::unique_ptr<Program> bob = Start();
    // Without the ban on new players an unknown identity makes one.
    std::string player = bob->Send(Kind::ConnectGooglePlay, "", {{"code", "bob@example"}})["userId"];
    EXPECT_NE(player, Ada->Player);
    // Bob is signed in with an identity of his own. Ada's would lead to a different player, and
    // that is reported instead of being done silently.
    EXPECT_THAT(bob->Send(Kind::ConnectGooglePlay, "", link)["error"].dump(), testing::HasSubstr("ACCOUNT_SWITCH"));
    // Both have come by the same platform, so each can be found there as a friend.
    EXPECT_EQ(bob->Send(Kind::PlatformFriends, "", JsonTree::object())["friends"][0]["id"], Ada->Player);
}
