#pragma once
#include "tutorial/menu/MenuTutorial.h"

// The second visit to the menu: another chest, this time with patience, and the daily objectives.
class MenuBTutorial : public MenuTutorial {
public:
    Section TutorialSection() const override { return Section::MenuB; }
    bool CanStart() const override { return IsDone(Section::Game3) && IsDone(Section::MenuA); }
    void Complete() override;

protected:
    Task StartRoutine() override;

private:
    static void ShowMenu(bool isShown);
    static void ShowLaterObjectives(bool areShown);
    Task TeachDailyObjectives();
};
