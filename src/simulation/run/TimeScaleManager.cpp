/*
 * Sets the time scale anew each frame: zero while something covers the run or play is resuming,
 * the scale given to Change while its time lasts, and otherwise 1.
 */
#include "simulation/run/TimeScaleManager.h"

#include "level/run/Level.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/RunUi.h"

COMPONENT(TimeScaleManager, Component, IsPaused)

namespace {
bool IsWindowInFront() {
    const RunUi& ui = RunUi::Current();
    return ui.IsPauseMenuVisible() || ui.AreResultsVisible() || ui.IsInGameMessageVisible();
}

bool IsPopupInRun() {
    const GameManager* game = GameManager::Instance();
    return RunUi::Current().IsPopupVisible() && game->IsInGame() && !game->IsEditing;
}

bool IsResuming() {
    const Level* level = Level::Instance();
    return level && level->Countdown.IsRunning() && !level->Countdown.IsNormalCountdown() &&
           !GameManager::Instance()->IsEditing;
}
}  // namespace

bool TimeScaleManager::IsPaused() const {
    return IsWindowInFront() || IsPopupInRun() || RunUi::Current().IsInspectorVisible();
}

bool TimeScaleManager::IsPauseMenuOpened() { return RunUi::Current().IsPauseMenuVisible(); }

void TimeScaleManager::Change(float newTimeScale, float timeSecond) {
    _timeLeft = timeSecond;
    _scale = newTimeScale;
    Time::SetScale(newTimeScale);
}

void TimeScaleManager::Reset() {
    // With no time left OnFrame ignores _scale, so that one can stay as it is.
    _timeLeft = 0;
    Time::SetScale(1);
}

void TimeScaleManager::OnFrame() {
    if (IsPaused() || IsResuming())
        Time::SetScale(0);
    else if (_timeLeft <= 0)
        Time::SetScale(1);
    else {
        // Real time is counted, as scaled time would stretch a slowdown. A pause skips this
        // branch, so a change with 0.2 seconds left still has them afterwards.
        _timeLeft -= Time::RealDelta();
        Time::SetScale(_scale);
    }
}
