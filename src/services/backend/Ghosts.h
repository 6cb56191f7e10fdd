#pragma once
#include "backend/records/Level.h"
#include "services/backend/Player.h"

namespace host {

// Recorded runs. A player who comes with the game shows one that is made up to fit his score.
std::optional<Data::Level::GhostData> FindGhost(World& world, const std::string& id);
// None, or one of his own.
bool MayShowGhost(const Player& player, const std::string& id);
// Keeps it under a new id and answers with that.
std::string AddGhost(World& world, const std::string& player, const Data::Level::GhostDataRequest& ghost);

}  // namespace host
