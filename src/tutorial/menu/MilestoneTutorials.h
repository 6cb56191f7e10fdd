// The short lessons that come when the player first reaches something.
#pragma once
#include "tutorial/menu/MenuTutorial.h"

// One of those that follow a level-up, hide Play while they speak, and end by it.
class LevelUpTutorial : public MenuTutorial {
public:
    void Complete() override;
};

// Experience opens the volcano.
class Level2ReachedTutorial : public LevelUpTutorial {
public:
    Section TutorialSection() const override { return Section::Level2Reached; }
    bool CanStart() const override;

protected:
    Task StartRoutine() override;
};

// And then the mountain.
class Level3ReachedTutorial : public LevelUpTutorial {
public:
    Section TutorialSection() const override { return Section::Level3Reached; }
    bool CanStart() const override;

protected:
    Task StartRoutine() override;
};

// The daily event, which opens at level 4.
class EventTutorial : public LevelUpTutorial {
public:
    Section TutorialSection() const override { return Section::Event; }
    bool CanStart() const override;

protected:
    Task StartRoutine() override;

private:
    static bool HasDailyEvent();
    Task WaitForDailyEventSelected();
};

// A word on the screen of friends.
class FriendsTutorial : public MenuTutorial {
public:
    Section TutorialSection() const override { return Section::Friends; }
    bool CanStart() const override { return true; }

protected:
    Task StartRoutine() override;
};

// Two on the goods that change.
class ShopTutorial : public MenuTutorial {
public:
    Section TutorialSection() const override { return Section::Shop; }
    bool CanStart() const override { return true; }

protected:
    Task StartRoutine() override;
};

// Leads to the first upgrade that he can afford.
class EquipmentUpgradeTutorial : public MenuTutorial {
public:
    Section TutorialSection() const override { return Section::EquipmentUpgrade; }
    bool CanStart() const override;

protected:
    Task StartRoutine() override;

private:
    Task GuideUserToUpgradableItem();
    static bool SelectedEquipmentIsUpgradable();
};

// What the fans are good for.
class FanChestTutorial : public MenuTutorial {
public:
    Section TutorialSection() const override { return Section::FanChest; }
    bool CanStart() const override;
    void Complete() override;

protected:
    Task StartRoutine() override;

private:
    bool _hasHiddenPlay = false;  // else another lesson has, and it is not for this one to give back
};
