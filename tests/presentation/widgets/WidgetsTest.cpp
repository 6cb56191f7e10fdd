/*
 * Checks a set of small widgets, each in a test of its own: flying coins, a list that scrolls to a
 * row, a template spawner, text positions, rainbow colours and button sounds. Each test builds its
 * objects on the canvas, lets steps pass so that the widget can react, and reads the result from
 * positions, children or colours.
 */
#include "foundation/ColorGradient.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/widgets/ButtonSound.h"
#include "presentation/widgets/RichTextLabelExtensions.h"
#include "presentation/widgets/UIAutoScrollRect.h"
#include "presentation/widgets/UIParticleSpawner.h"
#include "presentation/widgets/UIPlaceAroundLabel.h"
#include "presentation/widgets/UIRainbowText.h"
#include "presentation/widgets/UITemplateSpawner.h"
#include "support/CanvasScreen.h"

using WidgetsTest = CanvasScreen;

TEST_F(WidgetsTest, CoinsCarryAllOfAGainAndAreUsedAgain) {
    SceneObject* coin = Element("Coin");
    coin->SetActive(false);
    auto* spawner = Element("Counter")->Add<UIParticleSpawner>();
    spawner->CurrencyParticleTemplate = coin->Add<AnimationCurrencyParticle>();
    spawner->CurrencyParticleTemplate->ImageCurrency = coin->Add<Image>();
    spawner->MaxParticles = 5;
    std::vector<int> landed;
    spawner->OnParticleEnded = [&](int value) { landed.push_back(value); };

    // Each case holds the value per coin, the gain and the values that land. The last coin takes
    // what is left: 37 gives three tens and a 7. With at most five coins, 100 gives four tens and
    // a 60. A value of 0 leaves the choice to the spawner, which splits 3 into ones.
    const std::tuple<int, int, std::vector<int>> cases[] = {
        {10, 37, {10, 10, 10, 7}}, {10, 100, {10, 10, 10, 10, 60}}, {0, 3, {1, 1, 1}}};
    for (const auto& [each, gain, values] : cases) {
        landed.clear();
        spawner->ValueByParticle = each;
        spawner->SpawnParticles(gain);
        Step(7);
        // All coins are still in flight after seven steps, so the whole gain counts as held. It
        // falls to 0 once they have landed.
        EXPECT_EQ(spawner->HeldAmount(), gain);
        Step(8);
        EXPECT_THAT(landed, testing::UnorderedElementsAreArray(values));
        EXPECT_EQ(spawner->HeldAmount(), 0);
    }
    // The three gains sent out twelve coins, but no more than five were ever made.
    EXPECT_EQ(spawner->Node().ChildCount(), 5);

    // The callback clears the spawner while it is still dealing with a coin that has landed, which
    // must not upset its walk over the others.
    spawner->OnParticleEnded = [&](int) { spawner->Clear(); };
    spawner->SpawnParticles(4);
    Step(15);
    EXPECT_EQ(spawner->HeldAmount(), 0);
}

TEST_F(WidgetsTest, AListScrollsToAnElementButNotBeyondItsEnds) {
    SceneObject* list = Element("List", nullptr, {0, 0}, {100, 200});
    Rectangle& content = *Element("Content", list, {0, 0}, {100, 1000})->Rectangle();
    // Anchors and pivot are at the top, so a row's depth is its negative y and the scrolled
    // distance is the content's y.
    content.SetAnchorMin({0.5f, 1}), content.SetAnchorMax({0.5f, 1}), content.SetPivot({0.5f, 1});
    list->Add<ScrollView>()->Content = &content;
    auto* scroll = list->Add<UIAutoScrollRect>();
    SceneObject* row = Element("Row", &content.Node());
    // The row is brought to the middle of a view 200 high: 500 - 100 = 400. For 950 that would be
    // 850, but the content ends at 1000 - 200 = 800, and for 50 it would be -50, which is held at
    // 0.
    for (auto [depth, scrolled] : {std::pair(500.f, 400.f), std::pair(950.f, 800.f), std::pair(50.f, 0.f)}) {
        scroll->ScrollTo(row);
        // The row moves after the call, so the target must be worked out later and not when
        // ScrollTo is called.
        row->SetLocalPosition(Vector2(0, -depth));  // as when the list is rebuilt meanwhile
        Step(2);
        EXPECT_THAT(content.AnchoredPosition(), IsAt(0, scrolled));
    }
}

