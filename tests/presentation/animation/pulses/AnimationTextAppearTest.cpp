#include "presentation/animation/pulses/AnimationTextAppear.h"

#include "presentation/animation/AnimationTest.h"

using testing::ElementsAre;

class AnimationTextAppearTest : public AnimationTest {
protected:
    void SetUp() override {
        SceneObject* object = SceneObject::Create("text");
        Label = object->Add<RichTextLabel>();
        Typing = object->Add<AnimationTextAppear>();
    }
    std::vector<float> Type(const char* text, float duration, int steps) {
        Label->SetText(text);
        Typing->Duration = duration;
        Typing->Play();
        EXPECT_EQ(Label->VisibleCharacters(), 0);
        return Watch(steps, [this] { return float(Label->VisibleCharacters()); });
    }

    RichTextLabel* Label = nullptr;
    AnimationTextAppear* Typing = nullptr;
};

TEST_F(AnimationTextAppearTest, LingersOnPunctuation) {
    // 26 letter times, ten of them for the comma and ten for the end.
    EXPECT_THAT(Type("ab,cdef!", 1.28f, 12), ElementsAre(3, 3, 3, 3, 3, 4, 6, 8, 8, 8, 8, 8));
    Step();
    EXPECT_EQ(Label->VisibleCharacters(), -1);
    EXPECT_FALSE(Typing->IsPlaying());
}

TEST_F(AnimationTextAppearTest, TagsTakeNoTimeAndPicturesThatOfALetter) {
    EXPECT_THAT(Type("a<size=50%><sprite=5></size>b", 0.58f, 5), ElementsAre(1, 2, 2, 3, 3));
    Typing->Stop();
    EXPECT_EQ(Label->VisibleCharacters(), -1);
}

TEST_F(AnimationTextAppearTest, LeavesPlainAndEmptyTextsAlone) {
    Type("", 0.3f, 5);
    EXPECT_FALSE(Typing->IsPlaying());
    Label->SetText("plain");
    Typing->TargetType = AnimationAbstract::TextTargetTypes::Text;
    Typing->Play();
    EXPECT_EQ(Label->VisibleCharacters(), -1);
}
