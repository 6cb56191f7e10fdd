/*
 * Drives the user manager against scripted backend replies: signing in, reloading the backend's
 * part of the record, currencies, level-ups and the telling of failures. The fixture scripts
 * replies for an ordinary player, and a test replaces the ones it is about. Most tests begin by
 * signing in and fetching the configuration, then change a reply, let time pass, and compare what
 * was sent, shown or reported. Waiting times matter, because retries and scheduled reloads go by
 * the clock.
 */
#include "backend/user/UserManager.h"

#include "backend/ScriptedClient.h"
#include "backend/request/EventRequests.h"
#include "backend/request/RewardRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/FailurePopup.h"
#include "presentation/localization/TranslationSystem.h"
#include "services/LocalSignIn.h"
#include "services/StandIn.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

JsonTree Reply(const char* text) { return {{"scriptData", JsonTree::parse(text)}}; }
// Errors of this shape carry no code of the game's own, so they arrive as BackendSdk_Error with
// the details inside the message.
JsonTree Refusal(const char* details) { return {{"error", {{"DETAILS", details}}}}; }

class Account : public ScriptedGame {
protected:
    // The replies must be in place before a manager signs in, as a request without one would stay
    // open.
    Account() {
        Client->On("Registration", {{"userId", "p1"}});
        Client->On("Authentication", {{"userId", "p1"}});
        // The timestamp lies decades ahead. With one in the past, a scheduled ticket reload could
        // add a User_GetServerData that the tests would count.
        Client->On("User_GetServerData", Reply(R"({"data":{"hasGuestAccount":true,"displayName":"Ada",
            "tickets":{"lastTimestampDailyTicketBelowMax":4000000000000}}})"));  // not for a long time
        // RequiredXPToLevel is read by the present level: at level 1 the player needs more than
        // 60, at level 2 more than 150.
        Client->On("GameConfiguration_Get", Reply(R"({"configData":{"ConfigType":"default","Player":{"MaxLevel":2,
            "RequiredXPToLevel":[0,60,150]},"Events":{"MaxDailyEventTicket":5,"DailyTicketRechargeTimeMS":3600000}}})"));
        // The event is static and may hold listeners from elsewhere. The destructor clears it
        // again because this listener captures the fixture, which is gone after the test.
        Currencies::OnCurrencyUpdate.Clear();
        Currencies::OnCurrencyUpdate.AddForever([this](CurrencyType type, int difference, CurrencyUpdateReason reason) {
            // Written as type, difference and reason, for example "Rez -20 RefillDailyTicket".
            Changes.push_back(NameOf(type) + " " + std::to_string(difference) + " " + NameOf(reason));
        });
    }
    ~Account() override { Currencies::OnCurrencyUpdate.Clear(); }

    UserManager& Start() {
        // Stands for a restart: the old manager goes first, so there are never two, and the new
        // one reads what the old one left on the device.
        if (auto* before = UserManager::Instance()) Destroy(&before->Node());
        return *SceneObject::Create("user")->Add<UserManager>();
    }
    // Signed in, with the backend's configuration.
    UserManager& StartPlaying() {
        // Sign-in comes before the configuration, and both have arrived on return. Tests that
        // count requests therefore clear Sent or remember the count first.
        UserManager& manager = Start();
        manager.GuestLogin();
        Around->IsConsentOpen = false;
        Frames(10);
        GameConfigurationManager::UpdateConfigFromServer("default");
        Frames(10);
        return manager;
    }

    std::vector<std::string> Changes;
};

}  // namespace

// ---- signing in ----

TEST_F(Account, ANewPlayerIsAskedAndRegisteredOnce) {
    UserManager& manager = Start();
    EXPECT_TRUE(manager.IsNewUser);
    manager.GuestLogin();
    // Even a minute without an answer sends nothing: a new player is registered after he has
    // answered.
    Wait(60);
    EXPECT_TRUE(Around->IsConsentOpen);
    EXPECT_THAT(Client->Sent, IsEmpty());

    Around->IsConsentOpen = false;
    Frames(10);
    EXPECT_TRUE(UserManager::BackendIsAuthenticated());
    EXPECT_EQ(Client->Count("Registration"), 1);
    EXPECT_EQ(manager.User->Server->DisplayName, "Ada");

    std::string name = manager.User->Username;
    // The second manager knows the name without any request, so it comes from the device.
    UserManager& restarted = Start();
    EXPECT_FALSE(restarted.IsNewUser);
    EXPECT_EQ(restarted.User->Username, name);
    EXPECT_THAT(restarted.User->Services, ElementsAre(3));
}

