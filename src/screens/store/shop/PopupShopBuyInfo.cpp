/*
 * Runs the detail popup for equipment, a random skin or a plain card, with or without buying. Each
 * opener first clears the old subject, stores its own and calls Show; OnShow then reads those
 * fields to choose the display, size the popup and prepare the count. While it is visible, OnFrame
 * keeps the count and the upgrade hint in line with _amount. Buy hands over to the item's own
 * confirmation, and a refusal puts this popup back on the display stack with its subject intact.
 */
#include "screens/store/shop/PopupShopBuyInfo.h"

#include "metagame/equipment/EquipmentManager.h"
#include "metagame/shop/SkinsManager.h"
#include "presentation/localization/FontSprites.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/localization/TranslationSystem.h"
#include "presentation/windows/PopupStack.h"
#include "screens/store/equipment/UIEquipmentInfo.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "screens/store/shop/UIShopItem.h"
#include "screens/store/shop/goods/EquipmentShopItemVisual.h"

COMPONENT(PopupShopBuyInfo, PopupBase, Container, InfoContainer, BuyContainer, ItemInfoContainer, EquipmentInfoTemplate,
          SkinContainer, ItemsSpawner, TitleLabel, NumberLabel, LeftLabel, SkinText, BuyLabel, BuyButton,
          DecrementArrow, IncrementArrow, Padding, IncrementBuyCount, DecrementBuyCount, Buy)

// ---- three ways to open ----

void PopupShopBuyInfo::ShowEquipment(UIShopItem& shopItem, std::function<void(int)> buyAction) {
    ForgetSubject();
    _shopItem = &shopItem;
    _buyAction = std::move(buyAction);
    // Goods that are not equipment leave _equipment null, and OnShow then falls back to a copy of
    // the card.
    if (auto* offer = dynamic_cast<EquipmentShopItemVisual*>(shopItem.ShopItem.get()))
        _equipment = offer->EquipmentData();
    Show();
}

void PopupShopBuyInfo::ShowEquipmentInfo(std::shared_ptr<Equipment> equipment) {
    ForgetSubject();
    _equipment = std::move(equipment);
    Show();
}

void PopupShopBuyInfo::ShowSkinInfo(Data::SkinRarity rarity) {
    ForgetSubject();
    _skinRarity = rarity;
    Show();
}

// Not at each showing: after a "no" to the last question the popup comes back with its count.
void PopupShopBuyInfo::ForgetSubject() {
    _buyAction = nullptr;
    _shopItem = nullptr;
    _equipment = nullptr;
    _skinRarity.reset();
    // The upgrade hint uses the amount even where nothing is sold, so it starts at one copy there
    // too.
    _amount = 1;
}

void PopupShopBuyInfo::OnShow() {
    PopupBase::OnShow();
    _hasShopItem = bool(_shopItem);
    // Comes before the display is built because DisplayEquipment uses _amount, which is clamped
    // here.
    if (_hasShopItem) PreparePurchase();
    if (_equipment)
        DisplayEquipment();
    else if (_skinRarity)
        DisplaySkin();
    else
        DisplayCardCopy();

    const bool hasDetails = _equipment || _skinRarity;
    // The three displays are kept for reuse once made, so those of earlier showings must be
    // switched off; any of them may not exist yet.
    if (_equipmentInfo) _equipmentInfo->Node().SetActive(_equipment != nullptr);
    if (_skinItem) _skinItem->Node().SetActive(_skinRarity.has_value());
    if (_newShopItemVisual) _newShopItemVisual->Node().SetActive(!hasDetails);
    ItemInfoContainer->SetActive(hasDetails);
    SkinContainer->SetActive(_skinRarity.has_value());
    BuyContainer->Node().SetActive(_hasShopItem);
    // Relies on _itemRectTranform, which the display method chosen above has set.
    FitToContents();
    UpdateCount();
}

void PopupShopBuyInfo::OnHide() {
    PopupBase::OnHide();
    ShowRezCurrency = ShowRuvizazCurrency = false;
}

void PopupShopBuyInfo::OnFrame() {
    if (!IsVisible()) return;
    if (_hasShopItem && !_shopItem) return Checkout::ShowOfferGone();
    UpdateCount();
    UpdateUpgradeHint();
}

// ---- what is shown ----

void PopupShopBuyInfo::DisplayEquipment() {
    if (!_equipmentInfo) _equipmentInfo = Clone(EquipmentInfoTemplate, ItemInfoContainer);
    _equipmentInfo->AlwaysDisplayUpgrade = WouldAllowUpgrade();
    _equipmentInfo->SetEquipmentData(_equipment);
    _itemRectTranform = ItemInfoContainer->Rectangle();
}

void PopupShopBuyInfo::DisplaySkin() {
    if (!_skinItem) _skinItem = ItemsSpawner->AddRandomTorvekSkin(int(*_skinRarity));
    // Needed for the tile that is reused, which may still show the rarity of an earlier showing.
    _skinItem->Init(int(*_skinRarity));
    std::string kind = SkinsManager::GetRarityString(*_skinRarity) + " " + FontSprites::Torvek;
    if (_skinRarity == Data::SkinRarity::ShopExclusive) kind += " " + FontSprites::Lunsa;
    SkinText->SetTextAndParameters("Shop_OneRandomSkin", {kind});
    _itemRectTranform = ItemInfoContainer->Rectangle();
}

