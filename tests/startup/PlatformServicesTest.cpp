/*
 * Starts the whole game on its local services and checks what reaches the world outside it:
 * analytics lines, consent, films, odd jobs, achievements, reminders and invite links. A test
 * boots, acts through the managers or by taps, lets frames pass until the services have answered,
 * and then reads the outcome from the screen, the backend or a kept file. A failure set with
 * StandIn::Set lasts until it is replaced by an empty setting or Kill resets it.
 */
#include <gmock/gmock.h>

#include "backend/request/UserRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "engine/core/Application.h"
#include "engine/data/KeptRecord.h"
#include "level/run/LevelManager.h"
#include "presentation/audio/MusicManager.h"
#include "screens/UIController.h"
#include "services/LocalGameServices.h"
#include "services/LocalInviteLinks.h"
#include "services/LocalNotifications.h"
#include "services/StandIn.h"
#include "services/backend/LocalBackend.h"
#include "startup/analytics/GameAnalytics.h"
#include "startup/consent/ConsentManager.h"
#include "startup/flow/LoadingFlowManager.h"
#include "startup/services/AdManager.h"
#include "startup/services/GameServicesManager.h"
#include "startup/services/InviteLinksManager.h"
#include "startup/services/OfferwallManager.h"
#include "support/StartedGame.h"

namespace {

class PlatformServices : public StartedGame {
protected:
    // The lines that analytics writes meanwhile.
    static std::vector<std::string> Told(const std::function<void()>& doing) {
        // Lines are counted first and cut off afterwards, so that what booting wrote doesn't show
        // up. This relies on the log growing only at its end, also across a Kill.
        size_t before = AnalyticsLines().size();
        doing();
        std::vector<std::string> told;
        for (const JsonTree& line : AnalyticsLines()) told.push_back(Json::Write(line));
        told.erase(told.begin(), told.begin() + ptrdiff_t(before));
        return told;
    }
    static void SpendRez(int amount) {
        // UpdateCurrency takes the new balance, not the difference: with 100 Rez, SpendRez(30)
        // passes 70, and analytics tells of -30.
        Currencies::UpdateCurrency(CurrencyType::Rez, Currencies::Rez() - amount, CurrencyUpdateReason::ChangeName);
    }
};

}  // namespace

TEST_F(PlatformServices, AnalyticsHearsOfTheWalletAndOfChallenges) {
    Boot();
    auto told = Told([] { SpendRez(30); });
    // Spending writes five lines, of which only the first two are compared. The balance in the
    // second is read after the spending.
    ASSERT_EQ(told.size(), 5u);
    EXPECT_EQ(
        told[0],
        R"({"event":"Rez_Debit_Credit","parameters":[{"Type":"Spend"},{"Quantity":-30},{"Reason":"ChangeName"}]})");
    EXPECT_EQ(told[1], fmt::format(R"({{"property":"RezBalance","value":"{}"}})", Currencies::Rez()));

    // The player sent this challenge and somebody else has won it, hence WasBeaten.
    Data::Challenge::Entry lost{.FromID = UserManager::Instance()->User->BackendPlayerID, .Seed = 7, .Winner = "other"};
    EXPECT_THAT(Told([&] { GameAnalytics::ChallengeCompleted(lost); }),
                testing::ElementsAre(R"({"event":"Challenge_End","parameters":[{"Seed":7},{"Status":"WasBeaten"}]})"));
    EXPECT_TRUE(Told([] { GameAnalytics::TutorialStep(Data::Tutorial::TutorialSection::MenuA, "again"); }).empty());
}

TEST_F(PlatformServices, AnalyticsHearsHowARunEndedThoughItsLevelIsGone) {
    Boot();
    LevelManager& runs = *LevelManager::Instance();
    runs.StartGame(runs.AllLevels()[3]->GUID);
    ASSERT_TRUE(Until([&] { return runs.InPlay; }));
    Wait(4);
    // The second after the return to the menu lets the late reply come in while no level is
    // loaded. The line must still name the level, its world and the equipment.
    auto told = Told([&] {
        runs.EndGame(LevelManager::FinishReasons::Quit);
        runs.ReturnToMainMenu();  // before the backend has replied
        Wait(1);
    });
    using testing::HasSubstr;
    // Separate substrings, so that parameters between them can change without breaking this test.
    EXPECT_THAT(told, testing::Contains(testing::AllOf(
                          HasSubstr(R"("Level_Played","parameters":[{"Name":"Kettle Hills"},{"World":"Vape"})"),
                          HasSubstr(R"({"EventType":"Regular"})"), HasSubstr(R"({"Status":"Quit"})"),
                          HasSubstr(R"({"PatternId":)"),
                          HasSubstr(R"({"Mutators":"None"},{"EquipmentTorvek":"10001"},{"EquipmentLunsa":"20001"})"))));
}

