/*
 * Checks how numbers, filled-in texts, letter case, sorting, dates and encodings come out as text.
 * Number cases run through a table of value, pattern and expected text; the rest call the
 * functions directly. The text language and the ICU default locale are process-wide, so what a
 * test changes has to be put back for the next one.
 */
#include "engine/data/TextFormat.h"

#include <gtest/gtest.h>
#include <unicode/locid.h>

#include "engine/data/GermanSystem.h"
#include "engine/input/KeyCodes.h"

using namespace engine;

namespace {

class TextFormatTest : public testing::Test {
protected:
    ~TextFormatTest() override { SetTextLanguage("en"); }
    GermanSystem _system;
};

TEST_F(TextFormatTest, Numbers) {
    // Ties round away from zero, as in 2.5 to 3, and go by the decimal digits: 1.005 gives 1.01
    // although the nearest double lies slightly below it. A percent sign multiplies by 100 only
    // outside of tags, so 1.25 keeps its value beside <size=10%>.
    struct {
        double Value;
        const char* Pattern;
        const char* Text;
    } cases[] = {
        {7, "00", "07"},
        {59.5, "00", "60"},
        {125.5, "00", "126"},
        {5.125, "00.000", "05.125"},
        {0.125, "0.00", "0.13"},
        {1.005, "0.00", "1.01"},
        {2.5, "0", "3"},
        {9.996, "0.00", "10.00"},
        {0.04, "0.0", "0.0"},
        {1234567.8, "F0", "1234568"},
        {1.5, "F", "1.50"},
        {-0.3, "F0", "0"},
        {0.25, "+0<size=5pt>%</size>", "+25<size=5pt>%</size>"},
        {-0.25, "+0<size=5pt>%</size>", "-+25<size=5pt>%</size>"},
        {1.25, "<size=10%>0.0</size>s", "<size=10%>1.3</size>s"},
        {0.1, "", "0.1"},
        {100000, "", "100000"},
        {-62.5, "", "-62.5"},
        {0, "", "0"},
        {1e300, "", "1e+300"},
        {1e-9, "0.00", "0.00"},
        {0.6, "0", "1"},
    };
    for (auto& c : cases) EXPECT_EQ(FormatNumber(c.Value, c.Pattern), c.Text) << c.Value << " as " << c.Pattern;
    EXPECT_EQ(FormatNumber(0.145f, "0%"), "15%");  // as the float reads, not as its double
    EXPECT_EQ(FormatNumber(0.f, "0%"), "0%");
    EXPECT_EQ(FormatNumber(0.1f), "0.1");
    EXPECT_EQ(FormatNumber(171, "X2"), "AB");
    EXPECT_EQ(FormatNumber(10, "X2"), "0A");
    // The smallest 64-bit integer has no positive counterpart, so its sign can't be taken off by
    // plain negation.
    EXPECT_EQ(FormatNumber(INT64_MIN), "-9223372036854775808");
}

TEST_F(TextFormatTest, FillsInTexts) {
    EXPECT_EQ(FormatText("{1} and {0}", {1, "two"}), "two and 1");
    EXPECT_EQ(FormatText("{{{0:0.0}}}", {0.25f}), "{0.3}");
    // A positive width pads on the left, a negative one on the right, and the pattern after the
    // colon applies before the padding.
    EXPECT_EQ(FormatText("[{0,4}|{0,-4}|{0,4:00}]", {7}), "[   7|7   |  07]");
    // Braces in an argument are text and aren't filled in again.
    EXPECT_EQ(FormatText("{0}", {"{1}"}), "{1}");
    EXPECT_EQ(FormatText("Press {0}", {KeyCode::Space}), "Press Space");
    // A well-formed slot without an argument is out_of_range; malformed braces, below, are
    // invalid_argument.
    EXPECT_THROW(FormatText("A {1}", {1}), std::out_of_range);
    for (const char* text : {"{", "}", "a } b", "{0", "{}", "{x}", "{-1}", "{0,}", "{0 }"})
        EXPECT_THROW(FormatText(text, {1}), std::invalid_argument) << text;
}

TEST_F(TextFormatTest, FollowsTheLanguageShown) {
    EXPECT_EQ(UpperCase("straße mit i"), "STRASSE MIT I");
    SetTextLanguage("tr");
    EXPECT_EQ(UpperCase("ılık i"), "ILIK İ");
    EXPECT_EQ(LowerCase("IĞDIR"), "ığdır");
    // Swedish sorts ä after z, German beside a.
    EXPECT_GT(CompareTexts("ä", "z", "sv"), 0);
    EXPECT_LT(CompareTexts("ä", "z", "de"), 0);
}

TEST_F(TextFormatTest, DatesFollowTheSystem) {
    icu::Locale before;
    UErrorCode error = U_ZERO_ERROR;
    DateTime date = DateTime::Of(2026, 3, 9, 15, 4, 5);
    icu::Locale::setDefault(icu::Locale("en", "US"), error);
    EXPECT_EQ(ShortDate(date), "3/9/2026");
    EXPECT_EQ(DateAndTime(date), "3/9/2026, 3:04\u202FPM");
    icu::Locale::setDefault(icu::Locale("de", "DE"), error);
    EXPECT_EQ(ShortDate(date), "9.3.2026");
    EXPECT_EQ(DateAndTime(date), "9.3.2026, 15:04");
    icu::Locale::setDefault(icu::Locale("en", "US"), error);
    // LC_TIME outranks the default locale for dates, while the language of the texts stays as it
    // is.
    setenv("LC_TIME", "de_DE.UTF-8", true);
    EXPECT_EQ(ShortDate(date), "9.3.2026") << "the texts are English";
    unsetenv("LC_TIME");
    icu::Locale::setDefault(before, error);
}

TEST_F(TextFormatTest, CodeUnits) {
    std::u16string mixed = u"aé漢\U0001F600";
    EXPECT_EQ(ToUtf16(ToUtf8(mixed)), mixed);
    EXPECT_EQ(ToUtf8(mixed), "aé漢😀");
    EXPECT_EQ(Utf16Length("aé漢😀"), 5u);
    // A surrogate without its partner has to survive the way to UTF-8 and back.
    std::u16string half = {u'x', char16_t(0xD83D), u'y'};
    EXPECT_EQ(ToUtf16(ToUtf8(half)), half);
    // Broken bytes turn into U+FFFD one by one: FF and C3 give one each, and E0 80 80 gives three,
    // since 80 can't follow E0. The bracket after C3 is kept.
    EXPECT_EQ(ToUtf16("a\xFF\xC3(\xE0\x80\x80"), u"a\uFFFD\uFFFD(\uFFFD\uFFFD\uFFFD");
}

}  // namespace
