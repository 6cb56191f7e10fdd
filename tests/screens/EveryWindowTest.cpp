// Every window and popup of the real game comes and goes once. A new one is taken along by itself; only one that
// must be told what to show needs a line in Openers.
#include <gmock/gmock.h>

#include "app/script/ScreenObjects.h"
#include "backend/request/EventRequests.h"
#include "backend/user/FailurePopup.h"
#include "backend/user/UserSurroundings.h"
#include "engine/render/Window.h"
#include "level/run/LevelManager.h"
#include "metagame/Meta.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/events/CelebrationManager.h"
#include "metagame/events/EventManager.h"
#include "metagame/events/RewardManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "metagame/progress/ObjectiveManager.h"
#include "metagame/shop/ShopManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"
#include "screens/main/PopupConsent.h"
#include "screens/social/events/PopupEventResults.h"
#include "screens/social/events/PopupEventRewards.h"
#include "screens/social/events/PopupEventTickets.h"
#include "screens/social/events/PopupLeaderboards.h"
#include "screens/social/friends/PopupChallengeFriend.h"
#include "screens/store/chests/PopupFanChestDetails.h"
#include "screens/store/chests/PopupLootBoxBuy.h"
#include "screens/store/chests/PopupLootBoxDetails.h"
#include "screens/store/chests/PopupOpenRewards.h"
#include "screens/store/equipment/PopupEquipmentStats.h"
#include "screens/store/shop/PopupOneTimeOffer.h"
#include "screens/store/shop/PopupShopBuyInfo.h"
#include "screens/store/skins/PopupSkin.h"
#include "screens/store/skins/UISkinItem.h"
#include "services/StandIn.h"
#include "services/backend/Events.h"
#include "support/StartedGame.h"

namespace {

// A window is opened by the entry in _openers under its name or, without one, by a plain Show.
// EveryPopup builds on the same map and replaces some of its entries.
class EveryWindow : public StartedGame {
protected:
    static UIController& Windows() { return *UIController::Instance(); }
    static UIPopupContainer& Popups() { return *UIPopupContainer::Instance(); }
    // Windows of a run are told apart by the name of the node they hang under, so renaming that
    // node would move them all to the first group.
    static bool IsOfRun(const UIWindow* window) { return window->Node().Parent()->Name() == "RunWindows"; }

    // Needs a booted game whose lists are not empty, as the first event, chest, offer and so on
    // are taken without a check. The lambdas keep what was found at this moment: a chest that has
    // since left the shelf would still be the one shown.
    static std::map<std::string, std::function<void()>> Openers() {
        UIPopupContainer* popups = &Popups();
        auto event = EventManager::Instance()->GetCurrentEvents().front();
        auto box = LootBoxManager::Instance()->LootBoxes().begin()->second;
        auto fanChest = LootBoxManager::Instance()->FanChests().begin()->second;
        auto item = EquipmentManager::Instance()->GetTorvekEquipped();
        auto reward = RewardManager::Instance()->PeekAvailableEventReward();
        auto chestOnSale = ShopManager::Instance()->ChestItems().front();
        auto offer = ShopManager::Instance()->SpecialOffers().front();
        // The popup shows the item set here, so that must happen before Show. Inactive nodes are
        // included because the skins screen need not be open.
        auto showSkin = [popups] {
            popups->PopupSkin->CurrentSkinItemInList =
                Windows().UISkins.Get()->Node().GetAllInChildren<UISkinItem>(Inactive::Include).back();
            popups->PopupSkin->Show();
        };
        return {
            {"PopupChallengeFriend", [=] { popups->PopupChallengeFriend->ShowChallenge(); }},
            {"PopupConsent",
             [=] { popups->PopupConsent->Show("Consent_Ads_Description", "Consent_Ads_Question", {}, {}); }},
            {"PopupEquipmentStats", [=] { popups->PopupEquipmentStats->Show(item); }},
            {"PopupEventResults", [=] { popups->PopupEventResults->Show(reward); }},
            {"PopupEventRewards", [=] { popups->PopupEventRewards->Show(event); }},
            {"PopupEventTickets", [=] { popups->PopupEventTickets->Show(true); }},
            {"PopupFanChestDetails", [=] { popups->PopupFanChestDetails->Show(fanChest); }},
            {"PopupLeaderboards", [=] { popups->OpenLeaderboard({}, event); }},
            {"PopupLootBoxBuy", [=] { popups->PopupLootBoxBuy->Show(chestOnSale); }},
            {"PopupLootBoxDetails", [=] { popups->PopupLootBoxDetails->Show(box); }},
            {"PopupOneTimeOffer", [=] { popups->PopupOneTimeOffer->Show(offer); }},
            {"PopupOpenRewards", [=] { popups->PopupOpenRewards->ShowLootBoxReward(box->Rarity, {}); }},
            {"PopupShopBuyInfo", [=] { popups->PopupShopBuyInfo->ShowEquipmentInfo(item); }},
            {"PopupSkin", showSkin},
        };
    }

