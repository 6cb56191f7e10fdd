#include "backend/request/EventRequests.h"
#include "backend/request/LevelRequests.h"
#include "backend/request/SocialRequests.h"
#include "metagame/Progression.h"
#include "metagame/social/NameHelper.h"

using Data::CelebrationType;

namespace {

class Competing : public Progression {
protected:
    static constexpr const char* Refresh = "Event_GetCurrentAndDone";

    void Join(const std::string& profile = "ada") {
        Relaunch(profile);
        Become(10);
        Relaunch(profile);
    }
    static EventManager::Event Daily() { return Events().GetCurrentEvents().front(); }
    void Enter(float distance) { PlayRun({.LevelID = Daily()->LevelGUID, .EventID = Daily()->GUID}, distance); }
    bool FindOpponent(const Data::Event::EventData& event) {
        return Succeeds([&](auto done, auto failed) { Events().GetLeaderboardOpponent(event, done, failed); });
    }
};

class Celebrating : public Progression {
protected:
    static CelebrationManager& Seasons() { return *CelebrationManager::Instance(); }
    void MoveTo(DateTime moment) { Calendar->Start = moment.AddTicks(-Calendar->Nanoseconds / 100); }
    static void Announce(Data::Celebration::CelebrationDate start, Data::Celebration::CelebrationDate end,
                         int version) {
        Data::Celebration::CelebrationData season{CelebrationType::Halloween, version, start, end};
        Seasons().UpdateCelebrationFromServerResponse(std::make_shared<Data::Celebration::CelebrationData>(season));
    }
};

class Befriending : public Progression {};

}  // namespace

TEST_F(Competing, ABetterScoreUploadsItsGhostForTheNextPlayerToRunAgainst) {
    Join();
    ASSERT_TRUE(FindOpponent(*Daily()));
    Enter(9000);
    const EventManager::EventPlayerInfo own = Events().EventPlayerInfos().at(Daily()->GUID);
    EXPECT_GT(own.Rank, 0);
    EXPECT_GE(own.TotalPlayer, own.Rank);
    EXPECT_EQ(Line->Sent["Event_UploadGhost"], 1);
    ASSERT_TRUE(FindOpponent(*Daily()));
    EXPECT_EQ(Events().GetEventOpponent(Daily()->GUID)->Rank, std::max<int64_t>(own.Rank - 1, 1));

    PlayRun({.LevelID = LevelID(FirstLevel)}, 9000);
    TheRun->Recording.clear();
    Line->OnNewHighScore("TIMED_EVENT", {{"eventID", Daily()->GUID}}, 1);
    Frames(3);
    EXPECT_EQ(Line->Sent["Event_UploadGhost"], 1) << "not for a level's board, and never an empty one";

    Join("bob");
    auto ghost = Ask(Backend::Request::Ghost::GetGhost("EV" + Daily()->GUID + "-" + own.BackendPlayerID)).GhostData;
    EXPECT_EQ(std::pair(ghost->LevelID, ghost->Seed), std::pair(Daily()->LevelGUID, Daily()->LevelSeed));
}

TEST_F(Competing, ABoardComesWithTheStandingsOfItsGuests) {
    Skip(14 * Hour);  // by the evening they have played
    Join();
    size_t rows = 0;
    auto count = [&](const EventManager::Rows& board) { rows = board.size(); };
    if (Daily()->Mode == Data::Event::Mode::Race)
        Events().RequestRaceLeaderboard(*Daily(), false, count, {});
    else
        Events().RequestTimedLeaderboard(*Daily(), false, count, {});
    EXPECT_FALSE(Events().IsGuestEventInfoReady());
    Frames(5);
    EXPECT_TRUE(Events().IsGuestEventInfoReady());
    EXPECT_GT(rows, 3u);
    EXPECT_GT(Events().EventGuestInfos().at(Config().Leaderboard.GuestLBPlayerIDs[0]).at(Daily()->GUID).Rank, 0);

    ASSERT_TRUE(FindOpponent(*Daily()));
    EXPECT_GT(Events().GetEventOpponent(Daily()->GUID)->Rank, int64_t(rows))
        << "the last, beyond the rows that are shown, while he has no entry";
    EXPECT_FALSE(FindOpponent({.Mode = Data::Event::Mode::Survival}));
    EXPECT_FALSE(LastFailure.Message.empty());
}

