#pragma once
#include <limits>

#include "engine/core/Time.h"

// Keeps a countdown from being written anew in every frame.
class EverySecond {
public:
    // True when first asked, and then once in each second of real time.
    bool IsDue() {
        const double now = engine::Time::RealNow();
        if (now - _last < 1) return false;
        _last = now;
        return true;
    }

private:
    double _last = std::numeric_limits<double>::lowest();
};
