/*
 * Shows the skin of the day, or a pair of skins, and sells it for Rez. RefreshLayout makes both
 * previews before anything fills or hides them. After that OnUpdate keeps price and sold-out state
 * current and lets the two halves of a pair take turns in front. The base asks the question, and
 * Purchase here checks that the skin is still the one on offer before it sends the request.
 */
#include "screens/store/shop/goods/SkinShopItemVisual.h"

#include "metagame/Meta.h"
#include "metagame/rules/PriceRules.h"
#include "metagame/shop/ShopManager.h"
#include "metagame/shop/SkinsManager.h"
#include "presentation/localization/FontSprites.h"
#include "presentation/localization/TranslatedText.h"
#include "screens/UIController.h"
#include "screens/store/shop/UIShopItem.h"
#include "screens/store/skins/SkinOrder.h"
#include "screens/store/skins/UISkinItem.h"
#include "screens/store/skins/UISkins.h"

namespace {
constexpr Vector2 SkinPreviewPosition{0, -13}, PairPreviewPosition{5, -18};
constexpr double SecondsInFront = 2;

double SecondsToNewSkin() { return SecondsUntil(ShopManager::Instance()->NextSkinShopUpdateTime()); }
}  // namespace

SkinShopItemVisual::SkinShopItemVisual(int skinID)
    : _skinID(skinID), _skin(SkinsManager::Instance()->GetSkinConfigFromID(skinID)) {
    UseRez = true;
}

Data::Shared<Data::Skins::SkinData> SkinShopItemVisual::GetOrCreateSkinData(int skinID) {
    return SkinsManager::Instance()->GetSkinDataFromID(skinID);
}

// Asked each time: a copy out of a chest makes it cheaper. Once the offer is over, nothing is sold here at any price.
Checkout::Price SkinShopItemVisual::PriceOf(int) const {
    // An unknown skin has no rarity to work a price out from.
    if (!_skin) return {};
    return {.Rez = Rules::SkinPrice(Meta::Config().Skins, _skin->Rarity, GetOrCreateSkinData(_skinID)->Copies, true)};
}

void SkinShopItemVisual::ShowGoods(UIRewardedItemsSpawner& tiles, int) const {
    Checkout::AddOutfit(tiles, _skinID);
    // A pair is sold as one, so the question shows its second half too.
    if (IsPair()) Checkout::AddOutfit(tiles, SkinsManager::TorvekToLunsaSkinID(_skinID));
}

bool SkinShopItemVisual::IsForSale() const {
    if (!_skin) return false;
    const auto owned = GetOrCreateSkinData(_skinID);
    // With 10 copies needed, a locked skin is for sale at 0 to 9 copies and no longer at 10. The
    // separate test for 0 keeps a skin on sale even when it needs no copies.
    return !owned->Unlocked && (owned->Copies == 0 || owned->Copies < CopiesToUnlock(*_skin));
}

// ---- the card ----

void SkinShopItemVisual::RefreshLayout() {
    ::UIShopItem& card = *UIShopItem;
    // Both previews are made together, so one check covers the two. The second is made even for a
    // single skin, and SetSkinData hides it.
    if (!_skinItemPopupPreview) {
        _skinItemPopupPreview = CreatePreview(SkinPreviewPosition);
        _skinLunsaItemPopupPreview = CreatePreview(PairPreviewPosition);
    }
    SetSkinData();
    if (_skin) {
        card.LabelTitle->Text = fmt::format("Skin_{}", _skinID);
        ShowRarity();
    }
    const bool isTorvek = SkinsManager::IsTorvekSkin(_skinID);
    // Exactly one of the three backgrounds is on: the shared one for a pair, else that of the
    // skin's owner.
    card.TorvekBackground->SetActive(!IsPair() && isTorvek);
    card.LunsaBackground->SetActive(!IsPair() && !isTorvek);
    card.TorvekLunsaBackground->SetActive(IsPair());
    card.BackgroundGlow->SetActive(false);
    UpdateCost();
    UpdateIsDepleted();
}

void SkinShopItemVisual::OnCardEnabled() {
    // The player's copies may have changed while the card was off, and both preview and price
    // depend on them.
    SetSkinData();
    UpdateCost();
}

UISkinItem* SkinShopItemVisual::CreatePreview(Vector2 localPosition) const {
    UISkinItem* preview = Clone(UIController::Instance()->UISkins->SkinItemTemplate, UIShopItem->ItemContainer);
    preview->Node().SetLocalPosition(localPosition);
    return preview;
}

