/*
 * Tests the way from launch to the menu, and back again after a restart, an account switch or a
 * sign-out. The tests act as the player does, tapping buttons by name and waiting for panels,
 * while StandIn makes single services fail, stay silent or answer late. Such a setting holds until
 * it is replaced by an empty one, so it is lifted before the step that has to succeed. Killing and
 * launching again keeps the files, which is how a player is known at the next start.
 */
#include <gmock/gmock.h>

#include "backend/records/GameConfiguration.h"
#include "backend/request/UserRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/UserManager.h"
#include "devtools/autopilot/Autopilot.h"
#include "engine/data/Files.h"
#include "level/run/LevelManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "metagame/social/FriendManager.h"
#include "platform/SignIn.h"
#include "presentation/audio/VolumeChannels.h"
#include "presentation/localization/TranslationSystem.h"
#include "services/ServicePanel.h"
#include "services/StandIn.h"
#include "services/backend/LocalBackend.h"
#include "startup/consent/ConsentManager.h"
#include "startup/flow/LoadingFlowManager.h"
#include "support/StartedGame.h"

using testing::HasSubstr;

namespace {

// The backend, once it knows a newer game.
class NewerBackend final : public BackendClient {
public:
    bool Available() const override { return _backend.Available(); }
    bool Authenticated() const override { return _backend.Authenticated(); }
    // Requests pass straight through, except the one for the configuration, whose reply is altered
    // on its way back.
    void Send(const BackendRequest& request, Callback onReply, Callback onError) override {
        if (request.EventKey != "GameConfiguration_Get") return _backend.Send(request, onReply, onError);
        // The callback is captured by value because the reply may come after Send() has returned.
        auto raiseVersion = [onReply](BackendReply reply) {
            for (JsonTree& member : reply.Whole["scriptData"]) {
                // The configuration is not looked up by its key: each object in the reply is read
                // as one, given a version one above this client's and written back, and plain
                // values are left alone.
                if (!member.is_object()) continue;
                auto configuration = Json::FromTree<Data::GameConfiguration>(member);
                configuration.CurrentClientVersion = Backend::ClientVersion + 1;
                member = Json::ToTree(configuration);
            }
            onReply(reply);
        };
        _backend.Send(request, raiseVersion, onError);
    }

private:
    LocalBackend _backend;
};

class Loading : public StartedGame {
protected:
    static LoadingFlowManager& Flow() { return *LoadingFlowManager::Instance(); }
    static std::string PlayerId() { return UserManager::Instance()->User->BackendPlayerID; }
    static int64_t Accounts() {
        host::World& world = dynamic_cast<LocalBackend&>(BackendClient::Current()).TheServer().Home();
        // Seeded accounts are left out, so a test's own player makes this 1. The cast throws if
        // the client in use is not the LocalBackend.
        return world.Database.First("SELECT COUNT(*) FROM account WHERE seeded = 0")->Integer(0);
    }
    // The usual 30 seconds outlast the 25 after which a loading step gives up, so a panel that
    // follows a timeout is still caught.
    bool UntilShown(std::string_view path, float mostSeconds = 30) {
        return Until([&] { return FindShown(path) != nullptr; }, mostSeconds);
    }
};

}  // namespace

