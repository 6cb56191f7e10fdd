#include <benchmark/benchmark.h>

#include "engine/audio/AudioSource.h"
#include "engine/audio/Mixer.h"
#include "engine/core/Loop.h"

using namespace engine;

// One second of sound with so many effects at once, at slightly different speeds: the share of a core is
// the time divided by a second.
static void Effects(benchmark::State& state) {
    std::vector<float> samples;
    for (int i = 0; i < 48000; ++i) samples.push_back(std::sin(float(i) * 0.05f));
    auto clip = AudioClip::FromSamples(samples, 1, 48000);
    for (int i = 0; i < state.range(0); ++i) {
        auto* source = SceneObject::Create("effect")->Add<AudioSource>();
        source->Clip = clip;
        source->Loop = true;
        source->Pitch = 0.9f + 0.004f * float(i);
        source->Play();
    }
    std::vector<float> second(48000 * 2);
    for (auto _ : state) Mixer::Render(second);
    Loop::Clear();
    Mixer::Render(second);
}
BENCHMARK(Effects)->Arg(0)->Arg(50)->Unit(benchmark::kMillisecond);
