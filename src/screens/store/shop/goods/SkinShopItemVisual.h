#pragma once
#include "backend/records/Skins.h"
#include "screens/store/shop/EverySecond.h"
#include "screens/store/shop/goods/ShopItemVisual.h"

class UISkinItem;

// The skin of the day. One that only the shop has comes as a pair, for ball and rider.
class SkinShopItemVisual : public ShopItemVisual {
public:
    explicit SkinShopItemVisual(int skinID);

    Checkout::Price PriceOf(int count) const override;
    void ShowGoods(UIRewardedItemsSpawner& tiles, int count) const override;
    void RefreshLayout() override;
    void OnCardEnabled() override;
    void OnUpdate() override;

    static Data::Shared<Data::Skins::SkinData> GetOrCreateSkinData(int skinID);  // the player's record, or a blank one
    void SetSkinData();
    void UpdateCost();
    void UpdateIsDepleted();

protected:
    void Purchase() override;

private:
    UISkinItem* CreatePreview(Vector2 localPosition) const;
    bool IsPair() const { return _skin && _skin->Rarity == Data::SkinRarity::ShopExclusive; }
    bool IsForSale() const;
    void ShowRarity();
    void SwapPreviews();

    int _skinID;
    Data::Shared<Data::SkinConfigData> _skin;  // none: the game does not know it
    Ref<UISkinItem> _skinItemPopupPreview, _skinLunsaItemPopupPreview;
    EverySecond _lastTimerUpdate;
    double _lastSwitchTimerUpdate = 0;
    bool _isMainSkinFirstSibling = true;  // behind, and next to come to the front
};