TEST_F(PlatformServices, ARefusalOfAnalyticsHoldsAtOnceAndReachesTheBackendLater) {
    Boot();
    StandIn::Set("Backend.User_SetConsent", {.Fail = "down"});
    // Told spans the restart, so a line written by either session would show up here.
    auto told = Told([&] {
        ConsentManager::Instance()->SaveConsentAnalytics(Consent::Rejected);
        Wait(1);
        SpendRez(1);
        Kill();
        // By default Launch makes no seasoned player, so this start finds the one who has just
        // refused.
        Launch();
        ASSERT_TRUE(Until(IsLoaded));
    });
    EXPECT_THAT(told, testing::IsEmpty());
    // Asks the backend itself, since the answer of ConsentManager would not show that the refusal
    // was sent.
    EXPECT_EQ(Ask(Backend::Request::User::Load()).ServerData->ConsentAnalytics, Consent::Rejected);
}

TEST_F(PlatformServices, AVideoFollowsTheQuestionAndRewardsOnlyWhoWatchesIt) {
    Boot(Player::New);
    int rewards = 0;
    auto show = [&] { AdManager::Instance()->ShowRewardedVideo([&] { ++rewards; }, {}); };
    auto isSilent = [] { return MusicManager::Instance()->Muted(); };

    PopupMessage& offer = *UIPopupContainer::Instance()->PopupMessage;
    // Stands in for the window that offers the video. Neither the question nor the film may close
    // it.
    offer.Show("A reward for a video");
    show();
    AnswerConsent("PopupConsent", false);
    // The film plays although he refused. Muted music is the sign of it, and it must come within a
    // second.
    ASSERT_TRUE(Until(isSilent, 1));
    // Closed before its end, so the film must bring no reward, even after the time that a whole
    // one takes.
    Tap("Film/Close");
    Wait(6);
    EXPECT_EQ(rewards, 0);
    EXPECT_FALSE(isSilent());
    EXPECT_EQ(ConsentManager::Ads(), Consent::Rejected);
    EXPECT_TRUE(offer.IsVisible());

    // No question comes this time, since it has been answered, and the film runs to its end.
    show();
    Wait(6);
    EXPECT_EQ(rewards, 1);
    EXPECT_FALSE(isSilent());
}

TEST_F(PlatformServices, AVideoThatFailsToLoadIsAskedForAgain) {
    // Set before Boot, so that it also catches a load that begins while the game starts.
    StandIn::Set("RewardedVideo.Load", {.Fail = "no fill"});
    Boot();
    int rewards = 0;
    auto watch = [&] {
        AdManager::Instance()->ShowRewardedVideo([&] { ++rewards; }, {});
        Wait(7);
    };
    PopupBase& offer = *UIPopupContainer::Instance()->PopupDailyObjectives.Get();
    offer.Show();
    watch();
    EXPECT_EQ(rewards, 0);
    Tap("PopupMessage/OkButton");
    Wait(0.5f);
    EXPECT_TRUE(offer.IsVisible());
    // An empty setting lifts the failure. The wait then gives the next load time to succeed before
    // he watches again.
    StandIn::Set("RewardedVideo.Load", {});
    Wait(1.5f);
    watch();
    EXPECT_EQ(rewards, 1);
}

TEST_F(PlatformServices, AnOddJobOfTheOfferwallIsPaidOnceADay) {
    Boot();
    OfferwallManager& offerwall = *OfferwallManager::Instance();
    auto open = [&] {
        Wait(0.5f);
        EXPECT_TRUE(offerwall.ShowOfferwall());
        // While the wall is open, a second call must be refused.
        EXPECT_FALSE(offerwall.ShowOfferwall());
        Wait(0.5f);
    };
    const int rezBefore = Currencies::Rez();

    open();
    EXPECT_TRUE(MusicManager::Instance()->Muted());
    host::Store& database = dynamic_cast<LocalBackend&>(BackendClient::Current()).TheServer().Home().Database;
    // SQLite now refuses to write, so the finished job can't be booked. It must not show as done,
    // and its button must be there for another try.
    database.Run("PRAGMA query_only = 1");  // as on a full disk
    Tap("OddJobs/Kettle/ButtonBegin");
    Wait(10);
    EXPECT_FALSE(FindShown("OddJobs/Kettle/Done"));
    database.Run("PRAGMA query_only = 0");
    Tap("OddJobs/Kettle/ButtonBegin");
    Tap("OddJobs/Rider/ButtonBegin");  // he will not stay for that one
    ASSERT_TRUE(Until([] { return FindShown("OddJobs/Kettle/Done") != nullptr; }));
    Tap("OddJobs/Close");
    ASSERT_TRUE(Until([] { return FindShown("PopupMessage") != nullptr; }));
    Tap("PopupMessage/OkButton");
    Wait(40);
    // One Rez for Kettle alone: neither the attempt that could not be stored nor Rider, left
    // behind on closing, brings anything.
    EXPECT_EQ(Currencies::Rez(), rezBefore + 1);
    EXPECT_FALSE(FindShown("PopupMessage"));
    EXPECT_FALSE(MusicManager::Instance()->Muted());

    // On the same day Kettle stays done, while Rider, who was never finished, is on offer again.
    open();
    EXPECT_TRUE(FindShown("OddJobs/Kettle/Done"));
    EXPECT_TRUE(FindShown("OddJobs/Rider/ButtonBegin"));
    Tap("OddJobs/Close");
    // A whole day, 86,400 seconds, passes in one frame, after which Kettle can be begun anew.
    Skip(24 * 3600);
    open();
    EXPECT_TRUE(FindShown("OddJobs/Kettle/ButtonBegin"));
}

