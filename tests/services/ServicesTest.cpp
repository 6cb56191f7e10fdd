/*
 * Runs the local versions of the platform services, such as sign-in, videos, reminders and links,
 * against a temporary data folder and a clock that moves only when a test moves it. Answers come
 * in later frames, so a test makes its calls, waits, and then checks what its callbacks wrote
 * down. Entries in settings.json or StandIn make a call fail, answer late or stay silent. Where a
 * service has to remember something, a second instance stands for the restarted game.
 */
#include <gmock/gmock.h>

#include "engine/core/Application.h"
#include "engine/core/Loop.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneFile.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "services/LocalAnalytics.h"
#include "services/LocalDevice.h"
#include "services/LocalGameServices.h"
#include "services/LocalInviteLinks.h"
#include "services/LocalNotifications.h"
#include "services/LocalRewardedVideo.h"
#include "services/LocalSignIn.h"
#include "services/LocalWordFilter.h"
#include "services/StandIn.h"
#include "support/TemporaryFolder.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Services : public testing::Test {
protected:
    Services() {
        Files::SetDataFolder(_folder.Path + "/ada");
        Clock::Replace(_clock);
    }
    // Loop, settings, resource roots, clock and data folder are shared by the whole process, so
    // they are put back before the next test. The members go after this body, when the temporary
    // folder is no longer in use.
    ~Services() override {
        Loop::Clear();
        StandIn::Reset();
        Resources::SetRoots({});
        SceneFile::Clear();
        Clock::Replace(nullptr);
        Files::SetDataFolder(_before);
    }
    void Wait(double seconds) {
        // The cast cuts fractions off, and two extra frames make up for that: Wait(0.1) runs 6 + 2
        // = 8 frames and moves the clock by about 0.133 seconds.
        for (int i = 0; i < int(seconds * 60) + 2; ++i) {
            _clock->Advance(1 / 60.0);
            Loop::Frame(Loop::FixedFrame);
        }
    }
    void BeAway(double seconds) { _clock->Advance(seconds); }  // the game stands still
    // The panel needs something to write on, not the look of the game.
    void UsePlainPanels() {
        const char* panel =
            R"({"Panel": {"ServicePanel": {"Title": "Text", "Body": "Text"}, "children": {"Text": {"WorldText": {}}}}})";
        Files::Write(_folder.Path + "/content/templates/services/panel.json", panel);
        Files::Write(_folder.Path + "/content/templates/services/notice.json", panel);
        Files::Write(_folder.Path + "/content/templates/services/film.json", panel);
        Resources::SetRoots({_folder.Path + "/content"});
        SceneFile::Clear();
    }

private:
    std::string _before = Files::DataFolder();
    TemporaryFolder _folder;
    std::shared_ptr<ManualClock> _clock = std::make_shared<ManualClock>();
};

}  // namespace

TEST_F(Services, AnswerOnceInALaterFrameUnlessTheOwnerIsGone) {
    Files::Write("settings.json", R"({"signIn": false})");
    LocalSignIn service(SignIn::Provider::Facebook);
    SceneObject* owner = SceneObject::Create("owner");
    std::vector<std::string> answers;
    service.Initialize([&](const SignIn::Result& result) { answers.push_back(result.Succeeded ? "ready" : "failed"); });
    service.Connect([&](const SignIn::Result& result) { answers.push_back(result.Message); });
    service.Connect({owner, [&](const SignIn::Result&) { answers.push_back("to the dead"); }});
    EXPECT_THAT(answers, IsEmpty());
    // Destroyed while its answer is still pending, so the third callback must not run. The first
    // two answer in the order of their calls.
    Destroy(owner);
    Wait(0.1);
    EXPECT_THAT(answers, ElementsAre("ready", "no account on this device"));
}

TEST_F(Services, CanFailBeLateOrStaySilentByTheSettings) {
    Files::Write("settings.json", R"({"services": {"InviteLinks.MakeShortLink": {"fail": "full", "late": 2},
                                                  "Analytics.CheckDependencies": {"silent": true}}})");
    LocalInviteLinks links;
    LocalAnalytics analytics;
    std::string error;
    bool hasAnswered = false;
    links.MakeShortLink({}, [&](const InviteLinkService::Result& result) { error = result.Error; });
    analytics.CheckDependencies([&](AnalyticsService::Dependencies) { hasAnswered = true; });
    // This reaches about 1.5 of the 2 seconds; the next wait goes on to about 2.6, past the point
    // where the failure is due.
    Wait(1.5);
    EXPECT_EQ(error, "");
    Wait(1);
    EXPECT_EQ(error, "full");
    EXPECT_FALSE(hasAnswered);
}

