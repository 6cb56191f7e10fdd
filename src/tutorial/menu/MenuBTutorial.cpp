/*
 * Plays the second menu visit as one coroutine. With Play and two header buttons hidden, it waits
 * for the shelf, has a chest started if one can be, and then has the daily objectives opened and
 * closed. Each step goes through the waiting and pointing helpers of the base class, and Complete
 * gives back what was hidden.
 */
#include "tutorial/menu/MenuBTutorial.h"

#include "metagame/Meta.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/menu/UILevelsRightSideMenu.h"
#include "screens/main/menu/UIMainMenuHeader.h"
#include "screens/main/objectives/PopupDailyObjectives.h"
#include "screens/main/objectives/PopupDailyObjectivesItem.h"
#include "screens/store/chests/PopupLootBoxDetails.h"

Task MenuBTutorial::StartRoutine() {
    co_await NextFrame();
    Report("_Started");
    ShowMenu(false);
    Levels().ScrollToFirstLevel(false);

    co_await WaitForShelf();
    if (UILootBoxItem* slot = ChestToUnlock()) {
        Say(Lunsa, 1, Right);
        co_await WaitForMenuDialogueToEnd();
        co_await TeachUnlocking(slot);
    }
    Say(Torvek, 20, Right, true);
    co_await WaitForMenuDialogueToEnd();
    co_await TeachDailyObjectives();

    // A level-up comes next, and its lesson leads to Play itself.
    const UIPopupContainer& popups = *UIPopupContainer::Instance();
    // TeachDailyObjectives has already asked for the level-up, so a waiting popup shows here.
    // Without one, the lesson goes on until a run starts.
    if (!popups.IsWaiting(popups.PopupLevelUp.Get())) co_await WaitForPlay([] { Levels().ScrollToFirstLevel(false); });
    ReportCompleted();
    Complete();
}

void MenuBTutorial::Complete() {
    MenuTutorial::Complete();
    ShowMenu(true);
    Levels().RightSideMenu->ButtonDailyObjectives->SetActive(true);
    // GuideToChestDetails clears this flag only when its loop ends, so a completion that comes
    // before then needs it cleared here.
    UIPopupContainer::Instance()->PopupLootBoxDetails->ForceUnlockLootbox = false;
}

void MenuBTutorial::ShowMenu(bool isShown) {
    ShowPlay(isShown);
    Header().ButtonEvents->Node().SetActive(isShown);
    Header().ButtonFriends->Node().SetActive(isShown);
}

Task MenuBTutorial::TeachDailyObjectives() {
    constexpr float ReadingTime = 1.5f;  // seconds
    PopupDailyObjectives* objectives = UIPopupContainer::Instance()->PopupDailyObjectives;
    Levels().RightSideMenu->ButtonDailyObjectives->SetActive(true);
    objectives->BlockRefreshObjectives = true;
    auto button = [] { return OnLevelScreen(Levels().RightSideMenu->TutorialHighlightDailyObjectiveButton); };
    co_await PointUntil(button, [objectives] { return objectives->IsVisible(); });
    Report("_DailyObjectivesOpened");

    ShowLaterObjectives(false);
    const double opened = Time::RealNow();
    // For the first 1.5 seconds there is no highlight: opened at 10.0, the close button is pointed
    // at from 11.5. He may close the popup sooner, which ends the step as well.
    auto closeButton = [=] {
        return Time::RealNow() - opened >= ReadingTime ? objectives->TutorialHighlightCloseButton.Get() : nullptr;
    };
    co_await PointUntil(closeButton, [objectives] { return !objectives->IsVisible(); });
    Report("_DailyObjectivesClosed");

    // Asked for while the popup may still be closing; the later objectives come back only after
    // its animation, so that he does not see them appear.
    co_await TryLevelUp();
    while (objectives->IsAnimating()) co_await NextFrame();
    ShowLaterObjectives(true);
}

// One is enough to get the idea.
void MenuBTutorial::ShowLaterObjectives(bool areShown) {
    // Counting starts at 1, so the item at 0 is left alone: of three, items 1 and 2 change, and
    // with one or none nothing happens.
    const PopupDailyObjectives& objectives = *UIPopupContainer::Instance()->PopupDailyObjectives;
    for (int i = 1; i < objectives.ObjectiveItemCount(); ++i)
        objectives.GetObjectiveItemByIndex(i)->Node().SetActive(areShown);
}
