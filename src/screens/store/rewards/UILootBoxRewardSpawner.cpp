/*
 * Shows the configured contents of one chest: Ruvizaz and random equipment in one row, Rez, XP and
 * random skins in the other. CreateItems looks the chest up by its rarity and passes the entry to
 * both row builders. Random drops go into a nested spawner, which AddPossibilities provides, with
 * one call for each rarity.
 */
#include "screens/store/rewards/UILootBoxRewardSpawner.h"

#include "metagame/Meta.h"
#include "screens/store/rewards/UIRewardedItemPossibilities.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"

COMPONENT(UILootBoxRewardSpawner, Component, RewardedItemsSpawnerEquipment, RewardedItemsSpawnerSkin)

const Data::GameConfiguration::LootBoxConfig& UILootBoxRewardSpawner::Config() { return Meta::Config().LootBox; }

void UILootBoxRewardSpawner::CreateItems(Data::LootBoxRarity rarity) {
    // Cleared before the lookup, so a rarity that is not configured does not keep the tiles of the
    // chest shown before.
    RewardedItemsSpawnerEquipment->Clear();
    RewardedItemsSpawnerSkin->Clear();
    const auto* chest = Config().UnlockData.Find(int(rarity));
    if (!chest) return;
    CreateEquipmentRow(*chest);
    CreateSkinRow(*chest);
    Canvas::SettleLayouts();  // the signs between the tiles go by where these stand
}

void UILootBoxRewardSpawner::CreateEquipmentRow(const Data::GameConfiguration::LootBoxUnlockData& chest) {
    UIRewardedItemsSpawner& row = *RewardedItemsSpawnerEquipment;
    row.SetRuvizaz(chest.RuvizazDropped, false);
    UIRewardedItemsSpawner& group = *row.AddPossibilities()->ItemsSpawner;
    for (const auto& [rarity, count] : chest.EquipmentDropPerRarity) group.AddRandomEquipment(rarity, count);
}

void UILootBoxRewardSpawner::CreateSkinRow(const Data::GameConfiguration::LootBoxUnlockData& chest) {
    UIRewardedItemsSpawner& row = *RewardedItemsSpawnerSkin;
    row.SetRez(chest.RezDropped, false);
    row.SetXP(chest.XPGain, false);
    if (!chest.SkinDropPerRarity.empty()) {
        UIRewardedItemsSpawner& group = *row.AddPossibilities()->ItemsSpawner;
        for (const auto& [rarity, count] : chest.SkinDropPerRarity)
            group.AddRandomSkin(rarity, Data::CelebrationType::None, count);
    }
    // Set both ways, so a row hidden for one chest comes back for the next.
    row.Node().SetActive(!row.Items().empty());  // the other row then stands in the middle
}
