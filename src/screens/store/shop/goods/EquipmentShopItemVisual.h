#pragma once
#include "backend/records/Equipment.h"
#include "screens/store/shop/EverySecond.h"
#include "screens/store/shop/goods/ShopItemVisual.h"

class Equipment;
class UIEquipmentItem;
namespace Backend::Request::Shop {
struct BuyEquipmentResponse;
}

// Copies of one item, each dearer than the last, until the stock or the time runs out.
class EquipmentShopItemVisual : public ShopItemVisual {
public:
    EquipmentShopItemVisual(int index, Data::Shared<Data::Shop::UserShopEquipmentData> userShopEquipmentData);

    std::shared_ptr<Equipment> EquipmentData() const;
    bool HasItem() const;  // one that the game knows
    Data::Equipment::RarityType Rarity() const;
    Data::Equipment::Tier Tier() const;
    int64_t Cost() const { return PriceOf(1).Ruvizaz; }  // of the next copy

    int Value() const override { return _index; }
    int MaxBuyable() const override;
    Checkout::Price PriceOf(int count) const override;
    void ShowGoods(UIRewardedItemsSpawner& tiles, int count) const override;
    void RefreshLayout() override;
    void OnBuy() override;
    void OnCardEnabled() override { SetEquipmentData(); }
    void OnUpdate() override;

    void SetEquipmentData();
    void UpdateCost();
    void UpdateIsDepleted();

private:
    void ShowNameAndRarity(const Equipment& item);
    void BuyCopies(int amount);
    void OnCopiesBought(const Backend::Request::Shop::BuyEquipmentResponse& response);

    int _index;  // of its slot in the shop
    Data::Shared<Data::Shop::UserShopEquipmentData> _userShopEquipmentData;
    Ref<UIEquipmentItem> _equipmentItemPreview;
    EverySecond _lastTimerUpdate;
};
