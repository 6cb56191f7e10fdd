#include "level/run/LevelCountdown.h"

#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/run/TimeScaleManager.h"

void LevelCountdown::StartGame() {
    _wasGamePaused = false;
    _countdown = NormalDuration;
    _isNormalCountdown = true;
    Vazi->SoftBody->FreezePosition();
}

void LevelCountdown::Update() {
    CheckInGamePause();
    if (!_wasGamePaused && _countdown > -1) UpdateCountdown();
}

void LevelCountdown::CheckInGamePause() {
    TimeScaleManager* time = TimeScaleManager::Instance();
    bool isPaused = time && time->IsPaused();
    bool hasResumed = std::exchange(_wasGamePaused, isPaused) && !isPaused;
    if (!hasResumed || Vazi->IsDead()) return;
    _isNormalCountdown &= IsRunning();
    _countdown = _isNormalCountdown ? NormalDuration : PauseDuration;
    if (!_isNormalCountdown) time->Pause();
}

void LevelCountdown::UpdateCountdown() {
    _countdown -= Time::RealDelta();
    if (_countdown > 0 || !_isNormalCountdown) return;
    Vazi->SoftBody->UnfreezePosition();
    if (!CanBoost()) _isNormalCountdown = false;
}
