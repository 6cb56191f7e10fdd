/*
 * Plays two fades of 0.15 and 0.35 seconds through a group, a sequence and a random pick, and
 * notes after each step which of them runs. SetUp makes the fades, Make puts them into a container
 * with a missing entry in between, and Playing turns steps into a string for the tests to compare.
 * The expected strings fit steps of a tenth of a second, in which the short fade ends with its
 * second step and the long one with its fourth.
 */
#include "presentation/animation/AnimationTest.h"
#include "presentation/animation/containers/AnimationContainerGroup.h"
#include "presentation/animation/containers/AnimationContainerRandom.h"
#include "presentation/animation/containers/AnimationContainerSequence.h"

using testing::ElementsAre;

class AnimationContainerTest : public AnimationTest {
protected:
    void SetUp() override {
        First = MakeFade(0.15f);
        Second = MakeFade(0.35f);
    }
    template <class T>
    T* Make() {
        return SceneObject::Create("container")->Add<T>([this](T& c) { c.Animations = {First, nullptr, Second}; });
    }
    // Which ones play after each step.
    std::string Playing(int steps) {
        std::string seen;
        while (steps-- > 0) {
            Step();
            seen += First->IsPlaying() ? Second->IsPlaying() ? 'B' : '1' : Second->IsPlaying() ? '2' : '-';
        }
        return seen;
    }

    AnimationFade *First = nullptr, *Second = nullptr;
};

TEST_F(AnimationContainerTest, AGroupLastsAsLongAsItsLongest) {
    auto* group = Make<AnimationContainerGroup>();
    group->Play();
    EXPECT_EQ(Playing(3), "B22");
    EXPECT_TRUE(group->IsPlaying());
    Step();
    EXPECT_FALSE(group->IsPlaying());
    // The group hands its direction on to its children, here the way out.
    group->Play(false);
    EXPECT_FALSE(First->IsIn);
    group->Stop();
    EXPECT_FALSE(group->IsPlaying());
}

TEST_F(AnimationContainerTest, ASequencePlaysOneAfterTheOtherAndWaitsInGameTime) {
    auto* sequence = Make<AnimationContainerSequence>();
    sequence->Loop = true;
    sequence->LoopDelay = 0.2f;
    sequence->Play();
    EXPECT_EQ(Playing(7), "1-2222-");  // also a missing one takes a step
    // At time scale 0 the loop delay stands still, yet the sequence counts as playing while it
    // waits.
    Time::SetScale(0);
    EXPECT_EQ(Playing(3), "---");
    EXPECT_TRUE(sequence->IsPlaying());
    Time::SetScale(1);
    EXPECT_EQ(Playing(2), "11");

    sequence->Loop = false;
    Step(8);
    EXPECT_FALSE(sequence->IsPlaying());
    sequence->Play();
    sequence->Stop();
    EXPECT_EQ(Playing(2), "--");
    EXPECT_FALSE(sequence->IsPlaying());
}

TEST_F(AnimationContainerTest, ARandomOneStartsAnewByItself) {
    auto* random = Make<AnimationContainerRandom>();
    random->Animations = {First};
    random->Loop = true;
    random->LoopDelay = 0.3f;
    // Play has not been called yet: the loop delay of 0.3 comes first, so First starts in the
    // third step.
    EXPECT_EQ(Playing(4), "--11");
    EXPECT_FALSE(First->IsIn);  // nobody has said otherwise
    random->Play();
    random->Stop();
    EXPECT_FALSE(random->IsPlaying());
    EXPECT_EQ(Playing(3), "--1");
    EXPECT_TRUE(First->IsIn);
}
