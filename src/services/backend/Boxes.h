#pragma once
#include "backend/records/LootBox.h"
#include "services/backend/Events.h"
#include "services/backend/Player.h"

namespace host {

// The boxes that a player owns, waiting or being unlocked, and his fan chest.
Data::LootBox::UserLootBoxes BoxesOf(const Player& player);
void SaveBoxes(Player& player, const Data::LootBox::UserLootBoxes& boxes);

// A new box in a free slot, or none.
Data::Shared<Data::LootBox::LootBoxData> AddBox(const Player& player, Data::LootBox::UserLootBoxes& boxes,
                                                Data::LootBoxRarity rarity, Data::LootBox::LootBoxOrigin origin);
Answer SpeedUpBox(Player& player);  // after a video

}  // namespace host
