// What comes by itself waits its turn: it shows once, when nothing is left of what the player has opened, over any
// screen of the menus; never in a run, under a curtain, while a reply is awaited or during a lesson.
#include <gmock/gmock.h>

#include "backend/records/Cheats.h"
#include "backend/records/Tuning.h"
#include "backend/request/UserRequests.h"
#include "backend/user/Currencies.h"
#include "engine/data/Digest.h"
#include "engine/data/Files.h"
#include "metagame/Meta.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/events/CelebrationManager.h"
#include "metagame/events/RewardManager.h"
#include "metagame/shop/ShopManager.h"
#include "platform/InviteLinkService.h"
#include "screens/main/PopupConsent.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/menu/UIMainMenu.h"
#include "screens/main/menu/UIMainMenuHeader.h"
#include "screens/main/profile/PopupChangeName.h"
#include "screens/store/chests/PopupOpenRewards.h"
#include "screens/store/chests/UILootBox.h"
#include "screens/store/shop/UIShop.h"
#include "screens/store/shop/UIShopItem.h"
#include "screens/store/shop/UIShopSection.h"
#include "services/StandIn.h"
#include "services/backend/LocalBackend.h"
#include "tutorial/Pupil.h"
#include "tutorial/dialogue/UIMenuDialogue.h"

namespace {

using Data::Cheat::CheatType;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

// Tests compare _seen, a diary of what stood in front, with the names they expect. Only Watch
// writes to it, and CloseEverything works through Watch; what comes and goes during a plain Wait
// leaves no entry. FallDue functions mostly set a delayed call and return, so that the arrival
// strikes while something else is open.
class Arrivals : public Pupil {
protected:
    using Names = std::vector<std::string>;

    // One kind of arrival. Prepare runs before the player opens anything and may take time;
    // FallDue starts the countdown, before or after the opening.
    struct Arrival {
        const char* Name;
        Names Shows;                    // one after the other
        std::function<void()> FallDue;  // soon
        std::function<void()> Prepare = [] {};
    };

    // One thing the player may have open. IsUntouched is asked after the arrival has fallen due
    // and must still hold then. Shows stays empty where InFront has no name for the thing, as with
    // the arrow of a lesson or the wait window.
    struct OpenThing {
        const char* Name;
        Names Shows;  // the first is in front; when that is closed, the next is there again
        std::function<void()> Open;
        std::function<bool()> IsUntouched = [] { return true; };
        std::function<void()> Close = [] {};  // as far as the back key does not
        bool IsOpenedLast = false;            // when the other is on its way already
    };

