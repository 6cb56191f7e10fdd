#pragma once
#include "screens/store/shop/EverySecond.h"
#include "screens/store/shop/goods/ShopItemVisual.h"

class UIShopSection;
struct BundleVisual;

// Several goods for one price, on a wide card.
class OfferShopItemVisual : public ShopItemVisual {
public:
    using ShopItemVisual::ShopItemVisual;

    void RefreshLayout() override;
    void ShowGoods(UIRewardedItemsSpawner& tiles, int count) const override;
    void OnCardEnabled() override { RefreshLabel(); }
    void RefreshLabel();
    void RefreshRewards();

protected:
    virtual void SetLabelText(const BundleVisual& bundleVisual) = 0;
    void Purchase() override;

private:
    void AddEquipmentTile(const Data::Shop::ShopEquipmentPack& pack);
    void AddSkinTile(const Data::Shop::ShopSkinPack& pack);
};

// Stands in the shop until its time has run out.
class SpecialOfferShopItemVisual : public OfferShopItemVisual {
public:
    SpecialOfferShopItemVisual(Item shopItemInfo, Data::Shared<Data::Shop::UserShopOffersData> data,
                               UIShopSection* shopSection);

    double TimeRemainingInSeconds() const;
    int GetOfferDescriptionParameter() const;  // the level at which its items become available; or 0
    void UpdateOfferRemainingTime();
    void OnUpdate() override { UpdateOfferRemainingTime(); }

protected:
    void SetLabelText(const BundleVisual& bundleVisual) override;

private:
    Data::Shared<Data::Shop::UserShopOffersData> _data;
    Ref<UIShopSection> _shopSection;
    EverySecond _lastTimerUpdate;
};

// Is shown once, in a popup.
class OneTimeOfferShopItemVisual : public OfferShopItemVisual {
public:
    using OfferShopItemVisual::OfferShopItemVisual;

    void OnBuy() override;
    void OnBuyFail(const Failure& failure) override;

protected:
    void SetLabelText(const BundleVisual& bundleVisual) override;
    void Purchase() override;
};
