// The game's names are global and so, for the game, are the engine's. Every header of the foundation
// brings this along.
#pragma once

namespace engine {}
using namespace engine;