    // Waits before each look, because closing one popup may bring the next. It ends only when half
    // a second has passed and none is visible.
    void ClosePopups() {
        for (Wait(0.5f); Popups().HasVisiblePopup(); Wait(0.5f)) Popups().CloseCurrentPopup();
    }

    void ShowAndHide(UIWindow& window) {
        SCOPED_TRACE(window.Node().Name());
        // The count is compared at the very end, so errors from opening, hiding and from popups
        // that follow are all laid to this window, whose name the trace gives.
        const int errorsBefore = Log::ErrorCount();
        if (auto opener = _openers.find(window.Node().Name()); opener != _openers.end())
            opener->second();
        else
            window.Show();
        EXPECT_TRUE(Until([&] { return window.IsVisible() && window.Content()->IsActive(); }, 2));
        Wait(0.5f);
        window.Hide();
        // Hiding takes time, so the content is given up to 2 seconds to become inactive.
        EXPECT_TRUE(Until([&] { return !window.Content()->IsActive(); }, 2));
        ClosePopups();
        EXPECT_EQ(Log::ErrorCount(), errorsBefore);
    }

    // Empty until the test calls Openers, which it can do only after Boot. A key that matches no
    // window's name is never used.
    std::map<std::string, std::function<void()>> _openers;  // by the name of the window
};

}  // namespace

TEST_F(EveryWindow, ComesAndGoesWithoutAnErrorOrAMissingText) {
    Boot();
    // Clears away what the start of the game has brought, so that it does not stand before the
    // first window.
    ClosePopups();
    // Turns a missing text into a logged error, so that the comparisons of the error count catch
    // it too.
    TranslationSystem::Instance().OnMissingKey.Add(
        &Windows(), [](std::string_view key) { Log::ErrorOnce("There is no text {}.", key); });
    _openers = Openers();
    std::vector<UIWindow*> all = Windows().Node().GetAllInChildren<UIWindow>(Inactive::Include);
    // Without this, a search that found nothing would let the test pass with no window tried.
    ASSERT_GT(all.size(), 40u);

    // These two are not asked: they follow the game.
    UIWindow& menu = *Windows().MainMenu.Get();
    UIWindow& hud = *Windows().InGameMenu.Get();
    std::erase(all, &menu);
    std::erase(all, &hud);
    const int errorsBefore = Log::ErrorCount();

    for (UIWindow* window : all)
        if (!IsOfRun(window)) ShowAndHide(*window);

    LevelManager& runs = *LevelManager::Instance();
    runs.StartGame(runs.AllLevels()[3]->GUID);
    // Waits for the end of the menu's animation too, so that the windows of the run are not tried
    // in the middle of the change.
    ASSERT_TRUE(Until([&] { return runs.InPlay && hud.IsVisible() && !menu.IsVisibleOrAnimating(); }));
    for (UIWindow* window : all)
        if (IsOfRun(window)) ShowAndHide(*window);

    runs.ReturnToMainMenu();
    // The way back must end as clean as the way in, with the menu there and the other window fully
    // gone.
    EXPECT_TRUE(Until([&] { return menu.IsVisible() && !hud.IsVisibleOrAnimating(); }));
    EXPECT_EQ(Log::ErrorCount(), errorsBefore);
}