    // Written in the constructor, which runs before SetUp, so that the settings are there when
    // Boot reads them. The helpers below rely on cheat requests being allowed.
    Arrivals() {
        Files::Write("settings.json", R"({"backend": {"cheats": true}, "storePage": "https://store.invalid"})");
    }

    void SetUp() override {
        Boot();
        // Taken before StartAnew closes whatever the boot has brought. EndEvent makes its copies
        // from it.
        _eventReward = RewardManager::Instance()->PeekAvailableEventReward();
        StartAnew();
    }

    static UIController& Windows() { return *UIController::Instance(); }
    static UIWindow& WaitWindow() { return *Windows().UIWaitForServer; }
    static UIPopupContainer& Popups() { return *UIPopupContainer::Instance(); }

    // ---- what the player sees and does ----

    // Usually nothing or one popup. Two names mean that one covers the other.
    static std::string InFront() {
        // Names are joined by " and " in the order of the children, and the speech comes last.
        // Popups that cover each other thus give a text equal to no single name, and a comparison
        // with one name fails.
        std::string names;
        auto add = [&](const std::string& name) { names += (names.empty() ? "" : " and ") + name; };
        for (const PopupBase* popup : Popups().Node().GetAllInChildren<PopupBase>())
            if (popup->IsVisible()) add(popup->Node().Name());
        const auto line = Speech().GetNextMenuDialogue();
        if (line && Windows().UIMenuDialogue->GetExistingDialogueItem(line)) add("Speech");
        return names;
    }

    // Looks after every frame, 60 to the second, and notes changes only: a popup that stays for
    // 100 frames gives one entry. If the thing in front changes without _isClosing being set, its
    // entry gets ", cut short". The exchange uses the flag up, so one key press excuses one
    // change.
    void Watch(float seconds) {
        for (int frame = 0; frame < int(seconds * 60); ++frame) {
            Frames(1);
            const std::string now = InFront();
            if (now == _inFront) continue;
            // _seen.back() needs an entry. There is one whenever _inFront is not empty, provided
            // that _seen is cleared only while nothing is in front, as after CloseEverything.
            if (!_inFront.empty() && !std::exchange(_isClosing, false)) _seen.back() += ", cut short";
            if (!now.empty()) _seen.push_back(now);
            _inFront = now;
        }
    }

    // Looks at each thing for a moment, until nothing has come for a while.
    void CloseEverything() {
        // Twelve empty looks of half a second, 6 seconds in all, end the loop. After something was
        // closed, quiet goes from 0 to 1 at once, so eleven more are enough. The limit of 60
        // looks, about 30 seconds, ends it even if popups keep coming.
        for (int quiet = 0, looks = 0; quiet < 12 && looks < 60; ++quiet, ++looks) {
            Watch(0.5f);
            if (InFront().empty()) continue;
            quiet = 0;
            // Set before the key is pressed, because the popup disappears during the next Watch,
            // which must take that for the player's doing.
            _isClosing = true;
            // The back key is no answer to the question for consent, so it is refused explicitly.
            // A message is closed with Return, everything else with Escape.
            if (Popups().PopupConsent.Get()->IsVisible())
                AnswerConsent("PopupConsent", false);
            else
                Press(Popups().PopupMessage->IsVisible() ? "Return" : "Escape");
        }
    }

    // Undoes what a round may leave behind: a lesson, the silenced claim of AwaitResults, the
    // scrolled level screen and open popups. _seen is cleared last, since closing the leftovers
    // writes to it.
    void StartAnew() {
        Tutorials().SkipCurrentMenuTutorials();
        StandIn::Set("Backend.Rewards_Claim", {});
        Windows().LevelsMenu->ScrollToFirstLevel(false);
        CloseEverything();
        _seen.clear();
    }

    // ---- what comes by itself ----

    template <class T>
    static auto Cheat(CheatType type, const T& data) {
        // Gives the request to the caller, who either passes it to Ask or calls Run on it.
        return Backend::Request::Ask<Backend::Request::Response>("Cheats", type, data);
    }

    // He lacks a single point.
    void AlmostReachLevel(int level) {
        // AlmostReachLevel(15) sets level 14 and then fills it up to one point short of 15. The
        // level has to be set first, as the second cheat starts from it. Both change the server's
        // record; Load brings it to the client, and a few frames let it arrive.
        Ask(Cheat(CheatType::SetPlayerLevel, Data::Cheat::IntValueData{level - 1}));
        Ask(Cheat(CheatType::SetAlmostLevelUp, Data::Cheat::IntValueData{}));
        UserManager::Instance()->Load(UserManager::Providers::Server);
        Frames(4);
    }

    // As for an objective: its popup asks for the level when it has gone.
    static void EarnExperience(int64_t points = 1) {
        // The points go to the backend at once, and the client asks for the level a tenth of a
        // second later.
        Cheat(CheatType::GainXP, Data::GainAmountData{int(points)}).Run();
        StandIn::Later(0.1f, [] { UserManager::Instance()->TryLevelUp(); });
    }

    static void FollowInvitation() {
        constexpr auto link = "https://vazi.invalid/friend?friendCode=TFU88TFU";
        StandIn::Later(Soon, [] { InviteLinkService::Current().OnLinkReceived(link); });
    }

    // The server books the wage at once, while the client hears of it after Soon. Each call makes
    // a new identifier, so two calls are two payments. The cast to a reference throws if the
    // backend is not the local one.
    static void EarnWage() {
        auto& backend = dynamic_cast<LocalBackend&>(BackendClient::Current());
        backend.TheServer().PayOffer(Meta::PlayerID(), engine::NewIdentifier(), Wage);
        StandIn::Later(Soon, [] { RewardManager::Instance()->UpdateRewardsFromServer(); });
    }

    // For 3 seconds every attempt to consume the goods fails, each after Soon. That brings the
    // message first; once the ordinary behaviour is back, the parcel can be opened, and so two
    // popups are expected in that order.
    static void BuyWhatComesLate() {
        StandIn::Set("Backend.Shop_ConsumeGoods", {.Fail = "lost on the way", .Late = Soon});
        StandIn::Later(3, [] { StandIn::Set("Backend.Shop_ConsumeGoods", {}); });
        ShopManager& shop = *ShopManager::Instance();
        shop.BuyShopItem(shop.ChestItems().front(), [] {}, [] {});
    }

    // Seen on the event's card.
    void AwaitResults() {
        // StartAnew takes back both the silence and the scrolling.
        StandIn::Set("Backend.Rewards_Claim", {.Silent = true});  // it is the same reward each time
        Windows().LevelsMenu->ScrollToWeeklyEvent();
        Wait(1);
    }

    // Works on a copy with a new identifier, because the method is run once for each thing of
    // AllThings and _eventReward must stay as it was.
    void EndEvent() {
        auto reward = std::make_shared<Data::User::RewardData>(*_eventReward);
        reward->RewardID = engine::NewIdentifier();
        StandIn::Later(Soon, [=] { RewardManager::Instance()->UpdateRewardsFromServerResponse({reward}); });
    }

    // As the menu finds it after the run that has brought the level.
    static void OpenShopForTheFirstTime() {
        // The shop button has to be off before TryStartupActions runs, since the menu is to meet a
        // shop that has not been shown yet. The question to rate the game is expected to follow
        // from that.
        StandIn::Later(Soon, [] {
            Windows().MainMenu->Header->ButtonShop->Node().SetActive(false);
            Windows().MainMenu->TryStartupActions();
        });
    }

    // The season's popup is not here: it comes with the level screen, when nothing can be open yet.
    std::vector<Arrival> AllArrivals() {
        // Built anew at each call, with lambdas that hold this, so the list must not outlive the
        // fixture. Level 15 is chosen because it brings the reminder to link the account along
        // with the level.
        return {
            {"a level and the reminder to link the account",
             {"PopupLevelUp", "PopupLinkReminder"},
             [] { EarnExperience(); },
             [this] { AlmostReachLevel(15); }},
            {"a friend's invitation", {"PopupFriendSendRequestConfirmation"}, FollowInvitation},
            {"a wage", {"PopupMessage"}, EarnWage},
            {"the message that a parcel is late, and the parcel",
             {"PopupMessage", "PopupOpenRewards"},
             BuyWhatComesLate},
            {"the question to rate the game", {"PopupConfirmation"}, OpenShopForTheFirstTime},
            {"the results of an event", {"PopupEventResults"}, [this] { EndEvent(); }, [this] { AwaitResults(); }},
        };
    }

    // ---- what the player opens ----

    void AskForPrice() {
        // Keeps the text of the question. An arrival may use PopupConfirmation too, as the
        // question to rate the game does, so the name of the popup in front would not show that
        // the question had been replaced.
        Windows().LootBoxMenu->GetLootBoxItemByIndex(1)->OnOpenLootBox();
        Tap("PopupLootBoxDetails/ButtonOpenNow");
        _question = TextOf("PopupConfirmation/LabelMessage");
    }

    // Counts the calls of the callback. An arrival that closed the question or answered it in his
    // place would raise the count above 0.
    void AskForConsent() {
        _answers = 0;
        Popups().PopupConsent->Show("Consent_Ads_Description", "Consent_Ads_Question", {}, [this] { ++_answers; });
    }

    // The text is fed as typing, not set on the field, so it shows whether an arrival disturbs
    // someone in the middle of his input.
    void TypeHalfAName() {
        Popups().PopupChangeName.Get()->Show();
        Tap("PopupChangeName/InputName");
        Input::Feed("text Chutn");
    }

    // Two kinds of things are inside, so ItemsLeft stays at 2 as long as nobody has tapped.
    static void OpenChest() {
        Popups().PopupOpenRewards->ShowLootBoxReward(Data::LootBoxRarity::Gold,
                                                     {.RuvizazDropped = 100, .RezDropped = 5});
    }

    void OpenSoundInSettings() {
        Popups().PopupSettings.Get()->Show();
        Tap("PopupSettings/ButtonAudio");
    }

    // Forget makes the lesson of that screen due again; opening the screen starts it, and half a
    // second gives the speech time to appear.
    void VisitFriendsForTheFirstTime() {
        Forget(Section::Friends);
        Windows().FriendsMenu.Get()->Show();
        Wait(0.5f);
    }

    static void StartRun() { LevelManager::Instance()->StartGame(LevelManager::Instance()->AllLevels()[3]->GUID); }

    static void LeaveRun() {
        LevelManager::Instance()->EndGame(LevelManager::FinishReasons::Quit);
        LevelManager::Instance()->ReturnToMainMenu();
    }

    // The run must be in play before it can be ended. A failed ASSERT leaves only this helper, not
    // the test that called it.
    void SeeResults() {
        StartRun();
        ASSERT_TRUE(Until(IsInPlay));
        LevelManager::Instance()->EndGame(LevelManager::FinishReasons::Quit);
        Windows().GameOverMenu.Get()->Show();
    }

    // The last two belong to a run. LeaveRun and LeaveResults take the player back to the menus,
    // where the arrivals may then show themselves.
    std::vector<OpenThing> AllThings() {
        return {
            {"a question about a price",
             {"PopupConfirmation"},
             [this] { AskForPrice(); },
             [this] { return TextOf("PopupConfirmation/LabelMessage") == _question; }},
            {"a question for his consent",
             {"PopupConsent"},
             [this] { AskForConsent(); },
             [this] { return _answers == 0; }},
            {"a half-typed name",
             {"PopupChangeName"},
             [this] { TypeHalfAName(); },
             [] { return Popups().PopupChangeName->InputName->Text() == "Chutn"; }},
            {"a chest that is being opened",
             {"PopupOpenRewards"},
             OpenChest,
             [] { return Popups().PopupOpenRewards->ItemsLeft() == 2; }},
            {"what the settings have opened",
             {"PopupAudioSettings", "PopupSettings"},
             [this] { OpenSoundInSettings(); }},
            {"the speech of a lesson", {"Speech"}, [this] { VisitFriendsForTheFirstTime(); }},
            {"the arrow of a lesson",
             {},
             [] { Tutorials().StartTutorial(Section::Event, true); },
             [] { return IsShown("TutorialHighlightEventMenu"); },
             [] { Tutorials().SkipCurrentMenuTutorials(); }},
            {"the wait for a reply",
             {},
             [] { WaitWindow().Show(); },
             [] { return WaitWindow().IsVisible(); },
             [] { WaitWindow().Hide(); }},
            {"the curtain and the countdown of a run", {}, StartRun, IsInPlay, LeaveRun, true},
            {"the results of a run",
             {},
             [this] { SeeResults(); },
             [] { return IsShown("GameOverMenu"); },
             [this] { LeaveResults(); }},
        };
    }

    // Counted from FallDue. It is long enough for a thing opened right after FallDue to be on its
    // way, and short enough to pass well within the 2 seconds that WaitUntilNothingIsOpen watches.
    static constexpr float Soon = 0.4f;  // seconds
    static constexpr int Wage = 15;
    Names _seen;  // what has been in front, in turn

private:
    // As the last frame of Watch found it. Frames that pass in Wait or Until do not bring it up to
    // date.
    std::string _inFront;
    bool _isClosing = false;  // what is in front, by his own hand
    RewardManager::Reward _eventReward;
    std::string _question;
    int _answers = 0;
};

// Meets each of the 10 things with each of the 6 arrivals, 60 rounds in one game.
TEST_F(Arrivals, WaitUntilNothingIsOpen) {
    // Holds for all rounds, as StartAnew does not touch it: the reply about a level then also
    // arrives when the thing has long been open.
    StandIn::Set("Backend.User_RequestLevelUp", {.Late = Soon});
    for (const OpenThing& thing : AllThings())
        for (const Arrival& arrival : AllArrivals()) {
            SCOPED_TRACE(fmt::format("{}, during {}", arrival.Name, thing.Name));
            StartAnew();
            arrival.Prepare();
            // For a run the countdown starts before the run does, so the arrival falls due under
            // the curtain. In all other cases the thing is open first.
            if (thing.IsOpenedLast) arrival.FallDue();
            thing.Open();
            if (!thing.IsOpenedLast) arrival.FallDue();
            Watch(2);
            EXPECT_EQ(InFront(), thing.Shows.empty() ? "" : thing.Shows.front());
            EXPECT_TRUE(thing.IsUntouched());

            thing.Close();
            CloseEverything();
            // First the player's own things, then the arrival, each once. With the sound settings
            // and a wage this is PopupAudioSettings, PopupSettings, PopupMessage. An entry marked
            // as cut short, a joined name or a repetition breaks the equality.
            Names inTurn = thing.Shows;
            inTurn.insert(inTurn.end(), arrival.Shows.begin(), arrival.Shows.end());
            EXPECT_EQ(_seen, inTurn);
        }
}

TEST_F(Arrivals, ComeOverAnyScreenOfTheMenus) {
    for (UIWindow* screen : {Windows().ShopMenu.Get(), Windows().FriendsMenu.Get(), Windows().InventoryMenu.Get(),
                             Windows().UISkins.Get()}) {
        SCOPED_TRACE(screen->Node().Name());
        StartAnew();
        // Level 14 brings its popup alone; level 15 would add the reminder to link the account.
        AlmostReachLevel(14);
        screen->Show();
        EarnExperience();
        CloseEverything();
        EXPECT_THAT(_seen, ElementsAre("PopupLevelUp"));
        // CloseEverything presses no key while nothing is in front, so the screen has not been
        // left by the back key.
        EXPECT_TRUE(screen->IsVisible());
    }
}

TEST_F(Arrivals, ComeOneAfterTheOther) {
    AlmostReachLevel(25);
    // One point completes level 25, and the rest is enough for one level more. The offer belongs
    // to the first of them and must come before the second popup.
    EarnExperience(UserManager::GetNextLevelXP(25) + 2);
    CloseEverything();
    EXPECT_THAT(_seen, ElementsAre("PopupLevelUp", "PopupOneTimeOffer", "PopupLevelUp"));

    // All that may have gathered by the end of a run.
    StartAnew();
    AlmostReachLevel(15);
    StartRun();
    ASSERT_TRUE(Until(IsInPlay));
    EarnExperience();
    EarnWage();
    FollowInvitation();
    UserManager::Instance()->User->LocalSettings.LastReminderCelebration = 0;  // the season has just begun
    // Longer than the delays of the three arrivals above, so they have all fallen due while the
    // run is still on.
    Wait(1);
    LeaveRun();
    CloseEverything();
    EXPECT_THAT(_seen, UnorderedElementsAre("PopupCelebration", "PopupLevelUp", "PopupLinkReminder", "PopupMessage",
                                            "PopupFriendSendRequestConfirmation"));
    // The order of the others is left open, but the invitation comes last because it leads away to
    // another screen.
    EXPECT_EQ(_seen.back(), "PopupFriendSendRequestConfirmation");
    // Showing the popup has used up the reminder that the zero above made due.
    EXPECT_FALSE(CelebrationManager::Instance()->CanShowReminderPopup());
}

TEST_F(Arrivals, ASeasonThatIsOverHasNoPopup) {
    PopupBase& season = *Popups().PopupCelebration.Get();
    season.Show();
    Wait(1);
    EXPECT_EQ(InFront(), "PopupCelebration");
    // Moves the clock one second past the end while the popup is open: it has to close by itself,
    // and Show must then have no effect.
    Skip(CelebrationManager::Instance()->TimeRemaining() + 1);
    Wait(1);
    EXPECT_FALSE(season.IsVisible());
    season.Show();
    EXPECT_FALSE(season.IsVisible());
}

TEST_F(Arrivals, LetWhatARunHasEarnedFlyAfterwards) {
    AlmostReachLevel(15);
    SeeResults();
    Wait(1);
    // The server books both gains while the results are still open, and Load tells the client. The
    // coins may fly only when the three popups below are through.
    Ask(Cheat(CheatType::GainRuvizaz, Data::GainAmountData{50}));
    Ask(Cheat(CheatType::GainXP, Data::GainAmountData{1}));
    UserManager::Instance()->Load(UserManager::Providers::Server);
    UserManager::Instance()->User->LocalSettings.LastReminderCelebration = 0;
    // Takes a turn in the queue without showing anything. The popups behind it must come all the
    // same.
    Popups().ShowInTurn([] {});  // as a lesson that is no longer due
    Windows().GameOverMenu->Quit();
    auto isFlying = [] { return IsShown("UICurrencyRuvizaz/FlyingCoin"); };
    for (const char* popup : {"PopupCelebration", "PopupLevelUp", "PopupLinkReminder"}) {
        // Ends with whichever comes first, the popup or the coins, and the next line makes sure
        // that it was not the coins.
        ASSERT_TRUE(Until([&] { return IsShown(popup) || isFlying(); })) << popup;
        ASSERT_FALSE(isFlying()) << popup;
        Wait(1);
        Popups().CloseCurrentPopup();
    }
    Wait(0.7f);
    EXPECT_TRUE(isFlying());
}

TEST_F(Arrivals, LessonsNeitherCoverAQuestionNorTalkOverEachOther) {
    Forget(Section::Friends);
    // The popup and the lesson of the friends screen both fall due. Their order is free, but a
    // joined name would match neither entry.
    FollowInvitation();  // it leads to that screen
    CloseEverything();
    EXPECT_THAT(_seen, UnorderedElementsAre("PopupFriendSendRequestConfirmation", "Speech"));

    StartAnew();
    Forget(Section::Shop);
    Windows().ShopMenu->ScrollToVariableSection();
    Watch(1);
    // The purchase is clicked while the lesson of the shop is running. Whatever comes of it, no
    // two things may be in front together, and the lesson must still reach its end.
    Windows().ShopMenu->GetSection(ShopSection::Chests)->ShopItems().front()->ButtonBuy->Click();
    CloseEverything();
    EXPECT_THAT(_seen, testing::Each(testing::Not(testing::HasSubstr(" and "))));
    EXPECT_TRUE(Tutorials().HasCompletedTutorial(Section::Shop));

    StartAnew();
    Forget(Section::EquipmentUpgrade);
    // Brings all equipment down to level 1. exchange returns the level it had, so whatever stood
    // higher also loses its quantity.
    for (const auto& item : EquipmentManager::Instance()->AllEquipment)
        if (std::exchange(item->Data->Level, 1) > 1) item->SetQuantity(0);
    Tutorials().StartTutorial(Section::Event, true);
    Windows().InventoryMenu.Get()->Show();
    Watch(1);
    EXPECT_EQ(InFront(), "");  // Gear has a lesson of its own, but the first one still points elsewhere

    StartAnew();
    Tutorials().StartTutorial(Section::Event, true);
    Windows().LevelsMenu->ScrollToDailyEvent();
    // The lesson would speak on the event's card, but the settings are open. Its speech must wait
    // until they are closed.
    Popups().PopupSettings.Get()->Show();
    Watch(2);
    CloseEverything();
    EXPECT_THAT(_seen, ElementsAre("PopupSettings", "Speech"));

    StartAnew();
    AlmostReachLevel(2);
    Forget(Section::Level2Reached);
    // The speech about friends is running when level 2 falls due, and that level has a lesson of
    // its own. Popup and second speech follow one by one.
    VisitFriendsForTheFirstTime();
    EarnExperience();
    CloseEverything();
    EXPECT_THAT(_seen, ElementsAre("Speech", "PopupLevelUp", "Speech"));

    StartAnew();
    AlmostReachLevel(2);
    Forget(Section::Level2Reached);
    // The request leaves after 0.1 seconds and is answered a second later. The run starts at 0.5,
    // so the reply comes in the middle of it, and popup and lesson have to wait for the menu.
    StandIn::Set("Backend.User_RequestLevelUp", {.Late = 1});
    EarnExperience();
    Wait(0.5f);
    StartRun();  // he does not wait for the level
    Wait(2);
    LeaveRun();
    CloseEverything();
    EXPECT_THAT(_seen, ElementsAre("PopupLevelUp", "Speech"));
}

// The arrow of the lesson holds the invitation back until the game is killed. It must outlive that
// and appear after the next boot; once closed, it must not return after the boot that follows.
TEST_F(Arrivals, AnInvitationIsKeptUntilItIsTaken) {
    Tutorials().StartTutorial(Section::Event, true);
    FollowInvitation();
    Watch(2);
    Kill();
    for (const Names& invitation : {Names{"PopupFriendSendRequestConfirmation"}, Names{}}) {
        Boot();
        CloseEverything();
        EXPECT_EQ(_seen, invitation);
        _seen.clear();
        Kill();
    }
}

TEST_F(Arrivals, AWageIsPaidOnceHoweverItsMessageIsClosed) {
    for (const char* key : {"Escape", "Return"}) {
        SCOPED_TRACE(key);
        const int rez = Currencies::Rez();
        EarnWage();
        ASSERT_TRUE(Until([] { return Popups().PopupMessage->IsVisible(); }, 2));
        // Comes while the message about the first wage is still open. Both must be paid: 2 * 15 =
        // 30 Rez more.
        EarnWage();  // meanwhile
        Wait(6);
        Press(key);
        CloseEverything();
        // Until and Wait write nothing to _seen, so the entry comes from what Watch meets after
        // the key.
        EXPECT_THAT(_seen, ElementsAre("PopupMessage"));
        EXPECT_EQ(Currencies::Rez(), rez + 2 * Wage);
        StartAnew();
    }
}

}  // namespace
