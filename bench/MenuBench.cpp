#include <ctime>

#include <benchmark/benchmark.h>

#include "SeasonedGame.h"
#include "engine/render/DrawList.h"
#include "engine/render/Window.h"
#include "screens/UIController.h"
#include "support/Allocations.h"

namespace {

// In the place of the local backend, whose look into its database once a second is a server's work, not the menu's.
class IdleBackend : public BackendClient {
public:
    int Requests = 0;

    bool Available() const override { return true; }
    bool Authenticated() const override { return true; }
    void Send(const BackendRequest&, Callback, Callback) override { ++Requests; }
};

double SecondsOfThisThread() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

// The seasoned player looks at the level screen: whole frames of the game up to the finished list of what is drawn.
// They take under 3 % of a frame at 60 Hz and ask for no memory. The calendar stands still, so no countdown changes.
void MainMenuAtRest(benchmark::State& state) {
    constexpr double MostShare = 0.03;
    constexpr int FramesToSettle = 8 * 60;
    Window::Open(Window::Kind::ForPictures);
    SeasonedGame game;
    if (!game.IsLoaded()) return state.SkipWithError("the game does not start");

    Loop::Frames(FramesToSettle);
    const UIController& windows = *UIController::Instance();
    while (windows.UIPopupContainer->HasVisiblePopup()) {  // what greets him
        windows.UIPopupContainer->CloseCurrentPopup();
        Loop::Frames(60);
    }
    if (!windows.IsCurrentWindow(windows.LevelsMenu.Get())) return state.SkipWithError("the levels are not in front");

    auto backend = std::make_shared<IdleBackend>();
    BackendClient::Use(backend);
    windows.Get<Canvas>()->InWorld = true;  // such a canvas can be drawn into any list
    Recording picture;
    auto frame = [&] {
        Loop::Frames(1);
        DrawList& list = picture.Start();
        for (Canvas* canvas : Canvas::InFront()) canvas->Draw(list);
    };
    for (int i = 0; i < FramesToSettle; ++i) frame();
    if (picture.IsEmpty()) return state.SkipWithError("nothing is drawn");

    int64_t allocations = 0;
    const double start = SecondsOfThisThread();
    for (auto _ : state) {
        allocations -= CountAllocations();
        frame();
        allocations += CountAllocations();
    }
    const double share = (SecondsOfThisThread() - start) / double(state.iterations()) * 60;

    state.counters["percent of a frame"] = share * 100;
    if (allocations > 0) state.SkipWithError(fmt::format("the menu asks for memory {} times", allocations).c_str());
    if (backend->Requests > 0) state.SkipWithError("the menu keeps asking the backend");
    if (share > MostShare) state.SkipWithError("the menu takes too long");
}
BENCHMARK(MainMenuAtRest)->Iterations(20 * 60)->Unit(benchmark::kMicrosecond);

}  // namespace
