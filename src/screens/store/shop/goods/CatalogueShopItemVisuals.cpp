/*
 * Lays out the cards for Ruvizaz, Rez, chests and the offer wall, each strategy writing straight
 * to its UIShopItem. The catalogue kinds run the shared layout first and then set their own heads,
 * labels and amounts over it. A layout can run again on the same card, for instance when the
 * language changes, so the heads are switched off as well as on.
 */
#include "screens/store/shop/goods/CatalogueShopItemVisuals.h"

#include "metagame/Meta.h"
#include "metagame/rules/PriceRules.h"
#include "metagame/shop/ShopManager.h"
#include "presentation/localization/TranslatedText.h"
#include "screens/UIPopupContainer.h"
#include "screens/store/chests/PopupLootBoxBuy.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "screens/store/shop/UIShopItem.h"
#include "startup/services/OfferwallManager.h"

// ---- Ruvizaz ----

void RuvizazShopItemVisual::RefreshLayout() {
    ShopItemVisual::RefreshLayout();
    ::UIShopItem& card = *UIShopItem;
    card.RewardedItemsSpawner->SetRuvizaz(Value(), false);
    // Only this exact code gets the special head; other bundles get the normal one, so the two
    // never show together.
    const bool isWeekend = ShopItemInfo->ShortCode == "Bundle_Ruvizaz_Large_Weekend";
    card.ShowSpecialPanel(isWeekend);
    card.ShowNormalPanel(!isWeekend);
    card.LabelTopLeftSpecial->Text = "UIShop_WeekendOffer";
    // The 30 is fixed text, not worked out from the price.
    card.LabelTopRightSpecial->SetText("- <size=10>30</size>%");
}

// ---- Rez ----

namespace {
// How much more a pack gives for its price than the smallest; empty for that one.
std::string BonusOfPack(std::string_view name) {
    // Keyed by the pack's Name: "Bundle_Rez_C" gives "+ 20%". A pack not listed gives an empty
    // text, and UpdateRebate then hides the panel.
    constexpr std::pair<std::string_view, int> Bonuses[] = {
        {"Bundle_Rez_B", 10}, {"Bundle_Rez_C", 20}, {"Bundle_Rez_D", 35}, {"Bundle_Rez_E", 50}};
    for (const auto& [pack, percent] : Bonuses)
        if (pack == name) return fmt::format("+ <size=10>{}</size>%", percent);
    return "";
}
}  // namespace

void RezShopItemVisual::RefreshLayout() {
    ShopItemVisual::RefreshLayout();
    UpdateRebate();
}

// A pack counts as new until its Name is in the player's list of bought ones.
bool RezShopItemVisual::IsFirstPurchase() const {
    const std::vector<std::string>& bought = ShopManager::Instance()->UserData()->RezOffersBought;
    return std::ranges::find(bought, ShopItemInfo->Name) == bought.end();
}

// The count is ignored. The amount follows the same rule as in ShowAmount, so the two have to
// change together.
void RezShopItemVisual::ShowGoods(UIRewardedItemsSpawner& tiles, int) const {
    tiles.SetRez(IsFirstPurchase() ? Value() * Rules::FirstRezPackFactor : Value(), false);
}

void RezShopItemVisual::UpdateRebate() {
    ::UIShopItem& card = *UIShopItem;
    const bool isFirstPurchase = IsFirstPurchase();
    card.ShowSpecialPanel(isFirstPurchase);
    card.ShowNormalPanel(!isFirstPurchase);
    card.LabelTopLeftSpecial->Text = "UIShop_OneTimeOnly";
    // The 2 is written out, while the amount uses Rules::FirstRezPackFactor; a change to the
    // factor has to be made here as well.
    card.LabelTopRightSpecial->SetText("x <size=10>2</size>");
    ShowAmount(isFirstPurchase);
    card.LabelRebatePercent->SetText(BonusOfPack(ShopItemInfo->Name));
    card.PanelRebatePercent->SetActive(!card.LabelRebatePercent->Text().empty());
}

void RezShopItemVisual::ShowAmount(bool isFirstPurchase) {
    const int amount = isFirstPurchase ? Value() * Rules::FirstRezPackFactor : Value();
    const UIRewardedItem* tile = UIShopItem->RewardedItemsSpawner->SetRez(amount, false);
    if (!tile) return;
    RichTextLabel& usual = *tile->LabelOldValue;
    usual.Node().SetActive(isFirstPurchase);
    usual.SetText(std::to_string(Value()));
    // Estimates a digit's width from the font size, so that the strike spans the number: size 12
    // and "500" give 10.5 * 3 = 31.5.
    const float digitWidth = usual.UsedSize() - 1.5f;
    tile->StrikeImage->SetSize({digitWidth * float(usual.Text().size()), tile->StrikeImage->Height()});
}

// ---- chests ----

void ChestShopItemVisual::RefreshLayout() {
    ShopItemVisual::RefreshLayout();
    ::UIShopItem& card = *UIShopItem;
    // The name goes into the title already translated, so a new language needs this layout again;
    // OnLanguageChanged sees to that. Without a look, the title is left as the shared layout made
    // it.
    if (const BundleVisual* look = card.GetBundleVisual(ShopItemInfo->ShortCode))
        card.LabelTitle->SetTextAndParameters("UILootbox_Lootbox", {Meta::Translate(look->TextID)});

    // Mystical goes by rarity but weekend by code. The heads exclude each other only as long as
    // the weekend chest is itself Mystical; it then wears the special head on the exclusive
    // ground.
    const bool isMystical = ShopItemInfo->ChestRarity == Data::LootBoxRarity::Mystical;
    const bool isWeekend = ShopItemInfo->ShortCode == "LootChest_Mystical_Weekend";
    card.ShowNormalPanel(!isMystical);
    card.PanelExclusive->SetActive(isMystical && !isWeekend);
    card.PanelExclusiveBackground->SetActive(isMystical);
    card.PanelSpecial->SetActive(isWeekend);
    if (isWeekend) {
        card.LabelTopLeftSpecial->Text = "UIShop_WeekendOffer";
        card.LabelTopRightSpecial->SetText("<size=7>- </size><size=10>30</size><size=7>%</size>");
    } else {
        card.LabelTopLeftExclusive->Text = "UIShop_ShopExclusive";
        card.LabelTopRightExclusive->SetText("!!");
    }
    card.LabelNameExclusive->SetText("");
}

void ChestShopItemVisual::OnBuy() { UIPopupContainer::Instance()->PopupLootBoxBuy->Show(ShopItemInfo); }

// ---- the wall of tasks ----

void OfferWallShopItemVisual::RefreshLayout() {
    // Skips the shared layout, as this card is made without a catalogue record.
    if (const BundleVisual* look = UIShopItem->GetBundleVisual("OfferWall")) UIShopItem->ShowGoods(*look);
    UIShopItem->LabelBuy->Text = "UIShop_OfferWallButton";
}

void OfferWallShopItemVisual::OnBuy() {
    // False means that the wall did not open, and the player is told so.
    if (!OfferwallManager::Instance()->ShowOfferwall()) Meta::ShowMessage("UIShop_OfferWallFail");
}
