#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "screens/store/shop/ShopSection.h"

class CarouselScrollViewItem;
class ShopItemVisual;
class UIShopItem;

// One row of cards in the shop.
class UIShopSection : public Component {
public:
    Ref<UIShopItem> ShopItemTemplate;
    Ref<Rectangle> Rect;
    Ref<Rectangle> ContentRect;
    Ref<CanvasGroup> FadeGroup;
    Ref<::CarouselScrollViewItem> CarouselScrollViewItem;
    float UnfocusedAlpha = 0.5f;
    float FadeSpeed = 8;  // share of the way left, per second

    ShopSection Section() const { return _section; }
    const std::vector<Ref<UIShopItem>>& ShopItems() const { return _shopItems; }

    void Init(ShopSection section);
    void Refresh();  // makes all its cards anew, if it has other goods
    void CreateItem(std::shared_ptr<ShopItemVisual> strategy);
    void SortByValue();
    void RemoveItem(UIShopItem* shopItem);
    void UpdateItemsLayout();

    void OnFrame() override;

private:
    using Goods = std::vector<std::shared_ptr<const void>>;  // the records that its cards are made of
    Goods GoodsOnSale() const;
    void CreateItems();
    void CreateSpecialItems();
    void CreateVariableItems();
    void CreateChestItems();
    void CreateRezItems();
    void CreateRuvizazItems();

    ShopSection _section = ShopSection::Special;
    std::vector<Ref<UIShopItem>> _shopItems;
    Goods _goods;
};
