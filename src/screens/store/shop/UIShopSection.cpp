/*
 * Fills one row of the shop with the cards of its section, and each frame fades the row and fits
 * its width to its content. GoodsOnSale lists the records behind the row; Refresh compares them
 * with those kept from the last build and makes the cards anew only if they differ. CreateItems
 * picks the maker for the section, and CreateItem clones the template and gives the clone its
 * strategy. Init has to come first, as it sets the section.
 */
#include "screens/store/shop/UIShopSection.h"

#include "metagame/Meta.h"
#include "metagame/shop/ShopManager.h"
#include "metagame/shop/SkinsManager.h"
#include "presentation/widgets/CarouselScrollViewItem.h"
#include "screens/UIController.h"
#include "screens/store/shop/UIShop.h"
#include "screens/store/shop/UIShopItem.h"
#include "screens/store/shop/goods/CatalogueShopItemVisuals.h"
#include "screens/store/shop/goods/DailyRewardsShopItemVisual.h"
#include "screens/store/shop/goods/EquipmentShopItemVisual.h"
#include "screens/store/shop/goods/OfferShopItemVisual.h"
#include "screens/store/shop/goods/SkinShopItemVisual.h"

COMPONENT(UIShopSection, Component, ShopItemTemplate, Rect, ContentRect, FadeGroup, CarouselScrollViewItem,
          UnfocusedAlpha, FadeSpeed)

namespace {
constexpr float SectionMargins = 16;
// Before the first section, so that it rests in the middle.
constexpr float PaddingForGiftAlone = 250, PaddingWithOffer = 42;
}  // namespace

void UIShopSection::OnFrame() {
    const float wanted = CarouselScrollViewItem->IsFocused() ? 1 : UnfocusedAlpha;
    // The share is capped at 1, so a long frame lands on the target instead of passing it. With
    // FadeSpeed 8, a frame of 0.02 s covers 0.16 of the gap: from 0.5 towards 1 gives 0.58.
    const float alpha = std::lerp(FadeGroup->Alpha, wanted, std::min(Time::Delta() * FadeSpeed, 1.f));
    FadeGroup->Alpha = std::abs(alpha - wanted) < 0.002f ? wanted : alpha;  // arrives, so that the canvas can rest

    Rect->SetSize({ContentRect->Width() + SectionMargins, Rect->Height()});
    // The padding belongs to the whole strip, so one section alone may set it.
    if (_section != ShopSection::Special) return;
    Padding& strip = UIController::Instance()->ShopMenu->HorizontalLayout->Paddings;
    // Fewer than two cards means that the gift has no offer beside it.
    strip.Left = _shopItems.size() < 2 ? PaddingForGiftAlone : PaddingWithOffer;
}

// ---- what each section sells ----

void UIShopSection::Init(ShopSection section) {
    _section = section;
    ShopItemTemplate->Node().SetActive(false);
    // Kept from the start, so that a first Refresh with the same goods leaves the cards alone.
    _goods = GoodsOnSale();
    CreateItems();
}

void UIShopSection::Refresh() {
    Goods goods = GoodsOnSale();
    // Compares pointers, not contents: a record replaced by an equal one counts as new goods,
    // while one changed in place goes unnoticed.
    if (goods == _goods) return;
    _goods = std::move(goods);
    while (!_shopItems.empty()) RemoveItem(_shopItems.back());
    CreateItems();
}

UIShopSection::Goods UIShopSection::GoodsOnSale() const {
    const ShopManager& shop = *ShopManager::Instance();
    const auto listed = [](const std::vector<ShopManager::Item>& items) { return Goods(items.begin(), items.end()); };
    switch (_section) {
        case ShopSection::Special: {
            const ShopManager::Item offer = shop.GetCurrentActiveSpecialOffer();
            if (!offer) return {};
            // The player's data may be null here. Listing it all the same makes the row rebuild
            // when that data appears.
            return {offer, shop.UserData()->SpecialOffers.ValueOr(offer->Name, nullptr)};
        }
        case ShopSection::Variable: {
            // Empty stock is listed too, though CreateVariableItems makes no card for it, so a
            // slot that fills or empties changes the list.
            Goods goods = {SkinsManager::Instance()->GetSkinConfigFromID(shop.CurrentSkinID())};
            for (const auto& [index, stock] : shop.UserData()->ShopEquipment) goods.push_back(stock);
            return goods;
        }
        // Includes the silver chest, which gets no card in this row.
        case ShopSection::Chests: return listed(shop.ChestItems());
        case ShopSection::Rez: return listed(shop.RezPacks());
        case ShopSection::Ruvizaz: return listed(shop.RuvizazBundles());
    }
    return {};
}

