#pragma once
#include <memory>

#include "backend/records/Shop.h"
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "foundation/Failure.h"
#include "screens/store/shop/Checkout.h"

class UIShopItem;

// Fills a card of the shop and does what its buttons say; this base sells an item of the catalogue.
// A question or a request keeps it alive, and its card may be gone by the time the answer comes.
class ShopItemVisual : public std::enable_shared_from_this<ShopItemVisual> {
public:
    using Item = Data::Shared<Data::Shop::ShopItemInfo>;

    explicit ShopItemVisual(Item shopItemInfo = nullptr) : ShopItemInfo(std::move(shopItemInfo)) {}
    virtual ~ShopItemVisual() = default;

    Ref<::UIShopItem> UIShopItem;
    Item ShopItemInfo;  // or none
    bool UseRuvizaz = false, UseRez = false;

    virtual int Value() const { return -1; }  // its section is sorted by this
    virtual int MaxBuyable() const;
    virtual Checkout::Price PriceOf(int count) const;
    virtual void ShowGoods(UIRewardedItemsSpawner& tiles, int count) const;  // all that he gets
    std::string GetPriceString(int count) const { return PriceOf(count).Text(); }

    virtual void RefreshLayout();
    virtual void OnBuy();
    virtual void OnBuyFail(const Failure& failure);
    virtual void OnInfo() {}
    virtual void OnCardEnabled() {}
    virtual void OnUpdate() {}

    // Whether he wants so many, for their price.
    void Confirm(int count, DialogAction onConfirm, DialogAction onCancel = nullptr);

protected:
    virtual void Purchase();  // once the player has said yes
    static void OnBuySuccess();
    static void ShowWait();
    static void HideWait();
    std::function<void(const Failure&)> BuyFailHandler();

    template <class Visual>
    static std::shared_ptr<Visual> Keep(Visual* visual) {
        return std::static_pointer_cast<Visual>(visual->shared_from_this());
    }
};