TEST_F(WidgetsTest, ASpawnerHoldsOneCopyAndTellsTemplatesByName) {
    auto* spawner = Element("Spawner", nullptr, {0, 0}, {40, 30})->Add<UITemplateSpawner>();
    spawner->Template = Element("Badge")->Rectangle();
    Step();
    const Ref<Rectangle> first = spawner->Instance;
    EXPECT_THAT(first->Size(), IsAt(40, 30));
    // This is another object of the same name, so the copy stays. A different name destroys it and
    // makes a new one.
    spawner->SetNewTemplate(Element("Badge")->Rectangle());
    EXPECT_TRUE(first);
    spawner->SetNewTemplate(Element("Pumpkin")->Rectangle());
    EXPECT_FALSE(first);
    EXPECT_EQ(spawner->Node().ChildCount(), 1);
}

TEST_F(WidgetsTest, ACharacterIsFoundBehindMarkUp) {
    using RichTextLabelExtensions::FindCharacterPosition;
    auto* label = Element("Label", nullptr, {100, 50}, {300, 50})->Add<RichTextLabel>();
    label->SetText("<color=#FF0000>é</color> <sprite=5>");
    // Tags do not count as characters, so é is 0, the space is 1 and the sprite is 2, although é
    // takes two bytes in the text. Corners are relative to the label, so its place is added.
    const Vector2 corner = label->Characters()[2].Corners[1] + Vector2(100, 50);
    EXPECT_THAT(FindCharacterPosition(*label, "<sprite=5>", TextAlignment::TopLeft), IsAt(corner.x, corner.y));
    EXPECT_THAT(FindCharacterPosition(*label, "absent", TextAlignment::Center), IsAt(0, 0));

    auto* beside = Element("Icon")->Add<UIPlaceAroundLabel>();
    beside->UIToPlace = beside->Node().Rectangle(), beside->Label = label, beside->RealignOnTextChange = true;
    Step();
    // Nothing but the text changes here, so the widget has to realign by itself in the next step.
    label->SetText("A longer text");
    Step();
    EXPECT_THAT(beside->Node().Position(), IsAt(100 + label->Characters()[0].Corners[0].x - 50, 50));
}

TEST_F(WidgetsTest, TheRainbowStepsBackFromLetterToLetterAndSkipsSpaces) {
    auto* rainbow = Element("Label")->Add<UIRainbowText>();
    rainbow->Text = rainbow->Node().Add<RichTextLabel>();
    rainbow->Text->SetText("A B");
    rainbow->ColorSpeed = 0.1f;
    Step();
    // Each character has four vertex colours, so B, the third character, starts at 8. The space
    // takes up vertices but no step of the rainbow, so B is one step behind A and not two.
    const Color b = rainbow->Text->VertexColors()[8], wanted = ColorGradient::GetRainbowColor(0.985f);
    EXPECT_LT(glm::distance(Vector3(b.R, b.G, b.B), Vector3(wanted.R, wanted.G, wanted.B)), 0.001f);
    rainbow->RainbowColor = false;
    Step();
    EXPECT_EQ(rainbow->Text->VertexColors()[8], White);
}

TEST_F(WidgetsTest, AButtonIsHeardEvenWhenItsClickSwitchesItOff) {
    Clone(Scenes::Template("sounds"));
    auto* button = Element("Button")->Add<Button>();
    // The button's own call switches it off during the click, and the sound must be played all the
    // same.
    button->OnClick.Calls = {{.Target = &button->Node(), .Operation = "SetActive", .With = false}};
    button->Node().Add<ButtonSound>()->ButtonType = ButtonType::Purchase;
    button->Click();
    EXPECT_FALSE(button->IsOn());
    EXPECT_TRUE(SoundManager::Instance()->IsPlaying("SFX/UI/Button_Purchase"));
}
