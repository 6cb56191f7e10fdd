#pragma once
#include <memory>

#include "engine/core/Time.h"

// Fills the data folder with a player who has played for some days, up to now: level 12, the tutorials behind him,
// items and skins, chests in every state, friends, a request, challenges, a finished event and rewards to claim.
// All of it goes through the game's own requests; no frame passes. A folder that has a player is left alone: false.
// `clock` is the one that the game goes by; none: the system's.
bool MakeSeasonedPlayer(const std::shared_ptr<engine::Clock>& clock);
