#pragma once
#include "level/objects/LevelObject.h"

// A piece of ground.
class TerrainObject : public LevelObject {};
