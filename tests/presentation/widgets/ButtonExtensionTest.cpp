/*
 * Checks the press state and the tinting that the extension adds to a button. A simulated hand
 * presses the button's object, and frames are run by hand, so that each check falls on a known
 * frame of the press or of the colour fade. The label is a child of the button and shows that the
 * tint reaches what lies on it.
 */
#include "presentation/widgets/ButtonExtension.h"

#include <gtest/gtest.h>

#include "engine/render/Window.h"
#include "engine/ui/Hand.h"
#include "support/GameContent.h"

class ButtonExtensionTest : public testing::Test {
protected:
    void SetUp() override {
        UseGameContent();
        Window::Resize(1920, 1080);
        SceneObject::Create("Camera")->Add<Camera>();
        SceneObject* canvas = SceneObject::Create("Canvas");
        canvas->Add<Canvas>();
        SceneObject* object = SceneObject::Create("button", canvas);
        object->Add<Image>();
        Label = SceneObject::Create("label", object)->Add<RichTextLabel>();
        Button = object->Add<engine::Button>();
        Extension = object->Add<ButtonExtension>();
        Loop::Frames(1);
    }
    void TearDown() override {
        // Some tests end with the hand still down, so the input is cleared for the next one.
        Input::Clear();
        Loop::Clear();
    }

    engine::Button* Button = nullptr;
    RichTextLabel* Label = nullptr;
    ButtonExtension* Extension = nullptr;
    Hand hand;
};

TEST_F(ButtonExtensionTest, IsDownInTheFirstFrameOfAPress) {
    hand.Press(0, Button->Node());
    EXPECT_TRUE(Extension->IsDown());
    EXPECT_TRUE(Extension->IsPressed());
    Loop::Frames(1);
    EXPECT_FALSE(Extension->IsDown());
    EXPECT_TRUE(Extension->IsPressed());
    hand.Release(0);
    EXPECT_FALSE(Extension->IsPressed());
}

TEST_F(ButtonExtensionTest, ColoursEverythingOnTheButtonWithItsState) {
    const auto& colors = Button->Colors;
    hand.Press(0, Button->Node());
    // The press starts a fade and does not jump: three frames later the tint is halfway, after
    // seven it has arrived. The halfway value takes the normal red to be 1.
    EXPECT_EQ(Label->Tint(), colors.Normal);
    Loop::Frames(3);
    EXPECT_NEAR(Label->Tint().R, (1 + colors.Pressed.R) / 2, 0.001f);
    Loop::Frames(4);
    EXPECT_EQ(Label->Tint(), colors.Pressed);

    // The press ends within one frame, but the tint only sets out from the pressed colour then and
    // needs the following frames to reach the disabled one.
    Button->Interactable = false;
    Loop::Frames(1);
    EXPECT_FALSE(Extension->IsPressed());
    EXPECT_EQ(Label->Tint(), colors.Pressed);
    Loop::Frames(7);
    EXPECT_EQ(Label->Tint(), colors.Disabled);
}

TEST_F(ButtonExtensionTest, LetsGoWhenItIsSwitchedOff) {
    hand.Press(0, Button->Node());
    Button->Node().SetActive(false);
    EXPECT_FALSE(Extension->IsPressed());
    // No frame runs after the switch, so the tint must be reset at once and not by a fade.
    EXPECT_EQ(Label->Tint(), Button->Colors.Normal);
}
