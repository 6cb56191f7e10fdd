/*
 * Tests, by the loudness of a high tone, that sound is muffled while the pause menu shows and
 * comes back clear afterwards.
 */
#include "simulation/run/AudioMixerManager.h"

#include "presentation/audio/Hearing.h"
#include "support/CleanSlate.h"
#include "support/NoScreens.h"

namespace {
struct PausingUi : NoScreens {
    bool IsPaused = false;
    bool IsPauseMenuVisible() const override { return IsPaused; }
};

// RunUi is shared by all tests, so a UI left paused here would reach the next one.
const bool isRunUiPutBack = AfterEachTest([] { RunUi::Use(nullptr); });
}  // namespace

using AudioMixerManagerTest = Hearing;

TEST_F(AudioMixerManagerTest, TheGameIsMuffledWhileItsPauseShows) {
    auto* source = SceneObject::Create("fan")->Add<AudioSource>();
    source->Clip = Clip(5, [](int i) { return std::sin(float(i) * 0.6f) * 0.5f; });  // a high tone
    source->Play();
    EXPECT_GT(Loudest(Rate / 10), 0.45);

    auto ui = std::make_shared<PausingUi>();
    RunUi::Use(ui);
    SceneObject::Create("run")->Add<AudioMixerManager>();
    Time::SetScale(0);
    ui->IsPaused = true;
    Loop::Frames(1);
    // The change needs a moment, and it has to go on although the time scale is 0.
    Hear(Rate * 3 / 5);
    EXPECT_LT(Loudest(Rate / 10), 0.1);
    ui->IsPaused = false;
    Loop::Frames(1);
    Hear(Rate * 3 / 5);
    EXPECT_GT(Loudest(Rate / 10), 0.45);
}
