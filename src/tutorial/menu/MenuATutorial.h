#pragma once
#include "tutorial/menu/MenuTutorial.h"

// The first visit to the menu: a name, a chest, a gift to open it with, its item put on, and off into the first run.
class MenuATutorial : public MenuTutorial {
public:
    Section TutorialSection() const override { return Section::MenuA; }
    bool CanStart() const override { return IsDone(Section::Game3); }
    void Complete() override;
    static void ShowMenu(bool isShown);  // but for the way into the next run

protected:
    Task StartRoutine() override;

private:
    static int FreeRezAmount();
    static Task CelebrateSchool();
    static Task AskForName();
    Task ClaimFreeRez();
    void HandOverRez();
    Task TeachOpening(UILootBoxItem* slot);
    Task TeachEquipment();
    Task WaitForItemEquiped();

    int _rezGiven = 0;   // his total with the gift, until Lunsa has handed it over
    int _rezBefore = 0;  // and without
};