TEST_F(Loading, ANewPlayerChoosesAnswersOnceAndIsKnownAtTheNextStart) {
    Launch();
    Wait(1);
    // Nothing is loaded before the player has chosen how to begin.
    EXPECT_EQ(Flow().LoadingProgress(), 0);
    Tap("PanelRecover/Button");
    ASSERT_TRUE(UntilShown("PanelConsent"));
    // More than twice the 25 seconds of a step's timeout: the time a player takes to answer must
    // not count as a failure.
    Wait(60);
    EXPECT_FALSE(Flow().HasError());

    // Both boxes are tapped in turn and the later answer holds, which is why Rejected is expected
    // below.
    Tap("CheckboxYes");
    Tap("CheckboxNo");
    Tap("ButtonOk");
    ASSERT_TRUE(FindShown("PanelConsent")) << "not without the age";
    Tap("CheckboxAge");
    Tap("ButtonOk");
    ASSERT_TRUE(Until([] { return Flow().IsGameplaySceneLoaded(); }));
    // The label catches up one frame after the scene is there, and has to be read before the
    // loading scene goes.
    Frames(1);
    EXPECT_EQ(TextOf("PanelLoading/Label"), "100%");
    ASSERT_TRUE(Until(IsLoaded));
    EXPECT_FALSE(Scenes::Find("Loading"));
    EXPECT_EQ(Ask(Backend::Request::User::Load()).ServerData->ConsentAnalytics, Consent::Rejected);

    std::string player = PlayerId();
    Kill();
    Launch();
    // No button is tapped this time, so the start must need neither the choice nor the consent
    // again.
    ASSERT_TRUE(Until(IsLoaded));
    EXPECT_EQ(PlayerId(), player);
    EXPECT_EQ(Accounts(), 1);
    // The refusal given at the first start still holds: no line was written in either run.
    EXPECT_TRUE(AnalyticsLines().empty());
}

TEST_F(Loading, WhateverFailsEndsInAMessageAndARetryThatWorks) {
    using enum FailureCodes;
    // A failing service answers with an error, a silent one does not answer at all, so only a
    // timeout can end the wait for it.
    const StandIn::Behaviour fails{.Fail = "down"}, silent{.Silent = true};
    struct Case {
        const char* Operation;
        StandIn::Behaviour Behaviour;
        FailureCodes Code;
        const char* Message;
    };
    for (const Case& c : std::vector<Case>{
             {"Device.Network", fails, NoInternetConnectionOnLoad, "No internet connection."},
             {"Analytics.CheckDependencies", fails, LoadingStepTimeout, "PluginLoadingStep Timed Out: 25"},
             {"Backend", fails, LoadingStepTimeout, "AuthenticationLoadingStep Timed Out: 25"},
             {"Backend.Authentication", fails, BackendSdk_Error, "down"},
             {"Backend.Authentication", silent, LoadingStepTimeout, "AuthenticationLoadingStep Timed Out: 25"},
             {"Backend.GameConfiguration_Get", fails, LoadingStepTimeout, "ConfigsLoadingStep Timed Out: 25"},
             {"Backend.User_GetInitData", fails, BackendSdk_Error, "down"},
             {"Backend.LootBox_GetLootBoxes", silent, LoadingStepTimeout, "InitManagersLoadingStep Timed Out: 25"},
         }) {
        SCOPED_TRACE(c.Operation);
        // Set before the launch, so that the first attempt already meets the failure.
        StandIn::Set(c.Operation, c.Behaviour);
        Launch(Player::Seasoned);
        // Taken before the failure and compared after the retry, which must neither lose the
        // amount nor add to it.
        int rez = Currencies::Rez();
        ASSERT_TRUE(UntilShown("PanelError"));
        EXPECT_EQ(Flow().Error()->Code, c.Code);
        EXPECT_THAT(Flow().Error()->Message, HasSubstr(c.Message));
        // The player reads a general text about the internet or the server; the step's own message
        // is kept in Error().
        EXPECT_THAT(TextOf("PanelError/Message"),
                    HasSubstr(c.Code == NoInternetConnectionOnLoad ? "internet" : "server"));

        // The cause is removed before the tap, or the retry would run into it again.
        StandIn::Set(c.Operation, {});
        Tap("PanelError/Button");
        EXPECT_FALSE(Flow().HasError());
        ASSERT_TRUE(Until(IsLoaded));
        // After a retry the menu must stand alone, with no loading scene left beside it.
        EXPECT_EQ(Scenes::Count(), 1);
        EXPECT_EQ(Currencies::Rez(), rez);
        Kill();
    }
}

TEST_F(Loading, GetsThroughWithASlowBackendAndWithoutGameServices) {
    for (const char* request : {"Backend.Authentication", "Backend.GameConfiguration_Get", "Backend.User_GetInitData"})
        StandIn::Set(request, {.Late = 8});
    StandIn::Set("GooglePlay.Initialize", {.Silent = true});
    Launch(Player::Seasoned);
    EXPECT_TRUE(Until(IsLoaded, 60));
}

