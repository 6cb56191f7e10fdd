/*
 * Declares the popup that sells a shop chest for Ruvizaz, Rez or both. The item passed to Show
 * stays in _itemInfo, from which the title, the picture, the price and the request are drawn.
 */
#pragma once
#include "backend/records/Shop.h"
#include "presentation/windows/PopupBase.h"
#include "screens/store/shop/Checkout.h"

class TranslatedText;
class UILootBoxRewardSpawner;
struct Failure;

// Sells one of the shop's chests. Once that is delivered, the shop's manager has it opened.
class PopupLootBoxBuy : public PopupBase {
public:
    Ref<RichTextLabel> TitleText;
    Ref<Image> ChestImage;
    Ref<Button> BuyButton;
    Ref<TranslatedText> LabelBuy;
    Ref<UILootBoxRewardSpawner> RewardSpawner;

    void Show(const Data::Shared<Data::Shop::ShopItemInfo>& shopItemInfo);
    void Show() override;
    void OnBuy();
    void Submit() override { OnBuy(); }
    std::string GetCostString() const { return Price().Text(); }

private:
    void RefreshUI();
    // Needs _itemInfo to be set, and so does GetCostString, which calls it.
    Checkout::Price Price() const { return {_itemInfo->RuvizazCost, _itemInfo->RezCost}; }
    void Buy();
    void OnBuySuccess();
    void OnBuyFail(const Failure& failure);

    Data::Shared<Data::Shop::ShopItemInfo> _itemInfo;
};
