/*
 * Drives the main menu of a fully booted game through taps, fed key and pad input and direct
 * calls, then checks labels, carousel position and the level that starts. Each test boots, clears
 * popups, moves the carousel, lets it arrive and only then looks. The state under test lives in
 * singletons such as UIController, LevelManager and EventManager, and the helpers look it up
 * afresh on each call. Many expectations are about timing, so the waits between steps belong to
 * what is tested: shortening or dropping one changes which moment is observed.
 */
#include <gmock/gmock.h>

#include "metagame/Meta.h"
#include "metagame/events/EventManager.h"
#include "metagame/events/RewardManager.h"
#include "presentation/widgets/CarouselScrollView.h"
#include "presentation/windows/UIGameplayTransition.h"
#include "screens/CountdownText.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/menu/UILevelsItem.h"
#include "screens/main/menu/UIMainMenu.h"
#include "support/StartedGame.h"

namespace {

using Data::Event::EventType;
using testing::HasSubstr;

class MainMenu : public StartedGame {
protected:
    void SetUp() override {
        Boot();
        ClosePopups();
    }

    static UILevels& Levels() { return *UIController::Instance()->LevelsMenu; }
    static UIPopupContainer& Popups() { return *UIPopupContainer::Instance(); }

    // Waits before the first look, so that a popup that opens shortly after the last action is
    // still caught. It waits again after each close, because another may be queued behind, and
    // ends only after half a second that leaves none visible.
    void ClosePopups() {
        for (Wait(0.5f); Popups().HasVisiblePopup(); Wait(0.5f)) Popups().CloseCurrentPopup();
    }
    // The carousel has arrived once it has no target left. The assertion leaves only this helper,
    // so a calling test goes on even when the carousel never came to rest.
    void LetCarouselArrive() {
        ASSERT_TRUE(Until([] { return !Levels().Carousel->CurrentMoveToTarget(); }));
        ClosePopups();
    }
    static std::shared_ptr<Data::Event::EventData> Current(EventType type) {
        return Find(EventManager::Instance()->GetCurrentEvents(), [&](auto& event) { return event->Type == type; });
    }
};

TEST_F(MainMenu, CardsStandInTheOrderOfTheirUnlockingWithTheEventsLast) {
    std::vector<UILevelsItem*> cards = Levels().Carousel->Node().GetAllInChildren<UILevelsItem>();
    // An assertion and not an expectation, since the fixed indexes 10 and 11 below would otherwise
    // reach past the end.
    ASSERT_EQ(cards.size(), 12u) << "neither the lessons nor a level for events only have one";
    EXPECT_TRUE(cards[10]->IsEventOf(EventType::Daily));
    EXPECT_TRUE(cards[11]->IsEventOf(EventType::Weekly));
    // The two event cards are left out of the comparison. Neighbours with equal unlock levels
    // still count as sorted.
    EXPECT_TRUE(std::is_sorted(cards.begin(), cards.end() - 2,
                               [](auto* a, auto* b) { return a->UnlockLevel() < b->UnlockLevel(); }));
}

TEST_F(MainMenu, ALevelThatIsReachedWaitsForOnePressAndStartsWithTheNext) {
    const auto cards = Levels().Carousel->Node().GetAllInChildren<UILevelsItem>();
    // Gives the player exactly the level that the first card out of reach asks for, so that card
    // can be unlocked but is not unlocked yet.
    Meta::Player().Level = Find(cards, [](auto* each) { return !each->HasRequiredLevel(); })->UnlockLevel();
    Levels().ScrollToUnlockedLevel();
    LetCarouselArrive();
    UILevelsItem& card = *Levels().SelectedItem();
    ASSERT_TRUE(card.IsLevelUnlockable());
    EXPECT_EQ(TextOf("LabelLevelTitle"), "Somewhere New");

    // The first press only unlocks: no game may be loading right after it, and the real title
    // replaces the placeholder once the card has opened.
    Tap("LevelsMenu/ButtonPlay");
    EXPECT_FALSE(LevelManager::Instance()->IsGameLoading);
    ASSERT_TRUE(Until([&] { return card.IsLevelUnlocked(); }, 2));
    Frames(1);
    EXPECT_EQ(TextOf("LabelLevelTitle"), "Awkward Cavern");
    EXPECT_FALSE(FindShown("PanelLocked"));

    Levels().StartGame();
    EXPECT_EQ(LevelManager::Instance()->CurrentLevelGUID(), card.LevelGUID);
}

TEST_F(MainMenu, AKeyOrPadStartsOnlyWhatThePlayButtonWould) {
    // Holds the button for a whole second before letting go. A start within that time may still be
    // loading or already be in play, so either one counts.
    auto isStartedBy = [this](const std::string& device, const std::string& button) {
        Input::Feed(device + " down " + button);
        Wait(1);
        Input::Feed(device + " up " + button);
        return LevelManager::Instance()->IsGameLoading || LevelManager::Instance()->InPlay;
    };
    SceneObject& play = Levels().ButtonPlay->Node();
    play.SetActive(false);  // as lessons do
    EXPECT_FALSE(isStartedBy("key", "Return") || isStartedBy("pad", "A") || isStartedBy("pad", "Start"));
    play.SetActive(true);
    // The press that closes the popup goes on for the rest of its second with the menu free again,
    // and must not start a level as well. Only a fresh press of the same button does, which is why
    // that check comes last.
    Popups().PopupMessage->Show("Closes while the button is still held");
    Wait(0.5f);
    EXPECT_FALSE(isStartedBy("pad", "A"));
    EXPECT_FALSE(Popups().HasVisiblePopup());
    EXPECT_TRUE(isStartedBy("pad", "A"));
}

TEST_F(MainMenu, PlayIsForThePlaceThatIsComingAndNotForOneThatPassesBy) {
    Levels().ScrollToDailyEvent();
    LetCarouselArrive();
    // Leaves the daily card for the first level and stops to look after 0.3 seconds, while another
    // card is passing by.
    Levels().ScrollToFirstLevel(false);
    Wait(0.3f);
    const UILevelsItem* passing = Levels().SelectedItem();
    Levels().StartGame();
    ASSERT_TRUE(Until([] { return LevelManager::Instance()->InPlay; }));
    EXPECT_EQ(LevelManager::Instance()->CurrentLevelData->Name, "Kettle Hills");
    // Proves that the carousel was still under way when play was pressed. Had it already arrived,
    // the check of the name would show nothing.
    EXPECT_NE(passing->LevelGUID, LevelManager::Instance()->CurrentLevelGUID());
}

TEST_F(MainMenu, APressGoesOnePlaceOnAndWhatIsHeldFromBeforeNone) {
    Levels().ScrollToFirstLevel(false);
    Wait(1);
    // Returns by how many places one short press moved the carousel, measured after it has come to
    // rest.
    auto press = [this](const std::string& down, const std::string& up) {
        const int before = Levels().Carousel->CurrentItemIndex();
        Input::Feed(down);
        Wait(0.3f);
        Input::Feed(up);
        LetCarouselArrive();
        return Levels().Carousel->CurrentItemIndex() - before;
    };
    // From index 0 these presses lead to 1, 2 and back to 1, which is the index expected again at
    // the end.
    EXPECT_EQ(press("pad down Right", "pad up Right"), 1);
    EXPECT_EQ(press("pad axis LeftX 1", "pad axis LeftX 0"), 1);
    EXPECT_EQ(press("key down Left", "key up Left"), -1);

    Popups().PopupMessage->Show("The stick is still held when it closes");
    // The stick is pushed while the popup is open and never let go, so the two seconds after Hide
    // would show any step taken by the held stick.
    Input::Feed("pad axis LeftX 1");
    Wait(0.5f);
    Popups().PopupMessage->Hide();
    Wait(2);
    EXPECT_EQ(Levels().Carousel->CurrentItemIndex(), 1);
}

TEST_F(MainMenu, ALevelThatWasReachedOnAnotherScreenLeadsNobodyAwayFromTheEvents) {
    UIController::Instance()->ShopMenu.Get()->Show();
    Popups().PopupLevelUp.Get()->Show();
    ClosePopups();
    Levels().ScrollToDailyEvent();
    LetCarouselArrive();
    EXPECT_TRUE(Levels().SelectedItem()->IsEventOf(EventType::Daily));
}

TEST_F(MainMenu, TheNextEventTakesOverItsCardWhateverItHolds) {
    Levels().ScrollToDailyEvent();
    LetCarouselArrive();
    UILevelsItem& card = *Levels().SelectedItem();
    // Copies the card's own event, so that its type and whatever is not overwritten here stay the
    // same, and delivers it like an answer of the server. The reference to the card stays valid
    // because the card is kept and only its data changes.
    auto replaceBy = [&](const std::string& guid, int clientVersion) {
        auto next = std::make_shared<Data::Event::EventData>(*card.EventData);
        next->GUID = guid;
        next->LevelGUID = "unknown";
        next->Mode = Data::Event::Mode::Survival;
        next->ClientVersion = clientVersion;
        EventManager::Instance()->UpdateEventsFromServerResponse({next});
        ASSERT_TRUE(Until([&] { return card.EventData->GUID == guid; }, 2));
        Wait(0.5f);
    };

    replaceBy("in an unknown level", GameConfigurationManager::ClientVersion);
    EXPECT_EQ(Levels().Carousel->ItemCount(), 12);
    EXPECT_EQ(TextOf("LabelLevelTitle"), "");
    Levels().OpenLeaderboard();
    EXPECT_FALSE(UIController::Instance()->UIWaitForServer->IsVisible());
    EXPECT_EQ(TextOf("PopupMessage/LabelMessage"), Meta::Translate("UIEvent_NoEntry"));
    // The next check reads the same message popup, so the old text must be gone first.
    ClosePopups();

    replaceBy("for a newer game", GameConfigurationManager::ClientVersion + 1);
    EXPECT_EQ(TextOf("PanelLocked/Label"), Meta::Translate("UIShop_MustUpdate"));
    Levels().StartGame();
    EXPECT_EQ(TextOf("PopupMessage/LabelMessage"), Meta::Translate("UIEvent_Update"));
}

TEST_F(MainMenu, ARankBelowThePodiumNamesItsBracket) {
    Levels().ScrollToWeeklyEvent();
    LetCarouselArrive();
    // Writes straight into the stored player info and gives the label time to follow. Rank 57 of
    // 1000 is 5.7 percent and reads as Top 10%, 1000 of 1000 as Top 100%, while 3 gets its ordinal
    // alone and 0 only dashes.
    auto standAt = [&](int64_t rank) {
        auto& mine = EventManager::Instance()->EventPlayerInfos()[Current(EventType::Weekly)->GUID];
        mine.Rank = rank;
        mine.TotalPlayer = 1000;
        Wait(0.5f);
        return TextOf("PanelRank/LabelRank");
    };
    EXPECT_EQ(standAt(0), "----");
    EXPECT_EQ(standAt(3), "3rd");
    EXPECT_EQ(standAt(57), "#57 - Top 10%");
    EXPECT_EQ(standAt(1000), "#1000 - Top 100%");
}

TEST_F(MainMenu, AGiftThatCannotBeClaimedSaysSoAndLeavesNoWait) {
    auto gift = std::make_shared<Data::User::RewardData>();
    gift->RewardID = "not known to the backend";
    gift->Type = Data::User::RewardType::SupportGift;
    gift->Reward.Rez = 50;
    const int rez = Currencies::Rez();
    RewardManager::Instance()->UpdateRewardsFromServerResponse({gift});
    Wait(0.5f);
    EXPECT_THAT(TextOf("PopupMessage/LabelMessage"), HasSubstr("50 <sprite=1>"));

    // Claiming must fail for this ID. The message then changes to one about being stuck, the
    // waiting panel is gone and the wallet is as before.
    Popups().PopupMessage->OnOKPressed();
    ASSERT_TRUE(Until([] { return TextOf("PopupMessage/LabelMessage").find("stuck") != std::string::npos; }, 2));
    EXPECT_FALSE(UIController::Instance()->UIWaitForServer->IsVisible());
    EXPECT_EQ(Currencies::Rez(), rez);
}

TEST_F(MainMenu, ExperienceWaitsBehindAPopupAndThenFliesIntoTheBar) {
    // std::stoll reads the leading number and ignores what follows it in the label.
    auto shown = [] { return std::stoll(TextOf("ButtonProfile/Bar/Label")); };
    const int64_t before = shown();
    Popups().PopupMessage->Show("In the way");
    Meta::Player().XP += 100;
    Wait(2);
    EXPECT_EQ(shown(), before);

    Popups().CloseCurrentPopup();
    ASSERT_TRUE(Until([&] { return shown() > before; }, 3));
    // A value between the old and the new one shows that the bar counts up instead of jumping.
    EXPECT_LT(shown(), before + 100);
    EXPECT_TRUE(Until([&] { return shown() == before + 100; }, 3));
}

TEST_F(MainMenu, GivesWayToTheRunBehindTheDrawnCurtain) {
    Tap("LevelsMenu/ButtonPlay");
    const UIWindow& curtain = *UIController::Instance()->UIGameplayTransition;
    ASSERT_TRUE(Until([&] { return curtain.IsVisible(); }));
    ASSERT_TRUE(Until([&] { return !curtain.IsAnimating(); }));
    EXPECT_TRUE(FindShown("MainMenu/Header"));
    ASSERT_TRUE(Until([&] { return !curtain.IsVisible(); }));
    Frames(1);
    // The curtain stops being visible as soon as it starts to open, so it is still animating one
    // frame later, with the menu already gone behind it.
    EXPECT_TRUE(curtain.IsAnimating());
    EXPECT_FALSE(FindShown("MainMenu/Header"));
}

TEST_F(MainMenu, ComesBackAfterARunOnTheCardThatWasPlayed) {
    Levels().ScrollToLevelByTheme(ThemeManager::ThemeType::Vape);
    LetCarouselArrive();
    const UIMainMenu& menu = *UIController::Instance()->MainMenu;
    Tap("LevelsMenu/ButtonPlay");
    ASSERT_TRUE(Until([&] { return !menu.IsVisible(); }));
    EXPECT_FALSE(Levels().IsVisible());

    LevelManager::Instance()->EndGame(LevelManager::FinishReasons::Quit);
    LevelManager::Instance()->ReturnToMainMenu();
    ASSERT_TRUE(Until([&] { return menu.IsVisible(); }));
    Wait(0.5f);
    EXPECT_EQ(TextOf("LevelsMenu/LabelLevelTitle"), "Kettle Hills");
}

TEST_F(MainMenu, ACountdownReadsAsIfItWereWrittenAnewEachSecond) {
    // One object serves all the values, so anything it keeps from one call to the next is tested
    // too. The values fall across the borders of a day, an hour and a minute, such as 86,400 to
    // 86,399.
    CountdownText countdown;
    for (int64_t seconds : {90'000, 89'999, 86'400, 86'399, 3'660, 3'659, 3'600, 3'599, 60, 59, 0})
        EXPECT_EQ(countdown.Of(seconds), TimeHelper::FormatTimeSeconds(double(seconds)));
}

}  // namespace
