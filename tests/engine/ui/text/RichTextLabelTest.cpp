#include "engine/ui/RichTextLabel.h"

#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "engine/ui/Canvas.h"
#include "support/Allocations.h"
#include "support/GameContent.h"

using namespace engine;

namespace {

class RichTextLabelTest : public testing::Test {
protected:
    void SetUp() override {
        UseGameContent();
        ASSERT_TRUE(Window::Open(Window::Kind::InMemory));
        Window::Resize(800, 450);
        SceneObject::Create("Camera")->Add<Camera>();
        SceneObject* canvas = SceneObject::Create("Canvas");
        canvas->Add<Canvas>();
        _label = SceneObject::Create("Label", canvas)->Add<RichTextLabel>();
        _label->Rectangle().SetSizeDelta({300, 50});
        _label->SetSize(40);
    }
    void TearDown() override { Loop::Clear(); }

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
    for (int i = 0; i < 3; ++i) rewrite();
    int64_t ofOthers = allocations([] { Loop::Frames(1); });
    EXPECT_EQ(allocations(rewrite), ofOthers);
}

TEST_F(RichTextLabelTest, LateColorsAreInThePicture) {
    auto middle = [&] {
        Loop::Frames(1);
        std::vector<uint8_t> rgb = Window::ReadRgb();
        const uint8_t* pixel = &rgb[(225 * 800 + 400) * 3];
        return Color{float(pixel[0]) / 255, float(pixel[1]) / 255, float(pixel[2]) / 255, 1};
    };
    _label->SetStyle(std::make_shared<TextStyle>());
    _label->SetText("I");
    EXPECT_EQ(middle(), White);
    for (Color& color : _label->VertexColors()) color = {0, 1, 0, 1};
    _label->ColorsChanged();
    EXPECT_EQ(middle(), (Color{0, 1, 0, 1}));
    _label->SetText("I");
    _label->Rectangle().SetSizeDelta({200, 50});
    EXPECT_EQ(middle(), (Color{0, 1, 0, 1}));
    _label->SetText("l");
    EXPECT_EQ(middle(), White);
}

TEST_F(RichTextLabelTest, LinksAreFoundThroughTheCamera) {
    _label->SetText("one <link=there>two</link>");
    Loop::Frames(1);
    auto at = [&](int character) {
        const CharacterLayout& c = _label->Characters()[size_t(character)];
        return _label->LinkAt(Camera::Main()->ToScreen(_label->Node().ToWorld((c.Corners[0] + c.Corners[2]) * 0.5f)));
    };
    EXPECT_EQ(at(5), "there");
    EXPECT_EQ(at(1), "");
}

}  // namespace
