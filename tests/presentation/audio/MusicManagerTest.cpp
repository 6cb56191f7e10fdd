/*
 * Plays tracks of made-up samples through the music manager and checks both its state and the very
 * samples that reach the mixer. Make builds the tracks and wakes the manager, Track finds a source
 * by name, and Listen runs game frames while it collects their sound. Fades are followed with
 * Pass, also at time scale 0, as they run in real time. The last test takes the game's own music
 * and compares the joint of each piece with the sound around it.
 */
#include "presentation/audio/MusicManager.h"

#include "engine/audio/VorbisStream.h"
#include "presentation/audio/Hearing.h"
#include "support/GameContent.h"

namespace {

class MusicManagerTest : public Hearing {
protected:
    void Make(std::vector<std::pair<const char*, std::shared_ptr<AudioClip>>> clips) {
        SceneObject* root = SceneObject::Create("Music");
        // The root stays inactive until tracks and manager are in place, so the manager finds them
        // complete when it wakes.
        root->SetActive(false);
        for (auto& [name, clip] : clips) {
            auto* source = SceneObject::Create(name, root)->Add<AudioSource>();
            source->Clip = clip;
            source->Group = "Music";
            // An intro plays once and hands over to its loop.
            source->Loop = !std::string_view(name).ends_with("_Intro");
        }
        Music = root->Add<MusicManager>();
        root->SetActive(true);
        Loop::Frame(0);
        // Comes after the first frame, because the manager sets volumes itself and the tests
        // expect the plain level of the clips.
        ResetVolumes();
    }
    AudioSource* Track(const char* name) { return Music->Node().Find(name)->Get<AudioSource>(); }
    // Frames of the game, while the test takes what they sound like.
    void Listen(int frames, std::vector<float>& heard) {
        while (frames-- > 0) {
            Loop::Frame(0);
            for (float sample : Hear(768)) heard.push_back(sample);
        }
    }

    MusicManager* Music = nullptr;
};

}  // namespace

TEST_F(MusicManagerTest, TheLoopFollowsItsIntroToTheSampleAlsoAfterAPause) {
    // From 1/32768 upwards, so it is nowhere 0 and the first sample that is not silent marks the
    // start. The loop is the negative of it, which tells the two clips apart.
    auto level = [](int i) { return float(i % 20000 + 1) / 32768; };
    Make({{"Main_Intro", Clip(1.5f, level)}, {"Main", Clip(1, [&](int i) { return -level(i); })}});
    Music->PlayMusic("Main");
    std::vector<float> heard, silence;
    Listen(40, heard);
    Music->SetMuted(true);
    Listen(20, silence);
    EXPECT_EQ(silence.back(), 0);
    Music->SetMuted(false);
    // Sets the level again after unmuting, so the samples compare with those of the clips.
    Mixer::SetParameter("MusicVolume", 0);
    Listen(120, heard);

    // The pause took a moment of the music to fade out; around it the two may differ.
    constexpr int moment = 128, pause = 40 * 768 + moment, intro = Rate * 3 / 2;
    int first = int(std::find_if(heard.begin(), heard.end(), [](float sample) { return sample != 0; }) - heard.begin());
    for (int i = first; i < int(heard.size()); ++i) {
        if (std::abs(i - pause) <= 2 * moment) continue;
        // The samples of the fade went into silence, so what follows is 128 further on. With first
        // at 0, sample 100000 is place 100128, which is 28128 into the loop.
        int place = i - first + (i > pause ? moment : 0);
        float expected = place < intro ? level(place) : -level((place - intro) % Rate);
        ASSERT_NEAR(heard[size_t(i)], expected, 1e-5) << "at " << i;
    }
    EXPECT_EQ(Music->PlayingMusic(), Track("Main"));
    EXPECT_FALSE(Music->QueuedMusic());
}

