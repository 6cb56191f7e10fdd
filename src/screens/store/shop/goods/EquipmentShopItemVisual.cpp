/*
 * Shows one slot of the equipment shop on a card and sells copies from it. RefreshLayout has to
 * run first, because it creates the preview that SetEquipmentData and UpdateIsDepleted use. A tap
 * leads from OnBuy through the popup to BuyCopies and its request, and OnCopiesBought writes the
 * answer into the shared record. Price, stock label and sold-out state are worked out from that
 * record, so drawing the card again is enough to bring it up to date.
 */
#include "screens/store/shop/goods/EquipmentShopItemVisual.h"

#include "backend/request/ShopRequests.h"
#include "backend/user/Currencies.h"
#include "metagame/Meta.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/shop/ShopManager.h"
#include "presentation/localization/FontSprites.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"
#include "screens/store/equipment/UIInventory.h"
#include "screens/store/rewards/UIRewardedItemEquipment.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "screens/store/shop/PopupShopBuyInfo.h"
#include "screens/store/shop/UIShopItem.h"

namespace {
constexpr Vector2 ItemPreviewPosition{0, -11};

// Zero or less means that the present stock has run out of time; BuyCopies refuses to buy then.
double SecondsToNewItems() { return SecondsUntil(ShopManager::Instance()->NextEquipmentShopUpdateTime()); }
}  // namespace

EquipmentShopItemVisual::EquipmentShopItemVisual(int index,
                                                 Data::Shared<Data::Shop::UserShopEquipmentData> userShopEquipmentData)
    : _index(index), _userShopEquipmentData(std::move(userShopEquipmentData)) {
    UseRuvizaz = true;
}

// Null until RefreshLayout has made the preview.
std::shared_ptr<Equipment> EquipmentShopItemVisual::EquipmentData() const {
    return _equipmentItemPreview ? _equipmentItemPreview->EquipmentData : nullptr;
}

bool EquipmentShopItemVisual::HasItem() const {
    return Equipment::FindDefinition(_userShopEquipmentData->EquipmentID) != nullptr;
}

Data::Equipment::RarityType EquipmentShopItemVisual::Rarity() const {
    const Equipment::Definition item = Equipment::FindDefinition(_userShopEquipmentData->EquipmentID);
    // An unknown item counts as Common, so the caller needs no check of its own. OnBuy turns such
    // an item away before its rarity could reach a request.
    return item ? item->Rarity : Data::Equipment::RarityType::Common;
}

Data::Equipment::Tier EquipmentShopItemVisual::Tier() const {
    const Equipment::Definition item = Equipment::FindDefinition(_userShopEquipmentData->EquipmentID);
    return item ? item->Tier : Data::Equipment::Tier::Tier1;
}

// ---- prices ----

Checkout::Price EquipmentShopItemVisual::PriceOf(int count) const {
    return {.Ruvizaz = ShopManager::PriceOf(*_userShopEquipmentData, count)};
}

int EquipmentShopItemVisual::MaxBuyable() const {
    // Goes up one copy at a time, because the price of several is not a multiple of the first.
    // With 3 left, totals of 10, 25 and 45 and a balance of 30, it stops at 2. The result is 0
    // when the stock is empty or even one copy is too dear.
    int count = 0;
    while (count < _userShopEquipmentData->LeftInShop && PriceOf(count + 1).Ruvizaz <= Currencies::Ruvizaz()) ++count;
    return count;
}

void EquipmentShopItemVisual::ShowGoods(UIRewardedItemsSpawner& tiles, int count) const {
    tiles.AddEquipment(_userShopEquipmentData->EquipmentID, count, UIEquipmentItem::SlotType::ShopPack);
}

// ---- the card ----