TEST_F(Competing, RowsOfOtherPlayersMayLackAnythingButRankAndScore) {
    Launch();
    EXPECT_FALSE(LeaderboardEntry::FromRow({.Rank = 1}));
    EXPECT_FALSE(LeaderboardEntry::FromRow({.Score = 1}));
    auto entry = LeaderboardEntry::FromRow({.Rank = 2, .Score = 52'500, .Loadout = "[{", .Tag = (1ll << 32) + 7});
    EXPECT_EQ(std::tuple(entry->Score, entry->Tag, entry->Loadout.size()), std::tuple(52.5, 7, 0u));
}

TEST_F(Competing, TheListIsRenewedInTheMenuAndNeverInALoop) {
    Launch();
    auto overdue = std::make_shared<Data::Event::EventData>(*Daily());
    overdue->ExpireDate -= 100 * 3600'000;
    Events().UpdateEventsFromServerResponse({overdue});
    Wait(4);
    TheRun->IsPlaying = true;
    Wait(10);
    EXPECT_EQ(Line->Sent[Refresh], 0);
    TheRun->IsPlaying = false;
    Wait(10);
    EXPECT_EQ(Line->Sent[Refresh], 1);
    EXPECT_EQ(Events().GetCurrentEvents().size(), 2u);
}

TEST_F(Competing, TheRewardComesSoonAfterTheEndAndOnlyOnce) {
    using Data::User::RewardType;
    Join();
    Enter(9000);
    Data::Event::EventData event = *Daily();
    Skip(15 * Hour);
    Wait(4);
    EXPECT_FALSE(Rewards().HasEventRewardsToClaim());
    Wait(3);
    RewardManager::Reward reward = Rewards().PopAvailableEventReward();
    ASSERT_TRUE(reward);
    EXPECT_EQ(Shown().BestDailyRank, reward->Rank);
    EXPECT_NE(Daily()->GUID, event.GUID) << "the next one is listed, although the game has slept";
    EXPECT_EQ(Events().EventPlayerInfos()[event.GUID].Rank, reward->Rank) << "for the board, which he can still open";

    for (int time = 0; time < 2; ++time)
        EXPECT_TRUE(Succeeds([&](auto done, auto failed) {
            Rewards().GetRewardBracket(event, RewardType::DailyEventRank, done, failed);
        }));
    EXPECT_EQ(Line->Sent["Event_LeaderboardPlayerCount"], 1) << "the brackets are kept";

    int before = Currencies::Ruvizaz();
    EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Rewards().ClaimReward(reward->RewardID, done, failed); }));
    EXPECT_EQ(Currencies::Ruvizaz(), before + reward->Reward.Ruvizaz);
    auto gift =
        std::make_shared<Data::User::RewardData>(Data::User::RewardData{.RewardID = "g", .Type = RewardType(7)});
    Rewards().UpdateRewardsFromServerResponse({reward, gift});
    EXPECT_FALSE(Rewards().HasEventRewardsToClaim());
    EXPECT_EQ(Rewards().PeekAvailableInstantReward(), gift);
}

TEST_F(Competing, EveryMutatorWithARuleGetsItsTurnButNoTwoThatChangeTheRoad) {
    Launch();
    std::set<Data::Event::Mutators> seen;
    for (int day = 0; day < 22; ++day) {
        Skip(24 * Hour);
        for (const auto& event : Ask(Backend::Request::Event::GetCurrentEvents()).Events) {
            if (event->Type == Data::Event::EventType::Daily)
                seen.insert(event->Mutators.begin(), event->Mutators.end());
            auto isOn = [&](const auto& road) { return std::ranges::count(event->Mutators, road.Mutator) > 0; };
            EXPECT_LE(std::ranges::count_if(Events().MutatorModeData, isOn), 1);
        }
    }
    EXPECT_EQ(seen.size(), 19u);
    using enum Data::Event::Mutators;
    for (auto withoutRule : {HeavyLoad, ZeroGravity, BizarroWorld, ReversedWorld, LunsaHero})
        EXPECT_FALSE(seen.contains(withoutRule));
}

