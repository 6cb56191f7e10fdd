#include "presentation/audio/Ramp.h"

#include <algorithm>

#include "engine/core/Time.h"

static Steps<> RunRamp(Ramp ramp, std::function<void(float)> setValue) {
    setValue(ramp.Start);
    for (float waited = 0; waited < ramp.StartDelay; waited += Time::Delta()) co_yield Empty;
    if (ramp.OnStart) ramp.OnStart();
    for (float passed = 0; passed < ramp.Duration; passed += Time::Delta()) {
        float progress = passed / ramp.Duration;
        if (ramp.Shape) progress = std::clamp(ramp.Shape(progress), 0.f, 1.f);
        setValue(ramp.Start + (ramp.End - ramp.Start) * progress);
        co_yield Empty;
    }
    setValue(ramp.End);
    for (float waited = 0; waited < ramp.EndDelay; waited += Time::Delta()) co_yield Empty;
    if (ramp.OnEnd) ramp.OnEnd();
    while (!ramp.AutoKill) co_yield Empty;
}

Steps<> Ramp::Run(std::function<void(float)> setValue) const { return RunRamp(*this, std::move(setValue)); }
