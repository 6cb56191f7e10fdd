#pragma once
#include "backend/records/Social.h"
#include "services/backend/Events.h"
#include "services/backend/Player.h"

namespace host {

// Event tickets come back one by one until there is the usual number again.
bool TakeTicket(Player& player, Data::Event::EventType type);  // false when there is none
void GiveTicketBack(Player& player, Data::Event::EventType type);
Answer GiveTicketsForVideo(Player& player, Data::Event::EventType type);

}  // namespace host
