/*
 * Renders the mixer's output by hand and compares the samples with clips whose levels are known.
 * Source makes a sounding object, Hear renders the next frames and Loudness reduces them to a
 * peak; both move the mixer's time on, so the order and length of these calls decide what is
 * measured. The mixer is shared by the tests, so the fixture first lets old sound die away and
 * lines itself up with a chunk, and tests that change a parameter set it back.
 */
#include <filesystem>

#include <gtest/gtest.h>

#include "engine/audio/AudioSource.h"
#include "engine/audio/Mixer.h"
#include "engine/core/Loop.h"
#include "engine/data/Files.h"
#include "support/Allocations.h"

using namespace engine;

namespace {

constexpr int Rate = 48000;
constexpr int Delay = 128;  // frames between mixing and hearing: one chunk
// 768 is 6 * 128, so hearing whole steps keeps a test at the start of a chunk.
constexpr int Step = 768;   // one frame of the game, in whole chunks of the mixer

std::shared_ptr<AudioClip> Clip(int frames, std::function<float(int)> sample) {
    std::vector<float> samples;
    for (int i = 0; i < frames; ++i) samples.push_back(sample(i));
    return AudioClip::FromSamples(samples, 1, Rate);
}
std::shared_ptr<AudioClip> Steady(float seconds, float level = 0.5f) {
    return Clip(int(seconds * Rate), [=](int) { return level; });
}
// The tone in it grows by 0.05 each second.
std::string LongFile() {
    // The path starts from the running program, so the working directory does not matter. /proc
    // makes this work on Linux.
    return Files::Read(std::filesystem::canonical("/proc/self/exe").parent_path() / "../tests/engine/audio/long.ogg")
        .value();
}

class Audio : public testing::Test {
protected:
    AudioSource* Source(std::shared_ptr<AudioClip> clip, const char* group = "Music") {
        auto* source = SceneObject::Create("sound")->Add<AudioSource>();
        source->Clip = std::move(clip);
        source->Group = group;
        return source;
    }
    // The left channel of what is heard next.
    std::vector<float> Hear(int frames) {
        // Render fills two interleaved channels, so a frame takes two floats and the left one has
        // the even index.
        std::vector<float> both(size_t(frames) * 2), left;
        Mixer::Render(both);
        for (size_t i = 0; i < both.size(); i += 2) left.push_back(both[i]);
        return left;
    }
    // Measuring uses up sound: the next call hears what follows these seconds.
    float Loudness(float seconds) {
        float peak = 0;
        for (float sample : Hear(int(seconds * Rate))) peak = std::max(peak, std::abs(sample));
        return peak;
    }
    Audio() {
        Hear(Rate);  // the limiter lets go of what was played before
        // The tests count samples from the start of a chunk.
        for (double clock = Mixer::Clock(); Mixer::Clock() == clock;) Hear(1);
        // The clock moves on by whole chunks, so the loop above stops after the first frame of a
        // new one. The other 127 frames finish it, and the test starts exactly on the next.
        Hear(Delay - 1);
    }
};

}  // namespace

TEST_F(Audio, ALoopFollowsItsIntroToTheSampleAlsoAfterAPause) {
    // The level changes with each sample and is not zero, so a shift by a single sample shows. The
    // loop uses negative levels, which tells it from the intro.
    auto level = [](int i) { return float(i % 20000 + 1) / 32768; };
    AudioSource* intro = Source(Clip(Rate, level));
    AudioSource* loop = Source(Clip(1000, [&](int i) { return -level(i); }));
    loop->Loop = true;

    double start = Mixer::Clock() + 0.1;
    intro->PlayAt(start);
    loop->PlayAt(start + 1);
    // While the intro plays, the start of the loop is set anew from the intro's actual position.
    // That is what moves the loop along when a pause delays the intro.
    auto follow = [&] {
        if (intro->IsPlaying()) loop->PlayAt(Mixer::Clock() + intro->Clip->Length() - intro->PlayTime());
    };
    std::vector<float> heard;
    auto play = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            follow();
            for (float sample : Hear(Step)) heard.push_back(sample);
        }
    };
    play(30);
    intro->Pause(), loop->Pause();
    // What sounds during the pause is not kept in heard, so the samples before and after it lie
    // side by side there.
    for (int i = 0; i < 20; ++i) Hear(Step);
    // The intro must resume first: follow does nothing while it is not playing, and the loop would
    // keep a start time from before the pause.
    intro->Resume(), follow(), loop->Resume();
    play(60);

    // The pause begins with one chunk that fades out; without its silence the sound runs on.
    int first = int(0.1 * Rate) + Delay, pause = 30 * Step + Delay;
    for (int i = 0; i < int(heard.size()); ++i) {
        // Leaves out samples 23040 to 23295, the chunk before and the chunk after the point where
        // the sound returns.
        if (i >= pause - Delay && i < pause + Delay) continue;
        // The chunk that faded out used up 128 samples of the clip, so places after the pause are
        // 128 further on: sample 23296 is 23296 - 4928 + 128 = 18496 of the intro.
        int place = i - first + (i >= pause ? Delay : 0);
        float expected = place < 0 ? 0 : place < Rate ? level(place) : -level((place - Rate) % 1000);
        ASSERT_NEAR(heard[size_t(i)], expected, 1e-6) << "at " << i;
    }
    EXPECT_FALSE(intro->IsPlaying());
}

