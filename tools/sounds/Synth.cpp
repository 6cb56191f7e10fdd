/*
 * Renders the layers of a recipe into samples. A Layer is filled once from its JSON, with Lines
 * for the values that move over time, and an Instrument sums its layers with Mix. Playing a layer
 * runs oscillators, filters, drive and envelope chunk by chunk. Their running state lives in that
 * one call, so the same pitch, length and take give the same samples again.
 */
#include "Synth.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <memory>
#include <numbers>
#include <random>
#include <stdexcept>

#include <nlohmann/json.hpp>

namespace {

constexpr float Tau = 2 * std::numbers::pi_v<float>;
constexpr float Gone = 6.9f;  // e to minus this is 60 decibels down
constexpr size_t Chunk = 16;  // samples between two looks at what changes slowly

// ---- waves: one period over a phase from 0 to 1 ----

// Rounds a wave's jump, which would sound as wrong high tones.
float Smooth(float phase, float step) {
    // At phase 0 this gives -1, and just before 1 it nears 1, so Saw runs through 0 at the jump
    // instead of leaping from 1 to -1.
    if (phase < step) return phase / step * (2 - phase / step) - 1;
    if (phase > 1 - step) return (phase - 1) / step * ((phase - 1) / step + 2) + 1;
    return 0;
}
float Saw(float phase, float step) { return 2 * phase - 1 - Smooth(phase, step); }
float Square(float phase, float step) {
    // The wave also jumps down in the middle: half a period later is phase 0 for Smooth, whose
    // share is then subtracted.
    float half = phase < 0.5f ? phase + 0.5f : phase - 0.5f;
    return (phase < 0.5f ? 1.f : -1.f) + Smooth(phase, step) - Smooth(half, step);
}
float Triangle(float phase, float) { return 1 - 4 * std::abs(phase - 0.5f); }

class Oscillator {
public:
    virtual ~Oscillator() = default;
    virtual float Next(float pitch, float modulation) = 0;
};

class PlainWave : public Oscillator {
public:
    using Shape = float (*)(float phase, float step);
    PlainWave(Shape shape, float phase) : _shape(shape), _phase(phase) {}
    float Next(float pitch, float modulation) override {
        // The modulation, in radians, moves the place that is read but not _phase, so the pitch
        // does not drift.
        float step = pitch / Rate, phase = _phase + modulation / Tau;
        float value = _shape(phase - std::floor(phase), step);
        _phase += step;
        _phase -= std::floor(_phase);
        return value;
    }

private:
    Shape _shape;
    float _phase;
};

class Noise : public Oscillator {
public:
    // The generator takes a seed of 0 for 1, so without the added 1 the takes 0 and 1 would sound
    // alike.
    explicit Noise(unsigned take) : _random(take + 1) {}
    float Next(float, float) override { return float(_random()) / float(_random.max() / 2) - 1; }

private:
    std::minstd_rand _random;
};

// A plucked string: noise that runs round in it and loses its high tones on the way.
class String : public Oscillator {
public:
    String(float pitch, unsigned take) {
        float length = Rate / pitch - 0.5f;  // the loss takes half a sample
        // The rest, from 0.3 to 1.3 samples, is made up by an all-pass. For 440 hertz the length
        // is 108.59: 108 places, a rest of 0.59 and a _tuning of about 0.257.
        size_t whole = size_t(length - 0.3f);
        float rest = length - float(whole);
        _tuning = (1 - rest) / (1 + rest);
        Noise pluck(take);
        float soft = 0;
        for (size_t i = 0; i < whole; ++i) _string.push_back(soft += (pluck.Next(0, 0) - soft) * 0.5f);
    }
    float Next(float, float) override {
        float out = _string[_place];
        // The mean of two neighbours takes away high tones, and 0.997 lets the rest fade. Pitch
        // and modulation are ignored, so a string keeps the pitch it was built with.
        float lost = (out + std::exchange(_last, out)) / 2 * 0.997f;
        _tuned = _tuning * (lost - _tuned) + std::exchange(_lastLost, lost);
        _string[_place] = _tuned;
        _place = (_place + 1) % _string.size();
        return out * 2;
    }

private:
    Samples _string;
    size_t _place = 0;
    float _tuning, _last = 0, _lastLost = 0, _tuned = 0;
};

std::unique_ptr<Oscillator> MakeOscillator(const std::string& wave, float pitch, float phase, unsigned take) {
    if (wave == "noise") return std::make_unique<Noise>(take);
    if (wave == "string") return std::make_unique<String>(pitch, take);
    const std::map<std::string, PlainWave::Shape> shapes{
        {"sine", [](float phase, float) { return std::sin(phase * Tau); }},
        {"triangle", Triangle},
        {"saw", Saw},
        {"square", Square}};
    auto shape = shapes.find(wave);
    if (shape == shapes.end()) throw std::runtime_error("no wave is called " + wave);
    return std::make_unique<PlainWave>(shape->second, phase);
}

// ---- filter ----

// Parts a sound at a frequency; the resonance from 0 to 1 stresses what lies there.
class Filter {
public:
    void Tune(float frequency, float resonance) {
        // The tangent runs off to infinity at half the rate, so the frequency stays between 10 and
        // 21600 hertz. A resonance of 1 leaves _k at 0.04, since at 0 the filter would ring
        // without end.
        _g = std::tan(std::numbers::pi_v<float> * std::clamp(frequency, 10.f, Rate * 0.45f) / Rate);
        _k = 2 - 1.96f * resonance;
    }
    struct Parts {
        float Low, Band, High;
    };
    Parts Next(float in) {
        // Both memories are solved for at once, without a sample of delay in the feedback. The
        // three parts add up to the input again.
        float band = (_g * (in - _low) + _band) / (1 + _g * (_g + _k));
        float low = _low + _g * band;
        _band = 2 * band - _band;
        _low = 2 * low - _low;
        return {low, band * _k, in - _k * band - low};
    }

private:
    float _g = 0, _k = 2, _low = 0, _band = 0;
};

}  // namespace

