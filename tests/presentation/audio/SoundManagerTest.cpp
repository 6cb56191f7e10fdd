/*
 * Plays sounds by path and through sound items, and checks loudness, fades, limits and lifetimes,
 * first on two steady made-up sounds, then on the game's own. In the first fixture the sounds
 * under "SFX" serve as models, while sounds played as items run on copies directly below the
 * manager. Volumes reads those copies, and Loudest what the mixer gives out. The second fixture
 * loads the game's content and checks that named sounds exist, play, and neither clip nor click.
 */
#include "presentation/audio/SoundManager.h"

#include <filesystem>
#include <regex>
#include <set>

#include "engine/core/SceneFile.h"
#include "engine/data/Files.h"
#include "presentation/audio/Hearing.h"
#include "presentation/audio/MusicManager.h"
#include "presentation/audio/SimpleAnimationHelper.h"
#include "presentation/localization/TranslationSystem.h"
#include "support/GameContent.h"

namespace {

class SoundManagerTest : public Hearing {
protected:
    // "SFX/Long" of two seconds, "SFX/Short" of half a second.
    SoundManagerTest() {
        SceneObject* root = SceneObject::Create("Sounds");
        // Inactive until both sounds and the manager are complete, so the manager wakes with its
        // whole tree in place.
        root->SetActive(false);
        SceneObject* effects = SceneObject::Create("SFX", root);
        for (auto [name, length] : {std::pair("Long", 2.f), std::pair("Short", 0.5f)}) {
            SceneObject* object = SceneObject::Create(name, effects);
            object->Add<AudioSource>();
            object->Add<AudioContainer>()->SetDefaultClip(Steady(length));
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
    Hear(768);
    Sounds->PlaySound("SFX/Short", 0.5f);
    EXPECT_TRUE(Sounds->IsPlaying("SFX/Short"));
    // The two overlap: 0.25 plus half of 0.25.
    EXPECT_NEAR(Loudest(Rate / 10), 0.375, 0.001);
    Pass(0.45f);
    EXPECT_FALSE(Sounds->IsPlaying("SFX/Short"));

    Sounds->PlaySound("SFX/Long", 1, false);
    Pass(1.5f);
    Sounds->PlaySound("SFX/Long", 1, false);
    Hear(768);
    // Started anew instead of doubled, so the level stays at 0.25. After 2.5 seconds in all, a
    // clip of two seconds plays on only because of that new start.
    EXPECT_NEAR(Loudest(Rate), 0.25, 0.001);
    EXPECT_TRUE(Sounds->IsPlaying("SFX/Long"));
    Sounds->StopSound("SFX/Long");
    EXPECT_FALSE(Sounds->IsPlaying("SFX/Long"));
}

TEST_F(SoundManagerTest, AnUnknownSoundIsReportedAndHarmless) {
    int errors = Log::ErrorCount();
    // An empty name is skipped without an error, and asking with HasSound reports none either;
    // playing an unknown path does.
    Sounds->PlaySound("");
    EXPECT_FALSE(Sounds->HasSound("SFX/None"));
    EXPECT_EQ(Log::ErrorCount(), errors);
    Sounds->PlaySound("SFX/None");
    EXPECT_EQ(Log::ErrorCount(), errors + 1);
    // The item of an unknown sound is an idle one that can be asked and stopped like others.
    SoundItem none = Sounds->PlaySound({.Name = "SFX/None"});
    EXPECT_FALSE(none.IsPlaying());
    Sounds->StopSound(none);
}

TEST_F(SoundManagerTest, ALoopEndsWithItsLastUser) {
    Sounds->PlaySoundLoop("SFX/Short");
    Sounds->PlaySoundLoop("SFX/Short");
    Pass(1);
    // Two starts need two stops; the first one leaves the sound running for the other user.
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
    // The fade waits with the game's time, but the clip itself runs on: that is why, 1.75 seconds
    // after its start, the sound is already halfway through its fade out.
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
    // Stopping only begins the fade out of 0.25 seconds; until that is over the item counts as
    // playing.
    EXPECT_TRUE(first.IsPlaying());
    Pass(0.3f);
    EXPECT_FALSE(first.IsPlaying());

    SoundItem second = Sounds->PlaySound({.Name = "SFX/Long", .Loop = true});
    // One child is the "SFX" branch, the other the copy, which is used again after its first sound
    // has ended.
    EXPECT_EQ(Sounds->Node().ChildCount(), 2);  // the same copy again
    // The old item points to an earlier use of the same copy, so even an immediate stop must not
    // reach the second sound.
    Sounds->StopSound(first, true);
    EXPECT_TRUE(second.IsPlaying());
    Sounds->StopAllSounds();
    EXPECT_FALSE(second.IsPlaying());
}

TEST_F(SoundManagerTest, OfTooManyTheFarthestEndsElseTheOldest) {
    SceneObject* ear = SceneObject::Create("ear");
    SoundSettings settings{.Name = "SFX/Long", .MaxInstances = 2};
    // The distance to the ear decides here: when the third comes in at 20, the one at 500 has to
    // go, though it is not the oldest.
    SoundItem near = Sounds->PlaySound({10, 0}, settings, ear), far = Sounds->PlaySound({500, 0}, settings, ear);
    SoundItem third = Sounds->PlaySound({20, 0}, settings, ear);
    EXPECT_TRUE(near.IsPlaying() && third.IsPlaying());
    EXPECT_FALSE(far.IsPlaying());
    Sounds->StopAllSounds();

    // Without places the age decides. The braces evaluate from left to right, so items[0] is the
    // oldest of three long sounds where two may play; the short one has its own count.
    SoundItem items[] = {Sounds->PlaySound(settings), Sounds->PlaySound({.Name = "SFX/Short"}),
                         Sounds->PlaySound(settings), Sounds->PlaySound(settings)};
    EXPECT_FALSE(items[0].IsPlaying());
    EXPECT_TRUE(items[1].IsPlaying()) << "another sound";
    EXPECT_TRUE(items[2].IsPlaying() && items[3].IsPlaying());
}

TEST_F(SoundManagerTest, ASoundFollowsItsParentAndOutlivesIt) {
    SceneObject* parent = SceneObject::Create("enemy");
    SoundItem item = Sounds->PlaySound(*parent, {.Name = "SFX/Long", .Loop = true});
    parent->SetPosition(Vector2(300, 40));
    Loop::Frames(1);
    // Child 0 is the "SFX" branch, so child 1 is the copy that plays.
    EXPECT_EQ(Sounds->Node().Child(1)->Position(), Vector2(300, 40));
    Destroy(parent);
    Loop::Frames(2);
    EXPECT_TRUE(item.IsPlaying());
    // With its parent gone the sound keeps the last place and plays on.
    EXPECT_EQ(Sounds->Node().Child(1)->Position(), Vector2(300, 40));
}

TEST_F(SoundManagerTest, AnItemRampsItsVolumeAndPitchButNotOutOfItsFade) {
    SoundItem item = Sounds->PlaySound({.Name = "SFX/Long", .Loop = true, .FadeOut = 0.25f});
    item.RampVolume(0.2f, 1);
    item.RampPitch(2, 0.25f);
    Pass(0.5f);
    // Halfway from 1 to 0.2.
    EXPECT_NEAR(Volumes()[0], 0.6, 0.03);
    // Length takes the pitch into account: two seconds at double speed.
    EXPECT_EQ(item.Length(), 1);
    EXPECT_EQ(item.Settings().Name, "SFX/Long");
    item.Stop();
    // A ramp of five seconds back to full volume must not hold up the fade out, which is over
    // after 0.25.
    item.RampVolume(1, 5);
    Pass(0.3f);
    EXPECT_TRUE(item.IsDone());
}

TEST_F(SoundManagerTest, ARampWaitsThenBouncesToItsEnd) {
    // The first time, 4/11 of the way, is where the value first reaches its end; the others are
    // the lowest points of the three rebounds. Time and duration are both doubled, so the ratio is
    // what counts.
    for (auto [time, ratio] : {std::pair(0.3636f, 1.f), {0.5455f, 0.75f}, {0.8182f, 0.9375f}, {0.9545f, 0.984375f}})
        EXPECT_NEAR(SimpleAnimationHelper::BounceRatio(2 * time, 2), ratio, 0.001);
    float value = -1;
    Steps<> ramp = SimpleAnimationHelper::GetRampRoutine(10, 20, 1, [&](float now) { value = now; }, 0.5f, true);
    // After 29 frames the delay of 30 has not passed and the setter is still uncalled. Frame 64 is
    // about 0.57 into the ramp, near the rebound of 0.75, so 10 + 7.5; by frame 94 the second is
    // over.
    for (auto [frames, expected] : {std::pair(29, -1.f), {35, 17.5f}, {30, 20.f}}) {
        for (int frame = 0; frame < frames; ++frame) ramp.Next();
        EXPECT_NEAR(value, expected, 0.1);
    }
}

// ---- the game's own sounds -------------------------------------------------------------------------

class Sounds : public Hearing {
protected:
    Sounds() { UseGameContent(); }
    // Runs before the destructor of Hearing, so the scene files are cleared ahead of the loop and
    // the volumes.
    ~Sounds() override { SceneFile::Clear(); }
};

TEST_F(Sounds, ClipsAndPitchesAreChosenInThePlayersLanguage) {
    TranslationSystem& texts = TranslationSystem::Instance();
    texts.SetLanguage(LanguageCode::eng);
    // Every clip has a length of its own, by which the test recognises what was played.
    AudioClipList own{Steady(0.1f), Steady(0.2f), Steady(0.3f)}, spoken{Steady(0.4f), Steady(0.5f)};
    SceneObject* object = SceneObject::Create("line");
    object->SetActive(false);
    AudioSource* source = object->Add<AudioSource>();
    auto* languages = object->Add<LocalizedAudioClip>();
    auto* plain = object->Add<AudioContainer>();
    auto* random = object->Add<RandomAudioContainer>();
    source->Clip = own[0];
    random->Clips = own;
    plain->LocalizedClip = random->LocalizedClip = languages;
    random->PitchVariation = true, random->MinPitch = 0.9f, random->MaxPitch = 1.1f;
    object->SetActive(true);

    auto heard = [&](AudioContainer* container) {
        std::set<float> lengths;
        // With even odds, sixty plays leave hardly a chance that one of two or three clips is
        // missed.
        for (int i = 0; i < 60; ++i) {
            container->Play();
            lengths.insert(source->Clip->Length());
            EXPECT_NEAR(source->Pitch, 1, 0.1001);
            Loop::Frames(1);
        }
        return lengths;
    };
    languages->LocalizedAudio = {{LanguageCode::eng, spoken}};
    EXPECT_EQ(heard(plain), std::set{0.4f});
    EXPECT_EQ(heard(random), (std::set{0.4f, 0.5f}));
    // An empty list for the current language counts as none, so the containers fall back to their
    // own clips. The source holds a spoken clip by now, so the plain container must have kept the
    // first one itself.
    languages->LocalizedAudio = {{LanguageCode::fra, spoken}, {LanguageCode::eng, {}}};
    EXPECT_EQ(heard(plain), std::set{0.1f});
    EXPECT_EQ(heard(random), (std::set{0.1f, 0.2f, 0.3f}));
}

TEST_F(Sounds, EverySoundThatTheCodeNamesExists) {
    SceneObject* sounds = Scenes::Template("sounds");
    ASSERT_TRUE(sounds);
    // The last character must be a letter or digit, so a literal that ends in a slash or
    // underscore, as the beginning of a longer path would, is passed over. Group 1 is the path
    // without its quotes.
    std::regex path("\"((SFX|Voice)/[A-Za-z0-9_/]*[A-Za-z0-9])\"");
    // Expects the program one directory below the project, next to "src".
    auto source = std::filesystem::canonical("/proc/self/exe").parent_path().parent_path() / "src";
    for (auto& file : std::filesystem::recursive_directory_iterator(source)) {
        if (file.path().extension() != ".cpp" && file.path().filename() != "SoundIDs.h") continue;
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
    // A track with an intro starts there, and its loop waits in the queue.
    EXPECT_EQ(music->PlayingMusic()->Node().Name(), "Main_Intro");
    EXPECT_EQ(music->QueuedMusic()->Node().Name(), "Main");
    music->PlayMusic("Beach");
    Loop::Frames(30);
    EXPECT_EQ(music->PlayingMusic()->Node().Name(), "Beach");
    // After the change of tracks, a streamed clip may be held by the playing source alone.
    for (AudioSource* source : music->Node().GetAllInChildren<AudioSource>())
        EXPECT_TRUE(!source->Clip || !source->Clip->IsStreamed() || source == music->PlayingMusic())
            << source->Node().Name() << " takes memory";
}

TEST_F(Sounds, TheBusiestMomentDoesNotClip) {
    using namespace SoundIDs::Game;
    Clone(Scenes::Template("sounds"));
    Clone(Scenes::Template("music"));
    Loop::Frames(1);
    MusicManager::Instance()->PlayMusic("Moltrane");
    for (const char* path :
         {Impact_Explosion, Impact_Fire, BreakableBarrier_Moltrane, BreakablePeople_Moltrane, Boost, Powerup_SweatNova,
          CheckpointReached_Gold, Sweatpack_Start, Orb_Collected, Orb_Collected, Orb_Collected,
          SoundIDs::Voice::Flavor_TorvekDamage, SoundIDs::Voice::TutorialGame_SweatNova1_T})
        SoundManager::Instance()->PlaySound(path);
    float peak = Loudest(Rate);
    // The lower bound shows that the sounds really play together, the upper one that their sum
    // stays below full scale.
    EXPECT_GT(peak, 0.5);
    EXPECT_LT(peak, 1);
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
    // An empty or short list would pass the loop above unnoticed.
    EXPECT_GT(count, 40);
}
