#pragma once
#include <cstdint>
#include <memory>

namespace engine {

enum class DateKind { Unspecified = 0, Utc = 1, Local = 2 };

// A moment in ticks of 100 ns since the first of January of the year 1.
struct DateTime {
    int64_t Ticks = 0;
    DateKind Kind = DateKind::Unspecified;

    static constexpr int64_t TicksPerMillisecond = 10'000;
    static constexpr int64_t TicksPerSecond = 10'000'000;
    static constexpr int64_t TicksPerDay = 864'000'000'000;
    static constexpr int64_t EpochTicks = 621'355'968'000'000'000;  // 1970-01-01
    static constexpr int64_t MaxTicks = 3'155'378'975'999'999'999;  // last tick of the year 9999

    static DateTime Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
                       DateKind kind = DateKind::Utc);
    struct Parts {
        int Year, Month, Day, Hour, Minute, Second;
    };
    Parts Split() const;

    // Stops at the smallest and the largest date instead of overflowing.
    DateTime AddTicks(int64_t ticks) const;
    DateTime AddMilliseconds(double ms) const;
    DateTime ToLocal() const;
    DateTime ToUtc() const;
    int64_t operator-(const DateTime& other) const { return Ticks - other.Ticks; }
    auto operator<=>(const DateTime& other) const { return Ticks <=> other.Ticks; }
    bool operator==(const DateTime& other) const { return Ticks == other.Ticks; }
};

// The one source of time. A test replaces it and moves it by hand.
class Clock {
public:
    virtual ~Clock() = default;
    virtual int64_t Monotonic() const;  // nanoseconds, never running backwards
    virtual DateTime UtcNow() const;
    virtual int64_t LocalOffset(DateTime utc) const;  // ticks to add for local time

    static Clock& Current();
    static void Replace(std::shared_ptr<Clock>);  // none: the system's
    static DateTime Utc() { return Current().UtcNow(); }
    static DateTime Local() { return Utc().ToLocal(); }
};

// Stands still until it is moved.
class ManualClock : public Clock {
public:
    int64_t Nanoseconds = 0;
    DateTime Start = DateTime::Of(2026, 1, 1);
    int64_t Offset = 0;

    void Advance(double seconds) { Nanoseconds += int64_t(seconds * 1e9); }
    int64_t Monotonic() const override { return Nanoseconds; }
    DateTime UtcNow() const override { return Start.AddTicks(Nanoseconds / 100); }
    int64_t LocalOffset(DateTime) const override { return Offset; }
};

// Frame times. All floats are seconds.
class Time {
public:
    static float Delta();      // scaled frame time; the step length inside step and contact hooks
    static float RealDelta();  // at most 0.1
    static constexpr float Step() { return 1 / 60.f; }
    static double Now();  // sum of the scaled frame times since the start
    static double RealNow();
    static double LastStep();  // Now at the newest step
    static float Scale();
    static void SetScale(float);  // 0 and above; at 0 no step runs and Delta is 0
    static int64_t FrameCount();

private:
    friend class Loop;
    friend class TaskRunner;
    static struct State {
        int64_t Now = 0, RealNow = 0, LastStep = 0, Delta = 0, RealDelta = 0;  // nanoseconds
        int64_t Frames = 0;
        float Scale = 1;
        bool InStep = false;
    } _state;
};

// Measures real time, independent of frames and scale.
class Stopwatch {
public:
    void Start();
    bool IsRunning() const { return _running; }
    int64_t ElapsedTicks() const;  // 100 ns

private:
    int64_t _started = 0;  // nanoseconds
    bool _running = false;
};

}  // namespace engine
