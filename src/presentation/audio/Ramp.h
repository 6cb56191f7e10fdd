#pragma once
#include <functional>

#include "engine/core/Steps.h"
#include "foundation/Engine.h"

// Leads a value from one number to another, in scaled time, with one step for each frame.
struct Ramp {
    float Start = 0, End = 1;
    float Duration = 0;  // seconds
    float StartDelay = 0, EndDelay = 0;
    bool AutoKill = true;                  // else it never ends and its last value stays in force
    std::function<void()> OnStart, OnEnd;  // after the first delay, and after the second

    Steps<> Run(std::function<void(float)> setValue) const;
};
