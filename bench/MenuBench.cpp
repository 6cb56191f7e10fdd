#include <benchmark/benchmark.h>

#include "SeasonedGame.h"
#include "engine/render/Window.h"
#include "screens/UIController.h"
#include "support/Allocations.h"

namespace {

// The seasoned player looks at the level screen: whole frames of the game up to the finished list of what is drawn.
// They take under 3 % of a frame at 60 Hz and ask for no memory. The calendar stands still, so no countdown changes.
void MainMenuAtRest(benchmark::State& state) {
    constexpr double MostShare = 0.03;
    Window::Open(Window::Kind::ForPictures);
    SeasonedGame game;
    if (!game.IsLoaded()) return state.SkipWithError("the game does not start");

    game.SettleInMenu();
    const UIController& windows = *UIController::Instance();
    if (!windows.IsCurrentWindow(windows.LevelsMenu.Get())) return state.SkipWithError("the levels are not in front");
    if (game.Picture.IsEmpty()) return state.SkipWithError("nothing is drawn");

    int64_t allocations = 0;
    const double start = SecondsOfThisThread();
    for (auto _ : state) {
        allocations -= CountAllocations();
        game.DrawnFrame();
        allocations += CountAllocations();
    }
    const double share = (SecondsOfThisThread() - start) / double(state.iterations()) * 60;

    state.counters["percent of a frame"] = share * 100;
    if (allocations > 0) state.SkipWithError(fmt::format("the menu asks for memory {} times", allocations).c_str());
    if (game.Server->Requests > 0) state.SkipWithError("the menu keeps asking the backend");
    if (share > MostShare) state.SkipWithError("the menu takes too long");
}
BENCHMARK(MainMenuAtRest)->Iterations(20 * 60)->Unit(benchmark::kMicrosecond);

}  // namespace
