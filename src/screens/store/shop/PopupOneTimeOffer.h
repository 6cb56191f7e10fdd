#pragma once
#include "backend/records/Shop.h"
#include "presentation/windows/PopupBase.h"

class UIShopItem;

// The offer that comes with a level-up.
class PopupOneTimeOffer : public PopupBase {
public:
    Ref<UIShopItem> Item;

    using PopupBase::Show;
    void Show(Data::Shared<Data::Shop::ShopItemInfo> shopItemInfo);

protected:
    void OnShow() override;
    void OnHide() override;
};
