#include <benchmark/benchmark.h>

#include "SeasonedGame.h"
#include "metagame/equipment/EquipmentGenerator.h"
#include "metagame/events/EventManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "support/Allocations.h"

namespace {

// A frame of all managers with nothing to do: under 1 % of a frame at 60 Hz, and no memory asked for.
void IdleManagers(benchmark::State& state) {
    constexpr double MostSeconds = 0.01 / 60;
    SeasonedGame game;
    if (!game.IsLoaded()) return state.SkipWithError("the game does not start");
    std::vector<Component*> managers = EventManager::Instance()->Node().Parent()->GetAllInChildren<Component>();
    managers.insert(managers.end(), {LootBoxManager::Instance(), EquipmentGenerator::Instance()});

    int64_t allocations = -CountAllocations();
    auto start = std::chrono::steady_clock::now();
    for (auto _ : state)
        for (Component* manager : managers) manager->OnFrame();
    std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    allocations += CountAllocations();

    state.counters["allocations"] = double(allocations);
    if (allocations > 0) state.SkipWithError("idle managers ask for memory");
    if (time.count() > MostSeconds * double(state.iterations())) state.SkipWithError("idle managers take too long");
}
BENCHMARK(IdleManagers)->Iterations(60 * 60);  // a minute: well before the next event or chest is due

}  // namespace
