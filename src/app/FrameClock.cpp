#include "app/FrameClock.h"

#include <chrono>
#include <cmath>
#include <thread>

#include "engine/core/Application.h"

int64_t FrameClock::Next() {
    using namespace std::chrono;
    auto now = [] { return duration_cast<nanoseconds>(steady_clock::now().time_since_epoch()).count(); };
    const int64_t period = std::llround(1e9 / engine::Application::FrameRate());  // at 60: one step in each frame
    if (!_due) {
        _due = _answered = now();
        return period;
    }
    _due += period;
    if (_due > now())
        std::this_thread::sleep_until(steady_clock::time_point(nanoseconds(_due)));
    else if (now() > _due + period)
        _due = now();  // too late to make up for it

    // Small differences are carried on, so that an even rate gives even frames.
    int64_t length = now() - _answered;
    if (std::abs(length - period) < period / 8) length = period;
    _answered += length;
    return length;
}
