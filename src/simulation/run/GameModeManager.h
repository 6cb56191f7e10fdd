#pragma once
#include "simulation/run/BaseMode.h"

// Knows the mode of the present run.
class GameModeManager {
public:
    static GameModeManager* Instance() { return nullptr; }

    BaseMode* CurrentMode() const { return nullptr; }
};