TEST_F(Account, AReplacedLoginMakesNoSecondAccount) {
    UserManager& manager = Start();
    // The reply turns the user name into the id, so a login that made up a new name would visibly
    // create another account.
    Client->On("Registration",
               [&](const BackendRequest& request) { return JsonTree{{"userId", request.Data["userName"]}}; });
    manager.GuestLogin();
    Around->IsConsentOpen = false;
    // One frame is enough to send the first registration, but its login is not finished yet.
    Frames(1);
    manager.GuestLogin();  // while the first one waits for its reply
    Around->IsConsentOpen = false;
    Frames(10);
    ASSERT_EQ(Client->Count("Registration"), 2);
    // Both registrations carry the same credentials, and one authentication follows: the replaced
    // login does not go on.
    EXPECT_EQ(Client->Sent[0].Data, Client->Sent[1].Data);
    EXPECT_EQ(Client->Count("Authentication"), 1);
}

TEST_F(Account, OneThatTheBackendForgotIsMadeAgainUnderItsName) {
    // This first sign-in sends registration number one, which is why the reply below waits for
    // number two.
    StartPlaying();
    UserManager& manager = Start();
    std::string name = manager.User->Username;
    manager.User->Server->ConsentAnalytics = Consent::Rejected;  // no question
    // Asked anew at every request: the first authentication is refused as unknown, a registration
    // follows, and the next authentication gives p2. The registration itself still answers p1, so
    // the id is taken from the authentication.
    Client->On("Authentication", [&](const BackendRequest&) {
        return Client->Count("Registration") == 2 ? JsonTree{{"userId", "p2"}} : Refusal("UNRECOGNISED");
    });
    manager.GuestLogin();
    Frames(10);
    EXPECT_TRUE(UserManager::BackendIsAuthenticated());
    EXPECT_EQ(manager.User->Username, name);
    EXPECT_EQ(manager.User->BackendPlayerID, "p2");
}

TEST_F(Account, OneThatStaysUnknownIsRegisteredOncePerTry) {
    UserManager& manager = Start();
    Client->On("Authentication", Refusal("UNRECOGNISED"));
    manager.GuestLogin();
    Around->IsConsentOpen = false;
    Wait(30);
    // There are three tries, and each registers once, although the backend keeps saying that it
    // does not know him.
    EXPECT_EQ(Client->Count("Registration"), 3);
    EXPECT_THAT(manager.User->Services, ElementsAre(3));
}

TEST_F(Account, ARefusedLoginGivesUpAfterThreeTries) {
    StartPlaying();
    UserManager& manager = Start();
    manager.User->Server->ConsentAnalytics = Consent::Accepted;
    // Drops the requests of the first sign-in, so the counts below are those of the refused login.
    Client->Sent.clear();
    // Other details than UNRECOGNISED must not lead to a registration, or a mistyped password
    // would make a new account.
    Client->On("Authentication", Refusal("wrong password"));
    std::vector<Failure> failures;
    manager.GuestLogin([&](const Failure& failure) { failures.push_back(failure); });
    Wait(30);
    // The callback comes once, after the last of the three tries, and not once per try.
    ASSERT_EQ(failures.size(), 1u);
    EXPECT_EQ(failures[0].Code, FailureCodes::BackendSdk_Error);
    EXPECT_EQ(Client->Count("Authentication"), 3);
    EXPECT_EQ(Client->Count("Registration"), 0);
    EXPECT_FALSE(UserManager::BackendIsAuthenticated());
}

