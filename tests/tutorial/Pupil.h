/*
 * Gives tutorial tests a started game together with short ways to the tutorial manager, the
 * dialogue manager and the user's stored record. All of these are singletons of the running game,
 * so a change made here is seen by the game itself.
 */
#pragma once
#include "backend/user/UserManager.h"
#include "level/run/LevelManager.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/progress/PlayerStatsManager.h"
#include "screens/UIController.h"
#include "screens/main/run/UIGameOver.h"
#include "simulation/run/GameModeManager.h"
#include "support/StartedGame.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/dialogue/DialogueManager.h"

// A player who has lessons ahead of him.
class Pupil : public StartedGame {
protected:
    using Section = Data::Tutorial::TutorialSection;

    static TutorialManager& Tutorials() { return *TutorialManager::Instance(); }
    static DialogueManager& Speech() { return *DialogueManager::Instance(); }
    static Data::User::Server& Record() { return *UserManager::Instance()->User->Server; }
    static bool IsInPlay() { return LevelManager::Instance()->InPlay; }
    static bool IsShown(std::string_view path) { return FindShown(path) != nullptr; }

    // The seasoned player knows everything.
    static void Forget(Section lesson) { Record().Tutorials.CompletedTutorials &= ~lesson; }

    // Only the ball's can be.
    static void ShowGearThatWasNeverUpgraded() {
        // The exchange stands first in the condition, so the level of each item drops to 1 whether
        // or not the item is kept. An item that was above level 1, or is not Torvek's, is left
        // with none.
        for (const auto& item : EquipmentManager::Instance()->AllEquipment)
            if (std::exchange(item->Data->Level, 1) > 1 || !EquipmentManager::IsTorvekEquipment(item->Id()))
                item->SetQuantity(0);
        UIController::Instance()->InventoryMenu.Get()->Show();
    }

    // Down and up get a frame each, so the game never receives both within one frame.
    void Press(const std::string& key) {
        for (const char* way : {"down", "up"}) {
            Input::Feed(fmt::format("key {} {}", way, key));
            Frames(1);
        }
    }

    void LeaveResults() {
        ASSERT_TRUE(Until([] { return IsShown("GameOverMenu/ButtonQuit"); }));
        UIController::Instance()->GameOverMenu->Quit();
        ASSERT_TRUE(Until([] { return !GameModeManager::ModeOfRun(); }));
        Wait(1);
    }
};
