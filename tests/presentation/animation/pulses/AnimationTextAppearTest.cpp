/*
 * Lets a label type out its text and checks how many characters are visible after each step, and
 * when a voice is heard along with them. Type sets the text before it plays the animation, then
 * watches the count. A character appears at the start of its letter time, so the numbers follow
 * from the duration divided by the letter times of the text. Once the typing ends or is stopped,
 * the count is back at -1.
 */
#include "presentation/animation/pulses/AnimationTextAppear.h"

#include "presentation/animation/AnimationTest.h"
#include "presentation/audio/SoundManager.h"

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
    // Three letter times of 0.193 seconds: the picture comes at 0.193 and b at 0.387, the tags add
    // nothing.
    EXPECT_THAT(Type("a<size=50%><sprite=5></size>b", 0.58f, 5), ElementsAre(1, 2, 2, 3, 3));
    Typing->Stop();
    EXPECT_EQ(Label->VisibleCharacters(), -1);
}

TEST_F(AnimationTextAppearTest, LeavesPlainAndEmptyTextsAlone) {
    Type("", 0.3f, 5);
    EXPECT_FALSE(Typing->IsPlaying());
    Label->SetText("plain");
    // With the plain text as its target the animation leaves the count of the rich label
    // untouched.
    Typing->TargetType = AnimationAbstract::TextTargetTypes::Text;
    Typing->Play();
    EXPECT_EQ(Label->VisibleCharacters(), -1);
}

TEST_F(AnimationTextAppearTest, TalksWithEachLetterOrAllTheTime) {
    SceneObject* sounds = SceneObject::Create("sounds");
    SceneObject* voice = SceneObject::Create("Dialogue", SceneObject::Create("Voice", sounds));
    voice->Add<AudioSource>();
    std::vector<float> samples(7200, 0.5f);  // heard until the end of its step, not of the next
    voice->Add<AudioContainer>()->SetDefaultClip(AudioClip::FromSamples(samples, 1, 48000));
    auto* manager = sounds->Add<SoundManager>();

    auto talks = [&](AnimationTextAppear::TextSound sound) {
        Typing->Stop();
        // Half a second lets the last sound of 0.15 seconds run out, so it cannot be counted in
        // the next run.
        Step(5);
        Typing->Sound = sound;
        std::string heard;
        Typing->Play();
        for (int i = 0; i < 8; ++i) {
            Step();
            heard += manager->IsPlaying("Voice/Dialogue") ? '!' : '.';
        }
        return heard;
    };
    Label->SetText("a,bc");
    Typing->Duration = 1.28f;  // 13 letter times
    Typing->SpeechSoundInterval = 0.25f;
    // The letter b is due after 11 letter times, at 1.08 seconds, which is beyond the eight steps.
    EXPECT_EQ(talks(AnimationTextAppear::TextSound::CharacterAppear), "!.......");
    // The interval of 0.25 is first exceeded after three whole steps.
    EXPECT_EQ(talks(AnimationTextAppear::TextSound::Interval), "!..!..!.");
    EXPECT_EQ(talks(AnimationTextAppear::TextSound::None), "........");
    Typing->TargetType = AnimationAbstract::TextTargetTypes::Text;
    EXPECT_EQ(talks(AnimationTextAppear::TextSound::Interval), "!..!..!.");
}