TEST_F(Celebrating, RunsFromTheFirstMomentOfItsStartToThatOfItsEnd) {
    Launch();
    struct Case {
        Data::Celebration::CelebrationDate Start, End;
        DateTime Now;
        bool IsRunning;
        double DaysLeft;
        int Version = Backend::ClientVersion;
    };
    const Case cases[] = {
        {{20, 10}, {1, 11}, DateTime::Of(2026, 10, 20), false, 12},
        {{20, 10}, {1, 11}, DateTime::Of(2026, 10, 31, 12), true, 0.5},
        {{20, 10}, {1, 11}, DateTime::Of(2026, 10, 31, 12), false, 0.5, 161},
        {{20, 10}, {1, 11}, DateTime::Of(2026, 11, 2), false, -1},
        {{15, 12}, {10, 1}, DateTime::Of(2026, 12, 20), true, 21},
        {{15, 12}, {10, 1}, DateTime::Of(2027, 1, 5), true, 5},
        {{15, 12}, {10, 1}, DateTime::Of(2027, 1, 12), false, 363},
        {{7, 2}, {29, 2}, DateTime::Of(2027, 2, 27), true, 1},
        {{0, 0}, {0, 0}, DateTime::Of(2027, 2, 27), true, 1},  // ignored
    };
    for (const Case& given : cases) {
        MoveTo(given.Now);
        Announce(given.Start, given.End, given.Version);
        EXPECT_EQ(Seasons().IsInCelebration(), given.IsRunning) << &given - cases;
        EXPECT_NEAR(Seasons().TimeRemaining() / (24 * Hour), given.DaysLeft, 1e-6) << &given - cases;
    }
}

TEST_F(Celebrating, BeginsAlsoWhileTheGameIsOpen) {
    MoveTo(DateTime::Of(2026, 10, 16, 23));
    Launch();
    EXPECT_FALSE(Seasons().IsInCelebration());
    Skip(2 * Hour);
    Wait(1);
    EXPECT_EQ(Seasons().Current, CelebrationType::Halloween);
}

TEST_F(Celebrating, RemindsOnceADayAndAsksForTheNextWhenItIsOver) {
    MoveTo(DateTime::Of(2026, 10, 31, 9));
    Launch();
    Seasons().FontColors = {Black};
    EXPECT_EQ(Seasons().CurrentFontColor(), Black) << "the plain look stands in";
    EXPECT_FALSE(Seasons().CanShowReminderPopup()) << "not before he may enter events";
    Become(4);
    EXPECT_TRUE(Seasons().CanShowReminderPopup());
    Seasons().SetReminderPopupSeen();
    Skip(23 * Hour);
    EXPECT_FALSE(Seasons().CanShowReminderPopup());
    Skip(Hour);
    EXPECT_TRUE(Seasons().CanShowReminderPopup());

    Line->Break("Celebration_GetNext");
    Skip(30 * 24 * Hour);  // to the same day of the next month
    Wait(1);
    Line->Mend();
    EXPECT_EQ(Seasons().Current, CelebrationType::None);
    Wait(61);
    EXPECT_EQ(Line->Sent["Celebration_GetNext"], 2);
}

