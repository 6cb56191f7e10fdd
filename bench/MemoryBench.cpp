/*
 * Measures how much memory the game takes in its menu, during short runs through its worlds and
 * back in the menu afterwards. The benchmark's body is entered in two processes: the outer one
 * only starts a fresh copy of the program and reads three numbers back, the inner one plays and
 * reports them. Only the outer one judges them, against MostMegabytes.
 */
#include <benchmark/benchmark.h>

#include "Memory.h"
#include "OwnProcess.h"
#include "SeasonedGame.h"
#include "devtools/autopilot/Autopilot.h"
#include "engine/audio/Mixer.h"
#include "engine/render/Window.h"
#include "level/patterns/PatternDatabase.h"
#include "level/run/LevelManager.h"
#include "screens/main/run/UIGameOver.h"
#include "screens/main/run/UIPause.h"

namespace {

constexpr int Runs = 50;
constexpr double MostMegabytes = 250;

// Everything that a run needs is there once it has been drawn.
double MegabytesWhenDrawn() {
    Window::ReadRgb();
    return MegabytesOf(getpid());
}

std::vector<std::shared_ptr<LevelData>> Worlds() {
    std::vector<std::shared_ptr<LevelData>> worlds;
    for (const auto& level : LevelManager::Instance()->AllLevels())
        if (level->Theme != ThemeManager::ThemeType::Tutorial && level->UnlockLevel > 0) worlds.push_back(level);
    return worlds;
}

// From the menu through a short run and its results, back to the menu. Answers the most that it needed.
double PlayRun(const LevelData& world) {
    const UIController& windows = *UIController::Instance();
    PatternLoader& patterns = *PatternDatabase::Instance()->CurrentVersion;
    // Loading is asked for again in each frame until the theme's patterns are there; only then is
    // the world tried out.
    for (; !patterns.IsThemeLoaded(world.Theme); Loop::Frames(1)) patterns.LoadThemePatterns(world.Theme);
    LevelManager::Instance()->TryOut(world.Clone());
    if (!LevelManager::Instance()->InPlay) throw std::runtime_error(world.Name + " does not start");
    double most = 0;
    // The second stretch adds to the first, so samples are taken after 60 and after 360 frames of
    // the run.
    for (int seconds : {1, 5}) {
        Loop::Frames(seconds * 60);
        most = std::max(most, MegabytesWhenDrawn());
    }
    windows.PauseMenu->ConfirmQuit();
    Loop::Frames(60);
    most = std::max(most, MegabytesWhenDrawn());
    Scenes::FindFirst<UIGameOver>()->Quit();
    Loop::Frames(60);
    return most;
}

struct Megabytes {
    double Menu = 0, MenuAfterwards = 0, Run = 0;
};

// The game from its menu through all worlds, again and again, with its sounds and at 1280 x 720.
Megabytes PlayAllWorlds() {
    // Has to be set before Mixer::OpenDevice: SDL's dummy driver takes the sound without a sound
    // card.
    setenv("SDL_AUDIODRIVER", "dummy", true);
    Window::Resize(1280, 720);
    Window::Open(Window::Kind::ForPictures);
    Mixer::OpenDevice();
    SeasonedGame game;
    if (!game.IsLoaded()) throw std::runtime_error("the game does not start");
    Loop::Frames(5 * 60);
    Autopilot::Engage(*Pilot::Find("good"));

    Megabytes needed{.Menu = MegabytesWhenDrawn()};
    const std::vector<std::shared_ptr<LevelData>> worlds = Worlds();
    for (size_t run = 0; run < Runs; ++run) {
        needed.Run = std::max(needed.Run, PlayRun(*worlds[run % worlds.size()]));
        // Overwritten after each run, so the last one counts, while Run keeps its highest. What
        // piles up over the runs shows as the distance to Menu.
        needed.MenuAfterwards = MegabytesWhenDrawn();
    }
    return needed;
}

void MemoryOfFiftyRuns(benchmark::State& state) {
    std::vector<double> found;
    for (auto _ : state) {
        if (OwnProcess::IsThis()) {
            const Megabytes needed = PlayAllWorlds();
            // The outer process finds these by position, so their order has to match found[0] to
            // found[2] below.
            OwnProcess::Report({needed.Menu, needed.MenuAfterwards, needed.Run});
        } else {
            found = OwnProcess::Run("MemoryOfFiftyRuns");
        }
    }
    if (OwnProcess::IsThis()) return;
    if (found.size() != 3) return state.SkipWithError("the runs do not come to their end");
    state.counters["menu, MB"] = found[0];
    state.counters["menu afterwards, MB"] = found[1];
    state.counters["most in a run, MB"] = found[2];
    if (std::ranges::max(found) > MostMegabytes)
        state.SkipWithError(fmt::format("needs {:.0f} MB", std::ranges::max(found)).c_str());
}
BENCHMARK(MemoryOfFiftyRuns)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
