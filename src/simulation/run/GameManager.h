#pragma once
#include <span>

#include "foundation/Singleton.h"
#include "simulation/run/GameplayValues.h"

class Vazi;

// Gives everyone the ball and the values that it is tuned with.
class GameManager : public Singleton<GameManager> {
public:
    GameplayValues BaseGameplayValues;      // without equipment; the configuration's go before the scene's
    GameplayValues StartingGameplayValues;  // of this run; effects restore from them
    GameplayValues CurrentGameplayValues;
    bool IsEditing = false;  // inside the pattern authoring tools

    ::Vazi* Vazi() const;
    bool IsInGame() const;                                         // a level is loaded
    void SetCurrentGameplayValues(std::span<const float> values);  // and the starting ones
    static float GetTimeToNextCheckpoint(float time) { return std::trunc(time); }

    void OnWake() override;
    void OnFrame() override;
};
