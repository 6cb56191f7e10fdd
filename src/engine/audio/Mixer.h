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

    // Seconds, counted in samples. It stands still within a frame, together with all play positions.
    static double Clock();
    static int SampleRate();

    // Sound comes out from here on; false, logged, without a device. The frame loop then mixes into
    // the void, so that everything else goes on as usual.
    static bool OpenDevice();
    static void CloseDevice();
    static void SetSuspended(bool suspended);  // while the window is hidden

    // Mixes the next frames (two floats each) in place of a device: for tests.
    static void Render(std::span<float> interleaved);
};

}  // namespace engine
