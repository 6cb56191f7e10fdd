/*
 * Follows animations step by step and compares the alpha of a fade, which stands for its progress,
 * with values worked out from the duration. A step lasts 0.1 seconds, so a fade of 0.25 seconds
 * moves by 0.4 each time. Play and Hide start something that only later steps carry on, so checks
 * directly after a call show its immediate effect, and checks after a step show the running
 * animation. Watched values are rounded to three digits and can be compared exactly.
 */
#include "presentation/animation/AnimationAbstract.h"

#include "presentation/animation/AnimatedContent.h"
#include "presentation/animation/AnimationTest.h"
#include "presentation/animation/containers/AnimationContainerSequence.h"
#include "presentation/animation/pulses/AnimationPulseScale.h"
#include "presentation/animation/pulses/AnimationSpriteSequence.h"
#include "presentation/animation/pulses/AnimationTextAppear.h"
#include "support/Allocations.h"

using testing::ElementsAre;

class AnimationAbstractTest : public AnimationTest {};

TEST_F(AnimationAbstractTest, RunsAfterItsDelayAndRepeatsWithoutIt) {
    AnimationFade* fade = MakeFade(0.25f);
    fade->StartDelayIn = 0.2f;
    fade->Play();
    EXPECT_EQ(AlphaOf(fade), 0);
    // Two steps pass in the delay of 0.2, then 0.1 / 0.25 = 0.4 and 0.8 follow.
    EXPECT_THAT(WatchAlpha(4, fade), ElementsAre(0, 0, 0.4f, 0.8f));
    EXPECT_TRUE(fade->IsPlaying());
    EXPECT_THAT(WatchAlpha(2, fade), ElementsAre(1, 1));
    EXPECT_FALSE(fade->IsPlaying());

    fade->Loop = true;
    fade->LoopDelay = 0.1f;
    fade->Play();
    // Only the first round waits for the start delay. After the 1, a single step at 0 is the loop
    // delay of 0.1.
    EXPECT_THAT(WatchAlpha(8, fade), ElementsAre(0, 0, 0.4f, 0.8f, 1, 0, 0.4f, 0.8f));
}

TEST_F(AnimationAbstractTest, FollowsTheClockThatItWasGiven) {
    AnimationFade *real = MakeFade(1), *game = MakeFade(1);
    game->TimeChannel = TimeTypes::Scaled;
    real->Play();
    game->Play();
    // The scale stops only the fade on the scaled channel. At 0.5, two steps then move it by 2 *
    // 0.1 * 0.5 = 0.1, while the other goes on at full speed.
    Time::SetScale(0);
    Step(3);
    EXPECT_FLOAT_EQ(AlphaOf(real), 0.3f);
    EXPECT_EQ(AlphaOf(game), 0);
    Time::SetScale(0.5f);
    Step(2);
    EXPECT_FLOAT_EQ(AlphaOf(real), 0.5f);
    EXPECT_FLOAT_EQ(AlphaOf(game), 0.1f);
}

TEST_F(AnimationAbstractTest, PlaysOutBackwardsAndAtOnceWithoutDuration) {
    AnimationFade* fade = MakeFade(0.4f);
    fade->Play();
    Step();
    fade->Play(false);
    // Playing out begins at full alpha at once, not at the 0.25 that the fade in had reached.
    EXPECT_EQ(AlphaOf(fade), 1);
    EXPECT_THAT(WatchAlpha(3, fade), ElementsAre(0.75f, 0.5f, 0.25f));

    fade->UseDifferentOutAlpha = true;
    fade->ExitAlpha = 0.5f;
    fade->DurationOut = 0;
    fade->Play(false);
    // Without a duration the end value is set within the call, but the animation counts as playing
    // until the next step.
    EXPECT_EQ(AlphaOf(fade), 0.5f);
    EXPECT_TRUE(fade->IsPlaying());
    Step();
    EXPECT_FALSE(fade->IsPlaying());
}

