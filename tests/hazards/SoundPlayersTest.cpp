/*
 * Checks that hazards start the right sounds, with a sound manager added to the usual ball and
 * hazards. Sounds of a meeting are looked up by clip name, while the lasting sound of wind is
 * found by counting looping sources that play.
 */
#include "hazards/PlacedHazard.h"
#include "hazards/sounds/SoundPlayers.h"

namespace {
struct SoundPlayers : PlacedHazard {
    void SetUp() override {
        PlacedHazard::SetUp();
        Sounds = Clone(Scenes::Template("sounds"))->Get<SoundManager>();
    }
    int Loops() const {
        // Looping alone is not enough, as a stopped source may keep that setting.
        auto loops = [](AudioSource* source) { return source->Loop && source->IsPlaying(); };
        return int(std::ranges::count_if(Sounds->Node().GetAllInChildren<AudioSource>(), loops));
    }
    SoundManager* Sounds = nullptr;
};
}  // namespace

TEST_F(SoundPlayers, HazardsAreHeardWhenTheBallMeetsThem) {
    const std::pair<const char*, std::string> cases[] = {{"bumper", "Bumper_Vape"},
                                                         {"spring", "Bumper_Beach"},
                                                         {"cannon", "Boost"},
                                                         {"cloud", "SlowCloud"},
                                                         {"glue", "StickySurface_Stick"},
                                                         {"pool", "Impact_Water"},
                                                         {"stack", "BreakableBarrier_Vape"},
                                                         {"bubbles", "BreakableBarrier_Candy"}};
    // The clip names all differ, so a sound still ringing from an earlier hazard can't stand in
    // for the one awaited.
    for (const auto& [kind, sound] : cases) {
        LevelObject* hazard = Place(kind, {0, -300});
        // At 400 a second the 300 units down to the hazard take at most 0.75 seconds, within the
        // limit of one.
        Throw({0, 0}, {0, -400});
        EXPECT_LT(WaitUntil([&] { return Sounds->IsPlaying("SFX/Game/" + sound); }, 1), 1) << kind;
        Remove(hazard);
    }
}

TEST_F(SoundPlayers, WindBlowsForAsLongAsItIsThereAndOnlyInItsThemes) {
    // The wind is far from the ball: it has to be heard by being there, not by being met.
    LevelObject* wind = Place("wind", {1000, 0});
    Wait(3);
    EXPECT_EQ(Loops(), 1);
    Remove(wind);
    Loop::Frames(1);
    EXPECT_EQ(Loops(), 0);

    // Same sound player, but with a theme other than the running one, so no loop may start.
    SceneObject::Create("Still")->Add<WindZoneSoundPlayer>([](auto& p) { p.Theme = ThemeManager::ThemeType::Zoo; });
    EXPECT_EQ(Loops(), 0);
}