// ---- every popup, met by everything ----------------------------------------------------------------

namespace {

// However it ends, the player finds his way back to the levels with the back key, and nothing goes wrong on the way.
class EveryPopup : public EveryWindow {
protected:
    static constexpr const char* Replies[] = {"prompt", "refused", "late"};

    // The listener holds this, so it has to be removed before the members it writes to are gone.
    ~EveryPopup() override { Log::StopListening(_listener); }

    // Opens the popup, lets something happen, and looks for the way home.
    void Meet(PopupBase& popup, const std::string& what, const std::function<void()>& happen) {
        // One encounter: open, let it happen, find the way home, then read the faults. Language,
        // window size and replies are set back at the end, as the next encounter expects them. The
        // clock is not, so what Skip has moved stays moved.
        SCOPED_TRACE(popup.Node().Name() + " and " + what);
        _faults.clear();
        if (!Open(popup)) return;  // the chests run out
        happen();
        EXPECT_TRUE(FindsHome()) << "stuck in " << Windows().CurrentWindow()->Node().Name();
        // Must come before _faults is read, so that entries still waiting reach the listener
        // first.
        Log::Deliver();
        EXPECT_EQ(_faults, "");
        TranslationSystem::Instance().SetLanguage(LanguageCode::eng);
        Window::Resize(1280, 720);
        SetReplies("prompt");
    }

    // Returns whether the popup is really there after 0.7 seconds. An opener may have nothing to
    // show, and Meet then leaves without a check.
    bool Open(PopupBase& popup) {
        if (auto opener = _openers.find(popup.Node().Name()); opener != _openers.end())
            opener->second();
        else
            popup.Show();
        Wait(0.7f);
        return popup.IsVisible();
    }

    // Tries up to 30 times, with 0.4 seconds before each look. A press on some control may have
    // started a run, so a run in play is left first; while one is loading, it only counts as not
    // yet home.
    bool FindsHome() {
        LevelManager& runs = *LevelManager::Instance();
        for (int press = 0; press < 30; ++press) {
            Wait(0.4f);
            if (runs.InPlay && !runs.IsGameLoading) runs.ReturnToMainMenu();
            const UIWindow* front = Windows().CurrentWindow();
            if (front == Windows().LevelsMenu.Get() && !runs.IsGameLoading) return true;
            if (front == Popups().PopupConsent.Get())
                AnswerConsent();
            else
                Press("Escape");
        }
        return false;
    }

    // The one question that has no other way out.
    static void AnswerConsent() {
        // Return is accepted only when the box for the age is ticked and an answer chosen, so both
        // are set before the key.
        const ConsentCheck& question = *Popups().PopupConsent->ConsentCheck;
        question.CheckboxAge->SetChecked(true);
        question.CheckboxNo->SetChecked(true);
        Press("Return");
    }

    // ---- what may happen ----

    static void Press(std::string_view key) {
        // Feeds down and up together without a frame between them. The effect comes with the
        // frames that the caller runs afterwards.
        Input::Feed(fmt::format("key down {}", key));
        Input::Feed(fmt::format("key up {}", key));
    }

    // The second press must not reach what lies beneath.
    void PressTwice(std::string_view key) {
        // Three frames between the presses are enough for the first to act, while the popup may
        // still be on its way out.
        for (int press = 0; press < 2; ++press) {
            Press(key);
            Frames(3);
        }
        // What lies beneath would answer the second key: Return by starting a level, Escape by
        // asking whether to leave the game.
        EXPECT_FALSE(LevelManager::Instance()->IsGameLoading);
        EXPECT_NE(TextOf("PopupConfirmation/LabelMessage"), Meta::Translate("Common_ExitConfirmation"));
    }

