/*
 * Mixes single sounds into two sides, makes the echoes of a space and measures and tames loudness.
 * Room and Echo share Run, which feeds them sample by sample and lets the end of a loop sound
 * before its beginning. GainFor measures with Weigh and Power but only answers a factor, which the
 * caller has to apply. That factor lets peaks rise to 1.2, and Limit bends them to stay within
 * 0.89, so Limit belongs after the gain.
 */
#include "Mastering.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <tuple>

// A loop must have its length before anything is added, since places are taken modulo Count(). In
// a loop of 100 samples, a sound of 30 at 90 puts 10 at the end and 20 at the beginning.
void Stereo::Add(const Samples& sound, size_t at, float left, float right, bool isLoop) {
    if (!isLoop) Resize(std::max(Count(), at + sound.size()));
    for (size_t done = 0; done < sound.size();) {
        size_t place = (at + done) % Count();
        size_t count = std::min(sound.size() - done, Count() - place);
        for (size_t i = 0; i < count; ++i) Left[place + i] += sound[done + i] * left;
        for (size_t i = 0; i < count; ++i) Right[place + i] += sound[done + i] * right;
        done += count;
    }
}

void Stereo::Add(const Stereo& other) {
    Resize(std::max(Count(), other.Count()));
    for (size_t i = 0; i < other.Count(); ++i) Left[i] += other.Left[i], Right[i] += other.Right[i];
}

// ---- space -----------------------------------------------------------------------------------------

// Far below what is heard. Echoes that fade for ever would reach the tiny numbers with which a processor is slow.
static constexpr float Floor = 1e-12f;

// Calls `next` with each sample of both sides and keeps what it answers. A loop is preceded by its own end,
// whose echoes reach into its beginning.
template <class F>
static Stereo Run(const Stereo& sound, bool isLoop, F next) {
    Stereo result;
    constexpr size_t fading = Rate * 4;
    size_t count = sound.Count();
    // Without a loop, two seconds of silence are fed in afterwards, in which the echoes fade.
    result.Resize(isLoop ? count : count + Rate * 2);
    if (isLoop)
        for (size_t i = count - std::min(count, fading); i < count; ++i) next(sound.Left[i], sound.Right[i]);
    for (size_t i = 0; i < result.Count(); ++i)
        std::tie(result.Left[i], result.Right[i]) = i < count ? next(sound.Left[i], sound.Right[i]) : next(0, 0);
    return result;
}

Stereo Room(const Stereo& sound, bool isLoop) {
    constexpr size_t lengths[] = {1433, 1601, 1867, 2053};  // without common factors
    constexpr float kept = 0.8f, soft = 0.35f;
    std::array<Samples, 4> lines;
    for (size_t i = 0; i < 4; ++i) lines[i].resize(lengths[i]);
    std::array<float, 4> dull{};
    std::array<size_t, 4> places{};
    return Run(sound, isLoop, [&](float left, float right) {
        std::array<float, 4> back;
        for (size_t i = 0; i < 4; ++i) back[i] = dull[i] += (lines[i][places[i]] - dull[i]) * (1 - soft);
        // Taking half the sum from each line spreads the sound over all four and keeps its energy:
        // 1, 0, 0, 0 becomes 0.5, -0.5, -0.5, -0.5. The fading comes from `kept` and from the
        // dulling above.
        float half = (back[0] + back[1] + back[2] + back[3]) / 2;
        for (size_t i = 0; i < 4; ++i) {
            lines[i][places[i]] = (i % 2 ? right : left) + (back[i] - half) * kept + Floor;
            if (++places[i] == lengths[i]) places[i] = 0;
        }
        return std::pair((back[0] + back[2]) / 2, (back[1] + back[3]) / 2);
    });
}

Stereo Echo(const Stereo& sound, float seconds, bool isLoop) {
    // Must come to at least one sample, since `place` is taken modulo this length.
    size_t length = size_t(seconds * Rate), time = 0;
    Samples left(length), right(length);
    return Run(sound, isLoop, [&](float inLeft, float inRight) {
        size_t place = time++ % length;
        std::pair back(left[place], right[place]);
        // A sound comes back first on the left, then at 0.8 on the right, then at 0.32 on the
        // left.
        left[place] = (inLeft + inRight) / 2 + back.second * 0.4f + Floor;  // from side to side
        right[place] = back.first * 0.8f;
        return back;
    });
}

// ---- loudness --------------------------------------------------------------------------------------

// How the ear weighs frequencies, after ITU-R BS.1770.
static Samples Weigh(const Samples& samples) {
    constexpr double stages[2][5] = {
        {1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585},
        {1, -2, 1, -1.99004745483398, 0.99007225036621}};
    Samples weighed = samples;
    for (auto& [b0, b1, b2, a1, a2] : stages) {
        double first = 0, second = 0;
        for (float& sample : weighed) {
            double in = sample, out = b0 * in + first;
            first = b1 * in - a1 * out + second;
            second = b2 * in - a2 * out;
            sample = float(out);
        }
    }
    return weighed;
}

// Mean power of the loudest piece of this length; a shorter sound is one piece.
static float Power(const Stereo& sound, size_t length) {
    Samples left = Weigh(sound.Left), right = Weigh(sound.Right);
    double sum = 0, loudest = 0;
    for (size_t i = 0; i < left.size(); ++i) {
        sum += left[i] * left[i] + right[i] * right[i];
        if (i >= length) sum -= left[i - length] * left[i - length] + right[i - length] * right[i - length];
        loudest = std::max(loudest, sum);
    }
    // Divided by the full length even when the sound is shorter: one second measured over two
    // counts with half its power.
    return float(loudest / double(length));
}

static constexpr float Knee = 0.6f, Loudest = 0.89f;  // one decibel below what fits

float GainFor(const Stereo& sound, float loudness, size_t length) {
    float peak = 0;
    for (const Samples* side : {&sound.Left, &sound.Right})
        for (float sample : *side) peak = std::max(peak, std::abs(sample));
    float power = std::pow(10.f, (loudness + 0.691f) / 10);
    // Power grows with the square of the factor, hence the root. A peak of 0.5 allows a factor of
    // 2.4 at most.
    return std::min(std::sqrt(power / Power(sound, length)), 1.2f / peak);
}

void Limit(Samples& samples) {
    for (float& sample : samples) {
        // Up to the knee nothing changes, and the curve leaves it without a kink. A sample of 1.2
        // is 0.6 beyond and becomes 0.6 + 0.29 * tanh(2.07), about 0.88.
        float beyond = std::abs(sample) - Knee;
        if (beyond > 0) sample = std::copysign(Knee + (Loudest - Knee) * std::tanh(beyond / (Loudest - Knee)), sample);
    }
}

void CutSilentEnd(Samples& samples) {
    constexpr float silence = 0.0005f;
    constexpr size_t fade = Rate / 50;
    auto last = std::find_if(samples.rbegin(), samples.rend(), [](float sample) { return std::abs(sample) > silence; });
    // If all is silent, no more than the length of the fade remains. If the sound lasts to the
    // very end, nothing is added and the fade falls on the sound itself.
    samples.resize(std::min(samples.size(), size_t(samples.rend() - last) + fade));
    for (size_t i = 0; i < std::min(fade, samples.size()); ++i) samples[samples.size() - 1 - i] *= float(i) / fade;
}
