/*
 * Shows the next daily gift on a shop card and claims it. RefreshLayout draws the gift's tile, and
 * UpdateWait covers it with a countdown until it may be claimed. OnBuy sends the claim, whose
 * answer ends in OnClaimed or OnBuyFail; both clear _isClaiming, which hides the claim button in
 * the meantime.
 */
#include "screens/store/shop/goods/DailyRewardsShopItemVisual.h"

#include "backend/request/RewardRequests.h"
#include "metagame/MetaUi.h"
#include "metagame/lootboxes/DailyRewardManager.h"
#include "metagame/shop/ShopManager.h"
#include "presentation/localization/TranslatedText.h"
#include "screens/UIController.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "screens/store/shop/UIShop.h"
#include "screens/store/shop/UIShopItem.h"

namespace {
Data::GameConfiguration::DailyRewardConfigData NextGift() {
    const DailyRewardManager& gifts = *DailyRewardManager::Instance();
    const auto& days = gifts.RewardsConfig().Rewards;
    // An index past the last day starts over: with 7 days, 6 is the last and 7 gives day 0. A day
    // missing from the table gives an empty record.
    return days.ValueOr(gifts.CurrentIndex() < int(days.size()) ? gifts.CurrentIndex() : 0, {});
}
}  // namespace

// Empty for a gift that is not a chest; both the tile and the reward screen rely on that.
std::optional<Data::LootBoxRarity> DailyRewardsShopItemVisual::LootBoxType(RewardType type) {
    switch (type) {
        case RewardType::LootBoxBronze: return Data::LootBoxRarity::Bronze;
        case RewardType::LootBoxSilver: return Data::LootBoxRarity::Silver;
        case RewardType::LootBoxGold: return Data::LootBoxRarity::Gold;
        default: return std::nullopt;
    }
}

void DailyRewardsShopItemVisual::RefreshLayout() {
    ::UIShopItem& card = *UIShopItem;
    card.ButtonBuy->Node().SetActive(false);
    card.ButtonInfo->Node().SetActive(true);
    card.LabelTitle->Text = "UIDailyRewards_Title";
    ResetClaimTime();
    UpdateWait();
}

void DailyRewardsShopItemVisual::ResetClaimTime() {
    UIRewardedItemsSpawner& tiles = *UIShopItem->RewardedItemsSpawner;
    tiles.DisplayItemContainers = true;
    tiles.Node().SetLocalPosition(Vector2(0, 0));
    tiles.Node().SetLocalScale(UIShopItem->DailyRewardScale);
    // Cleared first, so that the new tile does not join that of the previous gift.
    tiles.Clear();
    const auto gift = NextGift();
    if (const auto chest = LootBoxType(gift.Type))
        tiles.AddLootBox(*chest);
    else if (gift.Type == RewardType::Rez)
        tiles.SetRez(int(gift.Amount), false);
    else
        tiles.SetRuvizaz(int(gift.Amount), false);
}

void DailyRewardsShopItemVisual::OnUpdate() {
    // Checked each frame, while the countdown is rewritten only when _oldClaimSec is due.
    UIShopItem->ButtonClaim->Interactable = DailyRewardManager::Instance()->CanClaim();
    if (_oldClaimSec.IsDue()) UpdateWait();
}

void DailyRewardsShopItemVisual::UpdateWait() {
    const float seconds = DailyRewardManager::Instance()->TimeUntilClaim();
    const bool mustWait = UIShopItem->SetDepletedPanel("UIDailyRewards_Title", "UIDailyRewards_NewTimer", seconds);
    UIShopItem->ButtonClaim->Node().SetActive(!mustWait && !_isClaiming);
}

void DailyRewardsShopItemVisual::OnInfo() { UIPopupContainer::Instance()->PopupDailyRewards.Get()->Show(); }

// ---- claiming ----

void DailyRewardsShopItemVisual::OnBuy() {
    // Set before UpdateWait, which reads it to hide the button while the claim is under way.
    _isClaiming = true;
    UpdateWait();
    ShowWait();
    // The type is taken now, because by the time the answer comes NextGift may already name the
    // following gift.
    auto take = [self = Keep(this), type = NextGift().Type](const DailyRewardManager::DailyRewardResponse& response) {
        self->OnClaimed(type, response.DropData);
    };
    DailyRewardManager::Instance()->ClaimReward({UIController::Instance(), take}, BuyFailHandler());
}

void DailyRewardsShopItemVisual::OnClaimed(RewardType type, const Data::Shared<Data::LootBox::LootBoxDropData>& drop) {
    _isClaiming = false;
    HideWait();
    // The card may have been removed while the request ran, but the claim still has to be
    // finished.
    if (UIShopItem) RefreshLayout();
    const auto chest = LootBoxType(type);
    if (chest && drop) MetaUi::Current().ShowLootBoxReward(*drop, *chest);
    if (ShopManager::Config().IsVariableShopActive) UIController::Instance()->ShopMenu->ScrollToVariableSection();
}

void DailyRewardsShopItemVisual::OnBuyFail(const Failure& failure) {
    // Cleared before UpdateWait, so that the button can come back for another try.
    _isClaiming = false;
    if (UIShopItem) UpdateWait();
    ShopItemVisual::OnBuyFail(failure);
}
