#pragma once
#include <functional>

#include "backend/records/Tutorial.h"
#include "engine/core/Task.h"
#include "foundation/Engine.h"

namespace Data::User {
struct Server;
}
class GameResult;
class UIWindow;

// One lesson: a script that speaks, points and waits for the player, and the flag in his record that says it is done.
class TutorialBase {
public:
    using Section = Data::Tutorial::TutorialSection;
    using Condition = std::function<bool()>;

    bool IsActive = false;  // from Begin to Complete

    virtual ~TutorialBase() = default;
    virtual Section TutorialSection() const = 0;
    virtual bool CanStart() const = 0;
    virtual void Complete();  // whoever overrides it gives back what its script has hidden

    bool HasCompletedTutorial() const { return IsDone(TutorialSection()); }
    void Begin();

    static bool IsDone(Section sections);    // any of them
    static void MarkDone(Section sections);  // here only; the backend hears of it with the next statistics

    // ---- tasks: they run on the tutorial manager, in a group for each tutorial ----
    void StartAlongside(Task task);
    void StopTasks();  // a task that calls this runs on to its next wait

protected:
    virtual Task StartRoutine() = 0;

    static Data::User::Server& User();
    static GameResult* Result();  // of the present run, or none
    static bool SkipTutorialStepButtonPressed();

    static Task WaitForUIOpened(const UIWindow* window);
    static Task WaitForUIClosed(const UIWindow* window);
    static Task WaitForInGameDialogue(Condition keepWaiting = {});  // and clears it
    static Task WaitForInGameDialogueOrInput();                     // with a button to skip it
};
