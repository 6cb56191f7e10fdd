#pragma once
#include <functional>

#include "engine/core/Curve.h"
#include "engine/core/Steps.h"
#include "foundation/Engine.h"

class SimpleAnimationHelper {
public:
    // Leads a value from start to end in scaled time, with one step for each frame: straight, along the curve, or
    // bouncing. `updateCallback` is told the share of the way.
    static Steps<> GetRampRoutine(float start, float end, float duration, std::function<void(float)> setValue,
                                  float delay = 0, bool bounce = false, std::shared_ptr<Curve> curve = nullptr,
                                  std::function<void()> startCallback = nullptr,
                                  std::function<void(float)> updateCallback = nullptr,
                                  std::function<void()> endCallback = nullptr);
    // Reaches 1 early, and stays there after three shrinking rebounds.
    static float BounceRatio(float currentTime, float duration);
};
