/*
 * Runs an animated value as a coroutine: it waits, calls the setter once a frame with an eased
 * share of the way, and finishes exactly on the end value.
 */
#include "presentation/audio/SimpleAnimationHelper.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "presentation/animation/AnimationEasing.h"

Steps<> SimpleAnimationHelper::GetRampRoutine(float start, float end, float duration,
                                              std::function<void(float)> setValue, float delay, bool bounce,
                                              std::shared_ptr<Curve> curve, std::function<void()> startCallback,
                                              std::function<void(float)> updateCallback,
                                              std::function<void()> endCallback) {
    // The setter is not called during the delay, so the old value stays until then.
    for (float waited = 0; waited < delay; waited += Time::Delta()) co_yield Empty;
    if (startCallback) startCallback();
    for (float passed = 0; passed < duration; passed += Time::Delta()) {
        float ratio =
            bounce ? BounceRatio(passed, duration) : AnimationEasing::CalculateCurve(curve, passed / duration);
        // A curve that overshoots is cut off: a ratio of 1.2 becomes 1.
        ratio = std::clamp(ratio, 0.f, 1.f);
        setValue(start + (end - start) * ratio);
        if (updateCallback) updateCallback(ratio);
        co_yield Empty;
    }
    // Also the only value set when the duration is 0; updateCallback is not told of this step.
    setValue(end);
    if (endCallback) endCallback();
}

float SimpleAnimationHelper::BounceRatio(float currentTime, float duration) {
    return AnimationEasing::CalculateEasing(EaseType::easeOutBounce, 0, 1, currentTime / duration);
}
