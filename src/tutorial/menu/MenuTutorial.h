#pragma once
#include "engine/core/SceneObject.h"
#include "tutorial/TutorialBase.h"
#include "tutorial/dialogue/Dialogue.h"

class UILevels;
class UILootBoxItem;
class UIMainMenuHeader;

// What the lessons in the menus have in common. The player is never held still: he may act while somebody speaks,
// wander off, or meet a failure. So a step waits for its outcome and not for the way there, and keeps pointing at
// whatever leads to it from where he is.
class MenuTutorial : public TutorialBase {
public:
    void Complete() override;

protected:
    using enum TalkingPerson;
    using enum MenuDialogue::SpeakerPosition;
    using Target = std::function<SceneObject*()>;  // a highlight, or none

    static UILevels& Levels();
    static UIMainMenuHeader& Header();
    static void ShowPlay(bool isShown);

    void Report(std::string_view step) const;  // to analytics
    void ReportCompleted();                    // from here on, a restart does not bring the lesson back

    // ---- speaking ----
    void Say(TalkingPerson speaker, int line, MenuDialogue::SpeakerPosition side, bool previousCanStay = false) const;
    static Task WaitForMenuDialogueToEnd();
    // For lessons about one screen: who leaves it before their end has them at his next visit.
    static Task WaitForMenuDialogueOn(const UIWindow* screen);
    void EndVisit(bool isCompleted);
    static Task SayInRun(TalkingPerson speaker, std::string text);

    // ---- pointing: one highlight at a time ----
    void PointAt(SceneObject* highlight);
    Task PointUntil(Target target, Condition isDone);
    static SceneObject* OnLevelScreen(SceneObject* highlight);  // or, from another screen, the way there

    // ---- steps of several lessons ----
    // In one place: only there is a Play button, and the carousel comes back from wherever he looks.
    Task WaitForPlay(std::function<void()> goThere);
    static Task WaitForGameStartedAfterCountdown();  // or until the run is given up
    Task WaitForShelf();                             // until it shows the chests that he has
    static UILootBoxItem* ChestToUnlock();           // none: there is none, or one is unlocking
    Task TeachUnlocking(UILootBoxItem* slot);
    Task WaitForLootboxOpened(UILootBoxItem* slot);  // with Rez, or until he can't pay for it
    static Task TryLevelUp();                        // its popup comes after the lesson

private:
    Task WaitForGameStarted(std::function<void()> goThere);
    Task WaitForLootRezStartedUnlocking(UILootBoxItem* slot);
    Task GuideToChestDetails(UILootBoxItem* slot, bool withRez, Condition isDone);

    Ref<SceneObject> _highlight;
};
