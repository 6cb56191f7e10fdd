#include <benchmark/benchmark.h>

#include "Program.h"
#include "SeasonedGame.h"
#include "app/script/ScriptPlayer.h"

namespace {

// Milliseconds of each frame, while somebody spends and claims.
std::vector<double> Spend() {
    Random::Seed(1);
    SeasonedGame game;
    game.SettleInMenu(true);
    ScriptPlayer player(ScriptFile::Read(BesideThisProgram("../bench/purchases.txt")));
    std::vector<double> frames;
    while (player.Advance()) {
        const double start = Now();
        game.DrawnFrame();
        frames.push_back((Now() - start) * 1000);
    }
    return frames;
}

// No frame in which something is bought, claimed or unwrapped lasts longer than the screen shows it. The same frames
// come each time, so the least of several counts: a busy machine disturbs some.
void SlowestFrameOfPurchases(benchmark::State& state) {
    constexpr int Times = 4;
    constexpr double MostMilliseconds = 16;
    const int errorsBefore = Log::ErrorCount();
    std::vector<double> frames;
    for (auto _ : state)
        for (int time = 0; time < Times; ++time) {
            const std::vector<double> now = Spend();
            if (frames.empty()) frames = now;
            if (now.size() != frames.size()) return state.SkipWithError("he does not do the same each time");
            std::ranges::transform(frames, now, frames.begin(), [](double a, double b) { return std::min(a, b); });
        }
    if (Log::ErrorCount() > errorsBefore) return state.SkipWithError("he cannot buy all that he wants");
    const auto slowest = std::ranges::max_element(frames);
    state.counters["milliseconds"] = *slowest;
    if (*slowest > MostMilliseconds) state.SkipWithError("a frame takes too long");
}
BENCHMARK(SlowestFrameOfPurchases)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
