/*
 * Checks achievements, favourite skins and daily objectives with the managers running against the
 * test backend. Some tests write the player's figures straight into the shown record and compare
 * what is computed from them. Others go through the backend, where Succeeds waits for the answer
 * and Line tells how often a request was sent.
 */
#include "metagame/Progression.h"

namespace {

class Achieving : public Progression {
protected:
    // Each milestone pays as many Ruvizaz as its number. Keys are texts in the file, where "10" sorts before "5".
    static void UseMilestones(Stat stat) {
        auto& achievements = TunedConfig().Achievements;
        achievements.Achievements->at(int(stat))->Milestones =
            Json::Deserialize<Data::OrderedMap<double, int>>(R"({"5": 5, "10": 10, "20": 20})");
        // Reward ids equal the milestones' values, so a list of amounts also tells which
        // milestones were meant.
        for (int id : {5, 10, 20}) (*achievements.Rewards)[id] = {.ID = id, .RuvizazReward = id};
    }
    static std::vector<int> RewardsShown(Stat stat) {
        std::vector<int> amounts;
        for (const auto& reward : Statistics().GetNextRewardData(stat)) amounts.push_back(reward.RuvizazReward);
        return amounts;
    }
};

}  // namespace

TEST_F(Achieving, MilestonesAreAmountsOnTopOfEachOtherButLevelsAreThemselves) {
    Launch();
    struct Case {
        Stat Counted;
        double Value, Claimed;
        bool HasUnclaimed;
        PlayerStatsManager::Bracket Bracket;
        double Progress;
        std::vector<int> Rewards;
    };
    // For fans the milestones 5, 10 and 20 fall due at totals of 5, 15 and 35. So 12 lies in the
    // bracket from 5 to 10, and 16 in the next. Progress takes off what has been claimed: 12 - 5 =
    // 7, 100 - 15 = 85 and 100 - 35 = 65. A level is compared as it stands, so 12 stays 12 even
    // with 10 claimed.
    const Case cases[] = {
        {Stat::FansHit, 4, 0, false, {0, 5}, 4, {5}},       {Stat::FansHit, 12, 0, true, {5, 10}, 12, {5}},
        {Stat::FansHit, 12, 5, false, {5, 10}, 7, {10}},    {Stat::FansHit, 16, 0, true, {10, 20}, 16, {5, 10}},
        {Stat::FansHit, 100, 10, true, {10, 20}, 85, {20}}, {Stat::FansHit, 100, 20, false, {10, 20}, 65, {}},
        {Stat::Level, 12, 10, false, {10, 20}, 12, {20}},
    };
    for (const Case& given : cases) {
        // Names the index of the row in each failure message.
        SCOPED_TRACE(&given - cases);
        UseMilestones(given.Counted);
        Shown().Stats.AllStats[int(given.Counted)] = given.Value;
        *Statistics().GetAchievement(given.Counted) = {given.Counted, given.HasUnclaimed, given.Claimed};
        EXPECT_EQ(Statistics().GetCurrentMilestoneBracket(given.Counted), given.Bracket);
        EXPECT_EQ(Statistics().GetProgressToNext(given.Counted), given.Progress);
        EXPECT_EQ(RewardsShown(given.Counted), given.Rewards);
    }
}

TEST_F(Achieving, IsCompleteOnlyWhenTheLastRewardIsDue) {
    Launch();
    // Fans need the sum of 35 and levels just the last value of 20. One less is not complete in
    // either case.
    for (auto [stat, lastIsDueAt] : {std::pair{Stat::FansHit, 5 + 10 + 20}, {Stat::Level, 20}}) {
        UseMilestones(stat);
        Shown().Stats.AllStats[int(stat)] = lastIsDueAt - 1;
        EXPECT_FALSE(Statistics().IsAtMaxMilestone(stat));
        Shown().Stats.AllStats[int(stat)] = lastIsDueAt;
        EXPECT_TRUE(Statistics().IsAtMaxMilestone(stat));
    }
}