    // A popup cannot interrupt itself, so PopupMessage is passed over here. For the others the
    // newcomer must show, and closing it must not bring the interrupted popup back.
    void Interrupt(PopupBase& popup, const PopupBase* by, const std::function<void()>& show) {
        if (&popup == by) return;
        show();
        Wait(0.5f);
        EXPECT_TRUE(by->IsVisible());
        Popups().CloseCurrentPopup();
        Wait(1);
        EXPECT_FALSE(popup.IsVisible()) << "it comes back";
    }

    // Sets the same behaviour for every backend event, so "prompt" also wipes out what was set for
    // a single one. That is why the opener of PopupEventResults silences its claim anew each time.
    // A late reply takes 2 seconds.
    static void SetReplies(std::string_view kind) {
        StandIn::Behaviour behaviour;
        if (kind == "refused") behaviour.Fail = "no";
        if (kind == "late") behaviour.Late = 2;
        for (const host::Feature* feature : host::AllFeatures())
            for (const host::Event& event : feature->Events)
                StandIn::Set(std::string("Backend.") + event.Key, behaviour);
    }

    // One frame after each event makes two separate taps, the second beginning right after the
    // first has ended. The place is given in shares of the window.
    void TouchTwice(Vector2 place) {
        for (const char* what : {"down", "up", "down", "up"}) {
            Input::Feed(fmt::format("touch 0 {} {} {}", what, place.x, place.y));
            Frames(1);
        }
    }

    // Those that a finger reaches, as shares of the window.
    static std::vector<Vector2> PlacesOfControls(const PopupBase& popup) {
        // Controls that are hidden, covered or switched off give a reason in WhyUnusable and are
        // left out. A control whose middle is at 640, 360 in a window of 1280 by 720 becomes 0.5,
        // 0.5.
        std::vector<Vector2> places;
        for (Selectable* control : popup.Node().GetAllInChildren<Selectable>())
            if (ScreenObjects::WhyUnusable(&control->Node()).empty())
                places.push_back(ScreenObjects::MiddleOf(control->Node()) / Input::ScreenSize());
        return places;
    }

private:
    // Whatever is neither a warning nor information counts as a fault, one line each. The two
    // kinds of messages let through are what a refused request is expected to log.
    void Note(const LogEntry& entry) {
        if (entry.Type == LogType::Warning || entry.Type == LogType::Information) return;
        const bool isRefusal =
            entry.Message.starts_with("Error getting ") || entry.Message == "Failed to claim event rewards";
        if (!isRefusal) _faults += entry.Message + "\n";
    }

    // Declared before _listener, so that the text exists when listening begins.
    std::string _faults;  // logged as errors, but for what refused requests leave there
    int _listener = Log::Listen([this](const LogEntry& entry) { Note(entry); });
};

}  // namespace

