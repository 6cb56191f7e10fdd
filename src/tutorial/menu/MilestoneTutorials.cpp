/*
 * Holds the short lessons tied to a level, a first visit to a screen, an affordable upgrade or a
 * fan chest. Those after a level-up hide Play, speak, lead to a card and wait for a run to start;
 * they are marked done before Complete gives Play back. Those about one screen end through
 * EndVisit, which completes them only if their aim was reached. The fan chest lesson stands apart:
 * it also hides Play, but gives it back only if it was showing before.
 */
#include "tutorial/menu/MilestoneTutorials.h"

#include "backend/user/Currencies.h"
#include "level/run/Level.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/events/EventManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "metagame/progress/PlayerStatsManager.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/menu/UILevelsItem.h"
#include "screens/main/menu/UIMainMenuHeader.h"
#include "screens/store/chests/PopupFanChestDetails.h"
#include "screens/store/equipment/UIInventory.h"
#include "tutorial/dialogue/DialogueManager.h"

// ---- after a level-up ----

void LevelUpTutorial::Complete() {
    // WaitForPlay shows or hides the button by the focused card, so here it is shown again
    // whatever state that left.
    MenuTutorial::Complete();
    ShowPlay(true);
}

bool Level2ReachedTutorial::CanStart() const { return User().Level == 2; }

Task Level2ReachedTutorial::StartRoutine() {
    constexpr auto Volcano = ThemeManager::ThemeType::Moltrane;
    auto goToVolcano = [] { Levels().ScrollToLevelByTheme(Volcano); };
    ShowPlay(false);
    Report("_Started");
    goToVolcano();
    // Something may still be speaking when the level is reached; its dialogue is let out before
    // the first line of this lesson.
    co_await WaitForMenuDialogueToEnd();

    Say(Torvek, 1, Left);
    Say(Torvek, 2, Left);
    Say(Lunsa, 3, Right, true);
    co_await WaitForMenuDialogueToEnd();
    co_await WaitForPlay(goToVolcano);
    ReportCompleted();
    PlayerStatsManager::Instance()->UpdateStatsAndTutorials();

    // The lesson is already marked done, so giving up this run does not bring it back; only a last
    // line is still to come.
    co_await WaitForGameStartedAfterCountdown();
    // WaitForPlay ends with any run, so the theme is checked before a line that belongs to the
    // volcano.
    if (Level::Instance()->Theme() == Volcano) co_await SayInRun(Lunsa, "TutorialMenu_Level2Reached10_L");
    Complete();
}

bool Level3ReachedTutorial::CanStart() const { return User().Level == 3; }

Task Level3ReachedTutorial::StartRoutine() {
    ShowPlay(false);
    Report("_Started");
    Say(Torvek, 1, Right);
    co_await WaitForMenuDialogueToEnd();

    auto goToMountain = [] { Levels().ScrollToLevelByTheme(ThemeManager::ThemeType::NightMountain); };
    goToMountain();
    Say(Torvek, 3, Right);
    co_await WaitForMenuDialogueToEnd();
    co_await WaitForPlay(goToMountain);
    // Marked done once the run has started and before Complete, so the order is the same as in the
    // other level lessons.
    ReportCompleted();
    Complete();
}

// Without a ticket it would leave him with no PLAY that works.
bool EventTutorial::CanStart() const { return User().Level == 4 && HasDailyEvent() && Currencies::DailyTickets() > 0; }

bool EventTutorial::HasDailyEvent() {
    auto isDaily = [](const auto& event) { return event->Type == Data::Event::EventType::Daily; };
    return std::ranges::any_of(EventManager::Instance()->GetCurrentEvents(), isDaily);
}

Task EventTutorial::StartRoutine() {
    Report("_Started");
    ShowPlay(false);
    co_await WaitForDailyEventSelected();
    Report("_ClickedEventMenu");
    Levels().ScrollToDailyEvent();
    // A quarter of a second lets a swipe carry on, after which the second scroll brings back a
    // card that has slipped by.
    co_await RealSeconds(0.25f);

    Levels().ScrollToDailyEvent();  // again, for one who was only swiping past
    Say(Torvek, 1, Left);
    Say(Torvek, 2, Left);
    co_await WaitForMenuDialogueToEnd();
    co_await WaitForPlay([] { Levels().ScrollToDailyEvent(); });
    ReportCompleted();
    Complete();
}

// The outcome is the selected card and not a tap on the highlighted button, so reaching the event
// by swiping counts too. Off the level screen no card is asked for, and the step goes on.
Task EventTutorial::WaitForDailyEventSelected() {
    auto isSelected = [] {
        const UILevelsItem* card = Levels().IsVisible() ? Levels().SelectedItem() : nullptr;
        return card && card->IsEventOf(Data::Event::EventType::Daily);
    };
    co_await PointUntil([] { return Header().TutorialHighlightEventMenu.Get(); }, isSelected);
}

