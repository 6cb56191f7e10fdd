/*
 * Draws bundles of equipment, skins and currency on wide cards, and adds what differs between
 * offers with a time limit and one-time offers. RefreshLayout lets the base fill the card, then
 * turns on the offer panels and fills labels and tiles, with SetLabelText supplied by each kind.
 * Buying follows the base's path from question to request. The timed kind takes its card out of
 * the section when its time is up, while the one-time kind decides when its popup may come back.
 */
#include "screens/store/shop/goods/OfferShopItemVisual.h"

#include "metagame/Meta.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/shop/ShopManager.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIPopupContainer.h"
#include "screens/store/equipment/UIEquipmentItem.h"
#include "screens/store/rewards/UIRewardedItemEquipment.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "screens/store/shop/PopupShopBuyInfo.h"
#include "screens/store/shop/UIShopItem.h"
#include "screens/store/shop/UIShopSection.h"

namespace {

constexpr float OfferTileWidth = 75;
constexpr Vector2 OfferTilesPosition{0, -10}, OfferItemCardPosition{0, -4};

// Changes only the width, so that several tiles fit side by side; the height stays.
void FitIntoOffer(const UIRewardedItem& tile) {
    Rectangle& place = Rectangle::Of(tile.Node());
    place.SetSize({OfferTileWidth, place.Height()});
}

}  // namespace

void OfferShopItemVisual::RefreshLayout() {
    // The base sets the currency flags and the price; the wide layout is then laid over its
    // result.
    ShopItemVisual::RefreshLayout();
    ::UIShopItem& card = *UIShopItem;
    // The card takes the width of the offer's sprite and keeps its own height.
    card.Rect->SetSize({card.SpriteSpecialOfferContainer->Width(), card.Rect->Height()});
    card.ShowNormalPanel(false);
    card.PanelOffer->SetActive(true);
    card.PanelOfferBackground->SetActive(true);
    card.BackgroundGlow->SetActive(false);
    card.BackgroundStar->SetActive(true);
    RefreshLabel();
    RefreshRewards();
}

void OfferShopItemVisual::RefreshLabel() {
    ::UIShopItem& card = *UIShopItem;
    const BundleVisual* look = card.GetBundleVisual(ShopItemInfo->Name);
    // Without a visual there is no multiplier or text to show, so the labels stay as they are.
    if (!look) return;
    card.LabelTitle->Node().SetActive(false);
    card.LabelDescription->Node().SetActive(false);
    // The multiplier is drawn at 175% of the size of the words around it.
    const std::string factor = fmt::format("<size=175%>{}</size>", look->ValueMultiplier);
    card.LabelTopRightOffer->SetText(TranslationSystem::Instance().FormatString("ShopSpecialOffer_Value", {factor}));
    SetLabelText(*look);
}

void OfferShopItemVisual::RefreshRewards() {
    if (!UIShopItem->GetBundleVisual(ShopItemInfo->Name)) return;
    UIRewardedItemsSpawner& tiles = *UIShopItem->RewardedItemsSpawner;
    // The layout can be refreshed more than once; without this the tiles would pile up.
    tiles.Clear();
    tiles.Node().SetLocalPosition(OfferTilesPosition);
    tiles.Node().SetLocalScale(UIShopItem->OfferRewardsScale);
    tiles.DisplayItemContainers = true;
    for (const Data::Shop::ShopEquipmentPack& pack : ShopItemInfo->EquipmentAwarded) AddEquipmentTile(pack);
    for (const Data::Shop::ShopSkinPack& pack : ShopItemInfo->SkinsAwarded) AddSkinTile(pack);
    tiles.SetRuvizaz(ShopItemInfo->RuvizazAwarded, false);
    tiles.SetRez(ShopItemInfo->RezAwarded, false);
}

void OfferShopItemVisual::ShowGoods(UIRewardedItemsSpawner& tiles, int count) const {
    // Shows the contents of one bundle, which is the amount OnBuy asks about. Unlike on the card,
    // the tiles keep their width and get no tap handlers here.
    for (const Data::Shop::ShopEquipmentPack& pack : ShopItemInfo->EquipmentAwarded)
        tiles.AddEquipment(pack.Id, pack.Quantity, UIEquipmentItem::SlotType::ShopPack);
    for (const Data::Shop::ShopSkinPack& pack : ShopItemInfo->SkinsAwarded) tiles.AddRandomTorvekSkin(pack.Rarity);
    ShopItemVisual::ShowGoods(tiles, count);
}

void OfferShopItemVisual::AddEquipmentTile(const Data::Shop::ShopEquipmentPack& pack) {
    const UIRewardedItemEquipment* tile =
        UIShopItem->RewardedItemsSpawner->AddEquipment(pack.Id, pack.Quantity, UIEquipmentItem::SlotType::ShopPack);
    // With no tile there is nothing to fit or to make tappable.
    if (!tile) return;
    FitIntoOffer(*tile);
    UIEquipmentItem* item = tile->EquipmentItem();
    item->Node().SetLocalPosition(OfferItemCardPosition);
    Toggle* toggle = item->Toggle();
    // Drops the handlers the toggle came with, so that a tap on the card only opens the item's
    // details.
    toggle->Changed.Clear();
    toggle->Changed.Add(item, [item, toggle](bool isOn) {
        // The toggle serves as a button. A tap turns it on and opens the popup, then it is turned
        // off silently, so the next tap is a change to on again. Being turned off does nothing.
        if (!isOn) return;
        UIPopupContainer::MakeWay().PopupShopBuyInfo->ShowEquipmentInfo(item->EquipmentData);
        toggle->SetCheckedSilently(false);
    });
}

