#include "app/RunAtExit.h"

#include "engine/core/Loop.h"
#include "foundation/Engine.h"
#include "level/run/LevelManager.h"
#include "screens/main/run/UIPause.h"

void SettleRunAtExit() {
    constexpr int MostFrames = 60;
    const Ref<LevelManager> levels = LevelManager::Instance();
    // A run that the backend has opened already begins first; otherwise the start is given up, and costs no ticket.
    for (int frame = 0; levels && levels->IsGameLoading && frame < MostFrames; ++frame) {
        levels->StopTasks();
        Loop::Frame(Loop::FixedFrame);
    }
    if (!levels || (levels->InPlay && !UIPause::MayGiveUp())) return;
    if (levels->InPlay) levels->EndGame(LevelManager::FinishReasons::Quit);
    // The backend hears of it in the next frames, as of a run that has only just ended.
    for (int frame = 0; levels && !levels->IsBetweenRuns() && frame < MostFrames; ++frame)
        Loop::Frame(Loop::FixedFrame);
}
