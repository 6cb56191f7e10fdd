#pragma once
#include "services/backend/Player.h"

namespace host {

// What the shop shows a player: items that change every few hours, a skin that changes every day, and offers
// that come with levels and months.
Data::Shop::UserShopData ShopOf(const Player& player);
void SaveShop(const Player& player, const Data::Shop::UserShopData& shop);
int OfferedSkin(const World& world);

// After a level-up; the offer that is shown only now, or none.
const Good* OpenOffersOfLevel(Player& player);

}  // namespace host
