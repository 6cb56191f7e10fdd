/*
 * Leads the player through the main menu after the flying school: a name, the first chest, a gift
 * of Rez to open it with, the first piece of equipment, and on into a run. StartRoutine hides the
 * menu and gives back its parts as the lessons reach them; Complete shows the whole of it. The
 * gift takes two steps that share _rezGiven and _rezBefore: ClaimFreeRez fetches it and
 * HandOverRez later puts it into the player's balance. Lessons whose subject is missing are left
 * out, so the order holds with or without a chest.
 */
#include "tutorial/menu/MenuATutorial.h"

#include "backend/request/RewardRequests.h"
#include "metagame/Meta.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/progress/PlayerStatsManager.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/menu/UILevelsRightSideMenu.h"
#include "screens/main/menu/UIMainMenuHeader.h"
#include "screens/main/profile/PopupChangeName.h"
#include "screens/store/chests/PopupLootBoxDetails.h"
#include "screens/store/chests/UILootBox.h"
#include "screens/store/equipment/UIInventory.h"
#include "tutorial/game/PopupTutorialLevels.h"

Task MenuATutorial::StartRoutine() {
    ShowPlay(false);
    ShowMenu(false);
    Levels().ScrollToFirstLevel(false);
    co_await NextFrame();
    Report("_Started");
    co_await CelebrateSchool();
    co_await AskForName();

    co_await WaitForShelf();
    if (UILootBoxItem* slot = ChestToUnlock()) {
        Say(Torvek, 10, Right, true);
        Say(Torvek, 11, Right);
        Say(Torvek, 4, Right);
        co_await WaitForMenuDialogueToEnd();
        co_await TeachUnlocking(slot);
    }

    co_await ClaimFreeRez();
    co_await WaitForMenuDialogueToEnd();
    if (UILootBoxItem* slot = UIController::Instance()->LootBoxMenu->GetUnlockingLootBox()) co_await TeachOpening(slot);
    // TeachOpening may have handed it over already; then _rezGiven is 0 and this call does
    // nothing.
    HandOverRez();  // it is his, lesson or not

    // ShowMenu(false) has hidden this button, and TeachEquipment is about to point at its tab, so
    // it has to come back first.
    Header().ButtonEquipment->Node().SetActive(true);
    const EquipmentManager& equipment = *EquipmentManager::Instance();
    // The lesson waits until something is equipped. With AllEquipment empty that wait could not
    // end, and with something equipped already it would teach nothing.
    if (equipment.CurrentEquipment.empty() && !equipment.AllEquipment.empty()) co_await TeachEquipment();

    Header().ButtonSkins->Node().SetActive(true);
    Levels().DisplayLootBoxReward = true;
    co_await WaitForPlay([] { Levels().ScrollToFirstLevel(false); });
    ReportCompleted();
    PlayerStatsManager::Instance()->UpdateStatsAndTutorials();

    co_await WaitForGameStartedAfterCountdown();
    co_await SayInRun(Torvek, "TutorialMenu_MenuC20_T");
    Complete();
}

void MenuATutorial::Complete() {
    MenuTutorial::Complete();
    ShowPlay(true);
    ShowMenu(true);
    PopupLootBoxDetails& details = *UIPopupContainer::Instance()->PopupLootBoxDetails;
    // Both flags are cleared here, so that neither outlasts the tutorial.
    details.ForceUnlockLootbox = details.ForceUnlockWithRez = false;
}

void MenuATutorial::ShowMenu(bool isShown) {
    Levels().DisplayLootBoxReward = isShown;
    Levels().RightSideMenu->ButtonDailyObjectives->SetActive(isShown);
    const UIMainMenuHeader& header = Header();
    for (Button* tab : {header.ButtonEquipment, header.ButtonEvents, header.ButtonSkins, header.ButtonFriends})
        tab->Node().SetActive(isShown);
}

// ---- arriving ----

Task MenuATutorial::CelebrateSchool() {
    PopupTutorialLevels* school = UIPopupContainer::Instance()->PopupTutorialLevels;
    if (!school->IsVisible()) co_return;
    school->PlayTutorialCompletedAnimation();
    // The popup hides itself 3 seconds after the celebration starts, which ends this wait.
    co_await WaitForUIClosed(school);
}

Task MenuATutorial::AskForName() {
    constexpr std::string_view DefaultName = "player";  // and a number
    // Only the first six letters count, whatever their case: "Player123" gives "player" and is
    // asked for a name, while a shorter name such as "Pla" cannot match. The cast is needed
    // because tolower is undefined for negative char values.
    std::string beginning = User().DisplayName.substr(0, DefaultName.size());
    for (char& letter : beginning) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    if (beginning != DefaultName) co_return;

    PopupChangeName* popup = UIPopupContainer::Instance()->PopupChangeName;
    popup->ForceNameChange = true;
    popup->Show();
    co_await WaitForUIClosed(popup);
    co_await WaitForMenuDialogueToEnd();
}

