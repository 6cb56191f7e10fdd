/*
 * Runs a ramp as a coroutine that passes its setter one value a frame.
 */
#include "presentation/audio/Ramp.h"

#include "engine/core/Time.h"

static Steps<> RampValueRoutine(Ramp ramp, std::function<void(float)> setValue) {
    // Set before the delay, so the start value already holds while waiting.
    setValue(ramp.Start);
    for (float waited = 0; waited < ramp.StartDelay; waited += Time::Delta()) co_yield Empty;
    if (ramp.OnStart) ramp.OnStart();
    for (float passed = 0; passed < ramp.Duration; passed += Time::Delta()) {
        setValue(ramp.Start + (ramp.End - ramp.Start) * passed / ramp.Duration);
        co_yield Empty;
    }
    // The loop stops short of the end; a duration of 0 comes straight here.
    setValue(ramp.End);
    for (float waited = 0; waited < ramp.EndDelay; waited += Time::Delta()) co_yield Empty;
    if (ramp.OnEnd) ramp.OnEnd();
    while (!ramp.AutoKill) co_yield Empty;
}

Steps<> Ramp::Run(std::function<void(float)> setValue) const { return RampValueRoutine(*this, std::move(setValue)); }
