/*
 * Offers the silver chest on the level screen while normal levels are displayed. FindChest looks
 * it up on start, on enabling and whenever the shop updates; until it succeeds, the frame update
 * and the tap do nothing.
 */
#include "screens/store/shop/UIBuyChest.h"

#include "backend/user/Currencies.h"
#include "metagame/Meta.h"
#include "metagame/shop/ShopManager.h"
#include "presentation/localization/TranslatedText.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/store/chests/PopupLootBoxBuy.h"
#include "screens/store/shop/Checkout.h"

COMPONENT(UIBuyChest, AnimatedContent)
COMPONENT(UIBuyChestItem, Component, LabelBuy, LootboxPulseAnimation, Container, BuyableSprite, NotBuyableSprite,
          OnOpenLootBox)

void UIBuyChest::OnFrame() {
    const UILevels* levels = UIController::Instance()->LevelsMenu;
    SetVisible(levels && levels->IsVisible() && levels->IsDisplayingNormalLevels());
}

// The level screen may be there before the catalogue is.
void UIBuyChestItem::OnStart() {
    ShopManager::Instance()->OnUpdateShop.Add(this, &UIBuyChestItem::FindChest);
    FindChest();
}

void UIBuyChestItem::FindChest() {
    const ShopManager* shop = ShopManager::Instance();
    if (!shop) return;
    // The result replaces the old one even when nothing is found, so a chest that leaves the
    // catalogue can no longer be tapped.
    _itemInfo = Find(shop->ChestItems(), [](const ShopManager::Item& chest) {
        return chest->ChestRarity == Data::LootBoxRarity::SilverShop;
    });
    if (_itemInfo) LabelBuy->SetTextAndParameters("UIShop_Buy", {Checkout::Price{_itemInfo->RuvizazCost}.Text()});
}

void UIBuyChestItem::OnFrame() {
    // The order matters: without a chest IsDue is not asked, so the first check comes in the first
    // frame that has one, not up to a second later.
    if (!_itemInfo || !_lastRuvizazCheck.IsDue()) return;
    const bool canPay = Currencies::Ruvizaz() >= _itemInfo->RuvizazCost;
    Container->SetSprite(canPay ? BuyableSprite : NotBuyableSprite);
    // Restarted only after it has run out, as a fresh Play each second could cut it short.
    if (canPay && !LootboxPulseAnimation->IsPlaying()) LootboxPulseAnimation->Play();
}

void UIBuyChestItem::OnOpenLootBox() {
    if (_itemInfo) UIPopupContainer::Instance()->PopupLootBoxBuy->Show(_itemInfo);
}