TEST_F(EveryPopup, LetsThePlayerGoOnWhateverHappens) {
    Boot();
    ClosePopups();
    _openers = Openers();
    // Asks for the first chest at each opening, because pressing the controls uses chests up in
    // the course of the test. With an empty shelf nothing opens, and Meet returns early.
    _openers["PopupLootBoxDetails"] = [] {
        const auto& boxes = LootBoxManager::Instance()->LootBoxes();
        if (!boxes.empty()) Popups().PopupLootBoxDetails->Show(boxes.begin()->second);
    };
    // The capture copies the old opener, and the new one calls that copy. Looking it up in the map
    // when called would find itself.
    _openers["PopupEventResults"] = [show = _openers["PopupEventResults"]] {
        StandIn::Set("Backend.Rewards_Claim", {.Silent = true});  // it is the same reward each time
        show();
    };
    // Set at each opening, since the encounter with midnight moves the clock on and ends the
    // season.
    _openers["PopupCelebration"] = [] {
        CelebrationManager::Instance()->Current = Data::CelebrationType::Christmas;  // until the next midnight
        Popups().PopupCelebration.Get()->Show();
    };
    // Shows the popup directly, without any level being gained on the server.
    auto levelUp = [] { UserSurroundings::Current().ShowLevelUp({.Level = 13, .RezAwarded = 5}, false); };
    auto fail = [] { ::Popup({FailureCodes::Timeout, {}}); };

    for (PopupBase* popup : Popups().Node().GetAllInChildren<PopupBase>(Inactive::Include)) {
        std::vector<Vector2> places;
        bool hasOpened = false;
        // The first encounter also collects the places of the controls, while the popup is open
        // and undisturbed. The later ones touch these same places.
        Meet(*popup, "nothing", [&] {
            hasOpened = true;
            places = PlacesOfControls(*popup);
        });
        // Meet passes over a popup that does not open, so without this check one that never opens
        // would go unnoticed.
        EXPECT_TRUE(hasOpened) << popup->Node().Name();
        for (const char* key : {"Escape", "Return"}) Meet(*popup, key, [&] { PressTwice(key); });
        Meet(*popup, "another language", [] { TranslationSystem::Instance().SetLanguage(LanguageCode::deu); });
        Meet(*popup, "another window", [] { Window::Resize(1024, 768); });
        Meet(*popup, "a level-up", levelUp);
        Meet(*popup, "a failure", [&] { Interrupt(*popup, Popups().PopupMessage, fail); });
        // Three days in seconds, 259200, so at least two midnights pass whatever the hour.
        Meet(*popup, "midnight, which ends offers", [&] { Skip(3 * 24 * 3600); });
        // Each control is tried with each kind of reply: four controls make 12 encounters. A fresh
        // opening for each keeps one from spoiling the next.
        for (size_t control = 0; control < places.size(); ++control)
            for (const char* reply : Replies)
                Meet(*popup, fmt::format("control {}, with a {} reply", control + 1, reply), [&] {
                    // Set only after the popup has opened, so that what it loads on opening still
                    // comes promptly.
                    SetReplies(reply);
                    TouchTwice(places[control]);
                    // Gives a question that the touch has opened time to appear, so that Return
                    // reaches it.
                    Wait(0.4f);
                    Press("Return");  // yes to whatever it asks
                });
    }
}

