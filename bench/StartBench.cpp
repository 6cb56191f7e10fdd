#include <benchmark/benchmark.h>

#include "Memory.h"
#include "VirtualDisplay.h"
#include "level/patterns/PatternListData.h"
#include "support/GameContent.h"
#include "support/TemporaryFolder.h"

// The game as its player starts it: a program of its own, on a display, with sound, drawn by the software renderer.
namespace {

// ---- the waits that belong to the game ----

// One file of patterns is read in each frame. The game starts with those of its first levels and those that all share.
double SecondsForPatterns(bool (*isRead)(const std::vector<ThemeManager::ThemeType>&)) {
    UseGameContent();
    const auto list = Resources::Load<PatternListData>("patterns/Current");
    const auto count = std::ranges::count_if(list->PatternAssetDatas, isRead, &PatternAssetData::Themes);
    return double(count) / 60;
}
bool IsReadAtStart(const std::vector<ThemeManager::ThemeType>& themes) {
    using enum ThemeManager::ThemeType;
    return themes.empty() || std::ranges::count(themes, Vape) || std::ranges::count(themes, Tutorial);
}
bool IsReadForItsRun(const std::vector<ThemeManager::ThemeType>& themes) {
    return !IsReadAtStart(themes) && std::ranges::count(themes, ThemeManager::ThemeType::Beach);
}

// ---- starting ----

// Seconds, the least of several starts: a busy machine disturbs some.
struct Start {
    double FirstPicture = 1e9, ToMenu = 1e9, ToCountdown = 1e9;
    double MenuMegabytes = 0, RunMegabytes = 0;
};

void StartTriangle(VirtualDisplay& display, double& firstPicture) {
    const double start = Now();
    const Program triangle({BesideThisProgram("triangle")});
    display.WaitForPicture();
    firstPicture = std::min(firstPicture, Now() - start);
}

void StartGame(VirtualDisplay& display, const std::string& player, Start& least) {
    constexpr double Patience = 60;
    const double start = Now();
    Program game({BesideThisProgram("game"), "--size", "1280x720", "--profile", player, "--watch",
                  "LoadingFlowManager:LoadingFlowManager.IsLoadingCompleted", "--watch", "LabelCountdown:active"});
    display.WaitForPicture();
    const double shown = Now();
    if (!game.WaitFor("IsLoadingCompleted,true", Patience))
        throw std::runtime_error("the game does not reach its menu");
    const double inMenu = Now();
    sleep(1);
    least.MenuMegabytes = std::max(least.MenuMegabytes, MegabytesOf(game.Id()));
    const double played = Now();
    display.PressReturn();
    if (!game.WaitFor("LabelCountdown:active,true", Patience)) throw std::runtime_error("Play starts no run");
    const double counting = Now();
    sleep(4);
    least.RunMegabytes = std::max(least.RunMegabytes, MegabytesOf(game.Id()));

    least.FirstPicture = std::min(least.FirstPicture, shown - start);
    least.ToMenu = std::min(least.ToMenu, inMenu - shown);
    least.ToCountdown = std::min(least.ToCountdown, counting - played);
}

// The first picture comes within twice the time of a bare program's triangle. From there to the menu, and from Play to
// the countdown, the game takes the waits that belong to it and at most as long again as its first picture.
void StartOfTheGame(benchmark::State& state) {
    constexpr int Starts = 5;
    constexpr double HandOver = 2;    // the loading screen covers the menu for so long when that is ready
    constexpr double Curtain = 0.42;  // is drawn across the menu before the run begins to load
    constexpr double MostByTriangle = 2, MostMegabytes = 250;
    TemporaryFolder folder;
    const std::string player = folder.Path + "/player";
    if (!Program({BesideThisProgram("game"), "--profile", player, "--make-seasoned"}).WaitFor("Meet him", 60))
        return state.SkipWithError("there is no player");

    VirtualDisplay display;
    setenv("SDL_AUDIODRIVER", "dummy", true);
    double triangle = 1e9;
    Start game;
    for (auto _ : state)
        for (int i = 0; i < Starts; ++i) {
            StartTriangle(display, triangle);
            StartGame(display, player, game);
        }

    const double toMenu = game.ToMenu - HandOver - SecondsForPatterns(IsReadAtStart);
    const double toCountdown = game.ToCountdown - Curtain - SecondsForPatterns(IsReadForItsRun);
    auto& counters = state.counters;
    counters["a bare triangle, s"] = triangle;
    counters["first picture, s"] = game.FirstPicture;
    counters["then to the menu, without its waits, s"] = toMenu;
    counters["from Play to the countdown, without its waits, s"] = toCountdown;
    counters["memory in the menu, MB"] = game.MenuMegabytes;
    counters["memory in a run, MB"] = game.RunMegabytes;
    // A failure prints no counters.
    std::string faults;
    if (game.FirstPicture > MostByTriangle * triangle)
        faults += fmt::format("first picture after {:.2f} s, a triangle after {:.2f} s. ", game.FirstPicture, triangle);
    if (std::max(toMenu, toCountdown) > game.FirstPicture)
        faults += fmt::format(
            "{:.2f} s of loading to the menu, {:.2f} s to the countdown, but {:.2f} s to the first picture. ", toMenu,
            toCountdown, game.FirstPicture);
    if (std::max(game.MenuMegabytes, game.RunMegabytes) > MostMegabytes)
        faults += fmt::format("{:.0f} MB in the menu, {:.0f} MB in a run. ", game.MenuMegabytes, game.RunMegabytes);
    if (!faults.empty()) state.SkipWithError(faults.c_str());
}
BENCHMARK(StartOfTheGame)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
