#pragma once
#include <functional>

#include "backend/records/Skins.h"
#include "presentation/windows/PopupBase.h"

class Equipment;
class TranslatedText;
class UIEquipmentInfo;
class UIRewardedItemRandomBigSkinTorvek;
class UIRewardedItemsSpawner;
class UIShopItem;

// Shows an item in detail and asks how many copies to buy. Without the question it explains a tile of an offer.
class PopupShopBuyInfo : public PopupBase {
public:
    Ref<Rectangle> Container, InfoContainer, BuyContainer;
    Ref<SceneObject> ItemInfoContainer;
    Ref<UIEquipmentInfo> EquipmentInfoTemplate;
    Ref<SceneObject> SkinContainer;
    Ref<UIRewardedItemsSpawner> ItemsSpawner;
    Ref<RichTextLabel> TitleLabel, NumberLabel, LeftLabel;
    Ref<TranslatedText> SkinText, BuyLabel;
    Ref<Button> BuyButton, DecrementArrow, IncrementArrow;
    float Padding = 16;

    void ShowEquipment(UIShopItem& shopItem, std::function<void(int amount)> buyAction);
    void ShowEquipmentInfo(std::shared_ptr<Equipment> equipment);
    void ShowSkinInfo(Data::SkinRarity rarity);

    void IncrementBuyCount();
    void DecrementBuyCount();
    void Buy();
    void Submit() override {
        if (BuyButton->Interactable) Buy();
    }

    void OnFrame() override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void ForgetSubject();
    void PreparePurchase();
    void DisplayEquipment();
    void DisplaySkin();
    void DisplayCardCopy();
    void FitToContents();
    void UpdateCount();
    void UpdateUpgradeHint();
    bool WouldAllowUpgrade() const;

    // ---- what it is about ----
    std::function<void(int)> _buyAction;
    Ref<UIShopItem> _shopItem;
    bool _hasShopItem = false;              // stays set when the card is taken off the shelf
    std::shared_ptr<Equipment> _equipment;  // or none
    std::optional<Data::SkinRarity> _skinRarity;
    int _oldAmount = -1, _amount = 1, _maxBuyable = 1;

    // ---- made when first needed ----
    Ref<UIEquipmentInfo> _equipmentInfo;
    Ref<UIRewardedItemRandomBigSkinTorvek> _skinItem;
    Ref<UIShopItem> _newShopItemVisual;
    Ref<Rectangle> _itemRectTranform;
};
