/*
 * Shows a single shop item in a popup and closes it as soon as purchased goods are consumed. It
 * listens for that only between OnShow and OnHide.
 */
#include "screens/store/shop/PopupOneTimeOffer.h"

#include "metagame/shop/ShopManager.h"
#include "screens/store/shop/UIShopItem.h"
#include "screens/store/shop/goods/OfferShopItemVisual.h"

COMPONENT(PopupOneTimeOffer, PopupBase, Item)

void PopupOneTimeOffer::Show(Data::Shared<Data::Shop::ShopItemInfo> shopItemInfo) {
    Show();
    Item->Init(std::make_shared<OneTimeOfferShopItemVisual>(std::move(shopItemInfo)));
}

void PopupOneTimeOffer::OnShow() {
    PopupBase::OnShow();
    ShopManager::Instance()->OnConsumePurchasedGoods.Add(this, [this] { Hide(); });
}

void PopupOneTimeOffer::OnHide() {
    PopupBase::OnHide();
    // Undoes the Add in OnShow, so repeated showings do not pile up handlers.
    ShopManager::Instance()->OnConsumePurchasedGoods.RemoveAll(this);
}