void EquipmentShopItemVisual::RefreshLayout() {
    ::UIShopItem& card = *UIShopItem;
    // Made once and kept: the layout is refreshed again after a purchase, and another clone would
    // lie on top of the first.
    if (!_equipmentItemPreview) {
        _equipmentItemPreview = Clone(UIController::Instance()->InventoryMenu->EquipmentTemplate, &card.Node());
        _equipmentItemPreview->Node().SetLocalPosition(ItemPreviewPosition);
    }
    // Comes before EquipmentData, which reads the item back out of the preview.
    SetEquipmentData();
    if (const auto item = EquipmentData()) ShowNameAndRarity(*item);
    const bool isTorvek = EquipmentManager::IsTorvekEquipment(_userShopEquipmentData->EquipmentID);
    card.TorvekBackground->SetActive(isTorvek);
    card.LunsaBackground->SetActive(!isTorvek);
    card.BackgroundGlow->SetActive(false);
    card.LabelTopLeft->SetText("");
    UpdateCost();
    UpdateIsDepleted();
}

void EquipmentShopItemVisual::SetEquipmentData() {
    const auto item = UIRewardedItemEquipment::PreviewOf(_userShopEquipmentData->EquipmentID);
    _equipmentItemPreview->SetEquipmentData(item, UIEquipmentItem::SlotType::Shop);
}

void EquipmentShopItemVisual::ShowNameAndRarity(const Equipment& item) {
    ::UIShopItem& card = *UIShopItem;
    const std::string& owner =
        EquipmentManager::IsTorvekEquipment(item.Id()) ? FontSprites::Torvek : FontSprites::Lunsa;
    card.LabelTitle->Text = item.NameID();
    card.LabelRarity->SetText(owner + " " + Meta::Translate("UIEquipment_" + NameOf(item.Rarity())));
    card.LabelRarity->SetColor(EquipmentManager::Instance()->GetRarityColor(item.Rarity()));
}

void EquipmentShopItemVisual::UpdateCost() { UIShopItem->ShowPrice(GetPriceString(1)); }

void EquipmentShopItemVisual::OnUpdate() {
    // Keeps the countdown running, and notices when the stock or the item is gone.
    if (_lastTimerUpdate.IsDue()) UpdateIsDepleted();
}

void EquipmentShopItemVisual::UpdateIsDepleted() {
    ::UIShopItem& card = *UIShopItem;
    const int64_t left = _userShopEquipmentData->LeftInShop;
    card.LabelTopRight->SetText(TranslationSystem::Instance().FormatString("UIShop_EquipmentLeft", {left}));
    // A wait of 0 stands for an item on sale. With 2 left of a known item it is 0; with none left,
    // or an unknown item, it is the time to the next stock. The panel's answer then decides
    // whether the button and the preview are hidden.
    const double wait = left > 0 && HasItem() ? 0 : SecondsToNewItems();
    const char* title = HasItem() ? "UIShop_SoldOut" : "UIShop_MustUpdate";
    const bool isDepleted = card.SetDepletedPanel(title, "UIShop_NewItemIn", wait);
    card.ButtonBuy->Node().SetActive(!isDepleted);
    _equipmentItemPreview->Node().SetActive(!isDepleted);
}

// ---- buying ----

void EquipmentShopItemVisual::OnBuy() {
    if (!HasItem() || _userShopEquipmentData->LeftInShop < 1) return Checkout::ShowOfferGone();
    // The callback holds the visual, so it outlives its card while the popup is open.
    UIPopupContainer::Instance()->PopupShopBuyInfo->ShowEquipment(
        *UIShopItem, [self = Keep(this)](int amount) { self->BuyCopies(amount); });
}

void EquipmentShopItemVisual::BuyCopies(int amount) {
    // The request names only the slot: after a change of stock it would buy something else.
    if (!UIShopItem || SecondsToNewItems() <= 0) return Checkout::ShowOfferGone();
    ShowWait();
    auto take = [self = Keep(this)](const ShopManager::BuyEquipmentResponse& reply) { self->OnCopiesBought(reply); };
    ShopManager::Instance()->BuyEquipment(_index, amount, Rarity(), take, BuyFailHandler());
}

void EquipmentShopItemVisual::OnCopiesBought(const ShopManager::BuyEquipmentResponse& response) {
    // The reply carries new totals, which replace the old ones. This happens before the refresh,
    // since the next price and the stock label are read from the record.
    _userShopEquipmentData->TimesBought = response.TimesBought;
    _userShopEquipmentData->LeftInShop = response.InStock;
    // Without a card there is nothing to draw, but the record is still updated and the wait still
    // ends.
    if (UIShopItem) RefreshLayout();
    OnBuySuccess();
}
