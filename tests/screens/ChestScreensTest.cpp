/*
 * Plays through the shelf of chests, the fan chest and the opening of a chest, pressing buttons or
 * calling their handlers, and compares popups, labels and the purse with what should follow. The
 * fixture boots the game in its constructor, so each test begins with a boot. Popups and replies
 * need frames to arrive, which is why an action is followed by Wait or Until before a check.
 * Several tests change only the client's records, so that the game believes something the backend
 * will refuse; the refusal must then be explained or put right, and no wait window may stay
 * behind.
 */
#include "backend/user/Currencies.h"
#include "foundation/TimeHelper.h"
#include "level/run/LevelManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/menu/UIMainMenu.h"
#include "screens/main/run/UIGameOver.h"
#include "screens/store/chests/PopupLootBoxDetails.h"
#include "screens/store/chests/PopupOpenRewards.h"
#include "screens/store/chests/UIFanChest.h"
#include "screens/store/chests/UILootBox.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "services/StandIn.h"
#include "simulation/run/GameModeManager.h"
#include "support/StartedGame.h"

namespace {

class ChestScreens : public StartedGame {
protected:
    // The values 0, 1 and 2 are the places on the shelf. At and BoxAt both use them as an index,
    // so the order must not change.
    enum Slot { Ready, Unlocking, Locked };  // of the seasoned player

    ChestScreens() { Boot(); }

    static UIPopupContainer& Popups() { return *UIPopupContainer::Instance(); }
    static bool IsWaiting() { return UIController::Instance()->UIWaitForServer->IsVisible(); }
    static UILootBoxItem& At(Slot slot) { return *UIController::Instance()->LootBoxMenu->GetLootBoxItemByIndex(slot); }
    // The client's record behind a slot, or nullptr if the place is empty. The tests use the
    // result directly and so need the place to be filled.
    static LootBoxManager::Box BoxAt(Slot slot) {
        return LootBoxManager::Instance()->LootBoxes().ValueOr(slot, nullptr);
    }

    // Only in what the game believes; the backend knows better.
    static void PretendRez(int amount) {
        Currencies::UpdateCurrency(CurrencyType::Rez, amount, CurrencyUpdateReason::Cheats);
    }
    // Also closes the message and gives it half a second to go, so that the next call cannot take
    // the old message for a new one. A failed ASSERT leaves only this helper.
    void ExpectMessage(std::string_view part) {
        ASSERT_TRUE(Until([] { return Popups().PopupMessage->IsVisible(); }, 2));
        EXPECT_NE(Popups().PopupMessage->LabelMessage->Text().find(part), std::string::npos)
            << Popups().PopupMessage->LabelMessage->Text();
        EXPECT_FALSE(IsWaiting());
        Popups().CloseCurrentPopup();
        Wait(0.5f);
    }