// ---- recipes ---------------------------------------------------------------------------------------

Line::Line(const Json& recipe) {
    if (recipe.is_number())
        _points = {{0.f, recipe.get<float>()}};
    else
        _points = recipe.get<std::vector<std::pair<float, float>>>();
    if (_points.empty()) throw std::runtime_error("a line needs a point");
}

float Line::At(float seconds) const {
    // The points must stand in rising order of time. With [0, 100] and [2, 200], 0.5 seconds gives
    // 125. Of two points at one time the search passes both, so the division below is never by 0.
    auto next = std::ranges::upper_bound(_points, seconds, {}, &std::pair<float, float>::first);
    if (next == _points.begin()) return next->second;
    if (next == _points.end()) return _points.back().second;
    auto last = next - 1;
    return std::lerp(last->second, next->second, (seconds - last->first) / (next->first - last->first));
}

Layer::Layer(const Json& recipe) {
    // Keys that a recipe leaves out keep the defaults of the header, and an unknown one throws.
    const std::map<std::string, float*> numbers{{"at", &At},
                                                {"hold", &Hold},
                                                {"level", &Level},
                                                {"attack", &Attack},
                                                {"decay", &Decay},
                                                {"sustain", &Sustain},
                                                {"release", &Release},
                                                {"vibrato", &Vibrato},
                                                {"vibratoRate", &VibratoRate},
                                                {"tremolo", &Tremolo},
                                                {"tremoloRate", &TremoloRate},
                                                {"voices", &Voices},
                                                {"detune", &Detune},
                                                {"modulator", &ModulatorRatio},
                                                {"resonance", &Resonance},
                                                {"drive", &Drive}};
    const std::map<std::string, Line*> lines{
        {"shift", &Shift}, {"modulation", &Modulation}, {"low", &Low}, {"high", &High}, {"band", &Band}};
    for (auto& [key, value] : recipe.items()) {
        if (auto number = numbers.find(key); number != numbers.end())
            *number->second = value;
        else if (auto line = lines.find(key); line != lines.end())
            *line->second = Line(value);
        else if (key == "wave")
            Wave = value;
        else if (key == "pitch")
            Pitch = value.is_string() ? PitchOf(float(ReadNote(value.get<std::string>()))) : value.get<float>();
        else
            throw std::runtime_error("a layer has no value " + key);
    }
}

// ---- a note ----------------------------------------------------------------------------------------

float Layer::Envelope(float time, float length) const {
    // An Attack of 0 skips the first branch and its division. When Decay has passed, a thousandth
    // of the way down to Sustain is left.
    float level = time < Attack ? time / Attack : Sustain + (1 - Sustain) * std::exp(-Gone * (time - Attack) / Decay);
    if (time > length) level *= std::exp(-Gone * (time - length) / Release);
    float left = Duration(length) - time;
    return level * std::clamp(left / 0.004f, 0.f, 1.f);  // the last bit, so that nothing clicks
}

