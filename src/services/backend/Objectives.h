#pragma once
#include "services/backend/Events.h"
#include "services/backend/Player.h"

namespace host {

// Daily objectives. The events that players send for them stand with their rules.
void GiveFirstObjectives(Player& player);
void AdvanceObjectives(Player& player, Data::ObjectiveType kind, int amount);
Answer FillAdObjective(Player& player);  // after a video

}  // namespace host
