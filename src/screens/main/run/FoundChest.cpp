/*
 * Shows the first chest of a run's result by sprite and text, and leaves both widgets alone when
 * there is none.
 */
#include "screens/main/run/FoundChest.h"

#include "metagame/lootboxes/LootBoxManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "simulation/run/GameResult.h"

bool ShowFoundChest(const GameResult& result, Image& image, RichTextLabel& label) {
    if (result.LootBoxCollected.empty()) return false;
    // front() needs the check for an empty list above; further chests in the list are not shown.
    Data::LootBoxRarity rarity = result.LootBoxCollected.front()->Rarity;
    const TranslationSystem& texts = TranslationSystem::Instance();
    std::string name = texts.GetString(LootBoxManager::LootBoxRarityName(rarity));
    label.SetText(result.IsShelfFull ? texts.GetString("BackendError_811")
                                     : texts.FormatString("UIGameOver_LootboxCollected", {name}));
    image.SetSprite(LootBoxManager::Instance()->GetLootBoxSprite(rarity));
    return true;
}
