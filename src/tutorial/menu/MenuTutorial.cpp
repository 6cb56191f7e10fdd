/*
 * Gives the menu lessons their shared steps, as coroutines that look at the state of the game once
 * a frame. PointUntil is the core: it asks for a target, moves the highlight there and checks the
 * outcome again. The waits for the shelf and for Play are built on it, while the chest steps run a
 * loop of their own, since they must also steer the popup. The highlight, the popup's force flags
 * and the visibility of Play outlive a step, so whoever changes them has to put them back.
 */
#include "tutorial/menu/MenuTutorial.h"

#include "backend/user/Currencies.h"
#include "backend/user/UserManager.h"
#include "level/run/Level.h"
#include "platform/Analytics.h"
#include "presentation/widgets/CarouselScrollView.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/menu/UILevelsItem.h"
#include "screens/main/menu/UIMainMenu.h"
#include "screens/main/menu/UIMainMenuHeader.h"
#include "screens/store/chests/PopupLootBoxDetails.h"
#include "screens/store/chests/UILootBox.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/GameResult.h"
#include "tutorial/dialogue/DialogueManager.h"

UILevels& MenuTutorial::Levels() { return *UIController::Instance()->LevelsMenu; }
UIMainMenuHeader& MenuTutorial::Header() { return *UIController::Instance()->MainMenu->Header; }
void MenuTutorial::ShowPlay(bool isShown) { Levels().ButtonPlay->Node().SetActive(isShown); }

// The dialogue is cleared under the name of this section, the same name under which Say has shown
// it.
void MenuTutorial::Complete() {
    TutorialBase::Complete();
    DialogueManager::Instance()->ClearMenuDialogue(NameOf(TutorialSection()));
    PointAt(nullptr);
}

void MenuTutorial::Report(std::string_view step) const {
    GameAnalytics::TutorialStep(TutorialSection(), NameOf(TutorialSection()).append(step));
}

void MenuTutorial::ReportCompleted() {
    Report("_Completed");
    MarkDone(TutorialSection());
}

// ---- speaking ----

void MenuTutorial::Say(TalkingPerson speaker, int line, MenuDialogue::SpeakerPosition side,
                       bool previousCanStay) const {
    DialogueManager::Instance()->ShowMenuDialogue(speaker, NameOf(TutorialSection()), line, side, previousCanStay);
}

Task MenuTutorial::WaitForMenuDialogueToEnd() {
    while (!DialogueManager::Instance()->IsMenuDialogueCompleted()) co_await NextFrame();
}

// Two things can end this wait, so the caller must ask afterwards whether the dialogue was
// completed or the screen was left.
Task MenuTutorial::WaitForMenuDialogueOn(const UIWindow* screen) {
    while (!DialogueManager::Instance()->IsMenuDialogueCompleted() && screen->IsVisible()) co_await NextFrame();
}

// An unfinished visit clears the dialogue and highlight and becomes inactive, but does not go
// through Complete, so overrides of that are not run either.
void MenuTutorial::EndVisit(bool isCompleted) {
    if (isCompleted) return Complete();
    DialogueManager::Instance()->ClearMenuDialogue(NameOf(TutorialSection()));
    PointAt(nullptr);
    IsActive = false;
}

// It ends with its run at the latest, so that the lesson is over before the menu is back.
Task MenuTutorial::SayInRun(TalkingPerson speaker, std::string text) {
    DialogueManager::Instance()->ClearInGameDialogue();
    DialogueManager::Instance()->ShowInGameDialogue(speaker, text);
    co_await WaitForInGameDialogue([] { return LevelManager::Instance()->InPlay; });
}

// ---- pointing ----

void MenuTutorial::PointAt(SceneObject* highlight) {
    // Callers repeat this every frame, so the old highlight is switched off only when the new one
    // differs; otherwise it would go off and on again each time.
    if (_highlight && _highlight != highlight) _highlight->SetActive(false);
    _highlight = highlight;
    if (highlight) highlight->SetActive(true);
}

// The target is asked for anew each frame, so the highlight follows the player around; a null
// target shows none for that frame. If the outcome is already there, the target is not asked for
// at all.
Task MenuTutorial::PointUntil(Target target, Condition isDone) {
    while (!isDone()) {
        PointAt(target());
        co_await NextFrame();
    }
    PointAt(nullptr);
}

// With null, nothing is highlighted on the level screen itself, but from elsewhere the way back
// still is.
SceneObject* MenuTutorial::OnLevelScreen(SceneObject* highlight) {
    const bool isThere = Levels().IsVisible() && Levels().IsDisplayingNormalLevels();
    return isThere ? highlight : Header().TutorialHighlightLevelMenu.Get();
}

// ---- into a run ----

Task MenuTutorial::WaitForPlay(std::function<void()> goThere) {
    co_await WaitForGameStarted(std::move(goThere));
    Report("_ClickedPlay");
}