TEST_F(Achieving, PaysWhatItShows) {
    Launch();
    // The first call counts the fans, and the one without arguments passes the figures on. The
    // frames let the reply set the unclaimed reward.
    Statistics().UpdateStatsAndTutorials(Stat::FansHit, 1e7);
    Statistics().UpdateStatsAndTutorials();
    Frames(3);
    // Read before the claim, because claiming changes which rewards come next.
    std::vector<int> shown = RewardsShown(Stat::FansHit);
    EXPECT_TRUE(Succeeds([](auto done, auto failed) { Statistics().ClaimReward(Stat::FansHit, done, failed); }));
    EXPECT_EQ(Currencies::Ruvizaz(), std::accumulate(shown.begin(), shown.end(), 0));
    // Guards against an empty list, for which the comparison above would hold with 0 on both
    // sides.
    EXPECT_GT(Currencies::Ruvizaz(), 0);
    EXPECT_FALSE(Statistics().GetAchievement(Stat::FansHit)->HasUnclaimedReward);
}

TEST_F(Achieving, TheFavouriteSkinIsTheFirstOfTheMostWorn) {
    Launch();
    Give(CheatType::AddSkinCopy, 1, 1002);
    // Both skins are owned and equally worn here, so the first wins. One run with 1002 then breaks
    // the tie.
    EXPECT_EQ(Statistics().GetFavouriteTorvekSkin(), 1001);
    Statistics().IncrementSkinStats(1002, 2002);
    EXPECT_EQ(Statistics().GetFavouriteTorvekSkin(), 1002);
    // 2002 was worn in that run too, but was not given to the player, and the answer stays 2001.
    EXPECT_EQ(Statistics().GetFavouriteLunsaSkin(), 2001);
}

TEST_F(Achieving, ObjectivesAreSwappedForRezOrAVideo) {
    Launch();
    // Exactly one price is given, so the 0 at the end shows that cancelling and refilling together
    // cost it once.
    Give(CheatType::GainRez, Config().Objectives.RefreshDailyRezCost);
    auto inSlot = [] { return Objectives().Objectives().DailyObjectives.at(1)->ID; };
    EXPECT_TRUE(Succeeds([](auto done, auto failed) { Objectives().CancelObjective(1, false, done, failed); }));
    // An ID of 0 marks the emptied slot, which is filled again after the hour.
    EXPECT_EQ(inSlot(), 0);
    Skip(Hour);
    EXPECT_TRUE(Succeeds([](auto done, auto failed) { Objectives().RefillObjective(1, done, failed); }));
    EXPECT_GT(inSlot(), 0);
    EXPECT_EQ(Currencies::Rez(), 0);

    EXPECT_TRUE(Succeeds([](auto done, auto failed) { Objectives().ApplyDailyObjectiveAdBoost(done, failed); }));
    EXPECT_FALSE(Objectives().HasDailyObjectiveRewardToClaim());
    Objectives().UpdateObjective(Objectives().Objectives().AdObjective->ID, 1'000'000);
    EXPECT_TRUE(Objectives().HasDailyObjectiveRewardToClaim());
}

TEST_F(Achieving, ObjectivesAreFetchedAtMidnightUntilTheyHaveCome) {
    const char* fetch = "Objective_GetObjectives";
    Launch();
    Wait(3);
    EXPECT_EQ(Line->Sent[fetch], 0);
    Line->Break(fetch);
    // The calendar starts at nine, so fifteen hours lead just past midnight.
    Skip(15 * Hour);
    Wait(5);
    // The failing request is repeated within seconds, while its message is shown once.
    EXPECT_GE(Line->Sent[fetch], 4);
    EXPECT_EQ(Screens->Messages.size(), 1u);
    Line->Mend();
    // Counting starts again here, so the 1 below means that the first success ends the repeating.
    Line->Sent.clear();
    Wait(5);
    EXPECT_EQ(Line->Sent[fetch], 1);
}

TEST_F(Achieving, ObjectivesThatComeWithThePlayersRecordAreTold) {
    Launch();
    int told = 0;
    // Added after the launch, so that the start's own updates are not counted.
    Objectives().OnUpdateObjectives.AddForever([&] { ++told; });
    UserManager::Instance()->Load(UserManager::Providers::Server);
    Frames(4);
    EXPECT_EQ(told, 1);
}
