#pragma once
#include "backend/records/GameConfiguration.h"
#include "engine/Engine.h"
#include "foundation/Engine.h"

class UIRewardedItemsSpawner;

// What a chest holds, in two rows of tiles.
class UILootBoxRewardSpawner : public Component {
public:
    Ref<UIRewardedItemsSpawner> RewardedItemsSpawnerEquipment, RewardedItemsSpawnerSkin;

    static const Data::GameConfiguration::LootBoxConfig& Config();
    void CreateItems(Data::LootBoxRarity rarity);  // both rows stay empty for a chest that is not configured

private:
    void CreateEquipmentRow(const Data::GameConfiguration::LootBoxUnlockData& chest);
    void CreateSkinRow(const Data::GameConfiguration::LootBoxUnlockData& chest);
};
