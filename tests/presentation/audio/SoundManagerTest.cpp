#include "presentation/audio/SoundManager.h"

#include <filesystem>
#include <regex>

#include "engine/core/SceneFile.h"
#include "engine/data/Files.h"
#include "foundation/TimeHelper.h"
#include "presentation/audio/Hearing.h"
#include "presentation/audio/MusicManager.h"
#include "support/GameContent.h"

namespace {

class SoundManagerTest : public Hearing {
protected:
    // "SFX/Long" of two seconds, "SFX/Short" of half a second.
    SoundManagerTest() {
        SceneObject* root = SceneObject::Create("Sounds");
        root->SetActive(false);
        SceneObject* effects = SceneObject::Create("SFX", root);
        for (auto [name, length] : {std::pair("Long", 2.f), std::pair("Short", 0.5f)}) {
            SceneObject* object = SceneObject::Create(name, effects);
            object->Add<AudioSource>();
            object->Add<AudioContainer>()->Choices = {Steady(length)};
        }
        Sounds = root->Add<SoundManager>();
        root->SetActive(true);
        Loop::Frames(1);
        ResetVolumes();
    }
    // How loud the sounds are that play one by one.
    std::vector<float> Volumes() {
        std::vector<float> volumes;
        for (AudioSource* source : Sounds->Node().GetAllInChildren<AudioSource>())
            if (source->Node().Parent() == &Sounds->Node()) volumes.push_back(std::round(source->Volume * 100) / 100);
        return volumes;
    }

    SoundManager* Sounds;
};

}  // namespace

TEST_F(SoundManagerTest, SoundsByPathOverlapOrStartAnew) {
    Sounds->PlaySound("SFX/Short");
    Sounds->PlaySound("SFX/Short", 0.5f);
    EXPECT_TRUE(Sounds->IsPlaying("SFX/Short"));
    EXPECT_NEAR(Loudest(Rate / 10), 0.375, 0.001);
    Pass(0.45f);
    EXPECT_FALSE(Sounds->IsPlaying("SFX/Short"));

    Sounds->PlaySound("SFX/Long", 1, false);
    Pass(1.5f);
    Sounds->PlaySound("SFX/Long", 1, false);
    Hear(768);
    EXPECT_NEAR(Loudest(Rate), 0.25, 0.001);
    EXPECT_TRUE(Sounds->IsPlaying("SFX/Long"));
    Sounds->StopSound("SFX/Long");
    EXPECT_FALSE(Sounds->IsPlaying("SFX/Long"));
}

TEST_F(SoundManagerTest, AnUnknownSoundIsReportedAndHarmless) {
    int errors = Log::ErrorCount();
    Sounds->PlaySound("");
    EXPECT_FALSE(Sounds->HasSound("SFX/None"));
    EXPECT_EQ(Log::ErrorCount(), errors);
    Sounds->PlaySound("SFX/None");
    EXPECT_EQ(Log::ErrorCount(), errors + 1);
    SoundItem none = Sounds->PlaySound({.Name = "SFX/None"});
    EXPECT_FALSE(none.IsPlaying());
    Sounds->StopSound(none);
}

TEST_F(SoundManagerTest, ALoopEndsWithItsLastUser) {
    Sounds->PlaySoundLoop("SFX/Short");
    Sounds->PlaySoundLoop("SFX/Short");
    Pass(1);
    Sounds->StopSoundLoop("SFX/Short");
    EXPECT_TRUE(Sounds->IsPlaying("SFX/Short"));
    Sounds->StopSoundLoop("SFX/Short");
    EXPECT_FALSE(Sounds->IsPlaying("SFX/Short"));
    Sounds->PlaySound("SFX/Short", 1, false);  // no loop any more
    Pass(0.6f);
    EXPECT_FALSE(Sounds->IsPlaying("SFX/Short"));
}

TEST_F(SoundManagerTest, SoundsFadeInAndOutWithTheGamesTime) {
    SoundItem item = Sounds->PlaySound({.Name = "SFX/Long", .VolumeScale = 0.8f, .FadeIn = 0.5f, .FadeOut = 0.5f});
    EXPECT_EQ(Volumes(), std::vector{0.f});
    Pass(0.25f);
    EXPECT_NEAR(Volumes()[0], 0.4, 0.03);
    Time::SetScale(0);
    Pass(0.5f);
    EXPECT_NEAR(Volumes()[0], 0.4, 0.03);
    Time::SetScale(1);
    Pass(0.5f);
    EXPECT_EQ(Volumes(), std::vector{0.8f});
    Pass(0.5f);  // its last half second has begun
    EXPECT_NEAR(Volumes()[0], 0.4, 0.05);
    Pass(0.3f);
    EXPECT_FALSE(item.IsPlaying());
    EXPECT_TRUE(Volumes().empty());
}

TEST_F(SoundManagerTest, AKeptItemCannotStopWhatCameAfterIt) {
    SoundItem first = Sounds->PlaySound({.Name = "SFX/Long", .Loop = true, .FadeOut = 0.25f});
    Pass(3);
    EXPECT_TRUE(first.IsPlaying());
    Sounds->StopSound(first);
    EXPECT_TRUE(first.IsPlaying());
    Pass(0.3f);
    EXPECT_FALSE(first.IsPlaying());

    SoundItem second = Sounds->PlaySound({.Name = "SFX/Long", .Loop = true});
    EXPECT_EQ(Sounds->Node().ChildCount(), 2);  // the same copy again
    Sounds->StopSound(first, true);
    EXPECT_TRUE(second.IsPlaying());
    Sounds->StopAllSounds();
    EXPECT_FALSE(second.IsPlaying());
}

