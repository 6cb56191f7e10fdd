/*
 * Builds a reward tile around a clone of the skin menu's card template, either for the skin itself
 * or for the Ruvizaz paid in its place. Init fills the card first, because the sparkles and
 * WriteTexts read the ConfigData that the card then holds. The flag kept from Init also makes
 * OnFrame hide the rarity label for a substitute.
 */
#include "screens/store/rewards/UIRewardedItemSkin.h"

#include "foundation/TextHelper.h"
#include "metagame/shop/SkinsManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"
#include "screens/store/skins/UISkinItem.h"
#include "screens/store/skins/UISkinSparkle.h"
#include "screens/store/skins/UISkins.h"

COMPONENT(UIRewardedItemSkin, UIRewardedItem, RarityLabel, Sparkles)

namespace {
constexpr Vector2 SkinCardInTile{0, -13.5f};
}

void UIRewardedItemSkin::Init(int skinID, bool showRuvizazSubstitute) {
    _showRuvizazSubstitute = showRuvizazSubstitute;
    _skinItemPreview = Clone(UIController::Instance()->UISkins->SkinItemTemplate, &Node());
    UISkinItem& card = *_skinItemPreview;
    card.Node().SetActive(true);
    card.Node().MoveToFirst();
    card.Node().SetLocalPosition(SkinCardInTile);
    card.ShowRuvizaz = showRuvizazSubstitute;
    card.Init(SkinsManager::Instance()->GetSkinDataFromID(skinID), UISkinItem::Context::Chest);

    // A card without ConfigData counts as Common here.
    Sparkles->Init(card.IsReadyToUnlock(), card.ConfigData ? card.ConfigData->Rarity : Data::SkinRarity::Common);
    WriteTexts(skinID);
    RarityLabel->SetText(RarityText);
    // Hidden at first; OnFrame shows it once ShowRarityText is set.
    RarityLabel->Node().SetActive(false);
}

void UIRewardedItemSkin::WriteTexts(int skinID) {
    const TranslationSystem& texts = TranslationSystem::Instance();
    // Comes before the branch below because the subtitle of the substitute contains RarityText.
    if (const auto& skin = _skinItemPreview->ConfigData) {
        const Color color = SkinsManager::GetRarityColor(skin->Rarity);
        RarityText = TextHelper::ColorizeText(color, SkinsManager::GetRarityString(skin->Rarity));
    }
    if (_showRuvizazSubstitute) {
        Title = texts.GetString("UISkinItem_Ruvizaz_Title");
        Subtitle = texts.FormatString("UISkinItem_Ruvizaz_Subtitle", {RarityText});
        return;
    }
    // A skin that is not Torvek's is credited to Lunsa; there is no third case.
    const std::string owner =
        texts.GetString(SkinsManager::IsTorvekSkin(skinID) ? "Character_Torvek" : "Character_Lunsa");
    Title = SkinsManager::Instance()->GetSkinCuteName(skinID);
    Subtitle = fmt::format("{} - {}", texts.GetString("UISkins_Skin"), owner);
}
