/*
 * Decides which tutorial runs and when. Init fills the list and connects the triggers, which are
 * the game being ready and the end of the level-ups; StartOn ties a tutorial to a screen.
 * StartTutorial checks the conditions and lets one menu tutorial play at a time unless told to
 * bypass them, while the game tutorial is started as a level through LevelManager. The skipping
 * methods complete tutorials ahead of time.
 */
#include "tutorial/TutorialManager.h"

#include "screens/UIController.h"
#include "screens/main/profile/PopupLevelUp.h"
#include "startup/flow/LoadingFlowManager.h"

COMPONENT(TutorialManager, Component, GameTutorial, IsMenuTutorialPlaying, SkipGameTutorial, SkipAllGameTutorial,
          SkipAllMenuTutorials, SkipCurrentMenuTutorials, OnTrueReset)

void TutorialManager::Init() {
    // The game tutorial is set up anew at each try. What follows the check must happen once, or
    // the listeners would be registered twice.
    GameTutorial.Init();
    if (IsInitialized()) return;  // loading may be tried again
    _tutorialSections = {
        &GameTutorial,  &MenuATutorial,   &MenuBTutorial, &Level2ReachedTutorial,    &Level3ReachedTutorial,
        &EventTutorial, &FriendsTutorial, &ShopTutorial,  &EquipmentUpgradeTutorial, &FanChestTutorial};

    LevelManager::Instance()->RegisterListener(this);
    LoadingFlowManager::Instance()->OnGameReady.Add(this, &TutorialManager::TryStartGameTutorial);
    UIPopupContainer::Instance()->PopupLevelUp->OnLevelUpsOver.Add(this, [this] { TryShowPostLevelUpTutorial(); });
}

void TutorialManager::OnFrame() {
    // A game tutorial that will restart stays active even with the game over menu on the screen.
    if (!GameTutorial.IsActive || GameTutorial.WillRestart()) return;
    if (UIController::Instance()->GameOverMenu.Get()->IsVisible()) GameTutorial.Complete();
}

bool TutorialManager::IsMenuTutorialPlaying() const {
    return std::ranges::any_of(_tutorialSections, [this](const TutorialBase* tutorial) {
        // The game tutorial is left out, so its being active does not keep a menu tutorial from
        // starting.
        return tutorial != &GameTutorial && tutorial->IsActive;
    });
}

TutorialBase* TutorialManager::GetTutorialBySection(Section section) const {
    auto found = std::ranges::find(_tutorialSections, section, &TutorialBase::TutorialSection);
    return found == _tutorialSections.end() ? nullptr : *found;
}

// ---- starting and ending ----

bool TutorialManager::StartTutorial(Section section, bool bypassStartConditions) {
    TutorialBase* tutorial = GetTutorialBySection(section);
    // An active tutorial is refused even with the bypass, because a second Begin would run its
    // script twice side by side.
    if (!tutorial || tutorial->IsActive) return false;
    const bool isDue = !tutorial->HasCompletedTutorial() && tutorial->CanStart() && !IsMenuTutorialPlaying();
    if (!bypassStartConditions && !isDue) return false;
    tutorial->Begin();
    return true;
}

void TutorialManager::StartOn(const UIWindow* screen, Section section) {
    UIPopupContainer::Instance()->ShowInTurn([=, this] {
        // The screen may have closed while this waited for its turn, so it is checked here and not
        // when the request is made.
        if (screen->IsVisible()) StartTutorial(section, false);
    });
}

void TutorialManager::TryStartGameTutorial() {
    // Starts the first level that is not completed and leaves. With the first done and the second
    // not, the second starts; with all done, nothing happens.
    for (const auto& [section, levelGUID] : GameTutorial.TutorialLevels()) {
        if (HasCompletedTutorial(section)) continue;
        if (!MenuATutorial.HasCompletedTutorial()) MenuATutorial.ShowMenu(false);  // it is seen behind the school
        return LevelManager::Instance()->StartTutorial(levelGUID);
    }
}

bool TutorialManager::TryShowPostLevelUpTutorial() {
    if (HasCompletedTutorial(Section::MenuB) && StartTutorial(Section::Level2Reached, false)) return true;
    // The chain stops at the first tutorial that starts, so one level-up brings at most one of the
    // three.
    return StartTutorial(Section::Level3Reached, false) || StartTutorial(Section::Event, false);
}

void TutorialManager::EndGameTutorial() {
    if (LevelManager::Instance()->InPlay) GameTutorial.Complete();
}

// ---- for developers ----

void TutorialManager::SkipGameTutorial() {
    LevelManager& levels = *LevelManager::Instance();
    // Works only within a level being played, and only while the game tutorial could still start.
    if (!levels.InPlay || !GameTutorial.CanStart()) return;
    EndGameTutorial();
    GameTutorial.CompleteTutorial(levels.CurrentLevelGUID());
    GameTutorial.GiveChest();
    UIController::Instance()->GameOverMenu.Get()->Show();
    // The run ends last, after the level's GUID has been read and the game over menu shown.
    levels.EndGame(LevelManager::FinishReasons::Quit);
}

void TutorialManager::SkipAllGameTutorial() {
    SkipGameTutorial();
    // The flags are set even when SkipGameTutorial has returned early, such as from the menu.
    for (Section section : ::GameTutorial::LevelSections) TutorialBase::MarkDone(section);
}

void TutorialManager::SkipAllMenuTutorials() {
    // The scripts are stopped first, or they would go on pointing and waiting after their
    // tutorials are complete. Those that never began are completed as well, which marks them done.
    StopTasks();
    for (TutorialBase* tutorial : _tutorialSections)
        if (tutorial != &GameTutorial) tutorial->Complete();
}

void TutorialManager::SkipCurrentMenuTutorials() {
    StopTasks();
    for (TutorialBase* tutorial : _tutorialSections)
        if (tutorial->IsActive) tutorial->Complete();
}

void TutorialManager::OnTrueReset() {
    // Running tasks end before the game tutorial is set up anew, so that they do not carry on with
    // its fresh state.
    StopTasks();
    GameTutorial.Init();
}
