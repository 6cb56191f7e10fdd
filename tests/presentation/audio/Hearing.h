#pragma once
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/audio/Mixer.h"
#include "engine/core/Loop.h"
#include "foundation/Engine.h"

// Sounds without a device: frames of the game pass them by, or a test listens.
class Hearing : public testing::Test {
protected:
    static constexpr int Rate = 48000;

    static std::shared_ptr<AudioClip> Clip(float seconds, std::function<float(int)> sample) {
        std::vector<float> samples;
        for (int i = 0; i < int(seconds * Rate); ++i) samples.push_back(sample(i));
        return AudioClip::FromSamples(samples, 1, Rate);
    }
    static std::shared_ptr<AudioClip> Steady(float seconds, float level = 0.25f) {
        return Clip(seconds, [=](int) { return level; });
    }
    // The left channel of what is heard next.
    static std::vector<float> Hear(int samples) {
        std::vector<float> both(size_t(samples) * 2), left;
        Mixer::Render(both);
        for (size_t i = 0; i < both.size(); i += 2) left.push_back(both[i]);
        return left;
    }
    static float Loudest(int samples) {
        float peak = 0;
        for (float sample : Hear(samples)) peak = std::max(peak, std::abs(sample));
        return peak;
    }
    static void Pass(float seconds) { Loop::Frames(int(std::lround(seconds * 60))); }

    // Managers set the volumes of the game.
    static void ResetVolumes() {
        for (const char* group : {"Music", "SFX", "SFXGame", "SFXUI", "Voice"})
            Mixer::SetParameter(std::string(group) + "Volume", 0);
        Hear(768);
    }
    ~Hearing() override {
        Time::SetScale(1);
        Loop::Clear();
        ResetVolumes();
        Hear(Rate);  // the limiter lets go
    }
};
