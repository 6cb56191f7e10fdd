#include "engine/ui/text/WorldText.h"

#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "support/GameContent.h"

using namespace engine;

namespace {

// Texts as a player sees them, on a small black screen with two pixels for each unit.
class WorldTextTest : public testing::Test {
protected:
    static constexpr int Width = 400, Height = 200;

    void SetUp() override {
        UseGameContent();
        ASSERT_TRUE(Window::Open(Window::Kind::InMemory));
        Window::Resize(Width, Height);
        SceneObject::Create("Camera")->Add<Camera>()->Size = Height / 4.f;
        _text = SceneObject::Create("Text")->Add<WorldText>();
        _text->OwnStyle() = {};
    }
    void TearDown() override { Loop::Clear(); }

    // The darkness of the green channel, top row first.
    void Draw() {
        Loop::Frames(1);
        _pixels = Window::ReadRgb();
    }
    int At(int x, int y) const { return _pixels[size_t(y * Width + x) * 3 + 1]; }
    struct Ink { float Left = 1e9f, Right = 0, Top = 1e9f, Bottom = 0; };
    Ink FindInk() const {
        Ink ink;
        for (int y = 0; y < Height; ++y)
            for (int x = 0; x < Width; ++x) {
                if (At(x, y) < 128) continue;
                ink.Left = std::min(ink.Left, float(x)), ink.Right = std::max(ink.Right, float(x + 1));
                ink.Top = std::min(ink.Top, float(y)), ink.Bottom = std::max(ink.Bottom, float(y + 1));
            }
        return ink;
    }

    WorldText* _text = nullptr;
    std::vector<uint8_t> _pixels;
};

TEST_F(WorldTextTest, CapitalsAndDigitsStandInTheMiddle) {
    for (const char* text : {"HOH", "808", "国"}) {
        _text->SetText(text);
        Draw();
        Ink ink = FindInk();
        EXPECT_NEAR((ink.Top + ink.Bottom) / 2, Height / 2, 1) << text;
        EXPECT_NEAR((ink.Left + ink.Right) / 2, Width / 2, 1.5f) << text;
    }
}

TEST_F(WorldTextTest, LettersAreSharpAtAnySize) {
    _text->SetText("I");
    for (float size : {10.f, 24.f, 80.f}) {
        _text->SetSize(size);
        Draw();
        int blurred = 0;
        for (int x = 0; x < Width; ++x) blurred += At(x, Height / 2) > 12 && At(x, Height / 2) < 243;
        EXPECT_LE(blurred, 3) << size;  // one or two at each side of the stem
        EXPECT_GE(FindInk().Bottom - FindInk().Top, size * 2 * 0.7f - 1) << size;
    }
}

TEST_F(WorldTextTest, DrawsStylePicturesAndOnlyWhatIsVisible) {
    _text->SetText("I<sprite=0>I");
    Draw();
    Ink whole = FindInk();
    _text->SetVisibleCharacters(2);
    Draw();
    Ink part = FindInk();
    EXPECT_EQ(part.Left, whole.Left);
    EXPECT_GT(whole.Right - part.Right, 5);
    EXPECT_GT(part.Right - part.Left, 40);  // the picture

    _text->SetText("I");
    _text->SetVisibleCharacters(-1);
    Draw();
    whole = FindInk();
    _text->OwnStyle().Outline = White;
    _text->OwnStyle().OutlineWidth = 0.1f;
    Draw();
    EXPECT_NEAR(whole.Left - FindInk().Left, _text->Size() * 2 * 0.1f, 1);
}

}  // namespace
