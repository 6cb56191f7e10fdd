// Turns recipes of waves, envelopes and filters into samples.
#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include <nlohmann/json_fwd.hpp>

using Json = nlohmann::ordered_json;

constexpr int Rate = 48000;
using Samples = std::vector<float>;

// A value over seconds: straight between its points, and steady before and after them.
class Line {
public:
    Line(float value) : _points{{0.f, value}} {}
    explicit Line(const Json& recipe);  // a number, or a list of [seconds, value]
    float At(float seconds) const;

private:
    std::vector<std::pair<float, float>> _points;
};

// One wave with all that shapes it; what each value does stands in content/sounds/README.md.
struct Layer {
    explicit Layer(const Json& recipe);
    // Of a key that is held for `length` seconds. `take` tells repeated noises apart.
    Samples Play(float pitch, float length, unsigned take) const;

private:
    float Envelope(float time, float length) const;
    float Duration(float length) const;

    std::string Wave = "sine";
    float Pitch = 0;  // in place of the played one
    float At = 0, Hold = 0;
    float Level = 1, Attack = 0.002f, Decay = 0.3f, Sustain = 0, Release = 0.05f;
    Line Shift = 0;
    float Vibrato = 0, VibratoRate = 6, Tremolo = 0, TremoloRate = 6;
    float Voices = 1, Detune = 12;
    float ModulatorRatio = 1;
    Line Modulation = 0;
    Line Low = 0, High = 0, Band = 0;
    float Resonance = 0;
    float Drive = 0;
};

// Layers that sound together.
class Instrument {
public:
    explicit Instrument(const Json& layers);
    Samples Play(float pitch, float length, unsigned take) const;

private:
    std::vector<Layer> _layers;
};

int ReadNote(std::string_view name);                                   // "C4" is 60, "Bb3" 58
float PitchOf(float note);                                             // in hertz
void Mix(const Samples& added, float level, size_t at, Samples& sum);  // makes room at the end