// ---- on a first visit ----

Task FriendsTutorial::StartRoutine() {
    Report("_Started");
    Say(Torvek, 1, Right);
    co_await WaitForMenuDialogueOn(UIController::Instance()->FriendsMenu.Get());
    // Asked after the wait, since that also ends when he leaves the screen: leaving halfway gives
    // false and the lesson stays open.
    EndVisit(DialogueManager::Instance()->IsMenuDialogueCompleted());
}

Task ShopTutorial::StartRoutine() {
    Report("_Started");
    Say(Torvek, 1, Right);
    Say(Torvek, 2, Right, true);
    co_await WaitForMenuDialogueOn(UIController::Instance()->ShopMenu.Get());
    EndVisit(DialogueManager::Instance()->IsMenuDialogueCompleted());
}

// ---- the first upgrade ----

bool EquipmentUpgradeTutorial::CanStart() const {
    const EquipmentManager& equipment = *EquipmentManager::Instance();
    // Needs an item that can be upgraded now, and no upgrade so far; a player who has found out by
    // himself is not taught.
    return equipment.GetReadyToUpgradeEquipment() && !equipment.HasUpgradedAnItem();
}

Task EquipmentUpgradeTutorial::StartRoutine() {
    Report("_Started");
    Say(Torvek, 1, Right);
    co_await WaitForMenuDialogueOn(UIController::Instance()->InventoryMenu.Get());
    co_await GuideUserToUpgradableItem();
    // Here the upgrade decides and not the dialogue: hearing the line and leaving without one does
    // not complete the lesson.
    EndVisit(EquipmentManager::Instance()->HasUpgradedAnItem());
}

// Looks afresh each frame at what can be upgraded and what he has selected. It leaves the last
// highlight on, which EndVisit then takes away.
Task EquipmentUpgradeTutorial::GuideUserToUpgradableItem() {
    const EquipmentManager& equipment = *EquipmentManager::Instance();
    UIInventory& inventory = *UIController::Instance()->InventoryMenu;

    // Any upgrade shows that he has understood. When he can no longer pay for one, it is left for another visit.
    while (!equipment.HasUpgradedAnItem() && inventory.IsVisible()) {
        const EquipmentManager::Item item = equipment.GetReadyToUpgradeEquipment();
        if (!item) break;
        // If his own choice can be upgraded, he is led on from there; otherwise he is sent to the
        // item that the manager offers. Without a card for it, the highlight stays as it was for
        // this frame.
        const bool isSelected = SelectedEquipmentIsUpgradable();
        if (UIEquipmentItem* card = isSelected ? inventory.SelectedItem() : inventory.GetEquipmentItem(*item)) {
            inventory.ScrollToEquipmentItem(card);
            SceneObject* tab = inventory.TutorialHighlightTab(card->Category);  // he may look at the other page
            SceneObject* onCard = isSelected ? card->UpgradeTutorialHighlight : card->TutorialHighlight;
            // A tab to point at goes first, since the card may be on the other page; without one,
            // the card itself is marked, at its upgrade button or as a whole.
            PointAt(tab ? tab : onCard);
        }
        co_await NextFrame();
    }
}

bool EquipmentUpgradeTutorial::SelectedEquipmentIsUpgradable() {
    const UIEquipmentItem* card = UIController::Instance()->InventoryMenu->SelectedItem();
    return card && card->CanUpgrade();
}

// ---- the fan chest ----

bool FanChestTutorial::CanStart() const { return !LootBoxManager::Instance()->FanChests().empty(); }

Task FanChestTutorial::StartRoutine() {
    // Must be read before ShowPlay below, which would make it false every time.
    _hasHiddenPlay = Levels().ButtonPlay->Node().IsActiveSelf();
    ShowPlay(false);
    Report("_Started");
    Say(Torvek, 21, Right);
    Say(Torvek, 22, Right);
    co_await WaitForMenuDialogueToEnd();

    PopupFanChestDetails* details = UIPopupContainer::Instance()->PopupFanChestDetails;
    PointAt(details->TutorialHighlightCloseButton);
    // No condition on the dialogue is left here: closing the popup is what ends the lesson.
    co_await WaitForUIClosed(details);
    Complete();
}

void FanChestTutorial::Complete() {
    MenuTutorial::Complete();
    // The exchange also resets the flag, so a second Complete does not show a button that another
    // lesson has hidden since.
    if (std::exchange(_hasHiddenPlay, false)) ShowPlay(true);
}
