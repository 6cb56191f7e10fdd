// What a frame of a run costs without its picture: the trial course with two balls that thrust and wear
// every power-up, their drops, and all that lies along the way. At most 2 ms, and no memory.
#include "Ratio.h"
#include "engine/core/Loop.h"
#include "engine/core/Scene.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/GhostEffect.h"
#include "simulation/effects/PowerupEffects.h"
#include "simulation/input/Player.h"
#include "support/Allocations.h"
#include "support/GameContent.h"

namespace {

constexpr float Forever = 1e9f;

void PrepareBall(Vazi& ball) {
    ball.CommandDirection = {0.9f, 0.5f};
    ball.CommandSweatPack = true;
    ball.CurrentLifetimeDepletionRate = 0;
    ball.ActivateEffect(std::make_shared<RuvizazMagnetEffect>(Forever, EffectType::Magnet));
    ball.ActivateEffect(std::make_shared<SweatNovaEffect>(Forever, EffectType::SweatNova));
    ball.ActivateEffect(std::make_shared<FireEffect>(Forever, EffectType::Fire));
    ball.ActivateEffect(std::make_shared<SoftCurrencyMultiplierEffect>(Forever, EffectType::Currency, 2.f));
    ball.ActivateEffect(std::make_shared<GhostEffect>(&ball, 0.25f, Forever, EffectType::GhostPowerup));
}

void CourseFrame(benchmark::State& state) {
    UseGameContent();
    Scenes::Load("course");
    Loop::Frames(200);  // the countdown
    Vazi* first = Scenes::FindFirst<Vazi>();
    Destroy(first->Get<Player>());
    Vazi* second = Clone(first);
    second->Init(nullptr);
    second->SetStartingPosition(first->Position() + Vector2(0, 80));
    for (Vazi* ball : {first, second}) PrepareBall(*ball);
    Loop::Frames(300);  // until the pools are warm

    int64_t before = CountAllocations(), frames = 0;
    for (auto _ : state) {
        Loop::Frames(1);
        ++frames;
    }
    state.counters["allocations"] = double(CountAllocations() - before) / double(frames);
    Loop::Clear();
}
BENCHMARK(CourseFrame)->Unit(benchmark::kMillisecond)->Iterations(600);

}  // namespace
