/*
 * Tests RichTextLabel in a scene: that equal writes cost no memory, that colors written late reach
 * the drawn picture, and that links are found from a pixel on the screen. The fixture builds on
 * PictureTest and puts a label into the middle of a canvas.
 */
#include "engine/ui/RichTextLabel.h"

#include "engine/render/PictureTest.h"
#include "engine/ui/Canvas.h"
#include "support/Allocations.h"
#include "support/GameContent.h"

using namespace engine;

namespace {

class RichTextLabelTest : public PictureTest {
protected:
    void SetUp() override {
        UseGameContent();
        PictureTest::SetUp();
        SceneObject* canvas = SceneObject::Create("Canvas");
        canvas->Add<Canvas>();
        _label = SceneObject::Create("Label", canvas)->Add<RichTextLabel>();
        _label->Rectangle().SetSizeDelta({600, 100});
        _label->SetSize(80);
    }

    RichTextLabel* _label = nullptr;
};

TEST_F(RichTextLabelTest, CostsNothingWhileItIsRewrittenWithTheSame) {
    const std::string text = "A text that is longer than a short one <sprite=1>";
    const Color color{1, 0.5f, 0, 1};
    auto rewrite = [&] {
        _label->SetText(text);
        _label->SetColor(color);
        _label->SetVisibleCharacters(20);
        _label->SetStyle(_label->Style());
        Loop::Frames(1);
    };
    auto allocations = [](auto frame) {
        int64_t before = CountAllocations();
        for (int i = 0; i < 10; ++i) frame();
        return CountAllocations() - before;
    };
    // The first rounds may still allocate. After them, ten frames with equal writes are compared
    // with ten plain frames, so what the loop itself allocates does not count against the label.
    for (int i = 0; i < 3; ++i) rewrite();
    int64_t ofOthers = allocations([] { Loop::Frames(1); });
    EXPECT_EQ(allocations(rewrite), ofOthers);
}

TEST_F(RichTextLabelTest, LateColorsAreInThePicture) {
    auto middle = [&] {
        Draw();
        return At(0, 0);
    };
    _label->SetStyle(std::make_shared<TextStyle>());
    _label->SetText("I");
    EXPECT_EQ(middle(), 0xFFFFFFu);
    for (Color& color : _label->VertexColors()) color = Green;
    _label->ColorsChanged();
    EXPECT_EQ(middle(), 0x00FF00u);
    // Neither the same text nor a new size of the rectangle throws away the written colors.
    // Another text does.
    _label->SetText("I");
    _label->Rectangle().SetSizeDelta({400, 100});
    EXPECT_EQ(middle(), 0x00FF00u);
    _label->SetText("l");
    EXPECT_EQ(middle(), 0xFFFFFFu);
}

TEST_F(RichTextLabelTest, LinksAreFoundThroughTheCamera) {
    _label->SetText("one <link=there>two</link>");
    Loop::Frames(1);
    auto at = [&](int character) {
        const CharacterLayout& c = _label->Characters()[size_t(character)];
        return _label->LinkAt(Camera::Main()->ToScreen(_label->Node().ToWorld((c.Corners[0] + c.Corners[2]) * 0.5f)));
    };
    // Tags do not count as characters: in "one two" number 5 is the w and number 1 the n.
    EXPECT_EQ(at(5), "there");
    EXPECT_EQ(at(1), "");
}

}  // namespace