TEST_F(Befriending, TwoPlayersBecomeFriendsAndSettleAChallenge) {
    using Data::Challenge::ChallengeState;
    Launch("bob");
    const std::string bob = Shown().BackendPlayerID, bobsCode = Shown().FriendCode;
    Relaunch("ada");
    const std::string ada = Shown().BackendPlayerID;
    EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Friends().SendFriendRequest(bobsCode, done, failed); }));
    EXPECT_THAT(Friends().OutgoingRequestIDs(), testing::ElementsAre(bob));

    auto challenge = [&](auto done, auto failed) { Challenges().ChallengePlayer(bob, done, failed); };
    EXPECT_FALSE(Succeeds(challenge)) << "there is no run to send";
    EXPECT_EQ(LastFailure.Code, FailureCodes::Challenge_RequestFail);
    PlayRun({.LevelID = LevelID(FirstLevel)}, 3000);
    EXPECT_TRUE(Succeeds(challenge));
    EXPECT_FALSE(Succeeds(challenge));
    EXPECT_EQ(TheRun->Uploads, 1);
    Relaunch("ada");
    EXPECT_EQ(Friends().ChallengesRemaining(), Config().Challenges.MaxChallengeSentPerDay - 1);

    Relaunch("bob");
    EXPECT_TRUE(Friends().HasPendingRequests() && Challenges().HasPendingIncomingChallenge());
    EXPECT_TRUE(Challenges().GetGuestChallengerPublicData().contains(ada));
    EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Friends().AcceptFriendRequest(ada, done, failed); }));
    std::string id = Challenges().FindChallengeFromUser(ada)->ChallengeID;
    EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Challenges().AcceptChallenge(id, done, failed); }));
    EXPECT_FALSE(Friends().HasPendingRequests() || Challenges().HasPendingIncomingChallenge());
    PlayRun({.LevelID = LevelID(FirstLevel), .ChallengeID = id}, 4000);
    EXPECT_EQ(Challenges().FindChallenge(id)->Winner, bob);

    Relaunch("ada");
    EXPECT_EQ(Friends().GetPublicData(bob)->FriendCode, bobsCode);
    EXPECT_TRUE(Challenges().HasPendingReward());
    EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Challenges().ClaimReward(id, done, failed); }));
    EXPECT_FALSE(Challenges().HasPendingReward());
    EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Friends().DeleteFriend(bob, done, failed); }));
    EXPECT_FALSE(Friends().Friends().contains(bob));
}

TEST_F(Befriending, NewsOfOthersArriveUnasked) {
    Launch();
    std::string code, rival;
    auto choose = [&](const auto& players) { code = players[0]->FriendCode, rival = players[0]->BackendPlayerID; };
    Friends().GetRandomPlayers(choose, {});
    Frames(3);
    Friends().SendFriendRequest(code, {}, {});
    Frames(3);
    Skip(60);
    Wait(2);
    EXPECT_TRUE(Friends().Friends().contains(rival));
    EXPECT_TRUE(Friends().OutgoingRequests().empty());

    PlayRun({.LevelID = LevelID(FirstLevel)}, 3000);
    EXPECT_TRUE(Succeeds([&](auto done, auto failed) { Challenges().ChallengePlayer(rival, done, failed); }));
    Skip(600);
    Wait(2);
    EXPECT_TRUE(Challenges().HasPendingReward());

    Line->OnScriptMessage("Challenge_Expired",
                          {{"challengeID", Challenges().FindChallengeFromUser(rival)->ChallengeID}});
    EXPECT_EQ(Challenges().FindChallengeFromUser(rival), nullptr);
}

TEST_F(Befriending, NamesAreLettersAndDigits) {
    const std::tuple<std::string, bool, std::string> cases[] = {
        {" Ada7 ", true, "Ada7"},      {"   ", false, ""}, {"Ada Lo", false, "Ada#Lo"}, {"Zoë", false, "Zo#"},
        {"a\U0001F600", false, "a##"}, {"#", false, "#"},
    };
    for (auto [name, isFine, formatted] : cases) {
        EXPECT_EQ(NameHelper::FormatName(name, true, false), isFine) << formatted;
        EXPECT_EQ(name, formatted);
    }
    std::string name = "A.B-C";
    EXPECT_FALSE(NameHelper::ReplaceSpecialCharacters(name, true));
    EXPECT_FALSE(NameHelper::IsAlphaNumeric(name));
    EXPECT_TRUE(NameHelper::ContainsBadWordsAllLanguage("merde"));
}
