#include "simulation/run/TimeScaleManager.h"

#include "level/run/Level.h"
#include "presentation/windows/UIController.h"
#include "simulation/run/GameManager.h"

COMPONENT(TimeScaleManager, Component, IsPaused)

bool TimeScaleManager::IsPaused() const { return UIController::CoversRun(); }

void TimeScaleManager::Change(float newTimeScale, float timeSecond) {
    _timeLeft = timeSecond;
    _scale = newTimeScale;
    Time::SetScale(newTimeScale);
}

void TimeScaleManager::Reset() {
    _timeLeft = 0;
    Time::SetScale(1);
}

void TimeScaleManager::OnFrame() {
    Level* level = Level::Instance();
    bool isResuming = level && level->IsPaused() && !level->Countdown.IsNormalCountdown() &&
                      !GameManager::Instance()->IsEditing;
    if (IsPaused() || isResuming) Time::SetScale(0);
    else if (_timeLeft <= 0) Time::SetScale(1);
    else {
        _timeLeft -= Time::RealDelta();
        Time::SetScale(_scale);
    }
}
