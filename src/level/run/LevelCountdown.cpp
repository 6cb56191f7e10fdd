/*
 * Counts down in real time before a run and after a pause. Both kinds share _countdown, and
 * _isNormalCountdown tells them apart: only the normal one freezes the ball's position and allows
 * a boost. Update first looks for the end of a pause, then counts on past 0 until -1.
 */
#include "level/run/LevelCountdown.h"

#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/run/RunUi.h"
#include "simulation/run/TimeScaleManager.h"

RECORD(LevelCountdown, void, NormalDuration, PauseDuration, BoostTreshold)

void LevelCountdown::StartGame() {
    Reset();
    ReleaseVazi();
    if (!CanShowCountdown) return;
    _isNormalCountdown = true;
    SetCountdown(NormalDuration);
    HoldVazi();
}

void LevelCountdown::Reset() {
    _wasGamePaused = false;
    _isNormalCountdown = false;
    // Idle lies far below -1, so neither IsRunning nor GoTime holds and Update does not count.
    _countdown = Idle;
}

void LevelCountdown::EndCountdown() {
    if (_isNormalCountdown) ReleaseVazi();
}

void LevelCountdown::SkipCountdown() {
    if (!IsRunning()) return;
    // Exactly 0 still counts as "GO", so Update carries on to -1 from here and a start boost stays
    // possible.
    SetCountdown(0);
    _wasGamePaused = false;
    EndCountdown();
    if (TimeScaleManager* time = TimeScaleManager::Instance()) time->Reset();
}

void LevelCountdown::Update() {
    CanUpdateCountdown = !RunUi::Current().IsEventBannerVisible();
    CheckInGamePause();
    if (CanUpdateCountdown && !_wasGamePaused && _countdown > -1) UpdateCountdown();
}

void LevelCountdown::CheckInGamePause() {
    TimeScaleManager* time = TimeScaleManager::Instance();
    bool isPaused = time && time->IsPaused();
    // True only in the one frame after a pause: paused at the last check, not paused now.
    bool hasResumed = std::exchange(_wasGamePaused, isPaused) && !isPaused;
    if (!hasResumed || Vazi->IsDead() || !CanShowCountdown) return;
    // A start countdown broken off by a pause begins again at full length: with 1.2 seconds left
    // it goes back to 3.
    if (_isNormalCountdown && IsRunning()) return SetCountdown(NormalDuration);
    _isNormalCountdown = false;
    SetCountdown(PauseDuration);
    time->Pause();
}

void LevelCountdown::UpdateCountdown() {
    SetCountdown(_countdown - Time::RealDelta());
    if (IsRunning()) return;
    EndCountdown();
    // Comes here in each frame below 0. At -0.1 a boost is still open with a threshold of 0.25, so
    // the flag stays; at -0.25 it is cleared, and EndCountdown no longer releases the ball.
    if (!CanBoost()) _isNormalCountdown = false;
}

void LevelCountdown::SetCountdown(float seconds) {
    _countdown = seconds;
    // Rounds up: 2.1 shows 3, and -0.4 shows 0. The text is rebuilt only when that number changes.
    int shown = int(std::ceil(seconds));
    if (std::exchange(_oldCountdown, shown) != shown) _oldCountdownString = std::to_string(shown);
}

void LevelCountdown::HoldVazi() { Vazi->SoftBody->FreezePosition(); }
void LevelCountdown::ReleaseVazi() { Vazi->SoftBody->UnfreezePosition(); }
