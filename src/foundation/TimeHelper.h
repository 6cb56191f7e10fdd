#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Time.h"
#include "foundation/TimeSpan.h"

// The server's clock, its milliseconds since 1970, and stretches of time in the player's words.
class TimeHelper {
public:
    // ---- the server's clock: its newest date, and the device's time since that came ----
    static void SetServerTime(DateTime date);
    static DateTime LastServerTimeGet() { return _lastServerTimeGet; }  // device time of the newest date
    static DateTime ServerTimeUpdated();                                // the device's, until a first date has come

    // ---- dates from and to numbers since 1970, in UTC ----
    static constexpr DateTime Epoch{DateTime::EpochTicks, DateKind::Utc};
    static DateTime FromMilliseconds(double milliseconds) { return Epoch.AddMilliseconds(milliseconds); }
    static DateTime FromSeconds(double seconds) { return FromMilliseconds(seconds * 1000); }
    static DateTime FromDays(double days) { return FromMilliseconds(days * 86'400'000); }
    static int64_t ToMilliseconds(DateTime date) { return (date - Epoch) / DateTime::TicksPerMillisecond; }
    static int64_t FromMillisecondsToTicks(int64_t milliseconds) {  // the date's, which count from the year 1
        return DateTime::EpochTicks + milliseconds * DateTime::TicksPerMillisecond;
    }
    static int64_t GetTicksUntilTomorrow();

    // ---- texts ----
    // Whoever knows the languages lends these two.
    inline static std::function<std::string(std::string_view key)> GetString;
    inline static std::function<std::string()> Language;  // "eng", "fra" and so on

    // "2h 05m": the two largest units, or all of them. The units' names stand smaller at below 100 percent.
    static std::string FormatTimeSpan(TimeSpan span, bool shortFormat = true, float sizeLetterPercent = 100);
    // With `ceilToSeconds` nothing is shown as over before it is.
    static std::string FormatRemainingTimeTicks(int64_t ticks, bool ceilToSeconds = true, bool shortFormat = true,
                                                float sizeLetterPercent = 100);
    static std::string FormatRemainingTimeMs(int64_t millis, bool ceilToSeconds = true, bool shortFormat = true,
                                             float sizeLetterPercent = 100);
    static std::string FormatTimeSeconds(double seconds, bool shortFormat = true, float sizeLetterPercent = 100);
    static std::string FormatTimeToClosestValue(int64_t ticks);  // one unit, rounded up
    static std::string FormatResultTime(float time);             // "01:15.500"
    static std::string FormatEventTime(float time, bool longMode = false);
    static std::string FormatGameplayTime(float time);

private:
    inline static DateTime _serverTime, _lastServerTimeGet;
};
