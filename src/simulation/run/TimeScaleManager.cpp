#include "simulation/run/TimeScaleManager.h"

#include "devtools/inspector/UICheatsManager.h"
#include "level/run/Level.h"
#include "presentation/windows/UIController.h"
#include "presentation/windows/UIPopupContainer.h"
#include "screens/main/UIInGame.h"
#include "simulation/run/GameManager.h"

COMPONENT(TimeScaleManager, Component, IsPaused)

namespace {
bool IsWindowInFront() {
    const UIController* windows = UIController::Instance();
    if (!windows) return false;
    const UIInGame* hud = windows->InGameMenu;
    return (windows->PauseMenu && windows->PauseMenu->IsVisible()) ||
           (windows->GameOverMenu && windows->GameOverMenu->IsVisible()) ||
           (hud && hud->InGameMessage && hud->InGameMessage->IsActive());
}

bool IsPopupInRun() {
    const UIPopupContainer* popups = UIPopupContainer::Instance();
    const GameManager* game = GameManager::Instance();
    return popups && popups->HasVisiblePopup() && game->IsInGame() && !game->IsEditing;
}

bool IsInspecting() {
    const UICheatsManager* cheats = UICheatsManager::Instance();
    return cheats && cheats->HierarchyNavigator->IsVisible();
}

bool IsResuming() {
    const Level* level = Level::Instance();
    return level && level->Countdown.IsRunning() && !level->Countdown.IsNormalCountdown() &&
           !GameManager::Instance()->IsEditing;
}
}  // namespace

bool TimeScaleManager::IsPaused() const { return IsWindowInFront() || IsPopupInRun() || IsInspecting(); }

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
    if (IsPaused() || IsResuming())
        Time::SetScale(0);
    else if (_timeLeft <= 0)
        Time::SetScale(1);
    else {
        _timeLeft -= Time::RealDelta();
        Time::SetScale(_scale);
    }
}
