// Each benchmark measures its own baseline and prints the ratio, or counts what must not happen.
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/core/Loop.h"
#include "engine/core/Scene.h"
#include "foundation/PoolManager.h"
#include "foundation/Routine.h"
#include "foundation/WPath.h"
#include "support/Allocations.h"

namespace {
// The quickest of all runs: what the work itself takes, without what else the machine does.
struct Quickest {
    double Seconds = 1e9;
    template <class F>
    void Run(F work) {
        auto start = std::chrono::steady_clock::now();
        work();
        Seconds = std::min(Seconds, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
};

// 1000 of them against a loop over as many std::function calls. The wish: at most 3 times as long.
void RunningRoutines(benchmark::State& state) {
    int64_t calls = 0;
    auto work = [&calls] { return ++calls > 0; };
    std::vector<std::function<bool()>> functions(1000, work);
    for (int i = 0; i < 1000; ++i) Routine::While(work).Run();
    auto* manager = Scenes::FindFirst<RoutineManager>();

    Quickest plain, routines;
    for (auto _ : state) {
        plain.Run([&] {
            for (auto& function : functions) benchmark::DoNotOptimize(function());
        });
        routines.Run([&] { manager->OnFrame(); });
    }
    benchmark::DoNotOptimize(calls);
    state.counters["ratio"] = routines.Seconds / plain.Seconds;
    Loop::Clear();
}

class Spark : public Component, public IPoolable {
public:
    void Initialize() override {}
    void Terminate() override {}
};

void WarmPool(benchmark::State& state) {
    SceneObject* root = SceneObject::Create("pools");
    auto* pools = root->Add<PoolManager>([&](PoolManager& manager) {
        manager.ActiveRoot = SceneObject::Create("active", root);
        manager.InactiveRoot = SceneObject::Create("inactive", root);
    });
    auto* original = SceneObject::Create("spark")->Add<Spark>();
    std::vector<Spark*> sparks(100);
    auto use = [&] {
        for (Spark*& spark : sparks) spark = pools->Create(original, {1, 2});
        for (Spark* spark : sparks) pools->Recycle(spark);
    };
    use();
    int64_t before = CountAllocations();
    for (auto _ : state) use();
    if (CountAllocations() != before) state.SkipWithError("taking from a warm pool and giving back asks for memory");
    Loop::Clear();
}

// A question to the whole path against one to a segment that is known.
void PointOnPath(benchmark::State& state) {
    auto* path = SceneObject::Create("path")->Add<WPath>([](WPath& p) {
        for (int i = 0; i <= 50; ++i) {
            p.Nodes().push_back(std::make_shared<WPath::PathNode>());
            p.Last()->LocalPosition = {float(i) * 100, i % 2 * 50.f};
        }
    });
    Quickest segment, whole;
    for (auto _ : state) {
        segment.Run([&] {
            for (int i = 0; i < 1000; ++i) benchmark::DoNotOptimize(path->GetPoint(i % 50, 1, float(i) / 1000));
        });
        whole.Run([&] {
            int index, direction;
            float share;
            for (int i = 0; i < 1000; ++i)
                benchmark::DoNotOptimize(path->GetPoint(float(i) / 1000, false, index, direction, share));
        });
    }
    state.counters["ratio"] = whole.Seconds / segment.Seconds;
    Loop::Clear();
}

BENCHMARK(RunningRoutines)->Unit(benchmark::kMicrosecond);
BENCHMARK(WarmPool)->Unit(benchmark::kMicrosecond);
BENCHMARK(PointOnPath)->Unit(benchmark::kMicrosecond);
}  // namespace

COMPONENT(Spark, Component)
