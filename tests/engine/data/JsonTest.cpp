/*
 * Writes one structure with many kinds of members as JSON and reads it back, then checks how the
 * reader treats missing, converted, forbidden and broken input. The lists in ENUMERATION and
 * RECORD name the values and members that Json knows and give the order of writing; a record also
 * names its base, or void. The dates at the end depend on the clock, which that test replaces for
 * a while.
 */
#include "engine/data/Json.h"

#include <gmock/gmock.h>

#include "engine/core/Time.h"
#include "engine/data/GermanSystem.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

namespace {
enum class Slot { Ball, Rider, Hat };
struct Part {
    int Count = 1;
    std::string Name = "none";
};
struct Shape {
    virtual ~Shape() = default;
    float Size = 0.1f;
};
struct Star : Shape {
    int Points = 5;
};
struct Everything {
    int Small = 7;
    int64_t Large = 0;
    float Share = 0.1f;
    bool Flag = false;
    std::string Text;
    Slot Place = Slot::Rider;
    Vector2 At{1, 2};
    std::vector<int> Defaults{1, 2, 3};
    // Differs from the defaults of Part itself, so that a test can tell a fresh Part from one that
    // was filled in.
    Part Nested{9, "set by the owner"};
    std::shared_ptr<Shape> Figure;
    std::optional<int> Maybe;
    OrderedMap<std::string, int> Scores;
    std::map<Slot, float> BySlot;
    DateTime Made;
    std::vector<uint8_t> Bytes;
    std::array<std::string, 3> Sounds;
    ValueMap More;
    std::vector<std::shared_ptr<Everything>> Children;
};
}  // namespace

ENUMERATION(Slot, Ball, Rider, Hat)
RECORD(Part, void, Count, Name)
RECORD(Shape, void, Size)
RECORD(Star, Shape, Points)
RECORD(Everything, void, Small, (Large, Key("large")), Share, Flag, Text, Place, At, Defaults, Nested, Figure, Maybe,
       Scores, BySlot, Made, Bytes, (Sounds, IndexedBy<Slot>), More, Children)

TEST(Json, KeepsEveryKindOfMemberInItsOrder) {
    Everything all;
    // This is 2^53 + 1, which a double cannot hold: a detour through floating point would change
    // the last digit.
    all.Large = 9007199254740993;
    all.Text = "é \"quoted\"\n";
    auto star = std::make_shared<Star>();
    star->Size = 1e-7f;
    all.Figure = star;
    // Not in alphabetical order, to show that the order of insertion is kept.
    all.Scores = {{"b", 1}, {"a", 2}};
    all.BySlot[Slot::Hat] = 2.5f;
    // At ten million ticks a second this adds a quarter of a second, hence the 05.25 in the text.
    all.Made = DateTime::Of(2018, 3, 1, 12, 30, 5).AddTicks(2'500'000);
    all.Bytes = {1, 2, 255};
    all.More.Set("Speed", 3);
    all.Children.push_back(std::make_shared<Everything>());

    std::string text = Json::Serialize(all);
    EXPECT_THAT(text, HasSubstr(R"("Small":7,"large":9007199254740993,"Share":0.1,"Flag":false)"));
    EXPECT_THAT(text, HasSubstr(R"("Place":1,"At":{"x":1.0,"y":2.0})"));
    // The member points to a Shape but holds a Star, so the text has to name the type to bring the
    // same one back.
    EXPECT_THAT(text, HasSubstr(R"("Figure":{"$type":"Star","Size":1e-07,"Points":5},"Maybe":null)"));
    EXPECT_THAT(text,
                HasSubstr(R"("Scores":{"b":1,"a":2},"BySlot":{"2":2.5},"Made":{"$date":"2018-03-01T12:30:05.25Z"})"));
    // The bytes 1, 2, 255 give the groups of six bits 0, 16, 11, 63, which are A, Q, L and / in
    // Base64.
    EXPECT_THAT(text, HasSubstr(R"("Bytes":"AQL/")"));

    auto copy = Json::Deserialize<Everything>(text);
    EXPECT_EQ(Json::Serialize(copy), text);
    EXPECT_EQ(std::dynamic_pointer_cast<Star>(copy.Figure)->Size, 1e-7f);
    // A new value for a known key leaves the key in its place.
    copy.Scores["b"] = 5;
    EXPECT_THAT(copy.Scores, ElementsAre(Pair("b", 5), Pair("a", 2)));
}

TEST(Json, ReplacesWhatTheTextHasAndKeepsTheRest) {
    auto value = Json::Deserialize<Everything>(R"({
        "LARGE": "12", "Share": null, "Place": "Hat", "Defaults": [4], "Nested": {"Count": 2},
        "Figure": null, "Sounds": {"Hat": "swish"}, "Made": "2018-03-01", "unknown": [1], "Small": 3.0,
        "More": {"a": "3", "b": 2.5, "c": "True"} // a comment
    })");
    // Keys match in any case, and a string that holds a number is taken as one.
    EXPECT_EQ(value.Large, 12);
    // A null leaves the default of this member alone.
    EXPECT_EQ(value.Share, 0.1f);
    EXPECT_EQ(value.Place, Slot::Hat);
    EXPECT_THAT(value.Defaults, ElementsAre(4));
    EXPECT_EQ(value.Nested.Count, 2);
    // The nested record begins anew with the defaults of Part, not with what the owner had set.
    EXPECT_EQ(value.Nested.Name, "none");
    EXPECT_EQ(value.Sounds[2], "swish");
    // A day without a time is not taken as a date here, and the member stays as it was.
    EXPECT_EQ(value.Made.Ticks, 0);
    EXPECT_EQ(value.Small, 3);
    EXPECT_EQ(value.More.Integer("a"), 3);
    // 2.5 is not rounded: there is no integer to give.
    EXPECT_EQ(value.More.Integer("b"), std::nullopt);
    EXPECT_EQ(value.More.Flag("c"), true);
}