TEST_F(SoundManagerTest, OfTooManyTheFarthestEndsElseTheOldest) {
    SceneObject* ear = SceneObject::Create("ear");
    SoundSettings settings{.Name = "SFX/Long", .MaxInstances = 2};
    SoundItem near = Sounds->PlaySound({10, 0}, settings, ear), far = Sounds->PlaySound({500, 0}, settings, ear);
    SoundItem third = Sounds->PlaySound({20, 0}, settings, ear);
    EXPECT_TRUE(near.IsPlaying() && third.IsPlaying());
    EXPECT_FALSE(far.IsPlaying());
    Sounds->StopAllSounds();

    SoundItem items[] = {Sounds->PlaySound(settings), Sounds->PlaySound(settings), Sounds->PlaySound(settings)};
    EXPECT_FALSE(items[0].IsPlaying());
    EXPECT_TRUE(items[1].IsPlaying() && items[2].IsPlaying());
}

TEST_F(SoundManagerTest, ASoundFollowsItsParentAndOutlivesIt) {
    SceneObject* parent = SceneObject::Create("enemy");
    SoundItem item = Sounds->PlaySound(*parent, {.Name = "SFX/Long", .Loop = true});
    parent->SetPosition(Vector2(300, 40));
    Loop::Frames(1);
    EXPECT_EQ(Sounds->Node().Child(1)->Position(), Vector2(300, 40));
    Destroy(parent);
    Loop::Frames(2);
    EXPECT_TRUE(item.IsPlaying());
    EXPECT_EQ(Sounds->Node().Child(1)->Position(), Vector2(300, 40));
}

TEST_F(SoundManagerTest, ClipsAndPitchesAreDrawnInThePlayersLanguage) {
    AudioContainer* container = Sounds->GetSound("SFX/Short");
    auto english = std::vector{Steady(0.1f), Steady(0.2f), Steady(0.3f)}, french = std::vector{Steady(0.4f)};
    container->Choices = english;
    container->LocalizedChoices["fra"] = french;
    container->MinPitch = 0.9f, container->MaxPitch = 1.1f;
    std::string language = "eng";
    TimeHelper::Language = [&] { return language; };

    std::map<AudioClip*, int> heard;
    for (int i = 0; i < 300; ++i) {
        Sounds->PlaySound("SFX/Short");
        ++heard[container->Source().Clip.get()];
        EXPECT_NEAR(container->Source().Pitch, 1, 0.1001);
    }
    for (auto& clip : english) EXPECT_NEAR(heard[clip.get()], 100, 40);
    language = "fra";
    Sounds->PlaySound("SFX/Short");
    EXPECT_EQ(container->Source().Clip, french[0]);
    TimeHelper::Language = nullptr;
}

// ---- the game's own sounds -------------------------------------------------------------------------

class Sounds : public Hearing {
protected:
    Sounds() { UseGameContent(); }
    ~Sounds() override { SceneFile::Clear(); }
};

TEST_F(Sounds, EverySoundThatTheCodeNamesExists) {
    SceneObject* sounds = Scenes::Template("sounds");
    ASSERT_TRUE(sounds);
    std::regex path("\"((SFX|Voice)/[A-Za-z0-9_/]*[A-Za-z0-9])\"");
    auto source = std::filesystem::canonical("/proc/self/exe").parent_path().parent_path() / "src";
    for (auto& file : std::filesystem::recursive_directory_iterator(source)) {
        if (file.path().extension() != ".cpp") continue;
        std::string text = Files::Read(file.path()).value();
        for (std::sregex_iterator name(text.begin(), text.end(), path); name != std::sregex_iterator(); ++name)
            EXPECT_TRUE(sounds->Find(name->str(1))) << name->str(1) << " in " << file.path();
    }
}

TEST_F(Sounds, TheGamesSoundsAndMusicPlay) {
    Clone(Scenes::Template("sounds"));
    Clone(Scenes::Template("music"));
    for (const char* path : {"SFX/Game/Lunsa_Kick", "SFX/UI/Button_Play", "Voice/Flavor_TorvekDamage"}) {
        SoundManager::Instance()->PlaySound(path);
        EXPECT_TRUE(SoundManager::Instance()->IsPlaying(path)) << path;
    }
    MusicManager* music = MusicManager::Instance();
    music->PlayMusic("Main");
    EXPECT_EQ(music->PlayingMusic()->Node().Name(), "Main_Intro");
    EXPECT_EQ(music->QueuedMusic()->Node().Name(), "Main");
    music->PlayMusic("Beach");  // not written yet
    Loop::Frames(30);
    EXPECT_EQ(music->PlayingMusic()->Node().Name(), "Beach");
}

TEST_F(Sounds, EffectsBeginAndEndWithoutAClick) {
    int count = 0;
    for (const std::string& path : Resources::List(typeid(AudioClip), "sounds")) {
        auto clip = Resources::Load<AudioClip>(path);
        const int16_t* samples = clip->Decoded();
        auto last = clip->Samples() - 1;
        bool isLoop = path.ends_with("FlyingEnemy") || path.find("WindZone_") != path.npos ||
                      (path.find("Game/Powerup_") != path.npos && !path.ends_with("Collected"));
        if (isLoop)
            EXPECT_LT(std::abs(samples[0] - samples[last]), 700) << path;
        else
            EXPECT_LT(std::max(std::abs(samples[0]), std::abs(samples[last])), 700) << path;
        ++count;
    }
    EXPECT_GT(count, 40);
}