// What the player opens from a popup takes its place. Only some of them are there again afterwards.
TEST_F(EveryPopup, ComesBackAfterWhatItHasOpenedWhereThatIsMeant) {
    // Button is pressed in Popup, and Next must take its place. An empty Refused leaves the
    // backend as it is; otherwise it names the one event that fails.
    struct Case {
        const char *Popup, *Button, *Next;
        bool ComesBack;
        const char* Refused = "";  // by the backend
    };
    // Two buttons lead to different places by the backend's answer. AddFriendButton brings the
    // question whether to send a request, but only a message if the user cannot be fetched, and
    // then the leaderboard does not return.
    const Case cases[] = {
        {"PopupEventTickets", "ButtonSpendRez", "PopupConfirmation", false},
        {"PopupSettings", "ButtonAudio", "PopupAudioSettings", true},
        {"PopupSettings", "ButtonControls", "PopupControlSettings", true},
        {"PopupSettings", "ButtonLanguage", "PopupChangeLanguage", true},
        {"PopupSettings", "ButtonLink", "PopupLinkSettings", true},
        {"PopupSettings", "ButtonPrivacy", "PopupPrivacy", true},
        {"PopupSettings", "ButtonCredits", "PopupCredits", true},
        {"PopupPrivacy", "ToggleAds", "PopupConsent", true},
        {"PopupDailyObjectives", "ButtonSkipObjective", "PopupConfirmation", true},
        {"PopupFriendSendRequest", "ButtonSend", "PopupMessage", true},
        {"PopupFriendReceivedRequest", "AcceptAll", "PopupConfirmation", false},
        {"PopupFriendReceivedRequest", "AcceptButton", "PopupMessage", true, "Backend.Friend_AcceptRequest"},
        {"PopupLeaderboards", "AddFriendButton", "PopupFriendSendRequestConfirmation", true},
        {"PopupLeaderboards", "AddFriendButton", "PopupMessage", false, "Backend.Public_GetUserByID"},
        {"PopupEventResults", "ButtonLeaderboards", "PopupLeaderboards", true},
        {"PopupShopBuyInfo", "ButtonHelp", "PopupEquipmentStats", true},
        {"PopupLootBoxBuy", "BuyButton", "PopupConfirmation", false},
        {"PopupLootBoxDetails", "ButtonOpenNow", "PopupConfirmation", false},
        {"PopupOneTimeOffer", "ButtonBuy", "PopupConfirmation", true},
        {"PopupSkin", "ButtonUnlockNow", "PopupConfirmation", true},
    };
    Boot();
    ClosePopups();
    _openers = Openers();
    // Sets all progress to 0 before showing, so that whichever button is found first belongs to an
    // objective that can still be skipped.
    _openers["PopupDailyObjectives"] = [] {  // what is done cannot be discarded
        for (const auto& [slot, objective] : ObjectiveManager::Instance()->Objectives().DailyObjectives)
            objective->Progress = 0;
        Popups().PopupDailyObjectives.Get()->Show();
    };
    // With no tickets left and the waiting time starting now, none has grown back yet, and the
    // button to buy some can be used.
    _openers["PopupEventTickets"] = [] {  // nor can a full purse be filled
        Meta::Player().Currencies.DailyTicket = 0;
        Meta::Player().Tickets.LastTimestampDailyTicketBelowMax = Meta::ServerNow();
        Popups().PopupEventTickets->Show(true);
    };
    // Takes the first chest that still has time to wait. The result is used without a check, so
    // the shelf must hold one.
    _openers["PopupLootBoxDetails"] = [] {  // nor a ready chest be hurried
        const auto& boxes = LootBoxManager::Instance()->LootBoxes();
        auto isLocked = [](const auto& entry) { return LootBoxManager::TimeRemaining(entry.second) > 0; };
        Popups().PopupLootBoxDetails->Show(std::ranges::find_if(boxes, isLocked)->second);
    };
    // Yesterday's board has other players.
    auto event =
        EventManager::Instance()->FindEvent(RewardManager::Instance()->PeekAvailableEventReward()->ReferenceID);
    // The rows are requested first, and the popup opens in the callback, so it appears only after
    // the reply. The 0.7 seconds in Open have to cover that.
    _openers["PopupLeaderboards"] = [event] {
        auto open = [event](const EventManager::Rows& rows) { Popups().OpenLeaderboard(rows, event); };
        EventManager::Instance()->RequestLeaderboard(*event, false, {&Popups(), open}, ::Popup);
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(fmt::format("{} after {}", each.Popup, each.Next));
        auto& popup = *Popups().Node().Find(each.Popup)->Get<PopupBase>();
        auto& next = *Popups().Node().Find(each.Next)->Get<PopupBase>();
        ASSERT_TRUE(Open(popup));
        // After Open, so that the refusal meets the press of the button and not the loading of the
        // popup.
        if (*each.Refused) StandIn::Set(each.Refused, {.Fail = "no"});
        const std::string button = fmt::format("{}/{}", each.Popup, each.Button);
        // First the button has to be there, then it has to be usable: it may depend on loaded
        // rows, and it cannot be touched while the popup is still moving in.
        ASSERT_TRUE(Until([&] { return FindShown(button); }, 3));
        ASSERT_TRUE(Until([&] { return ScreenObjects::WhyUnusable(FindShown(button)).empty(); }, 3));
        TouchTwice(ScreenObjects::MiddleOf(*FindShown(button)) / Input::ScreenSize());
        // Both are asked at once, because the opened popup must take the place of the first and
        // not lie over it.
        ASSERT_TRUE(Until([&] { return next.IsVisible() && !popup.IsVisible(); }, 3));
        Wait(0.5f);
        // A question is ended by refusing it, so nothing is bought or discarded and the rows after
        // it find the player's goods as they were.
        if (&next == Popups().PopupConfirmation)
            Popups().PopupConfirmation->Cancel();
        else
            next.Hide();
        // Long enough for the first popup to return if it is going to, so that its absence means
        // something.
        Wait(1);
        EXPECT_EQ(popup.IsVisible(), each.ComesBack);
        EXPECT_FALSE(next.IsVisible());
        ClosePopups();
        // Takes back the refusal, which would otherwise hold for the rows that follow.
        StandIn::Reset();
    }
}