void SkinShopItemVisual::SetSkinData() {
    _skinItemPopupPreview->Init(GetOrCreateSkinData(_skinID), UISkinItem::Context::Shop);
    _skinItemPopupPreview->OnlyShowImage = IsPair();
    _skinLunsaItemPopupPreview->Node().SetActive(IsPair());
    // Only a pair has a matching Lunsa skin to look up.
    if (!IsPair()) return;
    const int riderSkin = SkinsManager::TorvekToLunsaSkinID(_skinID);
    _skinLunsaItemPopupPreview->Init(GetOrCreateSkinData(riderSkin), UISkinItem::Context::Shop);
}

void SkinShopItemVisual::ShowRarity() {
    ::UIShopItem& card = *UIShopItem;
    card.ShowNormalPanel(false);
    card.ShowSpecialPanel(!IsPair());
    card.PanelExclusive->SetActive(IsPair());
    card.PanelExclusiveBackground->SetActive(IsPair());
    // A pair uses the exclusive panel and leaves here; the labels further down belong to the
    // special panel, which is off for it.
    if (IsPair()) {
        card.LabelTopLeftExclusive->Text = "UIShop_ShopExclusive";
        card.LabelTopRightExclusive->SetText("!!");
        card.LabelNameExclusive->SetText(FontSprites::Torvek + " " + FontSprites::Lunsa);
        return;
    }
    const std::string& owner = SkinsManager::IsTorvekSkin(_skinID) ? FontSprites::Torvek : FontSprites::Lunsa;
    card.LabelTopLeftSpecial->Text = "UIShop_ShopRebate";
    card.LabelTopRightSpecial->SetText("- <size=10>50</size>%");
    card.LabelNameSpecial->SetText("");
    card.LabelRaritySpecial->SetText(owner + " " + SkinsManager::GetRarityString(_skin->Rarity));
    card.LabelRaritySpecial->SetColor(SkinsManager::GetRarityColor(_skin->Rarity));
}

void SkinShopItemVisual::UpdateCost() { UIShopItem->ShowPrice(GetPriceString(1)); }

void SkinShopItemVisual::UpdateIsDepleted() {
    const char* title = _skin ? "UIShop_SoldOut" : "UIShop_MustUpdate";
    // As long as the skin is for sale the wait is 0; otherwise the panel counts down to the next
    // skin.
    const double wait = IsForSale() ? 0 : SecondsToNewSkin();
    const bool isDepleted = UIShopItem->SetDepletedPanel(title, "UIShop_NewItemIn", wait);
    UIShopItem->ButtonBuy->Node().SetActive(!isDepleted);
    _skinItemPopupPreview->Node().SetActive(!isDepleted);
}

void SkinShopItemVisual::OnUpdate() {
    if (_lastTimerUpdate.IsDue()) {
        UpdateIsDepleted();
        // The price is worked out again too, since a new copy can lower it while the card is in
        // view.
        UpdateCost();
    }
    // The last switch starts at 0, so the first swap comes as soon as the clock is past 2 seconds.
    if (IsPair() && Time::RealNow() - _lastSwitchTimerUpdate > SecondsInFront) SwapPreviews();
}

void SkinShopItemVisual::SwapPreviews() {
    UISkinItem* front = _skinItemPopupPreview;
    UISkinItem* back = _skinLunsaItemPopupPreview;
    // With the flag true the main skin comes forward and the other one's socket fades. The flag is
    // then false, so the next call swaps the two and brings the Lunsa skin forward.
    if (!_isMainSkinFirstSibling) std::swap(front, back);
    front->Node().MoveToLast();
    front->FadedSocket = false;
    back->FadedSocket = true;
    _isMainSkinFirstSibling = !_isMainSkinFirstSibling;
    _lastSwitchTimerUpdate = Time::RealNow();
}

// ---- buying ----

void SkinShopItemVisual::Purchase() {
    // The request names no skin: after midnight it would buy the next one.
    if (ShopManager::Instance()->CurrentSkinID() != _skinID || SecondsToNewSkin() <= 0)
        return Checkout::ShowOfferGone();
    ShowWait();
    auto take = [self = Keep(this)] {
        // Shows the skin as sold at once, without waiting for the next second. If the card is
        // gone, the sound still plays and the wait still ends.
        if (self->UIShopItem) self->UpdateIsDepleted();
        OnBuySuccess();
    };
    ShopManager::Instance()->BuySkin(take, BuyFailHandler());
}
