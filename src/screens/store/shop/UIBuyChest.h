#pragma once
#include "backend/records/Shop.h"
#include "presentation/animation/AnimatedContent.h"
#include "screens/store/shop/EverySecond.h"

class TranslatedText;

// The corner of the level screen in which the silver chest is sold.
class UIBuyChest : public AnimatedContent {
public:
    void OnFrame() override;
};

// That chest with its price. It beckons while the player can pay.
class UIBuyChestItem : public Component {
public:
    Ref<TranslatedText> LabelBuy;
    Ref<AnimationUnit> LootboxPulseAnimation;
    Ref<Image> Container;
    std::shared_ptr<Sprite> BuyableSprite, NotBuyableSprite;

    void OnOpenLootBox();

    void OnEnabled() override { FindChest(); }
    void OnStart() override;
    void OnFrame() override;

private:
    void FindChest();

    Data::Shared<Data::Shop::ShopItemInfo> _itemInfo;  // none while the catalogue has no such chest
    EverySecond _lastRuvizazCheck;
};
