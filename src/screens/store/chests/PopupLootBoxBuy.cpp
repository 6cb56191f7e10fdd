/*
 * Sells one shop chest through a chain of steps. Show keeps the item and RefreshUI draws it; OnBuy
 * checks the price and hands a description of the purchase to Checkout; once that is confirmed,
 * Buy sends the request. The wait window goes up in Buy and comes down either on
 * OnConsumePurchasedGoods or in OnBuyFail.
 */
#include "screens/store/chests/PopupLootBoxBuy.h"

#include "metagame/shop/ShopManager.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/localization/TranslatedText.h"
#include "screens/UIController.h"
#include "screens/store/chests/ChestActions.h"
#include "screens/store/rewards/UILootBoxRewardSpawner.h"

COMPONENT(PopupLootBoxBuy, PopupBase, TitleText, ChestImage, BuyButton, LabelBuy, RewardSpawner, OnBuy)

void PopupLootBoxBuy::Show(const Data::Shared<Data::Shop::ShopItemInfo>& shopItemInfo) {
    _itemInfo = shopItemInfo;
    Show();
}

void PopupLootBoxBuy::Show() {
    if (!_itemInfo) return;
    ShowRuvizazCurrency = _itemInfo->RuvizazCost > 0;
    ShowRezCurrency = _itemInfo->RezCost > 0;
    PopupBase::Show();
    RefreshUI();
}

void PopupLootBoxBuy::RefreshUI() {
    const Data::LootBoxRarity rarity = _itemInfo->ChestRarity;
    TitleText->SetText(ChestActions::Title(rarity));
    ChestImage->SetSprite(LootBoxManager::Instance()->GetLootBoxSprite(rarity));
    ChestImage->SetNativeSize();
    LabelBuy->SetTextAndParameters("UIShop_Buy", {GetCostString()});
    RewardSpawner->CreateItems(rarity);
}

// ---- buying ----

void PopupLootBoxBuy::OnBuy() {
    // IsVisible is tested first because Price() dereferences _itemInfo, which is null until an
    // item has been shown.
    if (!IsVisible() || !Checkout::CanAfford(Price())) return;
    // Price and rarity are captured by value, so the purchase keeps them even if the popup turns
    // to another item.
    const Checkout::Purchase chest{
        .Cost = [price = Price()] { return price; },
        .ShowGoods =
            [rarity = _itemInfo->ChestRarity](UIRewardedItemsSpawner& tiles) { Checkout::AddChest(tiles, rarity); }};
    // The answer may come after the popup is gone, hence the Ref that is tested before use.
    Checkout::Confirm(chest, [self = Ref(this)] {
        if (self) self->Buy();
    });
}

// The wait lasts until the chest is delivered, which is a second request.
void PopupLootBoxBuy::Buy() {
    ShopManager& shop = *ShopManager::Instance();
    UIController::Instance()->UIWaitForServer->Show();
    // A handler from an earlier purchase may still be there, since success does not remove it.
    shop.OnConsumePurchasedGoods.RemoveAll(this);
    shop.OnConsumePurchasedGoods.Add(this, [] { UIController::Instance()->UIWaitForServer->Hide(); });
    shop.BuyShopItem(_itemInfo, {this, [this] { OnBuySuccess(); }},
                     {this, [this](const Failure& failure) { OnBuyFail(failure); }});
}

void PopupLootBoxBuy::OnBuySuccess() { SoundManager::Instance()->PlaySound(SoundIDs::UI::Button_Purchase); }

void PopupLootBoxBuy::OnBuyFail(const Failure& failure) {
    // No delivery follows a failure, so the handler goes and the wait window is hidden here.
    ShopManager::Instance()->OnConsumePurchasedGoods.RemoveAll(this);
    UIController::Instance()->UIWaitForServer->Hide();
    Checkout::ShowFailure(failure);
}