TEST_F(Account, SignedInWithAServiceGetsGuestCredentialsToo) {
    UserManager& manager = StartPlaying();
    SignIn::Use(SignIn::Provider::Facebook, std::make_shared<LocalSignIn>(SignIn::Provider::Facebook));
    Client->On("Other", {{"userId", "p3"}});
    // The record has no hasGuestAccount, which makes the manager add guest credentials. Level 3
    // would allow the link reminder, and XX is a service that the game does not know.
    Client->On("User_GetServerData", Reply(R"({"data":{"level":3,"externalIDs":{"FB":"x","XX":"y"}}})"));
    Client->On("ChangeDetails", JsonTree::object());
    Client->On("User_GuestAccountPresent", Reply("{}"));

    // Switching signs the guest out at once; the new player's id comes with Connect.
    manager.SwitchAccount(UserManager::Services::Facebook);
    EXPECT_FALSE(UserManager::BackendIsAuthenticated());
    manager.Connect(UserManager::Services::Facebook).Run();
    Frames(30);
    EXPECT_TRUE(UserManager::BackendIsAuthenticated());
    EXPECT_EQ(manager.User->BackendPlayerID, "p3");
    // The unknown XX is left out of the list. With a service linked, the reminder stays away in
    // spite of the level.
    EXPECT_THAT(manager.LinkedServices, ElementsAre(UserManager::Services::Facebook));
    EXPECT_FALSE(manager.CanShowLinkReminder);
    EXPECT_EQ(manager.User->Username.size(), 36u);
    EXPECT_TRUE(manager.User->Server->HasGuestAccount);
    // The guest tests show 3 alone and the switch to Facebook shows 2 alone, so both being here
    // means that the guest credentials were added to the service.
    EXPECT_THAT(manager.User->Services, ElementsAre(2, 3));
    StandIn::Reset();
}

// ---- the backend's part of the record ----

TEST_F(Account, ReloadsOneAfterTheOther) {
    UserManager& manager = StartPlaying();
    // Signing in has already loaded the record, so the test counts from here.
    int before = Client->Count("User_GetServerData");
    Client->On("User_GetServerData",
               Reply(R"({"data":{"hasGuestAccount":true,"currencies":{"dailyTicket":3,"rez":9}}})"));
    int loads = 0;
    manager.OnUserDataCloudLoad.AddForever([&] { ++loads; });
    for (int i = 0; i < 4; ++i) manager.Load(UserManager::Providers::Server);
    Frames(10);
    EXPECT_EQ(Client->Count("User_GetServerData"), before + 2);  // one at once, and one for all later wishes
    EXPECT_EQ(loads, 2);
    // The tickets went from 0 to 3 and are reported as a natural gain. Rez changed to 9 in the
    // same reply and is taken over without a report.
    EXPECT_THAT(Changes, ElementsAre("DailyTicket 3 NaturalDailyTicketGain"));
    EXPECT_EQ(Currencies::Rez(), 9);
}

TEST_F(Account, AnAnswerForThePlayerBeforeIsDropped) {
    UserManager& manager = StartPlaying();
    manager.Load(UserManager::Providers::Server);
    manager.Load(UserManager::Providers::Server);  // waits for the first
    Frames(1);
    // One load is under way and another is waiting. Both belong to the player before, and neither
    // may write into the new record.
    manager.SwitchAccount(UserManager::Services::Facebook);
    Frames(10);
    EXPECT_EQ(manager.User->Server->DisplayName, "");
    EXPECT_THAT(manager.User->Services, ElementsAre(2));
    EXPECT_EQ(Start().User->BackendPlayerID, "p1");  // his file is as it was
}

TEST_F(Account, AReloadThatFailsIsShownAndChangesNothing) {
    UserManager& manager = StartPlaying();
    // A refusal and a reply without data both count as failures. The load resolves in both cases,
    // so whoever waits for it is not left hanging.
    for (const JsonTree& reply : {Refusal("no"), Reply("{}")}) {
        Client->On("User_GetServerData", reply);
        auto load = manager.Load(UserManager::Providers::Server);
        Frames(5);
        EXPECT_TRUE(load->IsResolved());
    }
    EXPECT_EQ(Around->Shown.size(), 2u);
    // The old record stays whole: a failed reload does not empty it.
    EXPECT_EQ(manager.User->Server->DisplayName, "Ada");
}

TEST_F(Account, AReachedAchievementIsFetchedAfterASecondOfTheGame) {
    StartPlaying();
    Client->Sent.clear();
    Client->OnScriptMessage("User_AchievementReached", {});
    // With the scale at 0 the game's time stands still, so these three seconds do not count
    // towards the delay. After the 0.9 that follow, the second is still not over.
    Time::SetScale(0);
    Wait(3);
    Time::SetScale(1);
    Wait(0.9);
    EXPECT_THAT(Client->Sent, IsEmpty());
    Wait(3);
    EXPECT_EQ(Client->Count("User_GetServerData"), 1);
}