TEST_F(Loading, AnOutdatedGameIsSentToTheStoreAndNotToARetry) {
    Launch();
    // Swapped in while the title still waits for a tap, before the configuration is asked for.
    BackendClient::Use(std::make_shared<NewerBackend>());
    Tap("PanelRecover/Button");
    AnswerConsent("PanelConsent", true);
    ASSERT_TRUE(UntilShown("PanelVersionFail"));
    // Leaves a moment in which an error panel or the game itself could still wrongly appear.
    Wait(1);
    EXPECT_FALSE(FindShown("PanelError"));
    EXPECT_FALSE(Scenes::Find("Gameplay"));
}

TEST_F(Loading, AFailedRecoveryIsExplainedAndLeadsBackToTheChoice) {
    StandIn::Set("Facebook.Connect", {.Fail = "no account"});
    StandIn::Set("GooglePlay.Connect", {.Fail = "no account"});
    Launch();
    // Two of the ways fail because of the settings above; the guest's fails without any. After
    // each message the title must be usable again for the next round.
    for (auto [button, words] : {std::pair{"ButtonFacebook", "Facebook did not let us in"},
                                 {"ButtonGooglePlay", "Error 250"},
                                 {"ButtonGuest", "Error 200"}}) {
        Tap("ButtonRecover");
        Wait(0.3f);  // the next button stands in the same place, and this is no double click
        Tap(button);
        ASSERT_TRUE(UntilShown("PanelRecoverError"));
        EXPECT_THAT(TextOf("PanelRecoverError/Message"), HasSubstr(words));
        Tap("PanelRecoverError/Button");
        Wait(0.3f);
    }
    StandIn::Set("Facebook.Connect", {.Silent = true});
    Tap("ButtonRecover");
    Tap("ButtonFacebook");
    // The silent service gives no error of its own, so the message has to come from a time limit
    // within these 61 seconds.
    ASSERT_TRUE(UntilShown("PanelRecoverError", 61));
    Wait(1);
    // Two quick presses, with one event to a frame. If one got through to PanelRecover, it would
    // press the button there and the panel would be gone.
    for (const char* event : {"key down Return", "key up Return", "key down Return", "key up Return"})
        Input::Feed(event), Frames(1);
    ASSERT_TRUE(FindShown("PanelRecover")) << "the second press was for the message, too";
    Tap("PanelRecover/Button");
    AnswerConsent("PanelConsent", true);
    EXPECT_TRUE(Until(IsLoaded)) << "as a guest";
}