TEST(Json, CreatesOnlyTypesThatThePlaceAllows) {
    // Part is a known record but no Shape. The member stays empty, and reading goes on without an
    // exception.
    EXPECT_FALSE(Json::Deserialize<Everything>(R"({"Figure":{"$type":"Part"},"Small":2})").Figure);
    TypeNames names{{"Old.Star, Old", "Star"}};
    EXPECT_TRUE(Json::Deserialize<std::shared_ptr<Shape>>(R"({"$type":"Old.Star, Old"})", &names));
    // With a table of names only the names in it count, so even the present name is refused.
    EXPECT_FALSE(Json::Deserialize<std::shared_ptr<Shape>>(R"({"$type":"Star"})", &names));
    EXPECT_FALSE(Json::Deserialize<std::shared_ptr<Shape>>(""));
    // Empty text can become an empty pointer, but not a record.
    EXPECT_THROW(Json::Deserialize<Part>(""), std::runtime_error);
}

TEST(Json, SaysWhereATextIsBroken) {
    auto reason = [](std::string text) -> std::string {
        try {
            Json::Parse(text, "menu.json");
            return "accepted";
        } catch (const std::runtime_error& error) {
            return error.what();
        }
    };
    EXPECT_EQ(reason("{\"a\": [1,\n 2, ]}"), "menu.json:2: a comma may not stand before ']'");
    EXPECT_THAT(reason("{\n\n\"a\" 3}"), HasSubstr("menu.json:3: unexpected number literal; expected ':'"));
    EXPECT_THAT(reason("[1"), HasSubstr("menu.json:1: unexpected end of input"));
    EXPECT_THAT(reason(std::string(100, '[')), HasSubstr("more than 64 levels"));

    try {
        Json::Deserialize<Everything>(R"({"Children":[{}, {"Nested":{"Count":[]}}]})");
        FAIL();
    } catch (const std::runtime_error& error) {
        // The path leads to the broken value, with the index counted from 0.
        EXPECT_STREQ(error.what(), "Children[1].Nested.Count: expected an integer of 32 bits, found []");
    }
    // Three thousand million is above 2147483647, the largest integer of 32 bits.
    EXPECT_THROW(Json::Deserialize<Part>(R"({"Count": 3e9})"), std::runtime_error);
    EXPECT_THROW(Json::Deserialize<Part>("[]"), std::runtime_error);
}

TEST(Json, ReadsHalfCharactersAndRepeatedKeys) {
    // Half of a surrogate pair becomes the replacement character. The second entry has an escaped
    // backslash, so its "ud83d" is plain text; only the third holds a full pair.
    EXPECT_EQ(Json::Parse(R"(["\ud83d", "\\ud83d", "\ud83d\ude00"])")[0], "\xEF\xBF\xBD");
    EXPECT_EQ(Json::Parse(R"(["\ud83d", "\\ud83d", "\ud83d\ude00"])")[2], "😀");
    // The later value wins but stands in the place of the first.
    EXPECT_EQ(Json::Write(Json::Parse(R"({"a":1,"b":2,"a":3})")), R"({"a":3,"b":2})");
    EXPECT_EQ(Json::Write("\xFF"), "\"\xEF\xBF\xBD\"");
}

TEST(Json, IsTheSameUnderADecimalComma) {
    GermanSystem german;
    // A number written with an exponent stays a floating one and keeps its ".0".
    EXPECT_EQ(Json::Write(Json::Parse("[0.5, 1e3]")), "[0.5,1000.0]");
    EXPECT_EQ(Json::Deserialize<float>("\"2.5\""), 2.5f);
    EXPECT_EQ(Json::Serialize(0.1f), "0.1");
}

TEST(Json, WritesAndReadsDatesOfEveryKind) {
    auto clock = std::make_shared<ManualClock>();
    clock->Offset = -90 * 60 * DateTime::TicksPerSecond;
    Clock::Replace(clock);
    DateTime utc = DateTime::Of(2020, 2, 29, 0, 30, 0);
    // 00:30 less an hour and a half is 23:00 on the day before, and the sign holds for hours and
    // minutes alike.
    EXPECT_EQ(DateText(utc.ToLocal()), "2020-02-28T23:00:00-01:30");
    EXPECT_EQ(ParseDate("2020-02-28T23:00:00-01:30")->ToUtc(), utc);
    EXPECT_EQ(ParseDate("2020-02-29T00:30:00")->Kind, DateKind::Unspecified);
    // 2021 has no 29 February.
    EXPECT_FALSE(ParseDate("2021-02-29T00:30:00Z"));
    // Otherwise later tests would go on with the manual clock.
    Clock::Replace(nullptr);
}