TEST_F(Account, TheLinkReminderComesOnceFromLevelThree) {
    UserManager& manager = StartPlaying();
    // The level is changed the way the game would learn of it, by a reload, since the reminder is
    // decided anew when the record arrives.
    auto canShowAt = [&](int level) {
        Client->On("User_GetServerData", {{"scriptData", {{"data", {{"hasGuestAccount", true}, {"level", level}}}}}});
        manager.Load(UserManager::Providers::Server);
        Frames(3);
        return manager.CanShowLinkReminder;
    };
    EXPECT_FALSE(canShowAt(2));
    EXPECT_TRUE(canShowAt(3));
    // Once the reminder has been shown, the same level no longer brings it up.
    manager.OnShowLinkReminder();
    EXPECT_FALSE(canShowAt(3));
}

TEST_F(Account, TicketsAreFetchedHalfASecondAfterTheirTime) {
    UserManager& manager = StartPlaying();
    Client->Sent.clear();
    int64_t now = TimeHelper::ToMilliseconds(TimeHelper::ServerTimeUpdated());
    // A ticket takes 3'600'000 ms. Starting that long ago less 3000 ms leaves three seconds, and
    // the reload follows half a second later, at 3.5: not after the first wait, but within the 4.7
    // of both.
    manager.User->Server->Tickets.LastTimestampDailyTicketBelowMax = now - 3'600'000 + 3000;
    Wait(3);
    EXPECT_EQ(Client->Count("User_GetServerData"), 0);
    Wait(1.7);
    EXPECT_EQ(Client->Count("User_GetServerData"), 1);
}

TEST_F(Account, SettingsAreSentWhenTheyChange) {
    UserManager& manager = StartPlaying();
    // Default settings equal those already in the record, so there is nothing to send.
    manager.SaveSettings({});
    Frames(2);
    EXPECT_EQ(Client->Count("User_SaveSettings"), 0);
    manager.SaveSettings({.VoiceVolume = 0.5f});
    Frames(2);
    // The whole set is sent, the unchanged values too, and not just the one that differs.
    EXPECT_EQ(Client->Sent.back().Data["settings"],
              JsonTree::parse(R"({"language":-1,"musicVolume":1.0,"sfxVolume":1.0,"voiceVolume":0.5})"));
}

TEST_F(Account, ARefillIsTwoChangesOfTheWallet) {
    UserManager& manager = StartPlaying();
    // The reply gives balances, not differences: from 30 to 10 is reported as -20, and the tickets
    // from 0 to 5 as 5.
    manager.User->Server->Currencies.Rez = 30;
    Client->On("Event_RefillTickets", Reply(R"({"totalTicketAmount":5,"rezBalance":10})"));
    manager.RefillDailyTickets().Run();
    Frames(3);
    EXPECT_THAT(Changes, ElementsAre("DailyTicket 5 RefillDailyTicket", "Rez -20 RefillDailyTicket"));
    // The amount is the new balance. It is 10 already, so nothing is reported.
    Currencies::UpdateCurrency(CurrencyType::Rez, 10, CurrencyUpdateReason::Cheats);
    EXPECT_EQ(Changes.size(), 2u);
    EXPECT_EQ(Currencies::GetCurrency(CurrencyType(4)), 0);
}

TEST_F(Account, AVideoGivesTicketsAndStartsTheWaitOfTheirKind) {
    UserManager& manager = StartPlaying();
    // A reference into the record, so it shows what the reply writes there without being fetched
    // again.
    const Data::User::TicketData& times = manager.User->Server->Tickets;
    Client->On("AdBoost", Reply(R"({"totalTicketAmount":2,"lastAdBoostTimestamp":7})"));
    manager.ApplyAdBoostWeeklyTicket().Run();
    Frames(3);
    EXPECT_THAT(Changes, ElementsAre("WeeklyTicket 2 WeeklyTicketAdBoost"));
    // The timestamp of the reply goes to the weekly tickets, and the daily ones keep their 0.
    EXPECT_EQ(std::pair(times.LastTimestampDailyTicketAdBoost, times.LastTimestampWeeklyTicketAdBoost),
              std::pair(int64_t(0), int64_t(7)));
}