TEST_F(PlatformServices, AchievementsAndBestDistancesAreKept) {
    Boot();
    GameServicesManager& services = *GameServicesManager::Instance();
    services.PostAchievement("Vemmick_Level_5");
    services.PostAchievement("Vemmick_Level_10", 0);
    services.PostAchievement("Vemmick_Level_15", 1, 2);  // one step of two
    // The lower score comes last on purpose: the kept one must be the best, 700, not the latest.
    for (int64_t score : {700, 500}) services.SendLeaderboardScore("LB_Vape_Distance", score);

    // Read from the file, so this also shows that the progress has been written and not just held
    // in memory.
    auto kept = ReadKept<LocalGameServices::State>("game_services.json");
    auto isReached = [&](const char* name) {
        return kept.Achievements[services.AchievementsData->GetAchievementByName(name)->Id()].IsReached;
    };
    EXPECT_TRUE(isReached("Vemmick_Level_5"));
    EXPECT_FALSE(isReached("Vemmick_Level_10"));
    EXPECT_FALSE(isReached("Vemmick_Level_15"));
    EXPECT_EQ(kept.Scores[services.GetLeaderboard("LB_Vape_Distance")->Id()], 700);
}

TEST_F(PlatformServices, LeavingSchedulesAReminderForEachChestThatUnlocks) {
    Boot();
    // Leaving twice must not double the reminder, so exactly one is expected below.
    for (int pause = 0; pause < 2; ++pause) {
        Application::SetPaused(true);
        Application::SetPaused(false);
    }
    auto waiting = ReadKept<LocalNotifications::State>("notifications.json").Waiting;
    ASSERT_EQ(waiting.size(), 1u) << "the one with three hours to go, not the one that is ready";
    EXPECT_THAT(waiting[0].Text, testing::StartsWith("Gold chest"));
    // The difference in ticks is turned into seconds and should be near 10,800. The 30 seconds of
    // tolerance cover the time that has passed since the chest was begun.
    EXPECT_NEAR(double(waiting[0].Time - Clock::Local()) / DateTime::TicksPerSecond, 3 * 3600, 30);
}

TEST_F(PlatformServices, AnInviteLinkCarriesTheFriendCode) {
    Boot();
    UIController::Instance()->MainMenu.Get()->SetEnabled(false);  // or it would take the code at once
    InviteLinksManager& links = *InviteLinksManager::Instance();
    // Receives the link that was just made and hands it to the service, as if a friend had opened
    // it.
    auto open = [](const std::string& link) {
        dynamic_cast<LocalInviteLinks&>(InviteLinkService::Current()).Receive(link);
    };
    links.CreateFriendCodeShortLink("MABEL555", open, [](const std::string& error) { ADD_FAILURE() << error; });
    ASSERT_TRUE(Until([&] { return links.HasPendingFriendCode(); }, 1));
    EXPECT_EQ(links.ConsumePendingFriendCode(), "MABEL555");
    // The first call has used up the code, so that one link can't lead to two requests.
    EXPECT_EQ(links.ConsumePendingFriendCode(), "");

    // Of two codes the last one counts. A code that is too short or holds markup, and a query
    // without friendCode, all give none.
    for (auto [query, code] : {std::pair{"?friendCode=AAAAAAAA&friendCode=BBBB2222&more=1", "BBBB2222"},
                               {"?friendCode=SHORT", ""},
                               {"?friendCode=<b>HI</b>", ""},
                               {"?efr=1", ""}})
        EXPECT_EQ(InviteLinksManager::ParseFriendCode(query).value_or(""), code) << query;
}

TEST_F(PlatformServices, AnInviteLinkOutlastsAGameThatIsClosedWhileItLoads) {
    // Kept before the first launch, which ends after two frames. The link has to be still there
    // for the second start.
    LocalInviteLinks::KeepForNextStart("https://vazi.invalid/friend?friendCode=TFU88TFU");
    Launch();
    Kill();
    Boot(Player::New);
    EXPECT_TRUE(Until([] { return FindShown("PopupFriendSendRequestConfirmation") != nullptr; }, 3));
}