TEST_F(MusicManagerTest, OneFadesIntoTheNextInRealTime) {
    Make({{"Main", Steady(5)}, {"Beach", Steady(5)}});
    Music->PlayMusic("Main");
    EXPECT_EQ(Track("Main")->Volume, 1);
    Pass(1);
    float place = Track("Main")->PlayTime();
    Music->PlayMusic("Main");
    // Asking for the track that already plays does not start it anew.
    EXPECT_GE(Track("Main")->PlayTime(), place);

    Time::SetScale(0);
    Music->PlayMusic("Beach");
    EXPECT_EQ(Track("Beach")->Volume, 0);
    Pass(0.1f);
    // Halfway through a crossfade of about 0.2 seconds, although the game's time stands still.
    EXPECT_NEAR(Track("Main")->Volume, 0.5, 0.01);
    EXPECT_NEAR(Track("Beach")->Volume, 0.5, 0.01);
    Music->PlayMusic("Main");  // on its way out: from the beginning again
    EXPECT_EQ(Track("Main")->Volume, 0);
    Pass(0.25f);
    EXPECT_EQ(Track("Main")->Volume, 1);
    EXPECT_EQ(Track("Beach")->Volume, 0);

    // An unknown name leaves the current track playing.
    Music->PlayMusic("None");
    EXPECT_EQ(Music->PlayingMusic(), Track("Main"));
    Music->StopMusic(false);
    Pass(0.25f);
    EXPECT_EQ(Track("Main")->Volume, 0);
    EXPECT_FALSE(Music->PlayingMusic());
}

TEST_F(MusicManagerTest, RampsOfAParameterMultiplyAndLetGo) {
    Make({{"Main", Steady(1)}});
    Mixer::SetParameter("SFXGameVolume", -8);
    auto steady = Music->RampMixerValue("SFXGameVolume", {.Start = 0.5f, .End = 0.5f, .AutoKill = false});
    Music->RampMixerValue("SFXGameVolume", {.Start = 0.5f, .End = 0.5f, .Duration = 0.5f});
    Pass(0.1f);
    // Both ramps apply: -8 * 0.5 * 0.5. When the one of half a second is over, it drops out and -8
    // * 0.5 remains.
    EXPECT_EQ(Mixer::Parameter("SFXGameVolume"), -2);
    Pass(0.6f);
    EXPECT_EQ(Mixer::Parameter("SFXGameVolume"), -4);
    Music->ResetMixerValues();
    EXPECT_EQ(Mixer::Parameter("SFXGameVolume"), -8);
}

TEST_F(MusicManagerTest, AnotherProgramsMusicPausesOursUnlessThePlayerInsists) {
    Make({{"Main", Steady(5)}});
    Music->DeviceMusicPlaying = true;
    Music->PlayMusic("Main");
    EXPECT_FALSE(Track("Main")->IsPlaying());
    Music->ManualMusicMuteOverride = true;
    // The changed flag is applied here.
    Music->UpdateMusic();
    EXPECT_TRUE(Track("Main")->IsPlaying());
}

TEST_F(MusicManagerTest, TheGamesMusicJoinsWithoutAClick) {
    UseGameContent();
    constexpr int around = 200;  // frames on each side of the joint
    auto read = [](const std::shared_ptr<AudioClip>& clip, int64_t first, float* samples) {
        VorbisStream stream(clip, first);
        stream.Fill(around);
        stream.Read(first, around, samples);
    };
    const std::vector<std::string> paths = Resources::List(typeid(AudioClip), "music");
    ASSERT_FALSE(paths.empty());
    for (const std::string& path : paths) {
        auto ending = Resources::Load<AudioClip>(path);
        // A piece without an intro keeps its whole path, as find gives npos, and is then checked
        // against its own beginning.
        auto loop = Resources::Load<AudioClip>(path.substr(0, path.find("_Intro")));
        // Two clips of 200 stereo frames, the end of one directly before the start of the other,
        // so frame 200 is the first after the joint.
        std::vector<float> both(4 * around);
        read(ending, ending->Samples() - around, both.data());
        read(loop, 0, both.data() + 2 * around);
        for (int side : {0, 1}) {
            // The step from clip to clip is one as there are many around it.
            auto step = [&](int frame) {
                return std::abs(both[size_t(2 * frame + side)] - both[size_t(2 * frame - 2 + side)]);
            };
            float largest = 0;
            // Takes steps 1 to 199 and 201 to 399, leaving out the joint itself at 200.
            for (int i = 1; i < around; ++i) largest = std::max({largest, step(around - i), step(around + i)});
            EXPECT_LE(step(around), largest) << path;
        }
    }
}