TEST_F(Audio, AllSoundsAtOnceStayWithinBounds) {
    Mixer::SetParameter("SFXVolume", 9);
    for (int i = 0; i < 200; ++i)
        Source(Clip(Rate, [=](int t) { return std::sin(float(t) * 0.01f * float(i + 1)); }), "SFXGame")->Play();
    float peak = Loudness(1);
    EXPECT_LE(peak, 1);
    EXPECT_GT(peak, 0.9);
    // The checks above are EXPECT and not ASSERT, so this is reached after a failure too and the
    // next test finds the usual volume.
    Mixer::SetParameter("SFXVolume", 0);
}

TEST_F(Audio, AFileThatIsCutOffIsRefused) {
    std::string whole = LongFile();
    // The cuts leave nothing, part of the first page's header, everything but the last page (each
    // Ogg page begins with "OggS"), and everything but one byte.
    for (size_t length : {size_t(0), size_t(20), whole.rfind("OggS"), whole.size() - 1})
        EXPECT_THROW(AudioClip::FromVorbis(whole.substr(0, length)), std::runtime_error) << length;
}

TEST_F(Audio, SilentMusicPlaysOnAndIsStreamed) {
    AudioSource* music = Source(AudioClip::FromVorbis(LongFile()));
    ASSERT_TRUE(music->Clip->IsStreamed());
    music->Loop = true;
    music->Play();
    EXPECT_NEAR(Loudness(1), 0.05, 0.01);
    music->Volume = 0;
    // A change is heard with a delay, so one step is passed over before measuring. Later tests do
    // the same.
    Hear(Step);
    EXPECT_EQ(Loudness(9), 0);
    music->Volume = 1;
    // Silence does not hold the music up: 1 + 9 seconds and a step have passed. The next second
    // then has the level 11 * 0.05 = 0.55.
    EXPECT_NEAR(music->PlayTime(), 10, 0.05);
    Hear(Step);
    EXPECT_NEAR(Loudness(0.9f), 0.55, 0.03);
    // After this, 13.13 seconds have passed since Play, and the level of the first second shows
    // that the file started over.
    Hear(Rate * 11 / 5);
    EXPECT_NEAR(Loudness(0.8f), 0.05, 0.01);  // from the beginning again
    music->SetPlayTime(5);
    Hear(Step);
    EXPECT_NEAR(Loudness(0.9f), 0.3, 0.03);
}

TEST_F(Audio, AnInactiveObjectIsSilentAndStaysSo) {
    AudioSource* source = Source(Steady(5));
    source->Play();
    EXPECT_GT(Loudness(0.1f), 0.4);
    source->Node().SetActive(false);
    Hear(Step);
    EXPECT_EQ(Loudness(0.1f), 0);
    // Play has no effect on an inactive object, and activating it later does not make up for it.
    source->Play();
    source->Node().SetActive(true);
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_EQ(Loudness(0.1f), 0);
}

TEST_F(Audio, OneShotsOverlapCountAsPlayingAndStopWithTheirSource) {
    AudioSource* source = Source(nullptr, "SFXUI");
    source->PlayOneShot(Steady(0.5f, 0.25f));
    source->PlayOneShot(Steady(1, 0.25f), 0.5f);
    EXPECT_TRUE(source->IsPlaying());
    // The shots add up to 0.25 + 0.25 * 0.5 = 0.375. After 0.6 seconds the first is over and 0.125
    // is left.
    EXPECT_NEAR(Loudness(0.4f), 0.375, 0.001);
    Hear(Rate / 5);
    EXPECT_NEAR(Loudness(0.2f), 0.125, 0.001);
    EXPECT_TRUE(source->IsPlaying());
    source->Stop();
    EXPECT_FALSE(source->IsPlaying());
    Hear(Step);
    EXPECT_EQ(Loudness(0.1f), 0);
}