    // With something on the way. Returns what the results say of a chest.
    std::string PlayRun(const std::string& level, const std::function<void()>& meet) {
        LevelManager& runs = *LevelManager::Instance();
        runs.StartGame(level);
        // EXPECT and not ASSERT, because ASSERT returns without a value and can be used only in
        // functions that return void.
        EXPECT_TRUE(Until([&] { return runs.InPlay; }));
        meet();
        runs.EndGame(LevelManager::FinishReasons::Quit);
        UIController::Instance()->GameOverMenu->Show();
        Wait(1);
        // Read before Quit, while the results are still shown.
        const std::string chest = TextOf("GameOverMenu/LabelLootBox");
        UIController::Instance()->GameOverMenu->Quit();
        EXPECT_TRUE(Until([] { return UIController::Instance()->MainMenu->IsVisible(); }));
        return chest;
    }
};

TEST_F(ChestScreens, WhatIsPressedTwiceHappensOnce) {
    // Purse and price are read before anything is spent, for the sum at the end.
    const int rez = Currencies::Rez(), price = LootBoxManager::RemainingRezCost(BoxAt(Unlocking));
    const int rezInside = LootBoxManager::Config().UnlockData.Find(int(Data::LootBoxRarity::Gold))->RezDropped;
    PopupLootBoxDetails& details = *Popups().PopupLootBoxDetails;
    // The two presses follow each other without a frame between them, so the second meets the game
    // before it has drawn any answer to the first.
    const auto twice = [this](auto press) {
        press();
        press();
        Wait(1);
        EXPECT_FALSE(Popups().PopupMessage->IsVisible() || IsWaiting());
    };

    twice([] { At(Ready).OnOpenLootBox(); });
    EXPECT_TRUE(Popups().PopupOpenRewards->IsVisible());

    At(Unlocking).OnOpenLootBox();
    // The first pair asks for confirmation, the second confirms it. Only the confirmation spends
    // Rez.
    twice([&] { details.OnOpenNowWithRez(); });
    twice([] { Popups().PopupConfirmation->Confirm(); });
    // A second payment would take the price off twice, a second opening would add the contents
    // twice.
    EXPECT_EQ(Currencies::Rez(), rez - price + rezInside);

    At(Locked).OnOpenLootBox();
    twice([&] { details.OnStartUnlocking(); });
    EXPECT_TRUE(details.IsUnlocking());
}

TEST_F(ChestScreens, RefusalsAreExplainedAndLeaveNoWaitWindow) {
    PopupLootBoxDetails& details = *Popups().PopupLootBoxDetails;
    const int rez = Currencies::Rez();

    // The client now believes it has 1 Rez, which is less than the price.
    PretendRez(1);
    for (bool isForced : {false, true}) {  // the popup notices, or the manager
        details.ForceUnlockWithRez = isForced;
        At(Unlocking).OnOpenLootBox();
        details.OnOpenNowWithRez();
        ExpectMessage("short of");
    }
    // Gives the client the true amount back, or the last check of the label would compare with a
    // wrong number.
    PretendRez(rez);

    // The client takes the chest for finished and asks to open it, but the backend still counts
    // the time and refuses.
    BoxAt(Unlocking)->TimeStarted = 1;  // long ago
    Wait(1);
    At(Unlocking).OnOpenLootBox();
    ExpectMessage("Error");

    At(Ready).OnOpenLootBox();
    StandIn::Set("Backend.LootBox_OpenLootBox", {.Fail = "out of order"});
    Wait(2);
    EXPECT_FALSE(Popups().PopupMessage->IsVisible() || IsWaiting());
    // The refused chest is still there to be opened, and the false starting time from above has
    // gone.
    EXPECT_TRUE(At(Ready).CanOpen());
    EXPECT_FALSE(At(Unlocking).CanOpen());  // the shelf was fetched anew
    EXPECT_EQ(TextOf("UICurrencyRez/LabelValue"), std::to_string(rez));
}

TEST_F(ChestScreens, ATutorialLeavesOneWayOnUntilThePopupHides) {
    PopupLootBoxDetails& details = *Popups().PopupLootBoxDetails;
    details.ForceUnlockWithRez = true;
    At(Unlocking).OnOpenLootBox();
    // While the flag is set, going back has no effect and the buttons to close or to watch an ad
    // are missing. Only opening with Rez is left.
    details.Back();
    Wait(0.5f);
    EXPECT_FALSE(FindShown("PopupLootBoxDetails/CloseButton") || FindShown("PopupLootBoxDetails/AdButton"));

    Tap("ButtonOpenNow");
    // No question comes in between here: the tap leads straight to the opened chest.
    ASSERT_TRUE(Until([] { return Popups().PopupOpenRewards->IsVisible(); }, 2));
    At(Locked).OnOpenLootBox();
    // The flag has ended with the hiding of the popup, so the next chest can be closed again as
    // usual.
    EXPECT_TRUE(FindShown("PopupLootBoxDetails/CloseButton") && FindShown("ButtonOpenNowUnstarted"));
}

TEST_F(ChestScreens, ReturnPressesTheMainButtonAndPaysNothingUnasked) {
    PopupLootBoxDetails& details = *Popups().PopupLootBoxDetails;
    // A frame lies between down and up, so the game sees the key held as it would with a real
    // press.
    const auto pressReturnOn = [this](Slot slot) {
        At(slot).OnOpenLootBox();
        Wait(0.5f);
        Input::Feed("key down Return");
        Frames(1);
        Input::Feed("key up Return");
        Wait(0.5f);
    };
    const int rez = Currencies::Rez();
    details.ForceUnlockWithRez = true;
    // While a tutorial forces the way, Return must do nothing. After Hide the same key presses the
    // main button, which only asks and leaves the purse alone.
    pressReturnOn(Unlocking);
    EXPECT_TRUE(details.IsVisible() && !IsWaiting());
    details.Hide();
    pressReturnOn(Unlocking);
    EXPECT_TRUE(Popups().PopupConfirmation->IsVisible());
    EXPECT_EQ(Currencies::Rez(), rez);

    Popups().PopupConfirmation->Confirm();
    ASSERT_TRUE(Until([] { return Popups().PopupOpenRewards->IsVisible(); }, 2));
    Popups().CloseCurrentPopup();
    Wait(0.5f);
    pressReturnOn(Locked);
    // For a locked chest the main button starts the unlocking, which costs nothing, so there is no
    // question.
    EXPECT_TRUE(details.IsUnlocking());
}

TEST_F(ChestScreens, FansWaitBehindAPopupAndMustLandBeforeTheChestOpens) {
    UIFanChestItem& slot = *UIController::Instance()->UIFanChest->FanChestItem;
    const std::string before = slot.LabelFan->Text();
    Popups().PopupMessage->Show("In the way");
    // Fills the chest in the client's record only. Behind the message the label must not move,
    // even after 3 seconds.
    slot.Data()->Progress = int(LootBoxManager::Config().FanChestTotal);
    Wait(3);
    EXPECT_EQ(slot.LabelFan->Text(), before);

    Popups().CloseCurrentPopup();
    ASSERT_TRUE(Until([&] { return slot.PendingParticleFans() > 0; }, 1));
    EXPECT_EQ(slot.LabelFan->Text(), before);
    // The preview bar shows the goal at once, while label and chest wait for the flying fans to
    // land.
    EXPECT_EQ(slot.ImageFanProgressGainPreview->Value(), 1);
    EXPECT_FALSE(slot.CanOpen());
    ASSERT_TRUE(Until([&] { return slot.OpenLayout->IsActive(); }, 4));
    EXPECT_EQ(slot.ImageFanProgress->Value(), 1);

    slot.OnOpenLootBox();  // the backend has seen none of these fans
    ExpectMessage("Error");
}

TEST_F(ChestScreens, FansOfARunAreCountedUpAfterItAndNotBesideAnEvent) {
    UILevels& levels = *UIController::Instance()->LevelsMenu;
    UIFanChestItem& slot = *UIController::Instance()->UIFanChest->FanChestItem;
    const int before = slot.Data()->Progress;
    Wait(1);
    levels.ScrollToDailyEvent();
    Wait(2);
    // The 8 fans are added during the run, straight in the client's record. The level screen has
    // been left at a daily event, where the chest is not shown, so counting up has to wait.
    PlayRun(LevelManager::Instance()->AllLevels()[3]->GUID, [&] { slot.Data()->Progress += 8; });
    Wait(1);
    EXPECT_FALSE(FindShown("UIFanChest/Content"));
    UIController::Instance()->InventoryMenu.Get()->Show();
    Wait(0.5f);
    EXPECT_FALSE(FindShown("UIFanChest/Content"));

    Popups().CloseCurrentPopup();  // the results of an event
    levels.ScrollToFirstLevel(false);
    // 240 frames are 4 seconds. The label is read in each frame that shows the chest: it must
    // start at the old number, end 8 higher and never step back.
    std::vector<int> counts;
    for (int frame = 0; frame < 240; ++frame, Frames(1))
        if (FindShown("UIFanChest/Content")) counts.push_back(std::stoi(slot.LabelFan->Text()));
    ASSERT_FALSE(counts.empty());
    EXPECT_EQ(counts.front(), before);
    EXPECT_EQ(counts.back(), before + 8);
    EXPECT_TRUE(std::ranges::is_sorted(counts));
}

TEST_F(ChestScreens, TheResultsSayWhetherAFoundChestHasAPlace) {
    // The order matters: the first chest takes the last free place on the shelf, so the second
    // finds none.
    for (const char* said : {"picked up", "shelf is full"}) {
        const auto mission = LootBoxManager::Instance()->LootBoxMission().begin()->second;
        const std::string chest =
            PlayRun(mission->LevelGUID, [&] { GameModeManager::CurrentResult()->CollectLootBox(mission); });
        EXPECT_NE(chest.find(said), std::string::npos) << chest;
    }
}

TEST_F(ChestScreens, AWaitIsWrittenInTheLanguageOfNow) {
    const auto time = [this] {
        // The label is rewritten as time goes on, so it needs a moment to take up a new language.
        Wait(0.1f);
        return At(Locked).LabelTime->Text();
    };
    const std::string english = time();
    TranslationSystem::Instance().SetLanguage(LanguageCode::jpn);
    EXPECT_EQ(time(), TimeHelper::FormatRemainingTimeMs(At(Locked).TimeRemaining()));
    EXPECT_NE(time(), english);
    // The translation system is shared, so the language is set back before the test ends.
    TranslationSystem::Instance().SetLanguage(LanguageCode::eng);
}

TEST_F(ChestScreens, AnOpeningShowsEachThingOnceAndExperienceOnlyAtTheEnd) {
    using Drop = Data::LootBox::LootBoxDropData;
    // The third value is what is paid in Ruvizaz in place of the outfit; 0 means that the outfit
    // itself is given.
    const auto skin = [](int id, int substitute) {
        auto record = std::make_shared<Data::Skins::SkinData>(Data::Skins::SkinData{.SkinID = id});
        return Data::User::SkinRewardData{record, 1, substitute};
    };
    // Steps counts the taps up to the summary, Summary the numbers on its tiles in order. In the
    // first case Ruvizaz, Rez and an outfit take 3 taps, while the 20 points of experience appear
    // only in the summary. In the second, the 50 Ruvizaz for the outfit are those already in
    // RuvizazDropped, so they show once and not as 100. An id without an outfit gives neither step
    // nor tile.
    const struct {
        const char* What;
        Drop Holds;
        int Steps;
        std::vector<int> Summary;
    } cases[] = {
        {"some of each",
         {.RuvizazDropped = 100, .RezDropped = 5, .SkinsDropped = {skin(1002, 0)}, .XPEarned = 20},
         3,
         {100, 5, 20, 1}},
        {"Ruvizaz in place of an outfit", {.RuvizazDropped = 50, .SkinsDropped = {skin(1002, 50)}}, 1, {50}},
        {"an unknown outfit", {.SkinsDropped = {skin(77, 0)}, .XPEarned = 20}, 0, {20}},
    };
    PopupOpenRewards& opening = *Popups().PopupOpenRewards;
    for (const auto& one : cases) {
        SCOPED_TRACE(one.What);
        opening.ShowLootBoxReward(Data::LootBoxRarity::Fan2, one.Holds);
        Tap("PopupOpenRewards");  // too early to count
        Wait(2);
        int taps = 0;
        // The limit of 10 lets an opening that never reaches its summary fail at the comparison
        // below instead of looping for good.
        for (; !opening.PanelSummary->IsActive() && taps < 10; ++taps) Tap("PopupOpenRewards");
        EXPECT_EQ(taps, one.Steps);

        std::vector<int> values;
        for (const UIRewardedItem* tile : opening.SummaryRewardedItemsSpawner->Items()) values.push_back(tile->Value);
        EXPECT_EQ(values, one.Summary);
        opening.Submit();
        Wait(0.5f);
    }
}

}  // namespace
