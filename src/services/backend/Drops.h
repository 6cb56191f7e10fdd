#pragma once
#include "backend/records/LootBox.h"
#include "services/backend/Player.h"

namespace host {

// What players are given. `clientVersion` keeps away what an older game cannot show.

// Copies of an item; the first one makes the item itself.
Data::User::EquipmentRewardData GiveItem(Player& player, int id, int copies);
// Copies of a skin; a complete one turns into Ruvizaz.
Data::User::SkinRewardData GiveSkin(Player& player, int id, int copies);
Data::Skins::SkinData GiveWholeSkin(Player& player, int id);

// Random ones by rarity. The items are of the tiers that the player has unlocked; higher ones are rare
// where `tierRates` says so.
void GiveRandomItems(Player& player, Data::Equipment::RarityType rarity, int copies, int clientVersion,
                     const Data::LootBoxRewardData* tierRates, std::vector<Data::User::EquipmentRewardData>& given);
// Of a season that is named only its own skins, also when it is over; otherwise all that are to be had now.
std::optional<Data::User::SkinRewardData> GiveRandomSkin(Player& player, Data::SkinRarity rarity,
                                                         Data::Shop::SkinPerson person, int clientVersion,
                                                         Data::CelebrationType season = {});
// Answers with the Ruvizaz that came in place of complete ones.
int GiveRandomSkins(Player& player, const Data::OrderedMap<int, int>& copiesByRarity, int clientVersion,
                    std::vector<Data::User::SkinRewardData>& given, Data::CelebrationType season = {});

// All that the kind of box promises, with experience and statistics.
Data::LootBox::LootBoxDropData OpenBox(Player& player, Data::LootBoxRarity rarity, int clientVersion);

}  // namespace host