TEST_F(Loading, ALinkedAccountIsRecoveredFromTheTitleAndSwitchedToFromAnother) {
    constexpr auto Service = SocialServices::Services::Facebook;
    Boot();
    std::string linked = PlayerId();
    Ask(UserManager::Instance()->Link(Service));
    // Values that show whether the settings came back with the account, since the device forgets
    // its own copy.
    UserManager::Instance()->SaveSettings({.Language = int(LanguageCode::deu), .MusicVolume = 0.25f});
    Wait(1);
    // Without game.json the next launch does not know the player, so he must come back through the
    // linked service.
    auto forgetPlayer = [&] {
        Kill();
        Files::Remove("game.json");
    };
    auto expectHisChoices = [&] {
        EXPECT_EQ(PlayerId(), linked);
        EXPECT_EQ(TranslationSystem::Instance().Language(), LanguageCode::deu);
        EXPECT_EQ(VolumeChannels::GetVolume(AudioChannels::Music), 0.25f);
        EXPECT_EQ(ConsentManager::Analytics(), Consent::Accepted);
        EXPECT_THAT(AnalyticsLines(), testing::Contains(JsonTree{{"user", linked}}));
        // Removed after the check, so that the next one cannot be met by old lines.
        Files::Remove("analytics.jsonl");
    };

    forgetPlayer();
    Launch();
    Files::Remove("analytics.jsonl");
    Tap("ButtonRecover");
    Tap("ButtonFacebook");
    ASSERT_TRUE(Until(IsLoaded));
    expectHisChoices();

    forgetPlayer();
    Boot(Player::New);
    EXPECT_NE(PlayerId(), linked);
    // The refusal of the second player fails to reach the server. It must not be carried over by
    // the switch, as the linked player is still expected to have accepted.
    StandIn::Set("Backend.User_SetConsent", {.Fail = "down"});
    ConsentManager::Instance()->SaveConsentAnalytics(Consent::Rejected);
    Wait(1);
    StandIn::Set("Backend.User_SetConsent", {});
    Flow().SwitchAccount(Service);
    // The second call comes while the first is under way and must not start another switch beside
    // it.
    Flow().SwitchAccount(Service);
    // The old menu is still loaded at this point; without first waiting for it to go, the next
    // line would be true at once.
    ASSERT_TRUE(Until([] { return !IsLoaded(); }));
    ASSERT_TRUE(Until(IsLoaded));
    expectHisChoices();
    const Data::User::Server& seasoned = *UserManager::Instance()->User->Server;
    EXPECT_EQ(seasoned.Level, 12);
    EXPECT_LT(seasoned.XP, UserManager::GetNextLevelXP(12)) << "no level-up covers his menu";
    EXPECT_EQ(LootBoxManager::Instance()->LootBoxes().size(), 3u);
    // A second manager would mean that the one from before the switch had been left behind.
    EXPECT_EQ(Scenes::FindAll<UserManager>().size(), 1u);
}

TEST_F(Loading, WhoeverWasThereComesBackWhenASwitchFails) {
    Boot();
    const std::string player = PlayerId();
    StandIn::Set("Facebook.Connect", {.Fail = "no account"});
    Flow().SwitchAccount(SocialServices::Services::Facebook);
    ASSERT_TRUE(UntilShown("PanelRecoverError"));
    EXPECT_THAT(TextOf("PanelRecoverError/Message"), HasSubstr("Facebook did not let us in"));
    Tap("PanelRecoverError/Button");
    ASSERT_TRUE(Until(IsLoaded));
    // The failed switch must not cost him the account he was playing with.
    EXPECT_EQ(PlayerId(), player);

    // The service answers only after the step has given up: while the message shows, and when he plays again.
    for (float delay : {28.f, 40.f}) {
        StandIn::Set("Facebook.Connect", {.Late = delay});
        Flow().SwitchAccount(SocialServices::Services::Facebook);
        ASSERT_TRUE(UntilShown("PanelRecoverError"));
        // With a step that gives up after 25 seconds, 5 more make 30, so the answer due at 28
        // comes while the message shows. The one due at 40 finds him back in the menu, within the
        // 20 seconds of waiting there.
        if (delay < 30) Wait(5);
        Tap("PanelRecoverError/Button");
        ASSERT_TRUE(Until(IsLoaded));
        Wait(20);
        EXPECT_EQ(PlayerId(), player);
        // The server is asked too, because a late answer could change who is signed in there while
        // the local record stays the same.
        EXPECT_EQ(Ask(Backend::Request::User::Load()).ServerData->BackendPlayerID, player);
    }
}

TEST_F(Loading, WhoIsSignedOutDuringARunIsPaidForItOnceHeIsBack) {
    Boot();
    LevelManager& runs = *LevelManager::Instance();
    // Noted before the run, so that any gain at the end must come from it.
    const int before = Currencies::Ruvizaz();
    runs.StartGame(runs.AllLevels()[3]->GUID);
    ASSERT_TRUE(Until([&] { return runs.InPlay; }));
    Autopilot::Engage(*Pilot::Find("good"), 1);
    Wait(12);
    // He is signed out in the middle of the run. Login works again before the run ends, yet the
    // sign-out still has to be announced.
    StandIn::Set("Backend.Login", {.Fail = "elsewhere"});
    Wait(2);
    StandIn::Set("Backend.Login", {});
    runs.EndGame(LevelManager::FinishReasons::Quit);
    ASSERT_TRUE(UntilShown("Disconnected"));
    Tap("ButtonRetry");
    ASSERT_TRUE(UntilShown("PanelLoading"));
    ASSERT_TRUE(Until(IsLoaded));
    // The reward could not be booked while he was signed out, so it has to outlast the whole new
    // start.
    EXPECT_GT(Currencies::Ruvizaz(), before);
}