// ---- the gift ----

int MenuATutorial::FreeRezAmount() { return Meta::Config().Tutorial.FreeRezAmount; }

// The backend gives it once; a refusal is an answer like any other.
Task MenuATutorial::ClaimFreeRez() {
    // Stays 0 if he has enough Rez already or the claim is refused, and then HandOverRez has
    // nothing to give.
    _rezGiven = 0;
    if (Currencies::Rez() >= FreeRezAmount()) co_return;
    const auto claim = Backend::Request::Tutorial::ClaimTutorialFreeRezRequest().Run();
    while (!claim->IsResolved()) co_await NextFrame();
    if (claim->Result().IsSuccess()) _rezGiven = claim->Result().AsValue().RezTotal;
    // The balance is noted when the answer is in, so that HandOverRez can tell whether it has
    // changed since.
    _rezBefore = Currencies::Rez();
}

void MenuATutorial::HandOverRez() {
    // Taking the total out leaves 0 behind, so the gift is handed over once at most. With 20 noted
    // and a total of 70 from the backend, 70 is set if the balance is still 20; if it has become
    // 90 meanwhile, it is left alone.
    const int total = std::exchange(_rezGiven, 0);
    // A total that has come since, with another reward, is newer and has the gift in it.
    if (total < 1 || Currencies::Rez() != _rezBefore) return;
    Currencies::UpdateCurrency(CurrencyType::Rez, total, CurrencyUpdateReason::TutorialGift);
}

Task MenuATutorial::TeachOpening(UILootBoxItem* slot) {
    if (slot->TimeRemaining() > 0) {  // it may have become ready while he was away
        Say(Torvek, 5, Right);
        if (_rezGiven >= 1) Say(Lunsa, 6, Left, true);
        co_await WaitForMenuDialogueToEnd();
        // Handed over before the wait for the opening, so that he has the Rez while the chest
        // still has time to run.
        HandOverRez();
    }
    co_await WaitForLootboxOpened(slot);
    // The slot still holds its chest, so the wait ended without an opening, and there are no
    // rewards to wait for or report.
    if (slot->HasData()) co_return;  // he can't pay for it
    Report("_LootBoxOpenedWithRez");
    // Its rewards showed as the chest left the shelf, if they show at all.
    co_await WaitForUIClosed(UIPopupContainer::Instance()->PopupOpenRewards.Get());
    Report("_LootBoxRewardCollected");
    Say(Torvek, 7, Right);
    co_await WaitForMenuDialogueToEnd();
}

// ---- the first item ----

Task MenuATutorial::TeachEquipment() {
    UIInventory* inventory = UIController::Instance()->InventoryMenu;
    const UIWindow* stats = UIPopupContainer::Instance()->PopupEquipmentStats.Get();
    SceneObject* tab = Header().TutorialHighlightEquipementMenu;

    PointAt(tab);
    co_await WaitForUIOpened(inventory);
    PointAt(nullptr);
    Report("_EquipementMenuOpened");
    Say(Torvek, 20, Right);
    co_await WaitForMenuDialogueToEnd();

    co_await WaitForItemEquiped();
    Report("_ItemEquiped");
    Say(Torvek, 21, Right);
    Say(Torvek, 22, Right);
    co_await WaitForMenuDialogueToEnd();

    // A function and not a fixed object, as the target depends on where he is: the info button
    // while the inventory is open, otherwise the tab that leads back to it.
    auto infoButton = [=] { return inventory->IsVisible() ? inventory->TutorialHighlightInfo() : tab; };
    co_await PointUntil(infoButton, [stats] { return stats->IsVisible(); });
    co_await WaitForUIClosed(stats);

    PointAt(Header().TutorialHighlightLevelMenu);
    co_await WaitForUIOpened(&Levels());
    PointAt(nullptr);
    Report("_EquipementMenuClosed");
}

Task MenuATutorial::WaitForItemEquiped() {
    UIInventory* inventory = UIController::Instance()->InventoryMenu;
    SceneObject* tab = Header().TutorialHighlightEquipementMenu;
    auto equipButton = [=] { return inventory->IsVisible() ? inventory->TutorialHighlightEquip() : tab; };
    // The wait looks at the equipment itself and not at the button, so it ends at once if
    // something is equipped already.
    co_await PointUntil(equipButton, [] { return !EquipmentManager::Instance()->CurrentEquipment.empty(); });
}
