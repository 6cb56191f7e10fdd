/*
 * Times the parts of a frame back to back by the wall clock and books component time by class
 * within each part. Begin sets the marks, each Ended closes one part and empties the cost table
 * for the next, and Report logs a line if the parts together outlast the frame's turn. Shares may
 * nest and tell the one around them their time through OthersTime. While AreOn is false, nothing
 * is measured.
 */
#include "engine/core/FrameTimes.h"

#include <ctime>

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Registry.h"
#include "engine/core/Time.h"

namespace engine {

namespace {
struct Cost {
    const ClassInfo* Owner = nullptr;
    double Time = 0;  // milliseconds, as all here
};
struct Part {
    const char* Name;
    double Time;
    Cost Costliest;  // of its components
};
std::array<Cost, 2048> Costs;  // in the present part, by class; there are far fewer
std::array<Part, 12> Parts;
size_t Count = 0;
double PartStart = 0, ProcessorStart = 0;
double OthersTime = 0;  // what the innermost share has called of others

double Read(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}
}  // namespace

void FrameTimes::Begin() {
    if (!AreOn) return;
    Count = 0;
    ProcessorStart = Read(CLOCK_THREAD_CPUTIME_ID);
    PartStart = Read(CLOCK_MONOTONIC);
}

void FrameTimes::Ended(const char* part) {
    if (!AreOn) return;
    const double now = Read(CLOCK_MONOTONIC);
    // Without a share in this part, the pick has a null Owner and time 0; Report reads Owner only
    // above 0.5 ms. Parts has room for 12 calls after one Begin.
    Parts[Count++] = {part, now - PartStart, *std::ranges::max_element(Costs, {}, &Cost::Time)};
    PartStart = now;
    Costs.fill({});
}

void FrameTimes::Report() {
    if (!AreOn) return;
    std::span<Part> parts(Parts.data(), Count);
    double whole = 0;
    for (const Part& part : parts) whole += part.Time;
    if (whole < 1000. / Application::FrameRate()) return;

    std::string line = fmt::format("frame {} took {:.1f} ms, {:.1f} of them on the processor", Time::FrameCount(),
                                   whole, Read(CLOCK_THREAD_CPUTIME_ID) - ProcessorStart);
    std::ranges::sort(parts, std::greater(), &Part::Time);
    for (const Part& part : parts) {
        if (part.Time < 0.5) break;
        line += fmt::format("; {} {:.1f}", part.Name, part.Time);
        if (part.Costliest.Time > 0.5)
            line += fmt::format(" ({} {:.1f})", part.Costliest.Owner->Name, part.Costliest.Time);
    }
    Log::Info("{}", line);
}

void FrameTimes::Share::Open() {
    _othersBefore = std::exchange(OthersTime, 0);
    _start = Read(CLOCK_MONOTONIC);
}

void FrameTimes::Share::Close() {
    const double time = Read(CLOCK_MONOTONIC) - _start;
    // Linear probing: a class takes the first place that is free or its own, so the table must not
    // fill up.
    size_t place = std::hash<const void*>()(_owner) / alignof(ClassInfo) % Costs.size();
    while (Costs[place].Owner && Costs[place].Owner != _owner) place = (place + 1) % Costs.size();
    Costs[place].Owner = _owner;
    // A share of 5 ms that called another of 2 ms books 3 here, then hands all 5 to the share
    // around it.
    Costs[place].Time += time - OthersTime;
    OthersTime = _othersBefore + time;
}

}  // namespace engine
