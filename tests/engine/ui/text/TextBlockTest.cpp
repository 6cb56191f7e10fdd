/*
 * Tests TextBlock and the parts it stands on: parsing of tags, line breaking, alignment, fitting,
 * vertex colors, links and the choice of fonts. Label supplies what a TextBlock asks its owner
 * for, namely the area and the color, and counts what it is told. Layout is worked out when it is
 * asked for, so a test can write Room or Paint directly and read the result afterwards.
 */
#include "engine/ui/text/TextBlock.h"

#include <gtest/gtest.h>

#include <ctime>
#include <set>

#include "engine/data/TextFormat.h"
#include "engine/render/DrawList.h"
#include "engine/ui/text/Font.h"
#include "engine/ui/text/Markup.h"
#include "support/GameContent.h"

using namespace engine;

namespace {

// A text in a room of its own, without a scene.
struct Label : TextBlock {
    Vector2 Room{300, 100};
    Color Paint = White;
    int Changes = 0, Recolorings = 0;

    explicit Label(std::string_view text, float size = 20) { SetText(text), SetSize(size); }
    using TextBlock::LinkBelow;
    void Draw() {
        // The list is thrown away; drawing is run for its effect on the label.
        DrawList list;
        DrawText(list, nullptr);
    }
    // The lines as they are shown, with the marks of cut ones.
    std::vector<std::string> Lines() {
        MarkedText text;
        // Parsed again because the layout does not hold the letters. The result has one entry per
        // laid out character, so the same index serves both.
        text.Parse(Text(), true);
        std::vector<std::u16string> lines;
        for (size_t i = 0; i < Characters().size(); ++i) {
            // Also makes the empty entry for a blank line. Line breaks are not visible and so are
            // left out.
            lines.resize(size_t(Characters()[i].Line) + 1);
            if (Characters()[i].Visible || text.Characters[i] == u' ') lines.back() += text.Characters[i];
        }
        std::vector<std::string> result;
        // Cuts the spaces at the end. In a line without letters nothing is found, and npos + 1
        // wraps to 0, which gives an empty string.
        for (auto& line : lines) result.push_back(ToUtf8(line.substr(0, line.find_last_not_of(u' ') + 1)));
        return result;
    }
    float Height(int character) {
        return Characters()[size_t(character)].Corners[1].y - Characters()[size_t(character)].Corners[0].y;
    }

protected:
    // The room lies around the origin: 300 x 100 runs from (-150, -50) to (150, 50).
    Rect TextArea() const override { return {-Room / 2.f, Room}; }
    Color TextColor() const override { return Paint; }
    void TextChanged() override { ++Changes; }
    void TextRecolored() override { ++Recolorings; }
};

struct TextBlockTest : testing::Test {
    static void SetUpTestSuite() { UseGameContent(); }
};

std::string Shown(std::string_view text) {
    MarkedText marked;
    marked.Parse(text, true);
    return ToUtf8(marked.Characters);
}

TEST_F(TextBlockTest, TakesKnownTagsOnly) {
    struct {
        const char *Text, *Shown;
    } cases[] = {
        {"<size=80%>a</size><color=#FF0000>b</color><link=x>c</link>", "abc"},
        {"<size=7>1<size=5pt>s", "1s"},
        {"<SİZE=80%>İKİ</SİZE> <COLOR=#ff0000>X", "İKİ X"},  // a whole sentence put into capitals
        {"[<sprite=3>]", "[\uFFFC]"},
        {"!<Missing_Key>", "!<Missing_Key>"},
        {"<b>a</b> 1 < 2 > 0 <size=big> <color=red> <sprite=16> <size=5",
         "<b>a</b> 1 < 2 > 0 <size=big> <color=red> <sprite=16> <size=5"},
        {"<<size=5>a", "<a"},
        {"</size>a</color>", "a"},
    };
    // What is not a complete tag with a usable value stays as text, letter for letter. A closing
    // tag with nothing to close disappears.
    for (auto& c : cases) EXPECT_EQ(Shown(c.Text), c.Shown) << c.Text;
}

TEST_F(TextBlockTest, EscapedTextIsShownAsTyped) {
    // Ends in "<" on purpose: with "size=5>" after it this would become a tag, unless Escape also
    // guards the last character.
    std::string name = "<color=#FF0000>x</size><<sprite=1><";
    std::string escaped = TextBlock::Escape(name);
    EXPECT_EQ(TextBlock::Escape(escaped), escaped);
    std::string shown = Shown("<size=50%>" + escaped + "size=5>");
    // The mark is U+2060, which takes three bytes in UTF-8.
    for (size_t at; (at = shown.find("\u2060")) != std::string::npos;) shown.erase(at, 3);  // invisible
    EXPECT_EQ(shown, name + "size=5>");

    Label plain("<x"), marked(TextBlock::Escape("<x"));
    // The mark that Escape puts in must take no width.
    EXPECT_FLOAT_EQ(plain.TextSize().x, marked.TextSize().x);
}

TEST_F(TextBlockTest, SizesAreSharesOfTheLabelsOwn) {
    Label label("a<size=50%>b<size=100%>c</size>d</size>e<size=10>f", 20);
    float whole = label.Height(0);
    // A percentage refers to the label's size and not to the tag around it, so c has the full size
    // inside of 50%. Each closing tag goes back one step, and a plain 10 is half of 20.
    const float shares[] = {1, 0.5f, 1, 0.5f, 1, 0.5f};
    for (int i = 0; i < 6; ++i) EXPECT_FLOAT_EQ(label.Height(i), whole * shares[i]) << i;
}

TEST_F(TextBlockTest, BreaksLinesAsEachScriptDoes) {
    struct {
        const char* Text;
        float Room;
        std::vector<std::string> Lines;
    } cases[] = {
        {"one two  three\n\nfour", 80, {"one two", "three", "", "four"}},
        {"Donaudampfschiff", 80, {"Donaud", "ampfsch", "iff"}},   // no place to break: cut
        {"効果がわかります。", 145, {"効果が", "わかります。"}},  // between phrases
        {"안녕 하세요", 85, {"안녕", "하세요"}},                  // at spaces, not between syllables
        {"a<size=50%>b</size> c", 300, {"ab c"}},
    };
    for (auto& c : cases) {
        Label label(c.Text);
        label.Room.x = c.Room;
        EXPECT_EQ(label.Lines(), c.Lines) << c.Text;
    }
    Label single("one two three");
    single.Room.x = 50;
    single.SetWrapping(false);
    EXPECT_EQ(single.Lines().size(), 1u);
}

TEST_F(TextBlockTest, StandsWhereItIsAligned) {
    Label label("Hx");
    for (int i = 0; i < 9; ++i) {
        // Counts on the order of the enum: i % 3 goes from left to right and i / 3 from top to
        // bottom.
        label.SetAlignment(TextAlignment(i));
        Vector2 low = label.Characters()[0].Corners[0], high = label.Characters()[1].Corners[2];
        // The corners span the height of the line, 24 at size 20, whatever the letter. At the top
        // the lower edge is therefore at 50 - 24 = 26.
        const float left[] = {-150, -(high - low).x / 2, 150 - (high - low).x}, bottom[] = {50 - 24, -12, -50};
        EXPECT_NEAR(low.x, left[i % 3], 0.01f) << i;
        EXPECT_NEAR(low.y, bottom[i / 3], 0.01f) << i;
        EXPECT_NEAR(high.y - low.y, 24, 0.01f) << i;
    }
}

TEST_F(TextBlockTest, FitsIntoItsRoom) {
    Label label("Some words of a longer sentence");
    label.Room = {100, 30};
    label.SetAutoSize(true);
    float size = label.UsedSize();
    EXPECT_GT(size, label.MinSize());
    EXPECT_LE(label.Characters().back().Corners[2].x, 50.01f);
    EXPECT_GE(label.Characters().back().Corners[0].y, -15.01f);
    // Nothing tells the label of its new room; it has to notice when it is next asked. Twice the
    // width and height allow about twice the size.
    label.Room = {200, 60};
    EXPECT_NEAR(label.UsedSize(), size * 2, 0.5f);

    label.SetAutoSize(false);
    label.Room = {105, 30};
    label.SetOverflow(TextOverflow::Ellipsis);
    EXPECT_EQ(label.Lines(), std::vector<std::string>{"Some wo"});  // and three dots
    label.Draw();
}

TEST_F(TextBlockTest, EqualWritesAreFree) {
    Label label("Text");
    label.VertexColors()[0] = Black;
    label.SetVisibleCharacters(2);
    const CharacterLayout* layout = label.Characters().data();
    // Set to zero after the writes above, so that the counters show the equal writes alone.
    label.Changes = label.Recolorings = 0;
    label.SetText("Text");
    label.SetSize(20);
    label.SetStyle(nullptr);
    label.SetVisibleCharacters(2);
    EXPECT_EQ(label.Changes + label.Recolorings, 0);
    EXPECT_EQ(label.VisibleCharacters(), 2);
    // The same address means that the layout was not built into a new array.
    EXPECT_EQ(label.Characters().data(), layout);
    EXPECT_EQ(label.VertexColors()[0], Black);

    label.SetText("Other");
    EXPECT_EQ(label.Changes, 1);
    EXPECT_EQ(label.VertexColors()[0], White);
}

TEST_F(TextBlockTest, ColorsHoldUntilTheTextChanges) {
    Label label("a <color=#00FF00>b</color>");
    label.Paint = {1, 0, 0, 0.5f};
    // Four for each of three characters. The space has its vertices too, although it is not
    // visible.
    ASSERT_EQ(label.VertexColors().size(), 12u);
    EXPECT_EQ(label.VertexColors()[0], (Color{1, 0, 0, 0.5f}));
    // A color tag replaces the color but keeps the label's opacity of 0.5.
    EXPECT_EQ(label.VertexColors()[size_t(label.Characters()[2].FirstVertex)], (Color{0, 1, 0, 0.5f}));
    EXPECT_FALSE(label.Characters()[1].Visible);

    for (Color& color : label.VertexColors()) color = Black;
    label.ColorsChanged();
    // A new room makes a new layout necessary, and the colors written by hand have to outlast it.
    label.Room.x = 200;
    label.Draw();
    EXPECT_EQ(label.VertexColors()[0], Black);
}

TEST_F(TextBlockTest, FindsTheLinkBelowAPoint) {
    Label label("by <link=https://a.b/c?d=\"e\">us</link> all");
    auto middle = [&](int i) {
        return (label.Characters()[size_t(i)].Corners[0] + label.Characters()[size_t(i)].Corners[2]) * 0.5f;
    };
    // The shown text is "by us all", so 3 is the u, 1 the y and 6 the a. The link's address keeps
    // its quotes and its equals sign.
    EXPECT_EQ(label.LinkBelow(middle(3)), "https://a.b/c?d=\"e\"");
    EXPECT_EQ(label.LinkBelow(middle(1)), "");
    EXPECT_EQ(label.LinkBelow(middle(6)), "");
}

TEST_F(TextBlockTest, EastAsianLettersHaveTheFormOfTheirRegion) {
    auto font = Font::Default();
    std::set<Font*> forms;
    for (const char* language : {"ja", "ko", "zh-Hans", "zh-Hant"}) {
        SetTextLanguage(language);
        // The set keeps different fonts once, so four entries mean that no two languages share a
        // form. The Cyrillic letter stays with the default font throughout.
        forms.insert(&font->For(U'骨'));
        EXPECT_EQ(&font->For(U'Ж'), font.get());
    }
    // The language is global and would otherwise stay at the last of the loop for the tests that
    // follow.
    SetTextLanguage("en");
    EXPECT_EQ(forms.size(), 4u);
}

}  // namespace
