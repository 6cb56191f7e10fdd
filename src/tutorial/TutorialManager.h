#pragma once
#include "foundation/IManager.h"
#include "foundation/Singleton.h"
#include "level/run/LevelManager.h"
#include "tutorial/game/GameTutorial.h"
#include "tutorial/menu/MenuATutorial.h"
#include "tutorial/menu/MenuBTutorial.h"
#include "tutorial/menu/MilestoneTutorials.h"

// Owns the tutorials. The screens ask it to start theirs each time they show; it knows whether one is due.
class TutorialManager : public Singleton<TutorialManager>, public IManager, public ILevelManagerListener {
public:
    using Section = Data::Tutorial::TutorialSection;

    ::GameTutorial GameTutorial;
    ::MenuATutorial MenuATutorial;
    ::MenuBTutorial MenuBTutorial;
    ::Level2ReachedTutorial Level2ReachedTutorial;
    ::Level3ReachedTutorial Level3ReachedTutorial;
    ::EventTutorial EventTutorial;
    ::FriendsTutorial FriendsTutorial;
    ::ShopTutorial ShopTutorial;
    ::EquipmentUpgradeTutorial EquipmentUpgradeTutorial;
    ::FanChestTutorial FanChestTutorial;

    void Init() override;
    bool IsInitialized() const override { return !_tutorialSections.empty(); }

    bool HasCompletedTutorial(Section section) const { return TutorialBase::IsDone(section); }  // any, of several
    bool HasCompletedAllGameTutorials() const { return HasCompletedTutorial(Section::Game3); }
    bool IsMenuTutorialPlaying() const;
    TutorialBase* GetTutorialBySection(Section section) const;  // or none

    // ---- starting and ending; true: one has started ----
    bool StartTutorial(Section section, bool bypassStartConditions);
    void StartOn(const UIWindow* screen, Section section);  // in turn, if he is still there
    void TryStartGameTutorial();                            // the first level of the school that is not won yet
    bool TryShowPostLevelUpTutorial();
    void EndGameTutorial();  // the player gives up

    // ---- for developers ----
    void SkipGameTutorial();
    void SkipAllGameTutorial();
    void SkipAllMenuTutorials();
    void SkipCurrentMenuTutorials();
    void OnTrueReset();

    void LevelsUpdated() override { GameTutorial.FindLevels(); }
    void OnFrame() override;

private:
    std::vector<TutorialBase*> _tutorialSections;
};
