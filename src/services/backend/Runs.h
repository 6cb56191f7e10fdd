#pragma once
#include "services/backend/Events.h"
#include "services/backend/Player.h"

namespace host {

Answer BoostLastRun(Player& player);  // after a video

// Units per second that players here usually reach, from their newest runs.
double UsualSpeed(World& world);
// Units that they reach in this level.
double UsualDistance(World& world, const std::string& level);

}  // namespace host