// ---- experience ----

TEST_F(Account, LevelsComeOneAfterTheOther) {
    UserManager& manager = StartPlaying();
    Around->AreMenusOpen = true;
    // The level is worked out when the request is answered, so each reply is one above what the
    // player has by then.
    Client->On("User_RequestLevelUp", [&](const BackendRequest&) {
        int level = manager.User->Server->Level + 1;
        // Doubled braces stand for single ones in the format text. The offer is passed in as an
        // argument and therefore has plain braces.
        return Reply(fmt::format(R"({{"levelUpData":{{"level":{},"xp":{},"rezTotal":{}}}{}}})", level,
                                 level == 2 ? 155 : 5, level,
                                 level == 3 ? R"(,"oneTimeOffer":{"ShortCode":"starter"})" : "")
                         .c_str());
    });
    // Total is 60 and level 1 needs more than 60, so no level-up is requested.
    Client->OnScriptMessage("User_GainXP", {{"Amount", 60}, {"Total", 60}});
    Wait(3);
    EXPECT_THAT(Around->Shown, IsEmpty());  // enough is not more than enough

    std::vector<int> levels;
    // Two reports of one level each are expected, not one report of two.
    manager.OnLevelUp.AddForever([&](const auto&, int gained, int) { levels.push_back(gained); });
    // Of 215 XP the first level-up takes 60 and leaves 155. That is more than 150, so a second
    // follows and leaves 5.
    Client->OnScriptMessage("User_GainXP", {{"Amount", 155}, {"Total", 215}});
    Wait(5);
    // The offer that came with level 3 is shown after that level, not over it.
    EXPECT_THAT(Around->Shown, ElementsAre("level 2 and reminder", "level 3", "offer starter"));
    EXPECT_THAT(levels, ElementsAre(1, 1));
    // Each reply sets the total to its level, so the last one leaves 3.
    EXPECT_EQ(Currencies::Rez(), 3);
}

TEST_F(Account, ALevelUpPostsAchievementsAndReplacesAKnownMission) {
    UserManager& manager = StartPlaying();
    Around->AreMenusOpen = true;
    Data::User::Server& player = *manager.User->Server;
    // The player has this one mission. The replies below name it once and an unknown one once.
    player.LootBoxMissions["known"] = std::make_shared<Data::LootBox::LootBoxMissionData>();
    for (const char* mission : {"known", "other"}) {
        Client->On(
            "User_RequestLevelUp",
            {{"scriptData", {{"levelUpData", {{"level", 11}}}, {"missionData", {{"id", mission}, {"distance", 9}}}}}});
        Around->Achievements.clear();
        // One above the last entry of the XP table, so it is still enough in the second pass, when
        // the player already is at level 11.
        player.XP = 151;
        manager.TryLevelUp();
        // The second call comes while the first still waits for its reply and must not start
        // another level-up, or the achievements would be posted twice.
        manager.TryLevelUp();
        Frames(3);
        // Level 11 has passed both 5 and 10. The second pass posts them again, so they go by the
        // level reached and not by the levels just gained.
        EXPECT_THAT(Around->Achievements, ElementsAre("Vemmick_Level_5", "Vemmick_Level_10"));
    }
    // The unknown mission is not added, while the known one takes the distance of 9 from the
    // reply.
    EXPECT_EQ(player.LootBoxMissions.size(), 1u);
    EXPECT_EQ(player.LootBoxMissions.at("known")->Distance, 9);
}

TEST_F(Account, ALevelUpThatFailsIsTriedAgain) {
    StartPlaying();
    Around->AreMenusOpen = true;
    // One more than the 60 that level 1 needs. As no attempt succeeds, the XP stays high enough
    // for the whole test.
    Client->OnScriptMessage("User_GainXP", {{"Total", 61}});
    // A reply without level-up data, a refusal, and data of the wrong type must not stop the
    // attempts.
    for (const JsonTree& reply : {Reply("{}"), Refusal("no"), Reply(R"({"levelUpData":7})")}) {
        Client->On("User_RequestLevelUp", reply);
        int before = Client->Count("User_RequestLevelUp");
        Wait(3);
        // At least two more requests within three seconds, so one retry is followed by the next.
        // The exact number depends on timing.
        EXPECT_GE(Client->Count("User_RequestLevelUp"), before + 2) << reply;
    }
    // The XP would still be enough, but no level-up is requested while a game is being played.
    Around->IsPlaying = true;
    int before = Client->Count("User_RequestLevelUp");
    Wait(3);
    EXPECT_EQ(Client->Count("User_RequestLevelUp"), before);
}