float Layer::Duration(float length) const {
    // Without sustain the sound ends by itself: a default layer held for 1 second lasts 0.302
    // seconds, but 1.05 with some sustain.
    return Sustain > 0 ? length + Release : std::min(Attack + Decay, length + Release);
}

Samples Layer::Play(float pitch, float length, unsigned take) const {
    if (Pitch > 0) pitch = Pitch;
    if (Hold > 0) length = Hold;
    size_t delay = size_t(At * Rate), count = size_t(Duration(length) * Rate);
    Samples samples(delay + count);

    std::vector<std::unique_ptr<Oscillator>> voices;
    for (int i = 0; i < int(Voices); ++i)
        voices.push_back(MakeOscillator(Wave, pitch * std::exp2(Shift.At(0) / 12), float(i) * 0.37f, take));
    PlainWave modulator([](float phase, float) { return std::sin(phase * Tau); }, 0);
    Filter low, high, band;

    float level = 0;
    for (size_t start = 0; start < count; start += Chunk) {
        float time = float(start) / Rate, next = float(start + Chunk) / Rate;
        float shift = Shift.At(time) + Vibrato * std::sin(Tau * VibratoRate * time) * std::min(time * 4, 1.f);
        float present = pitch * std::exp2(shift / 12), depth = Modulation.At(time);
        // The names cross over: a high-pass sets the lowest tone, a low-pass the highest. At 0 a
        // filter is left out below.
        float lowest = High.At(time), highest = Low.At(time), middle = Band.At(time);
        low.Tune(highest, Resonance), high.Tune(lowest, Resonance), band.Tune(middle, Resonance);
        // The level at the chunk's end; the samples glide to it from the last goal, so that no
        // steps are heard.
        float goal =
            Level * Envelope(next, length) * (1 - Tremolo * (0.5f + 0.5f * std::sin(Tau * TremoloRate * next)));

        for (size_t i = start; i < std::min(start + Chunk, count); ++i) {
            float modulation = depth > 0 ? depth * modulator.Next(present * ModulatorRatio, 0) : 0, value = 0;
            for (size_t v = 0; v < voices.size(); ++v) {
                // The voices spread evenly from -1 to 1, and 0.000578 is about one cent. Three
                // voices with a Detune of 12 play at 0.993, 1 and 1.007 times the pitch.
                float place = voices.size() > 1 ? float(v) / float(voices.size() - 1) * 2 - 1 : 0;
                value += voices[v]->Next(present * (1 + place * Detune * 0.000578f), modulation);
            }
            value /= std::sqrt(Voices);
            if (middle > 0) value = band.Next(value).Band;
            if (lowest > 0) value = high.Next(value).High;
            if (highest > 0) value = low.Next(value).Low;
            // Dividing by tanh(Drive) keeps an input of 1 at 1, while quieter ones are lifted:
            // with a Drive of 2, 0.5 becomes about 0.79.
            if (Drive > 0) value = std::tanh(value * Drive) / std::tanh(Drive);
            samples[delay + i] = value * std::lerp(level, goal, float(i - start) / Chunk);
        }
        level = goal;
    }
    return samples;
}

Instrument::Instrument(const Json& layers) {
    for (const Json& layer : layers) _layers.emplace_back(layer);
}

Samples Instrument::Play(float pitch, float length, unsigned take) const {
    Samples sum;
    // Each layer gets the next take, so that two noise layers of one note differ.
    for (const Layer& layer : _layers) Mix(layer.Play(pitch, length, take++), 1, 0, sum);
    return sum;
}

// ---- helpers ---------------------------------------------------------------------------------------

int ReadNote(std::string_view name) {
    // A letter's place here is its distance from C in semitones: D is 2, F is 5.
    constexpr std::string_view letters = "C D EF G A B";
    size_t letter = name.empty() ? letters.npos : letters.find(name[0]);
    size_t octave = name.find_first_of("0123456789");
    if (letter == letters.npos || octave == name.npos) throw std::runtime_error("no note: " + std::string(name));
    // Bb3 is 11 + 12 * 4 = 59, less 1 for the flat.
    int note = int(letter) + 12 * (name[octave] - '0' + 1);
    for (char sign : name.substr(1, octave - 1)) note += sign == '#' ? 1 : -1;
    return note;
}

float PitchOf(float note) { return 440 * std::exp2((note - 69) / 12); }

void Mix(const Samples& added, float level, size_t at, Samples& sum) {
    sum.resize(std::max(sum.size(), at + added.size()));
    for (size_t i = 0; i < added.size(); ++i) sum[at + i] += added[i] * level;
}
