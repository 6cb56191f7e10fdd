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
    bool CanShowCountdown = true;    // off: runs start and resume at once
    bool CanUpdateCountdown = true;  // not behind the banner of an event

    void StartGame();
    void Update();  // once per frame, in real time
    void EndCountdown();
    void SkipCountdown();
    void Reset();  // to no countdown at all

    bool IsRunning() const { return _countdown > 0; }
    bool GoTime() const { return _countdown > -1 && _countdown <= 0; }
    int TimeInt() const { return _oldCountdown; }  // 3, 2, 1, and 0 for "GO"
    const std::string& TimeString() const { return _oldCountdownString; }
    bool IsNormalCountdown() const { return _isNormalCountdown; }
    bool CanBoost() const { return _isNormalCountdown && std::abs(_countdown) < BoostTreshold; }

private:
    static constexpr float Idle = std::numeric_limits<float>::lowest();

    void SetCountdown(float seconds);
    void CheckInGamePause();
    void UpdateCountdown();
    void HoldVazi();
    void ReleaseVazi();

    bool _wasGamePaused = false;
    bool _isNormalCountdown = false;
    float _countdown = Idle;  // goes on to -1, for the second of "GO"
    int _oldCountdown = 0;
    std::string _oldCountdownString = "0";
};
