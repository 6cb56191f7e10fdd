#include <benchmark/benchmark.h>

#include "devtools/autopilot/LevelTrial.h"
#include "engine/core/Loop.h"
#include "engine/render/Window.h"
#include "hazards/projectiles/Projectile.h"
#include "level/objects/LevelObject.h"
#include "level/patterns/PatternDatabase.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "level/run/LevelPatternGenerator.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/input/Player.h"
#include "simulation/run/GameManager.h"
#include "support/Allocations.h"
#include "support/GameContent.h"

// A frame among hazards against one in an empty pattern, both without their picture: at most three times as
// long, and no memory.
namespace {

constexpr int RoundFrames = 100;  // for so long what was broken stays in the air
constexpr int BreakFrames = 12;   // in which it breaks, and starts its tasks
constexpr int Rounds = 20, WarmRounds = 30;

// A run of one pattern. The ball thrusts on the spot, a little behind the entry.
class OnePattern {
public:
    OnePattern(const std::string& name, PatternData::PatternDifficulty difficulty) {
        UseGameContent();
        if (Window::IsOpen()) Window::Open(Window::Kind::ForPictures);  // left by another benchmark
        Random::Seed(1);
        SceneObject::Create("Game")->Add<GameManager>();
        for (const char* part : {"sounds", "run/pattern_database", "run/gameplay"}) Clone(Scenes::Template(part));
        Level::Instance()->Countdown.CanShowCountdown = false;
        Loop::Frames(1);

        std::shared_ptr<LevelData> level = LevelTrial::FindLevel("Kettle Hills");
        LevelTrial::RestrictTo(*level, {IdOf(name, level->Theme)});
        LevelTrial::RestrictTo(*level, difficulty);
        LevelManager::Instance()->TryOut(level);
        Level::Instance()->Countdown.CanShowCountdown = true;
        Loop::Frames(300);

        _ball = Level::Instance()->Vazi;
        Destroy(_ball->Get<Player>());
        _ball->Lifetime->CanEnd = false;
        Place = Level::Instance()->PatternGenerator->Current()->Node().ToWorld({300, 200});
    }
    ~OnePattern() { Loop::Clear(); }

    void Frame() {
        _ball->SoftBody->SetPosition(Place);
        _ball->SoftBody->SetVelocityToAllBodies({450, 0});
        _ball->CommandDirection = {1, 0};
        _ball->CommandSweatPack = true;
        Loop::Frames(1);
    }

    Vector2 Place;

private:
    static std::string IdOf(const std::string& name, ThemeManager::ThemeType theme) {
        PatternLoader& patterns = *PatternDatabase::Instance()->CurrentVersion;
        for (; !patterns.IsThemeLoaded(theme); Loop::Frames(1)) patterns.LoadThemePatterns(theme);
        for (const auto& pattern : patterns.PatternData)
            if (pattern && pattern->Name == name) return pattern->Id;
        throw std::runtime_error("There is no pattern " + name);
    }

    Ref<Vazi> _ball;
};

LevelObject* AddHazard(const std::string& kind, Vector2 position, float angle = 0) {
    auto* hazard = Clone(Scenes::Template("hazards/" + kind))->Get<LevelObject>();
    hazard->Node().SetPosition(position);
    hazard->Node().SetRotation(angle);
    hazard->Initialize(true);
    hazard->PostInitObjectLinking(true, {});
    return hazard;
}

struct Cost {
    double Seconds = 1;      // of a frame, in the least disturbed round
    double Allocations = 0;  // of a frame after the break
    double AllocationsOfBreak = 0;
    double Projectiles = 0;  // in flight
};

double AllocationsIn(OnePattern& run, int frames) {
    int64_t before = CountAllocations();
    while (frames-- > 0) run.Frame();
    return double(CountAllocations() - before);
}

// `beforeRound` is not measured.
Cost Measure(OnePattern& run, const std::function<void()>& beforeRound) {
    Cost cost;
    for (int round = -WarmRounds; round < Rounds; ++round) {
        beforeRound();
        std::clock_t start = std::clock();
        double ofBreak = AllocationsIn(run, BreakFrames);
        double afterBreak = AllocationsIn(run, RoundFrames - BreakFrames);
        if (round < 0) continue;
        cost.Seconds = std::min(cost.Seconds, double(std::clock() - start) / CLOCKS_PER_SEC / RoundFrames);
        cost.Allocations += afterBreak / (Rounds * (RoundFrames - BreakFrames));
        cost.AllocationsOfBreak += ofBreak / Rounds;
        cost.Projectiles += double(PoolManager::Instance()->ActiveRoot->GetAllInChildren<Projectile>().size()) / Rounds;
    }
    return cost;
}

Cost MeasureEmpty() {
    OnePattern run("Start", PatternData::PatternDifficulty::Easy);
    return Measure(run, [] {});
}

Cost MeasureBusy() {
    OnePattern run("Pea Alley", PatternData::PatternDifficulty::Expert);
    // One after the other, so that there are always about as many corns in the air.
    for (int i = 0; i < 15; ++i) {
        AddHazard("spray", run.Place + Vector2(450 + 70 * i, -220));
        Loop::Frames(8);
    }
    LevelObject* broken[] = {AddHazard("crowd", run.Place - Vector2(0, 60)),
                             AddHazard("barrier", run.Place - Vector2(0, 160))};
    // Whole again, they find the ball in their middle.
    return Measure(run, [&] {
        for (LevelObject* breakable : broken) breakable->Initialize(true);
    });
}

void BusiestPatternFrame(benchmark::State& state) {
    for (auto _ : state) {
        Cost empty = MeasureEmpty(), busy = MeasureBusy();
        state.SetIterationTime(busy.Seconds);
        state.counters["times_empty"] = busy.Seconds / empty.Seconds;
        state.counters["projectiles"] = busy.Projectiles;
        state.counters["allocations"] = busy.Allocations;
        state.counters["allocations_of_break"] = busy.AllocationsOfBreak;
        if (busy.Seconds > 3 * empty.Seconds) state.SkipWithError("takes more than three empty frames");
    }
}
BENCHMARK(BusiestPatternFrame)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);

}  // namespace
