#pragma once
#include <cmath>

// Of a whole that may be 0, such as a bar before its first layout: then the share is 0 too.
inline float SafeShare(float part, float whole) {
    float share = part / whole;
    return std::isfinite(share) ? share : 0;
}