// ---- failures ----

TEST_F(Account, FailuresAreToldOrRepaired) {
    UserManager& manager = StartPlaying();
    TranslationSystem& texts = TranslationSystem::Instance();
    // Sets the texts the popups look up, by the number of the failure. The empty one for 305 tests
    // a failure that has a number but no words.
    texts.SetOverrides({.LanguageOverrides = {{texts.Language(),
                                               {{"Common_ServerError", "Error {0}"},
                                                {"BackendError_2", "Too late"},
                                                {"BackendError_305", ""},
                                                {"BackendError_812", "Too dear"}}}}});
    int repairs = 0;
    OnRepairLootBoxes.Add(&manager, [&] { ++repairs; });
    int loads = Client->Count("User_GetServerData");

    // The loot box code decides here, and loot boxes are repaired although the caller asked for
    // the user's data. The other two calls have a general code and get the repair they ask for,
    // which makes two loot box repairs and one load.
    PopupTryRepair({FailureCodes::LootBox_LootBoxNotFound, ""}, FailureRepairType::UserServerData);
    PopupTryRepair({FailureCodes::BackendSdk_Error, ""}, FailureRepairType::LootBoxData);
    PopupTryRepair({FailureCodes::BackendSdk_Error, ""}, FailureRepairType::UserServerData);
    Frames(3);
    EXPECT_EQ(repairs, 2);
    EXPECT_EQ(Client->Count("User_GetServerData"), loads + 1);
    EXPECT_THAT(Around->Shown, IsEmpty());

    // This failure is for the player to know and not a sign of wrong data, so it is shown in spite
    // of the repair type.
    PopupTryRepair({FailureCodes::LootBox_NotEnoughRezToOpen, "x"}, FailureRepairType::LootBoxData);
    Popup({FailureCodes::Server_NameTaken, "x"});
    // The timeout in the details picks the text of 2, while the number shown stays that of the
    // failure, 101.
    Popup({FailureCodes::BackendSdk_Error, R"({"DETAILS":"timeout"})"});
    // An unknown failure shows its own message, without a number.
    Popup({FailureCodes::Unknown, "Nobody is here."});
    EXPECT_THAT(Around->Shown,
                ElementsAre("Too dear\n\n<color=#0F7BC4>Error 812</color>", "\n\n<color=#0F7BC4>Error 305</color>",
                            "Too late\n\n<color=#0F7BC4>Error 101</color>", "Nobody is here."));
}

TEST_F(Account, KeepsWhatIsCountedWhileItsRecordIsOnItsWay) {
    UserManager& manager = StartPlaying();
    // Looks the counter up at each call. A reference kept across the load could belong to a record
    // that the reply has replaced.
    auto chests = [&]() -> double& { return manager.User->Server->Stats.AllStats[int(Data::Statistic::Stat::Chest)]; };
    manager.Load(UserManager::Providers::Server);
    // Counted after the load was requested, so the reply knows nothing of it and must not set it
    // back.
    chests() = 3;
    Frames(10);
    EXPECT_EQ(chests(), 3);
}

TEST_F(Account, GoesByTheClockOfTheNewestReply) {
    UserManager& manager = StartPlaying();
    // Moves the device's clock back by two hours. The server time has to follow the newest reply
    // and not this clock.
    ManualTime->Start = ManualTime->Start.AddMilliseconds(-7'200'000);
    Client->On("User_GetServerData", Reply(R"({"time":1700000000000,"data":{}})"));
    manager.Load(UserManager::Providers::Server);
    Frames(10);
    // The tolerance of 1000 ms leaves room for the time that passes in the frames after the reply.
    EXPECT_NEAR(double(TimeHelper::ToMilliseconds(TimeHelper::ServerTimeUpdated())), 1.7e12, 1000);
}
