/*
 * Keeps the server's date next to the device time at which it came, and turns stretches of time
 * into text. The methods for remaining time and plain seconds bring their input to a TimeSpan and
 * leave the layout to FormatTimeSpan; the others lay out their own text. Unit names come through
 * the GetString hook and are empty while none is set.
 */
#include "foundation/TimeHelper.h"

#include <cmath>

#include "engine/data/TextFormat.h"

namespace {
constexpr int64_t Second = DateTime::TicksPerSecond, Minute = 60 * Second, Hour = 60 * Minute, Day = 24 * Hour;

std::string Unit(std::string_view key) { return TimeHelper::GetString ? TimeHelper::GetString(key) : std::string(); }

// A whole number that ticks can still count, whatever comes in.
int64_t Whole(double value) {
    // As seconds this makes 9e18 ticks, just under the 9.22e18 an int64_t holds. NaN is sorted out
    // first, because clamp would let it through to the cast.
    constexpr double most = 9e11;
    return std::isnan(value) ? 0 : int64_t(std::clamp(value, -most, most));
}
TimeSpan WholeSeconds(double seconds) { return TimeSpan(Whole(seconds) * Second); }
}  // namespace

void TimeHelper::SetServerTime(DateTime date) {
    _serverTime = date;
    _lastServerTimeGet = Clock::Utc();
}

DateTime TimeHelper::ServerTimeUpdated() { return _serverTime.AddTicks(Clock::Utc() - _lastServerTimeGet); }

// At midnight itself this is a whole day, not 0.
int64_t TimeHelper::GetTicksUntilTomorrow() { return Day - Clock::Local().Ticks % Day; }

std::string TimeHelper::FormatTimeSpan(TimeSpan span, bool shortFormat, float sizeLetterPercent) {
    std::string text;
    auto add = [&](int64_t number, std::string_view unit) {
        text += text.empty() ? FormatNumber(number) : " " + FormatNumber(number, "00");
        text += "<size=" + FormatNumber(sizeLetterPercent) + "%>" + Unit(unit) + "</size>";
    };
    int64_t ticks = span.count();
    int64_t days = ticks / Day, hours = ticks / Hour % 24, minutes = ticks / Minute % 60;
    int count = 0;
    if (days >= 1) add(days, "Common_Day"), ++count;
    if (days >= 1 || hours >= 1) add(hours, "Common_Hour"), ++count;
    // The short form stops at two units: 1 day, 1 hour and 1 minute shows days and hours only.
    // Once a larger unit stands, the smaller ones follow even when they are zero.
    if (shortFormat && count == 2) return text;
    if (count > 0 || minutes >= 1) add(minutes, "Common_Minute"), ++count;
    if (shortFormat && count == 2) return text;
    add(ticks / Second % 60, "Common_Second");
    return text;
}

std::string TimeHelper::FormatRemainingTimeTicks(int64_t ticks, bool ceilToSeconds, bool shortFormat,
                                                 float sizeLetterPercent) {
    TimeSpan span = ceilToSeconds ? WholeSeconds(std::ceil(float(ticks) / float(Second))) : TimeSpan(ticks);
    return FormatTimeSpan(span, shortFormat, sizeLetterPercent);
}

std::string TimeHelper::FormatRemainingTimeMs(int64_t millis, bool ceilToSeconds, bool shortFormat,
                                              float sizeLetterPercent) {
    double seconds = double(millis) / 1000;
    // 1500 ms becomes 2 seconds when rounded up; otherwise the cast in Whole cuts it to 1.
    return FormatTimeSpan(WholeSeconds(ceilToSeconds ? std::ceil(seconds) : seconds), shortFormat, sizeLetterPercent);
}

std::string TimeHelper::FormatTimeSeconds(double seconds, bool shortFormat, float sizeLetterPercent) {
    return FormatTimeSpan(WholeSeconds(std::floor(seconds)), shortFormat, sizeLetterPercent);
}

std::string TimeHelper::FormatTimeToClosestValue(int64_t ticks) {
    for (auto [unit, key] :
         {std::pair(Day, "Common_Day"), {Hour, "Common_Hour"}, {Minute, "Common_Minute"}, {Second, "Common_Second"}})
        if (ticks >= unit) return FormatNumber(ticks / unit + (ticks % unit != 0)) + Unit(key);
    return {};
}

std::string TimeHelper::FormatResultTime(float time) {
    int64_t millis = Whole(std::round(double(time) * 1000));  // first, or 119.9996 would read 01:60.000
    std::string text;
    // Exactly one minute still reads 60.000; 75.5 seconds split into 1 minute and 15500 ms,
    // "01:15.500".
    if (millis > 60'000) {
        text = FormatNumber(millis / 60'000, "00") + ":";
        millis %= 60'000;
    }
    return text + FormatNumber(double(millis) / 1000, "00.000");
}

std::string TimeHelper::FormatEventTime(float time, bool longMode) {
    if (!std::isfinite(time)) return {};
    std::string language = Language ? Language() : std::string();
    bool isEnglish = language == "eng";
    auto word = [](std::string_view one, int64_t count) { return fmt::format(" {}{}", one, count == 1 ? "" : "s"); };
    std::string text;
    if (time > 60) {
        int64_t minutes = Whole(std::floor(time / 60));
        time -= float(minutes) * 60;
        text = FormatNumber(minutes);
        if (isEnglish || language == "fra")
            text += longMode ? word("minute", minutes) : "min";
        else
            text += Unit("Common_Minute");
    }
    // Whole minutes go without seconds, and a time of zero or less gives an empty text.
    if (!(time > 0)) return text;
    if (longMode) text += " ";
    text += FormatNumber(time, "00");
    return text + (longMode && isEnglish ? word("second", std::lround(time)) : Unit("Common_Second"));
}

std::string TimeHelper::FormatGameplayTime(float time) {
    if (!std::isfinite(time) || time < 0) time = 0;
    if (time < 60) return FormatNumber(time, "0.00") + Unit("Common_Second");
    int64_t minutes = Whole(std::floor(time / 60));
    // Both parts are rounded down, so 125.7 seconds give 2 and 05, and the seconds never read 60.
    int64_t seconds = Whole(std::floor(time - float(minutes) * 60));
    return FormatNumber(minutes) + Unit("Common_Minute") + FormatNumber(seconds, "00") + Unit("Common_Second");
}
