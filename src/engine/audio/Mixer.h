#pragma once
#include <span>
#include <string_view>

namespace engine {

// Groups: Music; SFX with SFXGame and SFXUI; Voice. Gains in decibels, -80 and below is silence.
class Mixer {
public:
    static float Parameter(std::string_view name);  // group name + "Volume"
    static void SetParameter(std::string_view name, float decibels);

    enum class Snapshot { Default, Pause };
    static void BlendTo(Snapshot snapshot, float seconds);  // in real time

    static double Clock();  // seconds, counted in samples
    static int SampleRate();

    // Mixes the next frames (two floats each) in place of a device: for tests, and without one.
    static void Render(std::span<float> interleaved);
    static bool HasDevice();
};

}  // namespace engine
