/*
 * Declares the strategies for cards made from catalogue records and for the offer wall. Value is
 * what a section sorts its cards by; for Ruvizaz and Rez it is also the amount shown.
 */
#pragma once
#include "screens/store/shop/goods/ShopItemVisual.h"

// The cards that are always on the shelf.

class RuvizazShopItemVisual : public ShopItemVisual {
public:
    using ShopItemVisual::ShopItemVisual;

    int Value() const override { return ShopItemInfo->RuvizazAwarded; }
    void RefreshLayout() override;
};

class RezShopItemVisual : public ShopItemVisual {
public:
    using ShopItemVisual::ShopItemVisual;

    int Value() const override { return ShopItemInfo->RezAwarded; }
    void RefreshLayout() override;
    void ShowGoods(UIRewardedItemsSpawner& tiles, int count) const override;
    void UpdateRebate();

private:
    bool IsFirstPurchase() const;
    void ShowAmount(bool isFirstPurchase);
};

class ChestShopItemVisual : public ShopItemVisual {
public:
    using ShopItemVisual::ShopItemVisual;

    // A place in the row, not an amount.
    int Value() const override { return ShopItemInfo->Order; }
    void RefreshLayout() override;
    void OnBuy() override;
    // Reached only through a card that already has its strategy, so a fresh clone is laid out by
    // Init instead.
    void OnCardEnabled() override { RefreshLayout(); }
};

// Leads to the tasks that pay in Rez.
class OfferWallShopItemVisual : public ShopItemVisual {
public:
    void RefreshLayout() override;
    void OnBuy() override;
};