void OfferShopItemVisual::AddSkinTile(const Data::Shop::ShopSkinPack& pack) {
    UIRewardedItem* tile = UIShopItem->RewardedItemsSpawner->AddRandomTorvekSkin(pack.Rarity);
    FitIntoOffer(*tile);
    // A tile without a button is still shown, but can't be tapped. The handler takes its own copy
    // of the rarity and so doesn't depend on the pack.
    if (auto* button = tile->Get<Button>())
        button->Clicked.Add(tile, [rarity = Data::SkinRarity(pack.Rarity)] {
            UIPopupContainer::MakeWay().PopupShopBuyInfo->ShowSkinInfo(rarity);
        });
}

void OfferShopItemVisual::Purchase() {
    // Set before the base sends the request, so that it holds whenever the answer comes.
    ShopManager::Instance()->RefreshAvailableItemsOnConsume = true;  // it is sold once, and leaves the shelf
    ShopItemVisual::Purchase();
}

// ---- for a while ----

SpecialOfferShopItemVisual::SpecialOfferShopItemVisual(Item shopItemInfo,
                                                       Data::Shared<Data::Shop::UserShopOffersData> data,
                                                       UIShopSection* shopSection)
    : OfferShopItemVisual(std::move(shopItemInfo)), _data(std::move(data)), _shopSection(shopSection) {}

void SpecialOfferShopItemVisual::SetLabelText(const BundleVisual& bundleVisual) {
    ::UIShopItem& card = *UIShopItem;
    // The text ID sits in the middle of both keys: "Gold" would give "ShopSpecialOffer_GoldTitle"
    // and "ShopSpecialOffer_GoldDescription".
    const std::string key = "ShopSpecialOffer_" + bundleVisual.TextID;
    card.LabelTitleOffer->Text = key + "Title";
    card.LabelDescriptionOffer->SetText(
        TranslationSystem::Instance().FormatString(key + "Description", {int64_t(GetOfferDescriptionParameter())}));
    card.LabelTopLeftOffer->Text = "ShopSpecialOffer_Limited";
}

int SpecialOfferShopItemVisual::GetOfferDescriptionParameter() const {
    const std::string& code = ShopItemInfo->ShortCode;
    using enum Data::Equipment::Tier;
    // A bundle names the tier after its own: "Bundle_Tier_1" gives the level that unlocks Tier2.
    // Other codes give 0.
    if (code == "Bundle_Tier_1") return EquipmentManager::TierLevelUnlock(Tier2);
    if (code == "Bundle_Tier_2") return EquipmentManager::TierLevelUnlock(Tier3);
    return code == "Bundle_Tier_3" ? EquipmentManager::TierLevelUnlock(Tier4) : 0;
}

double SpecialOfferShopItemVisual::TimeRemainingInSeconds() const {
    return std::chrono::duration<double>(ShopManager::Instance()->GetTimeRemaining(ShopItemInfo, _data)).count();
}

void SpecialOfferShopItemVisual::UpdateOfferRemainingTime() {
    if (!_lastTimerUpdate.IsDue()) return;
    const double seconds = TimeRemainingInSeconds();
    // Removing the card comes last, and nothing here touches the card after it.
    if (seconds > 0)
        UIShopItem->LabelTimerOffer->SetText(FormatCountdown(seconds));
    else
        _shopSection->RemoveItem(UIShopItem);
}

// ---- once ----

void OneTimeOfferShopItemVisual::SetLabelText(const BundleVisual&) {
    ::UIShopItem& card = *UIShopItem;
    card.LabelTitleOffer->Text = "ShopOneTimeOffer_Title";
    card.LabelDescriptionOffer->SetText(Meta::Translate("ShopOneTimeOffer_Description"));
    card.LabelTopLeftOffer->Text = "ShopOneTimeOffer_Limited";
    // This kind runs no countdown, so the label for it is hidden.
    card.LabelTimerOffer->Node().SetActive(false);
}

// Only closing the offer itself gives it up: it comes back after a message or a no.
void OneTimeOfferShopItemVisual::OnBuy() {
    // Comes before the base looks at the balance, so it holds both when the money is short and
    // when the question is asked.
    UIPopupContainer::MakeWay();
    OfferShopItemVisual::OnBuy();
}

void OneTimeOfferShopItemVisual::Purchase() {
    // After a yes the popup must not come back while the request is under way; OnBuyFail queues it
    // again if the purchase fails.
    PopupStack::Instance()->StopWaiting(UIPopupContainer::Instance()->PopupOneTimeOffer.Get());
    OfferShopItemVisual::Purchase();
}

void OneTimeOfferShopItemVisual::OnBuyFail(const Failure& failure) {
    // Queued before the base shows the failure, so the offer is already waiting behind that
    // message. If the card is gone, it isn't offered again.
    if (UIShopItem)
        PopupStack::Instance()->AddPopupToDisplayStack(UIPopupContainer::Instance()->PopupOneTimeOffer.Get());
    OfferShopItemVisual::OnBuyFail(failure);
}
