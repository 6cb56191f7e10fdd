/*
 * Gives the tutorials their common frame: Begin starts the script, and Complete records the flag
 * and ends the activity. Tasks run on TutorialManager in a group named after the tutorial's
 * section, so one tutorial's tasks can be stopped without those of another. The waits look once in
 * each frame and are awaited from within a script.
 */
#include "tutorial/TutorialBase.h"

#include "engine/input/KeyCodes.h"
#include "engine/ui/InputField.h"
#include "foundation/FlagExtensions.h"
#include "metagame/Meta.h"
#include "metagame/progress/PlayerStatsManager.h"
#include "presentation/widgets/ButtonExtension.h"
#include "screens/UIController.h"
#include "screens/main/run/UIInGame.h"
#include "simulation/run/GameModeManager.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/dialogue/DialogueManager.h"

Data::User::Server& TutorialBase::User() { return Meta::Player(); }
GameResult* TutorialBase::Result() { return GameModeManager::CurrentResult(); }

bool TutorialBase::IsDone(Section sections) { return HasOneFlag(User().Tutorials.CompletedTutorials, sections); }

void TutorialBase::MarkDone(Section sections) { User().Tutorials.CompletedTutorials |= sections; }

void TutorialBase::Begin() {
    // Set first, so that the script already finds its tutorial active.
    IsActive = true;
    StartAlongside(StartRoutine());
}

void TutorialBase::Complete() {
    // The flag has to be in the record before the update that passes the record on. Tasks still
    // running are not stopped here; that is left to StopTasks.
    MarkDone(TutorialSection());
    PlayerStatsManager::Instance()->UpdateStatsAndTutorials();
    IsActive = false;
}

void TutorialBase::StartAlongside(Task task) {
    TutorialManager::Instance()->StartTask(std::move(task), NameOf(TutorialSection()));
}

void TutorialBase::StopTasks() { TutorialManager::Instance()->StopTasks(NameOf(TutorialSection())); }

// The key does not count while an input field has the focus, so typing a Q there skips nothing.
bool TutorialBase::SkipTutorialStepButtonPressed() { return Input::IsKeyDown(KeyCode::Q) && !InputField::Focused(); }

// ---- waiting ----

Task TutorialBase::WaitForUIOpened(const UIWindow* window) {
    while (!window->IsVisible()) co_await NextFrame();
}

Task TutorialBase::WaitForUIClosed(const UIWindow* window) {
    while (window->IsVisible()) co_await NextFrame();
}

Task TutorialBase::WaitForInGameDialogue(Condition keepWaiting) {
    DialogueManager& dialogue = *DialogueManager::Instance();
    // The first of three things ends the wait: the dialogue is over, the key is pressed, or the
    // condition turns false. An empty condition is tested before the call, since calling an empty
    // std::function throws.
    while (!dialogue.IsGameDialogueCompleted() && !SkipTutorialStepButtonPressed() && (!keepWaiting || keepWaiting()))
        co_await NextFrame();
    // Whatever is left of the dialogue goes too when the wait was cut short.
    dialogue.ClearInGameDialogue();
}

Task TutorialBase::WaitForInGameDialogueOrInput() {
    ButtonExtension* skip = UIController::Instance()->InGameMenu->SkipButton;
    skip->Node().SetActive(true);
    co_await NextFrame();
    // The condition says how long to keep waiting, hence the negation: a press makes it false.
    co_await WaitForInGameDialogue([skip] { return !skip->IsPressed(); });
    co_await NextFrame();
    skip->Node().SetActive(false);
    co_await NextFrame();
}