TEST_F(Audio, OneSoundSeveralTimesAtOnceIsHardlyLouder) {
    AudioSource* source = Source(nullptr, "SFXGame");
    auto together = [&](std::initializer_list<float> volumes) {
        // A new clip for each call keeps sounds of an earlier call from counting as the same
        // sound.
        std::shared_ptr<AudioClip> clip = Steady(0.1f);
        for (float volume : volumes) source->PlayOneShot(clip, volume);
        return Loudness(0.2f) / 0.5f;
    };
    // Simply added, the three would reach 1.2.
    EXPECT_NEAR(together({0.4f, 0.4f, 0.4f}), 0.6, 0.001);
    EXPECT_GT(together({0, 1}), 0.99) << "the first is too far away to be heard";

    source->Clip = Steady(0.1f);
    source->Play();
    source->Play();
    EXPECT_NEAR(Loudness(0.2f), 0.5, 0.001) << "it began anew";
}

TEST_F(Audio, PlayingOnTakesNoMemory) {
    AudioSource* source = Source(Steady(1));
    source->Loop = true;
    source->Play();
    // The first frames may still allocate what playing needs; counting begins after them.
    Loop::Frames(10);
    int64_t before = CountAllocations();
    for (int i = 0; i < 100; ++i) {
        source->Volume = 0.01f * float(i);
        Loop::Frames(1);
    }
    EXPECT_EQ(CountAllocations(), before);
}

TEST_F(Audio, FieldsActWhileASoundPlays) {
    auto* ear = SceneObject::Create("camera")->Add<AudioListener>();
    AudioSource* source = Source(Steady(2), "SFXGame");
    source->Pitch = 2;
    source->Play();
    Hear(Rate / 2);
    EXPECT_NEAR(source->PlayTime(), 1, 0.01);

    source->Placed = 1;
    ear->Node().SetPosition(Vector2(0, 600));  // half-way between the two distances
    // A second listener comes and goes; afterwards the first must be the one that hears, or the
    // distance below would be wrong.
    Destroy(&SceneObject::Create("camera of a passing scene")->Add<AudioListener>()->Node());
    Hear(Step);
    EXPECT_NEAR(Loudness(0.05f), 0.25, 0.001);
    source->Placed = 0;
    // -6.0206 decibels is a factor of 0.5, so 0.5 becomes 0.25.
    Mixer::SetParameter("SFXVolume", -6.0206f);
    Hear(Step);
    EXPECT_NEAR(Loudness(0.05f), 0.25, 0.001);
    Mixer::SetParameter("SFXVolume", 0);

    Mixer::BlendTo(Mixer::Snapshot::Pause, 0.1f);
    Hear(Rate / 5);
    // Measured about 0.83 seconds after Play. At double pitch the clip lasts one second, so it is
    // the snapshot that makes it quiet and not its end.
    EXPECT_LT(Loudness(0.05f), 0.2);
    Mixer::BlendTo(Mixer::Snapshot::Default, 0);
    Hear(Rate);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(Audio, SoundsComeFromTheirSide) {
    SceneObject::Create("camera")->Add<AudioListener>();
    AudioSource* source = Source(Steady(2), "SFXGame");
    source->Play();
    auto excessOnTheRight = [&] {
        Hear(Step);
        std::array<float, 2> sample;
        Mixer::Render(sample);
        return sample[1] - sample[0];
    };
    for (float side : {-1.f, 1.f}) {
        source->Pan = side;
        // At full pan one channel is silent and the other keeps 0.5. The pan is then reset so that
        // the place alone causes the next difference.
        EXPECT_NEAR(excessOnTheRight(), 0.5f * side, 0.001f);
        source->Pan = 0;
        source->Placed = 1;
        source->Node().SetPosition(Vector2(300 * side, 0));
        EXPECT_GT(excessOnTheRight() * side, 0.05f);
        source->Placed = 0;
    }
}

TEST_F(Audio, AVolumeThatIsNoNumberCostsOnlyItsOwnSound) {
    AudioSource* broken = Source(Steady(1));
    broken->Volume = NAN;
    broken->Play();
    Source(Steady(1))->Play();
    // A NaN that reached the mix would spoil the sum of both sounds. std::max in Loudness passes
    // over NaN samples, so the peak would then be 0 and this check would fail.
    EXPECT_NEAR(Loudness(0.1f), 0.5, 0.001);
}