void UIShopSection::CreateItems() {
    switch (_section) {
        case ShopSection::Special: return CreateSpecialItems();
        case ShopSection::Variable: return CreateVariableItems();
        case ShopSection::Chests: return CreateChestItems();
        case ShopSection::Rez: return CreateRezItems();
        case ShopSection::Ruvizaz: return CreateRuvizazItems();
    }
}

void UIShopSection::CreateSpecialItems() {
    CreateItem(std::make_shared<DailyRewardsShopItemVisual>());
    const ShopManager& shop = *ShopManager::Instance();
    const ShopManager::Item offer = shop.GetCurrentActiveSpecialOffer();
    // An offer without a look on the template gets no card, and the gift then stands alone.
    if (!offer || !ShopItemTemplate->GetBundleVisual(offer->Name)) return;
    if (auto data = shop.UserData()->SpecialOffers.ValueOr(offer->Name, nullptr))
        CreateItem(std::make_shared<SpecialOfferShopItemVisual>(offer, data, this));
}

void UIShopSection::CreateVariableItems() {
    const ShopManager& shop = *ShopManager::Instance();
    for (const auto& [index, stock] : shop.UserData()->ShopEquipment)
        if (stock) CreateItem(std::make_shared<EquipmentShopItemVisual>(index, stock));
    // Sorted before the skin is added, so the skin stays last whatever its value.
    SortByValue();
    CreateItem(std::make_shared<SkinShopItemVisual>(shop.CurrentSkinID()));
}

void UIShopSection::CreateChestItems() {
    // The silver one is sold on the level screen.
    for (const ShopManager::Item& chest : ShopManager::Instance()->ChestItems())
        if (chest->ChestRarity != Data::LootBoxRarity::SilverShop)
            CreateItem(std::make_shared<ChestShopItemVisual>(chest));
    SortByValue();
}

void UIShopSection::CreateRezItems() {
    if (Meta::Config().OfferWall.IsActive) CreateItem(std::make_shared<OfferWallShopItemVisual>());
    for (const ShopManager::Item& pack : ShopManager::Instance()->RezPacks())
        CreateItem(std::make_shared<RezShopItemVisual>(pack));
    SortByValue();
}

void UIShopSection::CreateRuvizazItems() {
    for (const ShopManager::Item& bundle : ShopManager::Instance()->RuvizazBundles())
        CreateItem(std::make_shared<RuvizazShopItemVisual>(bundle));
    SortByValue();
}

// ---- the cards ----

void UIShopSection::CreateItem(std::shared_ptr<ShopItemVisual> strategy) {
    UIShopItem* card = Clone(ShopItemTemplate, ShopItemTemplate->Node().Parent());
    card->Node().SetName("Card");
    // The clone is switched off like the template, which Init has deactivated.
    card->Node().SetActive(true);
    card->Init(std::move(strategy));
    _shopItems.push_back(card);
}

void UIShopSection::SortByValue() {
    // Lowest value first. The sort is stable, so cards of equal value keep the order in which they
    // were made.
    std::ranges::stable_sort(_shopItems, [](const UIShopItem* a, const UIShopItem* b) { return a->CompareTo(*b) < 0; });
    // Sorting the list moves nothing on screen; the nodes have to be put in the same order.
    for (size_t i = 0; i < _shopItems.size(); ++i) _shopItems[i]->Node().SetSiblingIndex(int(i));
}

// Leaves _goods as it is, so Refresh does not bring the card back while the same goods are on
// sale. Erasing the card from the list is also what ends the loop in Refresh.
void UIShopSection::RemoveItem(UIShopItem* shopItem) {
    std::erase_if(_shopItems, [shopItem](const UIShopItem* card) { return card == shopItem; });
    Destroy(&shopItem->Node());
}

// Keeps cards and strategies, and so suits changes that leave the records the same, which Refresh
// would pass over.
void UIShopSection::UpdateItemsLayout() {
    for (const UIShopItem* card : _shopItems) card->ShopItem->RefreshLayout();
}