TEST_F(Loading, AfterThreeRestartsAMessageIsStillHeardOnce) {
    Boot();
    for (int restart = 0; restart < 3; ++restart) {
        Flow().Restart();
        // Restart() does not unload the menu at once, so its going is awaited before its return.
        ASSERT_TRUE(Until([] { return !IsLoaded(); }));
        ASSERT_TRUE(Until(IsLoaded));
    }
    int heard = 0;
    FriendManager::Instance()->RequestsReceived.Add(FriendManager::Instance(), [&] { ++heard; });
    // The message is handed to the client directly, as if from the server. A subscription left
    // over from an earlier start would be heard as a second call.
    BackendClient::Current().OnScriptMessage("Friend_CreateRequest", JsonTree::object());
    EXPECT_EQ(heard, 1);
    EXPECT_EQ(Scenes::FindAll<LootBoxManager>().size(), 1u);
}

TEST_F(Loading, ALostConnectionCoversTheMenusAndASignOutStartsOver) {
    Boot(Player::New);
    StandIn::Set("Backend", {.Fail = "offline"});
    ASSERT_TRUE(UntilShown("UINetworkConnection/Content", 1));
    ASSERT_TRUE(UntilShown("UnableToConnect"));
    Tap("ButtonRetry");
    // The connection is still down here, so the tap must show an attempt and not close the panel.
    EXPECT_TRUE(FindShown("LabelConnecting"));
    StandIn::Set("Backend", {});
    Wait(2);
    EXPECT_FALSE(FindShown("UINetworkConnection/Content"));

    // Unlike a lost connection, which only covers the menu until it is back, a sign-out leads
    // through loading again.
    StandIn::Set("Backend.Login", {.Fail = "elsewhere"});
    ASSERT_TRUE(UntilShown("Disconnected"));
    StandIn::Set("Backend.Login", {});
    Tap("ButtonRetry");
    ASSERT_TRUE(UntilShown("PanelLoading"));
    // A few frames in which the title's choice could wrongly appear: the player is known and must
    // go straight on, into the same account.
    Frames(5);
    EXPECT_FALSE(FindShown("PanelRecover"));
    ASSERT_TRUE(Until(IsLoaded));
    EXPECT_TRUE(UserManager::BackendIsAuthenticated());
    EXPECT_EQ(Accounts(), 1);
}

TEST_F(Loading, AWarningFromBeforeTheGameHasTheKeysInTheMenu) {
    ServicePanel* warning = ServicePanel::Warn("Storage_Restored");
    // The reference turns false once its object is destroyed, so it can still be asked after the
    // panel has closed.
    const Ref<SceneObject> panel = &warning->Node();
    Boot();
    Wait(1);
    // The one press has to close the warning and must not reach the menu beneath it, where it
    // could start a level.
    for (const char* event : {"key down Return", "key up Return"}) Input::Feed(event), Frames(1);
    EXPECT_FALSE(panel);
    EXPECT_FALSE(LevelManager::Instance()->IsGameLoading);
}

TEST_F(Loading, WaitsForTheExpansionFile) {
    StandIn::Set("ExpansionFile", {.Silent = true});
    Launch(Player::Seasoned, "OBBDownloader");
    // The file is still missing, so this retry must not lead on to loading. Once it is there, the
    // start goes on without another tap.
    Tap("PanelError/Button");
    EXPECT_FALSE(Scenes::Find("Loading"));
    StandIn::Set("ExpansionFile", {});
    ASSERT_TRUE(Until(IsLoaded));
    EXPECT_EQ(Scenes::Count(), 1);
    // A second camera would show that the downloader's scene had been left open under the menu.
    EXPECT_EQ(Scenes::FindAll<Camera>().size(), 1u);
}
