#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class Vazi;

// Holds the ball for three seconds at the start of a run. Around its end thrust gives a start boost.
// After a pause a shorter one holds the whole game.
class LevelCountdown {
public:
    float NormalDuration = 3;
    float PauseDuration = 1;
    float BoostTreshold = 0.25f;  // seconds before and after the end
    Ref<::Vazi> Vazi;

    void StartGame();
    void Update();  // once per frame, in real time

    bool IsRunning() const { return _countdown > 0; }
    float TimeLeft() const { return _countdown; }
    bool IsNormalCountdown() const { return _isNormalCountdown; }
    bool CanBoost() const { return _isNormalCountdown && std::abs(_countdown) < BoostTreshold; }

private:
    void CheckInGamePause();
    void UpdateCountdown();

    bool _wasGamePaused = false;
    bool _isNormalCountdown = false;
    float _countdown = 0;  // goes on below 0
};
