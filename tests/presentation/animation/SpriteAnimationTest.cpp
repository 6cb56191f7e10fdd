/*
 * Plays a flipbook of four sprites and records as a string which of them the renderer shows after
 * each frame of the loop. The string makes both order and duration visible, since a sprite that
 * stays for several frames repeats its digit. The loop advances only inside Watch, and TearDown
 * clears it so that no object reaches the next test.
 */
#include "presentation/animation/SpriteAnimation.h"

#include <gtest/gtest.h>

#include "engine/core/Loop.h"

namespace {
class SpriteAnimationTest : public testing::Test {
protected:
    void SetUp() override {
        for (int i = 0; i < 4; ++i) Sprites.push_back(std::make_shared<Sprite>());
        SceneObject* object = SceneObject::Create("flipbook");
        Renderer = object->Add<SpriteRenderer>();
        Flipbook = object->Add<SpriteAnimation>([&](SpriteAnimation& flipbook) { flipbook.Sprites = Sprites; });
    }
    void TearDown() override { Loop::Clear(); }

    // The frame shown after each picture; '-' while the renderer is hidden.
    std::string Watch(int frames) {
        std::string shown;
        while (frames-- > 0) {
            Loop::Frames(1);
            // Searches the fixture's own list, so emptying a place in the flipbook's copy does not
            // disturb the numbering.
            auto place = std::ranges::find(Sprites, Renderer->Sprite) - Sprites.begin();
            shown += Renderer->IsEnabled() ? char('0' + place) : '-';
        }
        return shown;
    }

    std::vector<std::shared_ptr<Sprite>> Sprites;
    SpriteRenderer* Renderer = nullptr;
    SpriteAnimation* Flipbook = nullptr;
};
}  // namespace

TEST_F(SpriteAnimationTest, ShowsEachFrameUntilItsTimeIsExceeded) {
    Flipbook->Sprites[2] = nullptr;
    // The change comes with the seventh frame, so the first sprite is recorded six times and the
    // following ones seven times. The empty place hides the renderer but keeps its full time.
    EXPECT_EQ(Watch(28), "0000001111111-------33333330");
}

TEST_F(SpriteAnimationTest, RepeatsFromItsLoopStartAfterAPause) {
    Flipbook->FrameInterval = 0;
    // Only repeats begin at index 2; the first round still goes through 1.
    Flipbook->StartingLoopIndex = 2;
    // Equal limits make the pause exact: three frames of a sixtieth on top of the sprite's usual
    // one give four times 2.
    Flipbook->LoopDelayMin = Flipbook->LoopDelayMax = 0.05f;
    EXPECT_EQ(Watch(9), "123222232");
}

TEST_F(SpriteAnimationTest, PlaysOnceAndSwitchesItsObjectOff) {
    Flipbook->FrameInterval = 0;
    Flipbook->Loop = false;
    EXPECT_EQ(Watch(5), "12333");
    EXPECT_FALSE(Flipbook->Playing);

    Flipbook->DeactivateOnceCompleted = true;
    Flipbook->ResetAnimation(true);
    EXPECT_EQ(Watch(4), "1233");
    EXPECT_FALSE(Flipbook->Node().IsActive());
    // Switching the object on again starts the animation over from the first sprite.
    Flipbook->Node().SetActive(true);
    EXPECT_TRUE(Flipbook->Playing);
    EXPECT_EQ(Renderer->Sprite, Sprites[0]);
}
