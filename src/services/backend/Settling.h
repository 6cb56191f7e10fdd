#pragma once
#include "services/backend/Player.h"

namespace host {

// Each brings one feature up to date with the time, however long nobody has played. All is computed from
// times that are stored, and each stands with the events of its feature.
void SettleEvents(World& world);      // opens and closes them
void SettleChallenges(World& world);  // lets them expire
void SettleSeededPlayers(World& world);

void SettleTickets(Player& player);
void SettleObjectives(Player& player);
void SettleShop(Player& player);
void SettleInvitations(Player& player);

int64_t NextTicketTime(Player& player);  // of a settled player; the end of time when he lacks none

}  // namespace host