void PopupShopBuyInfo::DisplayCardCopy() {
    if (!_shopItem) return;
    if (!_newShopItemVisual) _newShopItemVisual = Clone(_shopItem, &InfoContainer->Node());
    // The copy is kept between showings and only set up again when the card carries different
    // goods.
    if (_newShopItemVisual->ShopItem != _shopItem->ShopItem) {
        _newShopItemVisual->Init(_shopItem->ShopItem);
        // Buying goes through the popup's own button, so the one on the copy is hidden.
        _newShopItemVisual->ButtonBuy->Node().SetActive(false);
    }
    _itemRectTranform = _newShopItemVisual->Rect;
}

void PopupShopBuyInfo::FitToContents() {
    if (_itemRectTranform) InfoContainer->SetSize(_itemRectTranform->Size());
    // The margin is the strip kept free for the buying controls. With a BuyContainer 200 wide at x
    // -16 it is 216; an item 300 wide and a Padding of 16 then make the popup 216 + 300 + 16 = 532
    // wide. Without buying it is 16 + 300 + 16 = 332.
    const float margin = _hasShopItem ? BuyContainer->Width() - BuyContainer->AnchoredPosition().x : Padding;
    InfoContainer->SetAnchoredPosition({-margin, InfoContainer->AnchoredPosition().y});
    Container->SetSize({margin + InfoContainer->Width() + Padding, InfoContainer->Height() + 2 * Padding});
}

void PopupShopBuyInfo::UpdateUpgradeHint() {
    // Runs every visible frame, so the content is rebuilt only when the answer flips, as when the
    // count passes the threshold.
    if (!_equipment || _equipmentInfo->AlwaysDisplayUpgrade == WouldAllowUpgrade()) return;
    _equipmentInfo->AlwaysDisplayUpgrade = WouldAllowUpgrade();
    _equipmentInfo->UpdateContent();
}

// Counts the copies about to be bought as if owned: with 4 in hand and a cost of 6, the hint
// appears at an amount of 2. Needs _equipment to be set.
bool PopupShopBuyInfo::WouldAllowUpgrade() const {
    return _equipment->Quantity() + _amount >= EquipmentManager::Instance()->EquipmentUpgradeDuplicateCost(*_equipment);
}

// ---- buying ----

void PopupShopBuyInfo::PreparePurchase() {
    const ShopItemVisual& goods = *_shopItem->ShopItem;
    const std::string name = _shopItem->LabelTitle->GetTranslation();
    TitleLabel->SetText(TranslationSystem::Instance().FormatString("UIShop_Purchase", {name}));
    ShowRuvizazCurrency = goods.UseRuvizaz;
    ShowRezCurrency = goods.UseRez;
    _maxBuyable = goods.MaxBuyable();
    // An amount kept from before may exceed what can be bought now: 5 becomes 3 when the maximum
    // is 3. The inner max keeps the upper bound from falling below 1, which std::clamp does not
    // allow, so with a maximum of 0 the amount is 1.
    _amount = std::clamp(_amount, 1, std::max(_maxBuyable, 1));
    // No real amount is -1, so the next UpdateCount is sure to rewrite labels and buttons even if
    // the amount is unchanged.
    _oldAmount = -1;
    // A grey button alone would not say what is wrong.
    const bool canPay = _maxBuyable > 0;
    LeftLabel->SetText(canPay ? _shopItem->LabelTopLeft->Text()
                              : TranslationSystem::Instance().GetString("UIShop_TooDear"));
}

void PopupShopBuyInfo::IncrementBuyCount() {
    if (_amount < _maxBuyable) ++_amount;
}

void PopupShopBuyInfo::DecrementBuyCount() {
    if (_amount > 1) --_amount;
}

void PopupShopBuyInfo::UpdateCount() {
    // Called every visible frame; the comparison saves formatting the price again while the amount
    // stands still.
    if (!_shopItem || _amount == _oldAmount) return;
    _oldAmount = _amount;
    DecrementArrow->Interactable = _amount > 1;
    IncrementArrow->Interactable = _amount < _maxBuyable;
    BuyButton->Interactable = _maxBuyable > 0;
    NumberLabel->SetText(fmt::format("x <size=18>{}</size>", _amount));
    BuyLabel->SetTextAndParameters("UIShop_Buy", {_shopItem->ShopItem->GetPriceString(_amount)});
}

void PopupShopBuyInfo::Buy() {
    if (!_shopItem || !IsVisible()) return;  // the button can still be hit while the popup closes
    auto comeBack = [this] { PopupStack::Instance()->AddPopupToDisplayStack(this); };
    // The amount lives in the popup and survives its closing, so both the purchase and the return
    // after a no find it there.
    _shopItem->ShopItem->Confirm(_amount, [this] { _buyAction(_amount); }, comeBack);
}
