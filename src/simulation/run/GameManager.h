#pragma once
#include <span>

#include "foundation/Singleton.h"
#include "simulation/run/GameplayValues.h"

class Vazi;

// Gives everyone the ball and the values that it is tuned with.
class GameManager : public Singleton<GameManager> {
public:
    GameplayValues BaseGameplayValues;      // without equipment
    GameplayValues StartingGameplayValues;  // of this run; effects restore from them
    GameplayValues CurrentGameplayValues;
    bool IsEditing = false;                 // inside the pattern authoring tools

    ::Vazi* Vazi() const;
    bool IsInGame() const;                  // a level is loaded
    // For the starting and the current values. Too many and not finite ones are left out.
    void SetCurrentGameplayValues(std::span<const float> values);
    static float GetTimeToNextCheckpoint(float time) { return std::trunc(time); }

    void OnWake() override;
};
