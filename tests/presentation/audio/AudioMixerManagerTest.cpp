/*
 * Plays a steady high tone and measures that it drops while an object with the manager is active
 * at time scale 0, and comes back once that object is inactive.
 */
#include "presentation/audio/AudioMixerManager.h"

#include "presentation/audio/Hearing.h"

using AudioMixerManagerTest = Hearing;

TEST_F(AudioMixerManagerTest, TheGameIsMuffledWhileItsPauseShows) {
    auto* source = SceneObject::Create("fan")->Add<AudioSource>();
    source->Clip = Clip(5, [](int i) { return std::sin(float(i) * 0.6f) * 0.5f; });  // a high tone
    source->Play();
    EXPECT_GT(Loudest(Rate / 10), 0.45);

    Time::SetScale(0);
    SceneObject* window = SceneObject::Create("pause");
    window->Add<AudioMixerManager>();
    // Lets the change finish before the loudness is measured.
    Hear(Rate * 3 / 5);
    EXPECT_LT(Loudest(Rate / 10), 0.1);
    window->SetActive(false);
    Hear(Rate * 3 / 5);
    EXPECT_GT(Loudest(Rate / 10), 0.45);
}
