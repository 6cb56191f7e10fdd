#include <benchmark/benchmark.h>

#include "app/SeasonedPlayer.h"
#include "backend/request/BackendClient.h"
#include "backend/user/GameConfigurationManager.h"
#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "engine/data/Files.h"
#include "metagame/equipment/EquipmentGenerator.h"
#include "metagame/events/EventManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "services/Services.h"
#include "startup/flow/LoadingFlowManager.h"
#include "support/Allocations.h"
#include "support/GameContent.h"
#include "support/TemporaryFolder.h"

namespace {

// The game of a player who has played for some days, started up to its menu.
class SeasonedGame {
public:
    SeasonedGame() {
        UseGameContent();
        Files::SetDataFolder(_folder.Path);
        Clock::Replace(_clock);
        MakeSeasonedPlayer(_clock);
        UseLocalServices();
        Scenes::Load("Loading");
        for (int frame = 0; frame < 30 * 60 && !IsLoaded(); ++frame) {
            _clock->Nanoseconds += Loop::FixedFrame;
            Loop::Frames(1);
        }
    }
    ~SeasonedGame() {
        Loop::Clear();
        SceneFile::Clear();
        BackendClient::Use(nullptr);
        GameConfigurationManager::Reset();
        Clock::Replace(nullptr);
        Files::SetDataFolder(_usualFolder);
        Resources::SetRoots({});
    }
    static bool IsLoaded() {
        return LoadingFlowManager::Instance() && LoadingFlowManager::Instance()->IsLoadingCompleted();
    }

private:
    std::string _usualFolder = Files::DataFolder();
    TemporaryFolder _folder;
    std::shared_ptr<ManualClock> _clock = std::make_shared<ManualClock>();
};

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
