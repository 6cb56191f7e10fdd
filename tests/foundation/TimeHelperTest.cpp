/*
 * Checks the texts made for time spans, run times and event times, the clock helpers, and the
 * colour gradients. TimeHelper takes its words, its language and the time from static hooks, so
 * the fixture sets known ones before a test and takes them away afterwards. Tests that need none
 * of these hooks stand outside the fixture.
 */
#include "foundation/TimeHelper.h"

#include <gtest/gtest.h>

#include "engine/data/GermanSystem.h"
#include "foundation/ColorGradient.h"

namespace {
class TimeHelperTest : public testing::Test {
protected:
    void SetUp() override {
        TimeHelper::GetString = [](std::string_view key) {
            // Index 7 is the first letter after the seven characters of "Common_", and adding 32
            // makes an ASCII capital small: D is 68, d is 100. Keys must have at least eight
            // characters.
            return std::string(1, char(key[7] + 32));
        };  // Common_Day: d
        // Reads the member at the time of the call, so a test can change language midway. It
        // points into the fixture, which is why TearDown must remove it.
        TimeHelper::Language = [this] { return _language; };
    }
    void TearDown() override {
        TimeHelper::GetString = nullptr;
        TimeHelper::Language = nullptr;
        Clock::Replace(nullptr);
    }
    // Units without their mark-up.
    static std::string Plain(std::string text) {
        // Strips the default size alone; the 62.5% text is therefore compared with its mark-up.
        for (std::string tag : {"<size=100%>", "</size>"})
            for (size_t at; (at = text.find(tag)) != text.npos;) text.erase(at, tag.size());
        return text;
    }
    std::string _language = "eng";
};
}  // namespace

TEST_F(TimeHelperTest, WritesTimeSpans) {
    struct Case {
        TimeSpan Span;
        const char *Short, *Long;
    };
    // The short form keeps the two largest units, starting at the first that isn't zero. Later
    // units have two digits and stay even when zero, so 2h 5s reads 2h 00m.
    for (auto [span, brief, full] : {Case{26h + 3min + 4s, "1d 02h", "1d 02h 03m 04s"},
                                     {2h + 5s, "2h 00m", "2h 00m 05s"},
                                     {3min + 4s, "3m 04s", "3m 04s"},
                                     {24h, "1d 00h", "1d 00h 00m 00s"},
                                     {4s, "4s", "4s"},
                                     {0s, "0s", "0s"},
                                     {-4s, "-4s", "-4s"}}) {
        EXPECT_EQ(Plain(TimeHelper::FormatTimeSpan(span, true)), brief);
        EXPECT_EQ(Plain(TimeHelper::FormatTimeSpan(span, false)), full);
    }
    EXPECT_EQ(TimeHelper::FormatTimeSpan(4s, true, 62.5f), "4<size=62.5%>s</size>");

    // Remaining time rounds up, so 1 ms still reads 1s; passing false rounds down, and 1500 ms
    // reads 1s.
    EXPECT_EQ(Plain(TimeHelper::FormatRemainingTimeMs(1)), "1s");
    EXPECT_EQ(Plain(TimeHelper::FormatRemainingTimeMs(0)), "0s");
    EXPECT_EQ(Plain(TimeHelper::FormatRemainingTimeMs(1500, false)), "1s");
    // A tick is 100 ns, so this is one tick past 60 seconds, too little to add another second.
    EXPECT_EQ(Plain(TimeHelper::FormatRemainingTimeTicks(600'000'001)), "1m 00s");
    EXPECT_EQ(Plain(TimeHelper::FormatRemainingTimeTicks(610'000'001)), "1m 01s");
    EXPECT_EQ(Plain(TimeHelper::FormatTimeSeconds(59.9)), "59s");
    EXPECT_EQ(Plain(TimeHelper::FormatTimeSeconds(NAN)), "0s");
    // At 10'000 ticks per millisecond this value would not fit into 64 bits, so the test asks
    // merely for some text.
    EXPECT_NE(TimeHelper::FormatRemainingTimeMs(std::numeric_limits<int64_t>::max()), "");
    // Rounds up to one unit: 26h is more than a day and gives 2d, 3599s gives 60m. Below one
    // second the text is empty.
    for (auto [span, text] : {std::pair(TimeSpan(26h), "2d"), {24h, "1d"}, {3599s, "60m"}, {999ms, ""}, {-1h, ""}})
        EXPECT_EQ(TimeHelper::FormatTimeToClosestValue(span.count()), text);
}

