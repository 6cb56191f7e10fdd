#pragma once
#include "foundation/Singleton.h"
#include "simulation/run/GameplayValues.h"

// Holds the tuning values of the run.
class GameManager : public Singleton<GameManager> {
public:
    GameplayValues BaseGameplayValues;      // without equipment
    GameplayValues StartingGameplayValues;  // of the run
    GameplayValues CurrentGameplayValues;   // with what effects change
    bool IsEditing = false;
};
