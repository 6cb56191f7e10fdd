#include "level/run/LevelCountdown.h"

#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"

void LevelCountdown::StartGame() {
    _countdown = NormalDuration;
    _isNormalCountdown = true;
    Vazi->SoftBody->FreezePosition();
}

void LevelCountdown::UpdateCountdown() {
    if (_countdown <= -1) return;
    _countdown -= Time::RealDelta();
    if (_countdown > 0 || !_isNormalCountdown) return;
    Vazi->SoftBody->UnfreezePosition();
    if (!CanBoost()) _isNormalCountdown = false;
}