Task MenuTutorial::WaitForGameStarted(std::function<void()> goThere) {
    const CarouselScrollView& carousel = *Levels().Carousel;
    Ref<CarouselScrollViewItem> place;
    // The lambda refers to locals of this coroutine, which stay alive while PointUntil is awaited
    // below.
    auto playButton = [&]() -> SceneObject* {
        if (!Levels().IsVisible()) return OnLevelScreen(nullptr);
        // An empty place means that he has not been taken there yet. Later, when the carousel is
        // on another card with no move under way, he is taken back; while it still moves, it is
        // left alone.
        if (!place || (carousel.CurrentItem() != place && !carousel.CurrentMoveToTarget())) {
            goThere();
            place = carousel.CurrentItem();
        }
        // Play follows the focus: it goes as soon as another card is focused and returns with the
        // right one.
        ShowPlay(carousel.GetFocusedItem() == place);
        return Levels().TutorialHighlightButtonPlay;
    };
    co_await PointUntil(playButton, [] { return GameManager::Instance()->IsInGame(); });
}

Task MenuTutorial::WaitForGameStartedAfterCountdown() {
    // A result alone is not enough: its clock must have moved and the countdown must be past its
    // go time.
    auto isUnderWay = [] { return Result() && Result()->GameTime > 0 && !Level::Instance()->Countdown.GoTime(); };
    while (LevelManager::Instance()->InPlay && !isUnderWay()) co_await NextFrame();
}

// ---- chests ----

Task MenuTutorial::WaitForShelf() {
    co_await PointUntil([] { return OnLevelScreen(nullptr); },
                        [] { return UIController::Instance()->LootBoxMenu->IsFilled(); });
}

UILootBoxItem* MenuTutorial::ChestToUnlock() {
    // While one chest is being unlocked no other can be started, so there is nothing to teach.
    if (LootBoxManager::Instance()->HasCurrentlyOpeningLootBox()) return nullptr;
    return UIController::Instance()->LootBoxMenu->GetReadyToUnlockLootBox();
}

Task MenuTutorial::TeachUnlocking(UILootBoxItem* slot) {
    co_await WaitForLootRezStartedUnlocking(slot);
    Report("_LootBoxStartedUnlocking");
    UIPopupContainer::Instance()->PopupLootBoxDetails->Hide();
}

Task MenuTutorial::WaitForLootRezStartedUnlocking(UILootBoxItem* slot) {
    // Any chest will do: beside one that is unlocking, this one could not be started.
    auto isUnlocking = [slot] { return LootBoxManager::Instance()->HasCurrentlyOpeningLootBox() || !slot->HasData(); };
    co_await GuideToChestDetails(slot, false, isUnlocking);
}

Task MenuTutorial::WaitForLootboxOpened(UILootBoxItem* slot) {
    // An empty slot ends the step before its price is asked for. The price counts only while the
    // shelf is filled: at a price of 10, he goes on with 10 Rez and is let off with 9.
    auto isOver = [slot] {
        const bool isUpToDate = UIController::Instance()->LootBoxMenu->IsFilled();
        return !slot->HasData() || (isUpToDate && slot->RezPrice() > Currencies::Rez());
    };
    co_await GuideToChestDetails(slot, true, isOver);
}

// Points at the slot, then at the one button that its popup leaves him. A failure closes the popup; then it begins
// anew.
Task MenuTutorial::GuideToChestDetails(UILootBoxItem* slot, bool withRez, Condition isDone) {
    PopupLootBoxDetails& details = *UIPopupContainer::Instance()->PopupLootBoxDetails;
    // A reference, so that each write below goes straight to the popup's own flag, whichever of
    // the two it is.
    bool& isForced = withRez ? details.ForceUnlockWithRez : details.ForceUnlockLootbox;
    SceneObject* button = withRez ? details.TutorialHighlightUnlockWithRez : details.TutorialHighlightUnlock;
    bool hasClicked = false;

    while (!isDone()) {
        if (details.IsVisible() && slot->CanOpen()) details.Hide();  // it opens from the shelf
        // The popup of a chest that waits its turn has neither button, and must keep its way out.
        isForced = !withRez || !details.IsVisible() || details.IsUnlocking();
        PointAt(details.IsVisible() ? button : OnLevelScreen(slot->TutorialHighlight));
        // The exchange is reached only while the popup is visible, so the first opening is
        // reported and later ones in the same step are not.
        if (details.IsVisible() && !std::exchange(hasClicked, true))
            Report(withRez ? "_LootBoxClickedToUnlockWithRez" : "_LootBoxClickedToUnlock");
        co_await NextFrame();
    }
    // Reset even if the loop never ran, or the popup would stay forced after the lesson.
    isForced = false;
    PointAt(nullptr);
}

// ---- experience ----

Task MenuTutorial::TryLevelUp() {
    UserManager& users = *UserManager::Instance();
    if (!users.CanLevelUp()) co_return;
    const UIPopupContainer& popups = *UIPopupContainer::Instance();
    // The wait below ends either with the popup in the queue or with a level-up possible again, so
    // a failed request does not hold up the lesson.
    users.TryLevelUp();
    // When he can ask again, the request has failed.
    while (!popups.IsWaiting(popups.PopupLevelUp.Get()) && !users.CanLevelUp()) co_await NextFrame();
}