TEST_F(Services, ThePlayerKeepsHisIdentity) {
    auto google = std::make_shared<LocalSignIn>(SignIn::Provider::GooglePlay);
    google->Connect([](const SignIn::Result& result) { EXPECT_TRUE(result.Succeeded); });
    Wait(0.1);
    std::string id = google->AuthCode();
    EXPECT_EQ(id.size(), 36u);
    EXPECT_EQ(google->Name(), "ada");
    // A new instance that has not connected gives the same id, so the id comes from what was kept
    // and not from the object.
    EXPECT_EQ(LocalSignIn(SignIn::Provider::GooglePlay).Id(), id);

    // A new login signs out first, and in again a second later.
    SignIn::Use(SignIn::Provider::GooglePlay, google);
    LocalGameServices game;
    game.InitPlatformServices();
    Wait(0.1);
    game.Login();
    Wait(0.5);
    EXPECT_FALSE(game.IsPlayerAuthenticated());
    Wait(1);
    EXPECT_TRUE(game.IsPlayerAuthenticated());
    EXPECT_EQ(google->Id(), id);
}

TEST_F(Services, AchievementsAreReachedOrCountedByTheirSteps) {
    // Progress adds up over the posts: four posts of 1 fall short of 5 steps, and a fifth reaches
    // them. With 0 steps a single post is enough.
    struct {
        int Steps, Progress, Times;
        bool IsReached;
    } cases[] = {{0, 1, 1, true}, {1, 1, 1, true},          {5, 1, 4, false},
                 {5, 1, 5, true}, {20000, 19999, 1, false}, {20000, 20000, 1, true}};
    for (auto& [steps, progress, times, isReached] : cases) {
        LocalGameServices game;
        GameServicesAchievement achievement;
        achievement.GPGSId = fmt::format("{}-{}-{}", steps, progress, times);
        for (int i = 0; i < times; ++i) game.PostAchievement(achievement, progress, steps);
        EXPECT_EQ(game.Kept().Achievements.at(achievement.Id()).IsReached, isReached) << achievement.Id();
    }
    EXPECT_EQ(LocalGameServices().Kept().Achievements.size(), 6u);
}

TEST_F(Services, AVideoRewardsOnlyWhoSeesItsEnd) {
    UsePlainPanels();
    LocalRewardedVideo video;
    std::vector<std::string> events;
    video.OnLoaded.AddForever([&](const std::string&) { events.push_back("loaded"); });
    video.OnFailedToLoad.AddForever([&](const std::string&, const std::string&) { events.push_back("not loaded"); });
    video.OnOpening.AddForever([&] { events.push_back("opening"); });
    video.OnStarted.AddForever([&] { events.push_back("started"); });
    video.OnRewarded.AddForever([&](double, const std::string&) { events.push_back("rewarded"); });
    video.OnClosed.AddForever([&] { events.push_back("closed"); });

    StandIn::Set("RewardedVideo.Load", {"no film"});
    video.Load("unit");
    Wait(0.1);
    StandIn::Reset();
    EXPECT_THAT(events, ElementsAre("not loaded"));

    events.clear();
    video.Load("unit");
    Wait(0.1);
    video.Show();
    // The film has to run on to its reward while the game's own time stands still.
    Time::SetScale(0);
    Wait(6);
    Time::SetScale(1);
    EXPECT_THAT(events, ElementsAre("loaded", "opening", "started", "rewarded", "closed"));

    events.clear();
    video.Load("unit");
    Wait(0.1);
    video.Show();
    Wait(2);
    // Closed after about 2 seconds, before the end. The long wait that follows shows that no
    // reward comes later either.
    Scenes::FindFirst<ServicePanel>()->Close();
    Wait(6);
    EXPECT_THAT(events, ElementsAre("loaded", "opening", "started", "closed"));
}

TEST_F(Services, RemindersComeAtTheirTimeToWhoeverIsNotPlaying) {
    auto remindIn = [](LocalNotifications& reminders, int seconds) {
        reminders.Schedule({"Game", std::to_string(seconds), "", Clock::Local().AddMilliseconds(seconds * 1000), 1});
    };
    {
        // The block ends the first instance, as closing the game would. Its reminders outlive it:
        // the one for second 5 falls due before the next instance starts at second 10, and is not
        // shown later.
        LocalNotifications earlier;
        for (int seconds : {5, 20, 40, 60}) remindIn(earlier, seconds);
    }
    BeAway(10);
    LocalNotifications reminders;
    std::vector<std::string> shown;
    reminders.Show = [&](const Notifications::Reminder& reminder) { shown.push_back(reminder.Text); };
    BeAway(15);
    // Second 25: the reminder for 20 is due, but the game is in front, so it is used up without
    // being shown and does not count for the badge.
    reminders.ShowDue();
    EXPECT_THAT(shown, IsEmpty()) << "in front";
    EXPECT_EQ(reminders.Badge(), 0);

    Application::SetFocus(false);
    BeAway(20);
    // Second 45, out of focus: 40 is shown, 60 is still waiting, and 20 does not come after all.
    reminders.ShowDue();
    Application::SetFocus(true);
    EXPECT_THAT(shown, ElementsAre("40"));
    EXPECT_EQ(reminders.Badge(), 1);
    EXPECT_EQ(reminders.Waiting().size(), 1u);
}