TEST_F(TimeHelperTest, WritesRunTimes) {
    // Lives to the end of the test, so all texts are written under it and their fractions must
    // still show a point.
    GermanSystem comma;
    // Minutes appear above 60 seconds, not at 60, and never turn into hours: 3725 s is 62:05.
    // Rounding to thousandths comes before the split, so 119.9996 gives 02:00.000 and not
    // 01:60.000.
    for (auto [time, text] : {std::pair(75.5f, "01:15.500"),
                              {125.125f, "02:05.125"},
                              {3725.f, "62:05.000"},
                              {59.25f, "59.250"},
                              {60.f, "60.000"},
                              {60.5f, "01:00.500"},
                              {119.9996f, "02:00.000"},
                              {0.f, "00.000"}})
        EXPECT_EQ(TimeHelper::FormatResultTime(time), text);
    EXPECT_EQ(TimeHelper::FormatGameplayTime(5.5f), "5.50s");
    EXPECT_EQ(TimeHelper::FormatGameplayTime(125.7f), "2m05s");
    EXPECT_EQ(TimeHelper::FormatGameplayTime(-1), "0.00s");
}

TEST_F(TimeHelperTest, WritesEventTimes) {
    struct Case {
        const char* Language;
        float Time;
        const char *Short, *Long;
    };
    // Up to 60 seconds no minutes are split off, and the long form then keeps its leading space.
    // 120 drops its zero seconds. The language decides which units are spelled out.
    for (auto [language, time, brief, full] : {Case{"eng", 185, "3min05s", "3 minutes 05 seconds"},
                                               {"eng", 120, "2min", "2 minutes"},
                                               {"eng", 90, "1min30s", "1 minute 30 seconds"},
                                               {"eng", 45, "45s", " 45 seconds"},
                                               {"eng", 60, "60s", " 60 seconds"},
                                               {"fra", 185, "3min05s", "3 minutes 05s"},
                                               {"deu", 185, "3m05s", "3m 05s"},
                                               {"eng", 0, "", ""},
                                               {"eng", INFINITY, "", ""}}) {
        _language = language;
        EXPECT_EQ(TimeHelper::FormatEventTime(time), brief);
        EXPECT_EQ(TimeHelper::FormatEventTime(time, true), full);
    }
}

TEST_F(TimeHelperTest, FollowsTheServersClock) {
    auto clock = std::make_shared<ManualClock>();
    Clock::Replace(clock);
    EXPECT_EQ(TimeHelper::ServerTimeUpdated(), clock->UtcNow());
    DateTime date = DateTime::Of(2030, 5, 6);
    TimeHelper::SetServerTime(date);
    clock->Advance(10);
    EXPECT_EQ(TimeHelper::ServerTimeUpdated() - date, 10 * DateTime::TicksPerSecond);
    // TearDown does not touch the server time, so the test gives it an empty date itself.
    TimeHelper::SetServerTime({});

    EXPECT_EQ(TimeHelper::ToMilliseconds(TimeHelper::FromMilliseconds(1'767'225'600'123)), 1'767'225'600'123);
    EXPECT_EQ(TimeHelper::FromDays(1).Ticks, TimeHelper::FromMillisecondsToTicks(86'400'000));
    // Three hours behind UTC, ten seconds past midnight there is 21:00:10 here, so tomorrow is
    // three hours less ten seconds away.
    clock->Offset = -3 * 36'000'000'000;
    EXPECT_EQ(TimeHelper::GetTicksUntilTomorrow(), 3 * 36'000'000'000 - 10 * DateTime::TicksPerSecond);
}

TEST(TimeSpanTest, WritesItsStandardForm) {
    for (auto [span, text] : {std::pair(TimeSpan(2s), "00:00:02"), {36h, "1.12:00:00"}, {-1500ms, "-00:00:01.5000000"}})
        EXPECT_EQ(ToText(span), text);
    // The smallest 64-bit count has no positive counterpart, so writing it cannot rely on flipping
    // the sign first.
    EXPECT_EQ(ToText(TimeSpan::min()), "-10675199.02:48:05.4775808");
}

TEST(ColorGradientTest, BlendsAlongThePhase) {
    auto near = [](Color a, Color b) {
        return std::abs(a.R - b.R) + std::abs(a.G - b.G) + std::abs(a.B - b.B) < 1e-3f && a.A == b.A;
    };
    EXPECT_EQ(ColorGradient::GetRainbowColor(0), Color::FromHex(0xff41dfff));
    EXPECT_EQ(ColorGradient::GetRainbowColor(0.5f), Color::FromHex(0x2bff27ff));
    EXPECT_TRUE(near(ColorGradient::GetRainbowColor(2), ColorGradient::GetRainbowColor(0)));
    // NaN must still give a real colour, here the one of phase -1.
    EXPECT_EQ(ColorGradient::GetRainbowColor(NAN), ColorGradient::GetRainbowColor(-1));
    EXPECT_TRUE(near(ColorGradient::GetGaugeColor(0), {1, 0, 0, 1}));
    EXPECT_TRUE(near(ColorGradient::GetGaugeColor(1), {0, 1, 0, 1}));
}
