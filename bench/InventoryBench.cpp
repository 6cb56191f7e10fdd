/*
 * Measures the inventory screen by the time of this thread, and reports an error if an opening
 * takes longer than a sixtieth of a second or if scrolling allocates. The openings are measured
 * once each, ahead of the benchmark loop, and reported as counters; the loop itself times only the
 * scrolling.
 */
#include <benchmark/benchmark.h>

#include "SeasonedGame.h"
#include "engine/render/Window.h"
#include "metagame/equipment/EquipmentManager.h"
#include "presentation/widgets/UIAutoScrollRect.h"
#include "screens/UIController.h"
#include "screens/store/equipment/UIInventory.h"
#include "support/Allocations.h"

namespace {

// The seasoned player, here with every item, opens the inventory for the first time and again, and scrolls through it.
// Frames count up to the finished list of what is drawn.
void InventoryOfAllItems(benchmark::State& state) {
    constexpr double FrameMilliseconds = 1000.0 / 60;
    Window::Open(Window::Kind::ForPictures);
    SeasonedGame game;
    if (!game.IsLoaded()) return state.SkipWithError("the game does not start");
    game.SettleInMenu();
    // The quantity runs from 0 to 3, so item 6 is owned twice and item 8 not at all, though it has
    // an entry.
    for (const auto& [id, item] : EquipmentManager::Config().EquipmentData)
        EquipmentManager::EquipmentsData()[id] = std::make_shared<Data::Equipment::EquipmentData>(
            Data::Equipment::EquipmentData{.EquipmentID = id, .Level = 1, .Quantity = id % 4});

    UIInventory& inventory = *UIController::Instance()->InventoryMenu;
    auto millisecondsToOpen = [&] {
        const double start = SecondsOfThisThread();
        inventory.Show();
        game.DrawnFrame();
        return (SecondsOfThisThread() - start) * 1000;
    };
    const double first = millisecondsToOpen();
    inventory.Hide();
    for (int i = 0; i < 30; ++i) game.DrawnFrame();
    const double again = millisecondsToOpen();

    int step = 0;
    auto scroll = [&] {
        // The share swings between 1 and 0, and a full swing takes about 126 steps. The 300 steps
        // before the measurement therefore pass the whole list several times.
        inventory.AutoScrollTorvek->ScrollRect().SetShare({0, 0.5f + 0.5f * std::cos(float(++step) / 20)});
        game.DrawnFrame();
    };
    while (step < 300) scroll();  // every card has been seen
    int64_t allocations = 0;
    for (auto _ : state) {
        // Subtracting the count before and adding it after leaves just the difference: 500 before
        // and 503 after add 3.
        allocations -= CountAllocations();
        scroll();
        allocations += CountAllocations();
    }

    state.counters["first opening, ms"] = first;
    state.counters["next opening, ms"] = again;
    state.counters["allocations"] = double(allocations);
    if (allocations > 0) state.SkipWithError(fmt::format("scrolling asks for memory {} times", allocations).c_str());
    if (std::max(first, again) > FrameMilliseconds)
        state.SkipWithError(fmt::format("opening takes {:.1f} ms", std::max(first, again)).c_str());
}
// The count is fixed because the library would otherwise call the function again with more
// iterations, repeating the whole set-up and both openings.
BENCHMARK(InventoryOfAllItems)->Iterations(10 * 60)->Unit(benchmark::kMicrosecond);

}  // namespace
