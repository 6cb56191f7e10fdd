/*
 * Draws a text in the world and judges it by the pixels it leaves. The fixture sets up the view
 * and one text object; a test changes text, size or style and calls DrawInk, which draws anew and
 * measures the box around the lit pixels. Ink is in pixels but text sizes are in units, hence the
 * factor 2 in the expectations.
 */
#include "engine/ui/text/WorldText.h"

#include "engine/render/PictureTest.h"
#include "support/GameContent.h"

using namespace engine;

namespace {

// White letters on black, two pixels for each unit.
class WorldTextTest : public PictureTest {
protected:
    void SetUp() override {
        UseGameContent();
        PictureTest::SetUp();
        // Half the visible height in units: Height / 4 units over Height / 2 pixels gives two
        // pixels a unit.
        Eye->Size = Height / 4.f;
        _text = SceneObject::Create("Text")->Add<WorldText>();
        _text->SetStyle(std::make_shared<TextStyle>());
    }

    int Green(int x, int y) const { return int(At(float(x), float(y)) >> 8 & 255); }
    // What the letters cover, in pixels from the middle of the screen.
    Rect DrawInk() {
        Draw();
        // The corners start inside out, so the first lit pixel sets both; a blank picture yields a
        // negative size.
        Vector2 low(1e9f, 1e9f), high = -low;
        for (int y = -Height / 2; y < Height / 2; ++y)
            for (int x = -Width / 2; x < Width / 2; ++x) {
                if (Green(x, y) < 128) continue;
                low = glm::min(low, Vector2(x, y));
                high = glm::max(high, Vector2(x + 1, y + 1));
            }
        return {low, high - low};
    }

    WorldText* _text = nullptr;
};

TEST_F(WorldTextTest, CapitalsAndDigitsStandInTheMiddle) {
    for (const char* text : {"HOH", "808", "国"}) {
        _text->SetText(text);
        Vector2 middle = DrawInk().Center();
        EXPECT_NEAR(middle.x, 0, 1.5f) << text;
        EXPECT_NEAR(middle.y, 0, 1) << text;
    }
}

TEST_F(WorldTextTest, LettersAreSharpAtAnySize) {
    _text->SetText("I");
    for (float size : {10.f, 24.f, 80.f}) {
        _text->SetSize(size);
        EXPECT_GE(DrawInk().Height(), size * 2 * 0.7f - 1) << size;
        int blurred = 0;
        for (int x = -Width / 2; x < Width / 2; ++x) blurred += Green(x, 0) > 12 && Green(x, 0) < 243;
        EXPECT_LE(blurred, 3) << size;  // one or two at each side of the stem
    }
}

TEST_F(WorldTextTest, DrawsPicturesOutlinesAndOnlyWhatIsVisible) {
    _text->SetText("I<sprite=0>I");
    Rect whole = DrawInk();
    _text->SetVisibleCharacters(2);
    Rect part = DrawInk();
    EXPECT_EQ(part.Min.x, whole.Min.x);
    EXPECT_GT(whole.Width() - part.Width(), 5);
    EXPECT_GT(part.Width(), 40);  // the picture

    _text->SetText("I");
    _text->SetVisibleCharacters(-1);
    whole = DrawInk();
    auto outlined = std::make_shared<TextStyle>(TextStyle::Default());
    outlined->Outline = White;
    outlined->OutlineWidth = 0.1f;
    _text->SetStyle(outlined);
    // The outline adds 0.1 of the size on either side, at two pixels a unit.
    EXPECT_NEAR(DrawInk().Width() - whole.Width(), _text->Size() * 2 * 0.1f * 2, 1);
}

}  // namespace