TEST_F(Services, AShortLinkLeadsToTheLongOneOnceSomebodyListens) {
    LocalInviteLinks links;
    std::string shortLink, received;
    links.MakeShortLink({"https://game/friend?efr=1&friendCode=ABCD2345", "game", "", true},
                        [&](const InviteLinkService::Result& result) { shortLink = result.ShortLink; });
    Wait(0.1);
    // Nobody listens yet, so the link has to be held until a handler is added below.
    links.Receive(shortLink);
    Wait(0.1);
    links.OnLinkReceived.AddForever([&](const std::string& link) { received = link; });
    Wait(0.1);
    EXPECT_EQ(received, "https://game/friend?efr=1&friendCode=ABCD2345");
}

TEST_F(Services, AnalyticsWritesNothingWhileCollectionIsOff) {
    LocalAnalytics analytics;
    analytics.LogEvent("Before", {});
    EXPECT_FALSE(Files::Exists("analytics.jsonl"));
    analytics.SetCollection(true);
    // Type is given twice: the parameters are written as a list of single pairs, so both survive
    // and keep their order. The double 2.0 keeps its decimal point, while the integer gets none.
    analytics.LogEvent("Rez_Debit_Credit",
                       {{"Type", "Spend"}, {"Quantity", int64_t(-30)}, {"Share", 2.0}, {"Type", "x"}});
    analytics.SetUserProperty("PlayerLevel", "3");
    analytics.SetCollection(false);
    analytics.LogEvent("After", {});
    EXPECT_EQ(
        Files::Read("analytics.jsonl"),
        R"({"event":"Rez_Debit_Credit","parameters":[{"Type":"Spend"},{"Quantity":-30},{"Share":2.0},{"Type":"x"}]})"
        "\n"
        R"({"property":"PlayerLevel","value":"3"})"
        "\n");
}

TEST_F(Services, OnlyWebAndMailAddressesReachTheDesktop) {
    struct : LocalDevice {
        std::vector<std::string> Opened;
        bool HandToDesktop(const std::string& address) override { return Opened.push_back(address), true; }
    } device;
    for (const char* refused : {"file:///etc/passwd", "javascript:alert(1)", "--help", "https://a b", "HTTPS:/x", ""})
        EXPECT_FALSE(device.OpenAddress(refused)) << refused;
    EXPECT_TRUE(device.OpenAddress("HTTPS://example.org/?a=1"));
    // An & left as it is in the subject would start a new field of the address, so it becomes %26,
    // the space %20 and the line break %0A.
    EXPECT_TRUE(device.ComposeMail("Hi & bye", "1\n2", {"a@b.org"}, nullptr));
    EXPECT_THAT(device.Opened,
                ElementsAre("HTTPS://example.org/?a=1", "mailto:a@b.org?subject=Hi%20%26%20bye&body=1%0A2"));
    EXPECT_EQ(int(LocalDevice::LanguageOf("tr", "TR")), 37);
    EXPECT_EQ(int(LocalDevice::LanguageOf("zh", "TW")), 41);
}

TEST_F(Services, BadWordsAreWholeWordsButInLanguagesWithoutSpaces) {
    LocalWordFilter filter;
    std::vector<std::string> german{"german"}, asian{"chinese", "japanese", "thai"};
    EXPECT_TRUE(filter.Contains("du ARSCH!", german));
    EXPECT_TRUE(filter.Contains("SCHEISSER", {}));
    EXPECT_FALSE(filter.Contains("Barsch", {}));
    // The list limits the search: a German word passes when only these Asian languages are asked
    // for. An empty list finds German and Chinese words alike, as the last check shows.
    EXPECT_FALSE(filter.Contains("arsch", asian));
    EXPECT_TRUE(filter.Contains("我是王八蛋啊", asian));
    for (std::string name : {"Anita", "Regina", "Scunthorpe", "Player1234", "Fan", "Maria", "Vemmick"})
        EXPECT_FALSE(filter.Contains(name, {})) << name;

    std::string text = "é Arsch, 王八蛋!";
    // One star for each character, not for each byte: 王八蛋 takes nine bytes in UTF-8 and becomes
    // three stars. The é in front takes two bytes, so mixing up the two counts would shift the
    // stars.
    EXPECT_EQ(filter.Replace(text, filter.FindAll(text, {})), "é *****, ***!");
}
