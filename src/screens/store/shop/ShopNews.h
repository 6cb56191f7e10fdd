#pragma once
#include "backend/records/Shop.h"

// What has changed in the shop since the player last left it; `last` is none if he never has.
namespace ShopNews {

using State = Data::Shop::ShopState;

bool HasNewOffers(const std::optional<State>& last, const State& current);
bool HasNewEquipment(const std::optional<State>& last, const State& current);
bool HasWeekendBegun(const std::optional<State>& last, const State& current);

}  // namespace ShopNews
