/*
 * Steps pulses, shakes, sprite sequences and the flight of a coin through time and compares what
 * the scene objects show after each step. Watch collects one value per step, and Frames builds on
 * it to give the index of the sprite on show. The expected lists fit steps of 0.1 seconds, so
 * durations such as 0.19 or 0.25 are picked to end between two steps.
 */
#include "presentation/animation/AnimationPulse.h"

#include "presentation/animation/AnimationTest.h"
#include "presentation/animation/pulses/AnimationCurrencyParticle.h"
#include "presentation/animation/pulses/AnimationPulseAlpha.h"
#include "presentation/animation/pulses/AnimationPulseColor.h"
#include "presentation/animation/pulses/AnimationPulseScale.h"
#include "presentation/animation/pulses/AnimationShake.h"
#include "presentation/animation/pulses/AnimationSpriteSequence.h"

using testing::ElementsAre;

class AnimationPulseTest : public AnimationTest {
protected:
    static AnimationSpriteSequence* MakeSequence(int frames) {
        SceneObject* object = SceneObject::Create("flipbook");
        object->Add<Image>();
        return object->Add<AnimationSpriteSequence>([=](AnimationSpriteSequence& sequence) {
            for (int i = 0; i < frames; ++i) sequence.Sprites.push_back(std::make_shared<Sprite>());
        });
    }
    static std::vector<float> Frames(int steps, const AnimationSpriteSequence* sequence) {
        return Watch(steps, [=] {
            // Each frame has a Sprite of its own, so the pointer tells them apart; one that is not
            // in the list would give the number of frames.
            return float(std::ranges::find(sequence->Sprites, sequence->Get<Image>()->Sprite()) -
                         sequence->Sprites.begin());
        });
    }
};

TEST_F(AnimationPulseTest, SwingsAboutTheStateOfRest) {
    auto* scale = SceneObject::Create("growing")->Add<AnimationPulseScale>();
    scale->EaseType = PulseType::sin;
    scale->Duration = 0.4f;
    scale->Node().SetLocalScale(2);
    scale->Play();
    // Each step is a quarter of the 0.4 seconds: 0.5 above the rest of 2, through it, 0.5 below
    // it, and back to stay.
    EXPECT_THAT(Watch(5, [=] { return scale->Node().LocalScale().x; }), ElementsAre(2.5f, 2, 1.5f, 2, 2));

    SceneObject* object = SceneObject::Create("blinking");
    object->Add<Image>()->SetColor(Clear);
    auto* alpha = object->Add<AnimationPulseAlpha>();
    alpha->TargetType = AnimationAbstract::AlphaTargetTypes::Image;
    alpha->MinAlpha = 0.2f;
    alpha->EaseType = PulseType::jump;
    alpha->Duration = 0.2f;
    alpha->Play();
    EXPECT_THAT(Watch(3, [=] { return object->Get<Image>()->Alpha(); }), ElementsAre(1, 0.6f, 0.6f));

    auto* color = object->Add<AnimationPulseColor>();
    // The alpha pulse has left 0.6 behind. Without this reset the colour pulse would not begin at
    // Clear, which the image has to show again at the end.
    alpha->ResetToDefaultState();
    color->Play();
    color->Stop();
    EXPECT_EQ(object->Get<Image>()->GetColor(), Clear);
}

TEST_F(AnimationPulseTest, AShakeRestsBetweenItsRuns) {
    auto* shake = SceneObject::Create("shaking")->Add<AnimationShake>();
    shake->Loop = true;
    shake->LoopDelay = 0.2f;
    shake->Duration = 0.25f;
    shake->Play();
    auto isAway = [=] { return float(shake->Node().Position() != Vector2(0, 0)); };
    // A run of 0.25 is over by the third step; the delay of 0.2 takes two more, so the pattern
    // repeats every five steps.
    EXPECT_THAT(Watch(7, isAway), ElementsAre(1, 1, 0, 0, 0, 1, 1));
}

TEST_F(AnimationPulseTest, ASpriteSequenceRepeatsFromItsLoopFrame) {
    AnimationSpriteSequence* sequence = MakeSequence(4);
    sequence->SetFrameInterval(0.19f);
    sequence->StartingLoopFrame = 2;
    sequence->Loop = true;
    sequence->Play(false);
    EXPECT_FALSE(sequence->IsPlaying());
    sequence->Play();
    // The repeat covers frames 2 and 3, or 0.38 seconds: 0.1 falls into frame 2, 0.2 and 0.3 into
    // frame 3, and at 0.4 the pass ends still on frame 3.
    EXPECT_THAT(Frames(14, sequence), ElementsAre(0, 1, 1, 2, 2, 3, 3, 3, 2, 3, 3, 3, 2, 3));
    sequence->Stop();
    EXPECT_THAT(Frames(1, sequence), ElementsAre(0));
}

TEST_F(AnimationPulseTest, ARepeatNeverShowsTheFrameBeforeItsFirst) {
    // Tries every start frame for 1 to 29 frames, since a fraction such as first / frames rounds
    // down for some pairs and not for others.
    for (int frames = 1; frames < 30; ++frames)
        for (int first = 0; first < frames; ++first) {
            AnimationSpriteSequence* sequence = MakeSequence(frames);
            sequence->StartingLoopFrame = first;
            sequence->Loop = true;
            sequence->LoopDelay = 1;
            sequence->Duration = 0.05f;
            sequence->Play();
            // The first step outlasts the whole pass of 0.05 and shows the last frame. The second
            // already shows the loop frame, although a delay of one second is set.
            EXPECT_THAT(Frames(2, sequence), ElementsAre(frames - 1, first));
            Destroy(&sequence->Node());
        }
}

TEST_F(AnimationPulseTest, ACoinBurstsOutAndFollowsItsGoal) {
    SceneObject* object = SceneObject::Create("coin");
    auto* coin = object->Add<AnimationCurrencyParticle>([&](AnimationCurrencyParticle& c) {
        c.ImageCurrency = object->Add<Image>();
        c.StartPosition = {100, 0};
        c.EndPosition = {300, 0};
        c.ExplosionMinRange = c.ExplosionMaxRange = 50;
        c.ExplosionProgressRatio = 0.4f;
        c.StartDelay = 0.1f;
    });
    coin->Play();
    Step();
    EXPECT_FALSE(coin->ImageCurrency->IsEnabled());
    EXPECT_EQ(object->Position(), Vector2(100, 0));
    Step(2);
    EXPECT_TRUE(coin->ImageCurrency->IsEnabled());
    // The way out has no fixed direction, so the distance is what counts: halfway through the
    // burst it is half of the range of 50.
    EXPECT_NEAR(glm::distance(object->Position(), {100, 0}), 25, 0.01f);
    Step(2);
    EXPECT_NEAR(glm::distance(object->Position(), {100, 0}), 50, 0.01f);
    // The goal moves in mid-flight, and the coin has to end at the new place.
    coin->EndPosition = {300, 500};
    Step(7);
    EXPECT_NEAR(glm::distance(object->Position(), {300, 500}), 0, 0.01f);
    EXPECT_FALSE(coin->IsPlaying());
}
