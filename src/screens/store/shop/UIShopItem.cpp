/*
 * Passes what happens to a card (being enabled, each frame, a language change, clicks) on to the
 * ShopItemVisual given in Init, and that strategy calls back into the helpers below to fill
 * labels, panels and picture. Init has to come before any click or comparison, since those use the
 * strategy unchecked. Two free functions turn a server time into seconds left and seconds into
 * countdown text.
 */
#include "screens/store/shop/UIShopItem.h"

#include "foundation/TimeHelper.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "screens/store/shop/goods/ShopItemVisual.h"

RECORD(BundleVisual, void, Name, TextID, Sprite, SpritePositionOffset, Scale, ValueMultiplier)
COMPONENT(UIShopItem, Component, Rect, ButtonInfo, ItemContainer, TorvekBackground, LunsaBackground,
          TorvekLunsaBackground, PanelRewards, BackgroundGlow, BackgroundStar, LabelTitle, LabelDescription,
          RewardedItemsSpawner, ImageItem, SpriteSpecialOfferContainer, ButtonBuy, LabelBuy, PanelNormal,
          PanelNormalBackground, LabelTopLeft, LabelTopRight, LabelRarity, PanelSpecial, PanelSpecialBackground,
          LabelTopLeftSpecial, LabelTopRightSpecial, LabelNameSpecial, LabelRaritySpecial, PanelExclusive,
          PanelExclusiveBackground, LabelTopLeftExclusive, LabelTopRightExclusive, LabelNameExclusive, PanelOffer,
          PanelOfferBackground, LabelTopLeftOffer, LabelTopRightOffer, LabelTimerOffer, LabelTitleOffer,
          LabelDescriptionOffer, PanelRebatePercent, LabelRebatePercent, PanelDepleted, LabelDepletedTitle,
          LabelDepletedTimer, LabelDepletedTimerValue, ButtonClaim, LabelClaimButton, DailyRewardScale,
          OfferRewardsScale, OfferWallVisuals, ChestBundleVisuals, RezBundleVisuals, RuvizazBundleVisuals,
          SpecialOffersVisual, OnBuyClicked, OnInfoClicked)

double SecondsUntil(DateTime serverTime) {
    // The cast comes before the division, so fractions survive: a gap of one and a half times
    // TicksPerSecond gives 1.5. Negative once the time has passed.
    return double(serverTime - TimeHelper::ServerTimeUpdated()) / DateTime::TicksPerSecond;
}

std::string FormatCountdown(double seconds) {
    return TimeHelper::FormatRemainingTimeTicks(int64_t(seconds * DateTime::TicksPerSecond));
}

// ---- handed on to the strategy ----

void UIShopItem::Init(std::shared_ptr<ShopItemVisual> strategy) {
    // The language also changes while a card is out of sight, and before it has ever been seen.
    if (!ShopItem) TranslationSystem::Instance().OnLanguageChanged.Add(this, &UIShopItem::OnLanguageChanged);
    // ShopItem is tested before this line fills it, so a second Init swaps the strategy without
    // subscribing again.
    ShopItem = std::move(strategy);
    // Set before RefreshLayout, because the strategy writes its layout through this pointer.
    ShopItem->UIShopItem = this;
    ShopItem->RefreshLayout();
}

// A section activates a fresh card before it calls Init, so there may be no strategy yet.
void UIShopItem::OnEnabled() {
    if (ShopItem) ShopItem->OnCardEnabled();
}

void UIShopItem::OnFrame() {
    if (ShopItem) ShopItem->OnUpdate();
}

void UIShopItem::OnLanguageChanged() {
    if (ShopItem) ShopItem->RefreshLayout();
}

void UIShopItem::OnBuyClicked() { ShopItem->OnBuy(); }
void UIShopItem::OnInfoClicked() { ShopItem->OnInfo(); }

// The difference of two comparisons gives -1, 0 or 1 and cannot overflow as mine - theirs could: 3
// against 5 gives 0 - 1 = -1.
int UIShopItem::CompareTo(const UIShopItem& other) const {
    const int mine = ShopItem->Value(), theirs = other.ShopItem->Value();
    return (mine > theirs) - (mine < theirs);
}

// ---- for the strategy ----

const BundleVisual* UIShopItem::GetBundleVisual(std::string_view name) const {
    // The first match wins, with the wall's look tried last. The result points into this card's
    // own fields, so it must not outlive the card or a change to these lists.
    for (const auto* looks : {&ChestBundleVisuals, &RezBundleVisuals, &RuvizazBundleVisuals, &SpecialOffersVisual})
        for (const BundleVisual& look : *looks)
            if (look.Name == name) return &look;
    return OfferWallVisuals.Name == name ? &OfferWallVisuals : nullptr;
}

void UIShopItem::ShowGoods(const BundleVisual& look) {
    LabelTitle->Text = look.TextID;
    ImageItem->SetSprite(look.Sprite);
    // Follows SetSprite, since the native size is that of the sprite; look.Scale then applies on
    // top.
    ImageItem->SetNativeSize();
    SceneObject& picture = ImageItem->Node();
    picture.SetActive(true);
    picture.SetLocalPosition(look.SpritePositionOffset);
    picture.SetLocalScale(Vector3(look.Scale, look.Scale, 1));
}

void UIShopItem::ShowPrice(std::string price) { LabelBuy->SetTextAndParameters("UIShop_Buy", {std::move(price)}); }

void UIShopItem::ShowNormalPanel(bool isShown) {
    PanelNormal->SetActive(isShown);
    PanelNormalBackground->Node().SetActive(isShown);
}

// Head and ground go together here. The weekend chest sets PanelSpecial alone, because it keeps
// the exclusive ground.
void UIShopItem::ShowSpecialPanel(bool isShown) {
    PanelSpecial->SetActive(isShown);
    PanelSpecialBackground->SetActive(isShown);
}

bool UIShopItem::SetDepletedPanel(std::string_view depletedTitle, std::string_view timeRemainingLabel,
                                  double timeRemainingValue) {
    // Zero or less means the wait is over: 90 covers the goods and returns true, 0 or -3 uncovers
    // them and returns false.
    const bool isDepleted = timeRemainingValue > 0;
    PanelRewards->SetActive(!isDepleted);
    if (isDepleted) {
        LabelDepletedTitle->Text = depletedTitle;
        LabelDepletedTimer->Text = timeRemainingLabel;
        LabelDepletedTimerValue->SetText(FormatCountdown(timeRemainingValue));
    }
    PanelDepleted->SetActive(isDepleted);
    return isDepleted;
}