TEST_F(AnimationAbstractTest, GoesBackToTheRestStateThatItFound) {
    AnimationFade* fade = MakeFade(1);
    fade->Get<CanvasGroup>()->Alpha = 0.7f;
    // The 0.7 was set after the fade was created. Resetting before the first play must keep it,
    // and a later Stop must bring it back from wherever the fade had got to.
    fade->ResetToDefaultState();
    fade->Stop();
    EXPECT_EQ(AlphaOf(fade), 0.7f);
    fade->Play();
    Step();
    fade->Stop();
    EXPECT_EQ(AlphaOf(fade), 0.7f);
    EXPECT_FALSE(fade->IsPlaying());
}

TEST_F(AnimationAbstractTest, TakesACurveOfItsOwnOrElseALine) {
    AnimationFade* fade = MakeFade(0.4f);
    fade->EaseTypeIn = EaseType::customAnimationCurve;
    fade->Play();
    // The custom type has no curve yet, so progress is linear.
    EXPECT_THAT(WatchAlpha(2, fade), ElementsAre(0.25f, 0.5f));
    fade->CustomCurveEaseIn = std::make_shared<Curve>();
    // A curve that is 1 throughout can be told from the line, which would give 0.75 at the next
    // step. It takes effect although the fade is already running.
    fade->CustomCurveEaseIn->Keys = {{0, 1, 0, 0}, {1, 1, 0, 0}};
    EXPECT_THAT(WatchAlpha(1, fade), ElementsAre(1));
}

TEST_F(AnimationAbstractTest, PlaysToItsEndWithoutATarget) {
    auto* fade = SceneObject::Create("bare")->Add<AnimationFade>();
    fade->StartOnEnable = true;
    // The flag was set after the component was added, so the object is switched off and on to
    // enable it again.
    fade->Node().SetActive(false);
    fade->Node().SetActive(true);
    Step();
    EXPECT_TRUE(fade->IsPlaying());
    Step(10);
    EXPECT_FALSE(fade->IsPlaying());
}

TEST_F(AnimationAbstractTest, ContentStaysUntilItsTransitionHasEnded) {
    AnimationFade* fade = MakeFade(0.15f);
    auto* content = SceneObject::Create("holder")->Add<AnimatedContent>([&](AnimatedContent& c) {
        c.Content = &fade->Node();
        c.TransitionAnimation = fade;
    });
    Step();
    EXPECT_FALSE(fade->Node().IsActive());  // was never shown
    content->Show();
    EXPECT_TRUE(fade->Node().IsActive());
    Step();
    content->Show();
    EXPECT_FLOAT_EQ(AlphaOf(fade), 0.1f / 0.15f);  // not from the beginning again
    content->Hide();
    // One step covers 0.1 of the 0.15 seconds, so the content must still be there; the second step
    // passes the end and switches it off.
    Step();
    EXPECT_TRUE(content->IsVisibleOrAnimating());
    EXPECT_TRUE(fade->Node().IsActive());
    Step();
    EXPECT_FALSE(content->IsVisibleOrAnimating());
    EXPECT_FALSE(fade->Node().IsActive());
}

TEST_F(AnimationAbstractTest, AsksForNoMemoryWhileItRuns) {
    AnimationFade *first = MakeFade(0.1f), *second = MakeFade(0.1f);
    SceneObject* object = SceneObject::Create("many");
    object->Add<Image>();
    SceneObject* text = SceneObject::Create("text");
    text->Add<RichTextLabel>([](RichTextLabel& label) { label.SetText("Every letter, one by one."); });
    // Set while each component is being added, so that all of them start by themselves and keep
    // looping through both stretches of steps.
    auto play = [](AnimationUnit& unit) { unit.Loop = unit.StartOnEnable = true; };
    object->Add<AnimationPulseScale>(play);
    text->Add<AnimationTextAppear>(play);
    object->Add<AnimationSpriteSequence>([&](AnimationSpriteSequence& sequence) {
        sequence.Sprites = {std::make_shared<Sprite>(), std::make_shared<Sprite>()};
        play(sequence);
    });
    object->Add<AnimationContainerSequence>([&](AnimationContainerSequence& sequence) {
        sequence.Animations = {first, second};
        play(sequence);
    });
    // The first 20 steps let the animations make their one-time allocations; only the steps
    // between the two counts must make none.
    Step(20);
    int64_t before = CountAllocations();
    Step(20);
    EXPECT_EQ(CountAllocations(), before);
}
