#pragma once
#include "metagame/lootboxes/LootBoxManager.h"

// What slots and popups alike say about chests, and do with them.
namespace ChestActions {

std::string Title(Data::LootBoxRarity rarity);         // "Gold Chest"
std::string RezPrice(const LootBoxManager::Box& box);  // of opening it now, with the picture
int AdWait();                                          // milliseconds until a video may shorten the unlocking again

// Both wait for the backend and then play the opening, or say why not. While one waits, further calls do nothing.
void OpenLootBox(const LootBoxManager::Box& box, bool withRez);
void OpenFanChest(const LootBoxManager::FanChest& chest);

void Repair(const Failure& failure);

}  // namespace ChestActions
