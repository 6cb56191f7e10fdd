/*
 * Opens chests through LootBoxManager and words their titles, prices and waiting times. Both ways
 * of opening share one course: leave if the wait window is up, send the request, and show the
 * window if it was accepted. Success ends in the rewards popup, failure in Repair.
 */
#include "screens/store/chests/ChestActions.h"

#include "backend/request/LootBoxRequests.h"
#include "backend/user/FailurePopup.h"
#include "metagame/Meta.h"
#include "presentation/localization/FontSprites.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"
#include "screens/store/chests/PopupOpenRewards.h"

namespace ChestActions {

namespace {

UIWaitForServer& WaitWindow() { return *UIController::Instance()->UIWaitForServer; }

void OnOpenLootBoxSuccess(Data::LootBoxRarity rarity, const Data::Shared<Data::LootBox::LootBoxDropData>& drop) {
    UIPopupContainer& popups = *UIPopupContainer::Instance();
    // The popup that started the opening has to close first, or this call would hit the rewards
    // instead.
    popups.CloseCurrentPopup();
    WaitWindow().Hide();
    if (drop) popups.PopupOpenRewards->ShowLootBoxReward(rarity, *drop);
}

void OnOpenLootBoxFailure(const Failure& failure) {
    WaitWindow().Hide();
    Repair(failure);
}

}  // namespace

std::string Title(Data::LootBoxRarity rarity) {
    const TranslationSystem& texts = TranslationSystem::Instance();
    return texts.FormatString("UILootbox_Lootbox", {texts.GetString(LootBoxManager::LootBoxRarityName(rarity))});
}

std::string RezPrice(const LootBoxManager::Box& box) {
    return FontSprites::Amount(FontSprites::Rez, LootBoxManager::RemainingRezCost(box));
}

int AdWait() {
    const int64_t sinceLast =
        Meta::ServerNow() - TimeHelper::ToMilliseconds(LootBoxManager::Instance()->LastAdStartTime);
    // With a delay of 60000 and 20000 passed, 40000 are left; after the delay it is 0. The clamp
    // works in 64 bits, so the cast cannot overflow.
    return int(std::clamp<int64_t>(LootBoxManager::Config().AdBoostWaitDelay - sinceLast, 0, INT_MAX));
}

void OpenLootBox(const LootBoxManager::Box& box, bool withRez) {
    UIWaitForServer& wait = WaitWindow();
    if (wait.IsVisible()) return;
    auto show = [rarity = box->Rarity](const LootBoxManager::OpenLootBoxResponse& response) {
        // The rarity in the answer wins; the one copied from the box serves when there is no
        // opened data.
        OnOpenLootBoxSuccess(response.OpenedData ? response.OpenedData->Rarity : rarity, response.DropData);
    };
    if (LootBoxManager::Instance()->OpenLootBox(box, withRez, {&wait, show}, {&wait, OnOpenLootBoxFailure}))
        wait.Show();
}

void OpenFanChest(const LootBoxManager::FanChest& chest) {
    UIWaitForServer& wait = WaitWindow();
    if (wait.IsVisible()) return;
    LootBoxManager& chests = *LootBoxManager::Instance();
    // Read before the request, as opening may change which fan chest is current.
    auto show = [rarity = chests.CurrentFanChestRarity()](const LootBoxManager::OpenFanChestResponse& response) {
        OnOpenLootBoxSuccess(rarity, response.DropData);
    };
    if (chests.OpenFanChest(chest, {&wait, show}, {&wait, OnOpenLootBoxFailure})) wait.Show();
}

void Repair(const Failure& failure) { PopupTryRepair(failure, FailureRepairType::LootBoxData); }

}  // namespace ChestActions
