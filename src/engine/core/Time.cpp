/*
 * Turns the nanosecond counters of the frame state into seconds, does calendar arithmetic on 100
 * ns ticks and reads the system's clocks. Apart from Scale, the frame state is only read here;
 * Loop and TaskRunner can reach it as friends. Local time conversions and the stopwatch go through
 * Clock::Current, so a replaced clock reaches them too.
 */
#include "engine/core/Time.h"

#include <chrono>
#include <cmath>
#include <ctime>

namespace engine {

Time::State Time::_state;

float Time::Delta() { return _state.InStep ? Step() : float(double(_state.Delta) * 1e-9); }
float Time::RealDelta() { return float(double(_state.RealDelta) * 1e-9); }
double Time::Now() { return double(_state.Now) * 1e-9; }
double Time::RealNow() { return double(_state.RealNow) * 1e-9; }
double Time::LastStep() { return double(_state.LastStep) * 1e-9; }
float Time::Scale() { return _state.Scale; }
// NaN fails the comparison as well and ends as 0.
void Time::SetScale(float scale) { _state.Scale = scale > 0 ? scale : 0; }
int64_t Time::FrameCount() { return _state.Frames; }

// ---- dates ----

namespace {
std::shared_ptr<Clock>& Replaced() {
    static std::shared_ptr<Clock> clock;
    return clock;
}
int64_t Clamped(int64_t ticks) { return std::min(std::max<int64_t>(ticks, 0), DateTime::MaxTicks); }
}  // namespace

DateTime DateTime::Of(int year, int month, int day, int hour, int minute, int second, DateKind kind) {
    using namespace std::chrono;
    // A day past the end of its month runs on into the next: 30 February 2026 becomes 2 March.
    auto date = sys_days(std::chrono::year(year) / month / day);
    int64_t seconds = int64_t(date.time_since_epoch().count()) * 86400 + hour * 3600 + minute * 60 + second;
    return {Clamped(EpochTicks + seconds * TicksPerSecond), kind};
}

DateTime::Parts DateTime::Split() const {
    using namespace std::chrono;
    // Whole days since the year 1, less the 719,162 up to 1970, where sys_days starts counting.
    sys_days day{days(Ticks / TicksPerDay - EpochTicks / TicksPerDay)};
    year_month_day date(day);
    int seconds = int(Ticks % TicksPerDay / TicksPerSecond);
    return {int(date.year()), int(unsigned(date.month())), int(unsigned(date.day())),
            seconds / 3600,   seconds / 60 % 60,           seconds % 60};
}

DateTime DateTime::AddTicks(int64_t ticks) const {
    int64_t sum;
    // On overflow the sign of the summand tells which end of the range was passed.
    if (__builtin_add_overflow(Ticks, ticks, &sum)) sum = ticks > 0 ? MaxTicks : 0;
    return {Clamped(sum), Kind};
}

DateTime DateTime::AddMilliseconds(double ms) const {
    double ticks = std::nearbyint(ms * TicksPerMillisecond);
    if (std::isnan(ticks)) return *this;
    // Checked before the cast, as a double beyond the range of int64_t has no defined conversion.
    if (std::abs(ticks) > double(MaxTicks)) return {ticks > 0 ? MaxTicks : 0, Kind};
    return AddTicks(int64_t(ticks));
}

DateTime DateTime::ToLocal() const {
    if (Kind == DateKind::Local) return *this;
    DateTime utc{Ticks, DateKind::Utc};
    return {utc.AddTicks(Clock::Current().LocalOffset(utc)).Ticks, DateKind::Local};
}

DateTime DateTime::ToUtc() const {
    if (Kind != DateKind::Local) return {Ticks, DateKind::Utc};
    // The offset belongs to the moment looked for; one correction suffices but for the hour of a change.
    DateTime guess{Ticks, DateKind::Utc};
    // For 12:00 local at an offset of two hours, this asks for the offset at 12:00 UTC, and the
    // next line for the one at 10:00 UTC.
    guess = guess.AddTicks(-Clock::Current().LocalOffset(guess));
    return DateTime{Ticks, DateKind::Utc}.AddTicks(-Clock::Current().LocalOffset(guess));
}

Clock& Clock::Current() {
    static Clock system;
    // The reference holds only while this clock stays in place; Replace may destroy it.
    return Replaced() ? *Replaced() : system;
}
void Clock::Replace(std::shared_ptr<Clock> clock) { Replaced() = std::move(clock); }

int64_t Clock::Monotonic() const {
    return std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}
DateTime Clock::UtcNow() const {
    auto since = std::chrono::system_clock::now().time_since_epoch();
    return {DateTime::EpochTicks + std::chrono::duration_cast<std::chrono::nanoseconds>(since).count() / 100,
            DateKind::Utc};
}
int64_t Clock::LocalOffset(DateTime utc) const {
    std::time_t seconds = std::time_t((utc.Ticks - DateTime::EpochTicks) / DateTime::TicksPerSecond);
    std::tm local{};
    localtime_r(&seconds, &local);
    return int64_t(local.tm_gmtoff) * DateTime::TicksPerSecond;
}

// ---- stopwatch ----

void Stopwatch::Start() {
    // A second call keeps the first starting point.
    if (_running) return;
    _running = true;
    _started = Clock::Current().Monotonic();
}
int64_t Stopwatch::ElapsedTicks() const { return _running ? (Clock::Current().Monotonic() - _started) / 100 : 0; }

}  // namespace engine
