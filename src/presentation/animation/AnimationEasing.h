#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

enum class EaseType {
    linear,
    easeInQuad,
    easeOutQuad,
    easeInOutQuad,
    easeInCubic,
    easeOutCubic,
    easeInOutCubic,
    easeInQuart,
    easeOutQuart,
    easeInOutQuart,
    easeInQuint,
    easeOutQuint,
    easeInOutQuint,
    easeInSine,
    easeOutSine,
    easeInOutSine,
    easeInExpo,
    easeOutExpo,
    easeInOutExpo,
    easeInCirc,
    easeOutCirc,
    easeInOutCirc,
    easeInBounce,
    easeOutBounce,
    easeInOutBounce,
    easeInBack,
    easeOutBack,
    easeInOutBack,
    easeInElastic,
    easeOutElastic,
    easeInOutElastic,
    spring,
    customAnimationCurve = 100,  // the animation has a curve of its own
};

enum class PulseType { punch, sin, cos, step, jump, jumpAndBounce, customAnimationCurve = 100 };

// The shapes that animations give to their progress.
class AnimationEasing {
public:
    // One function for each value above, of the same name.
    using Ease = float(float start, float end, float value);
    static Ease linear, easeInQuad, easeOutQuad, easeInOutQuad, easeInCubic, easeOutCubic, easeInOutCubic, easeInQuart,
        easeOutQuart, easeInOutQuart, easeInQuint, easeOutQuint, easeInOutQuint, easeInSine, easeOutSine, easeInOutSine,
        easeInExpo, easeOutExpo, easeInOutExpo, easeInCirc, easeOutCirc, easeInOutCirc, easeInBounce, easeOutBounce,
        easeInOutBounce, easeInBack, easeOutBack, easeInOutBack, easeInElastic, easeOutElastic, easeInOutElastic,
        spring;
    using Pulse = float(float amplitude, float value);
    static Pulse punch, sin, cos, step, jump, jumpAndBounce;

    // From `start` at value 0 to `end` at value 1. Back, elastic and spring go beyond on their way.
    static float CalculateEasing(EaseType easeType, float start, float end, float value);
    // A swing of this height while the value goes from 0 to 1.
    static float CalculatePulse(PulseType punchType, float amplitude, float value);
    // The same of an own curve; without one the value itself.
    static float CalculateCurve(const std::shared_ptr<Curve>& curve, float value) {
        return curve ? curve->Evaluate(value) : value;
    }

    static float clerp(float start, float end, float value);  // degrees, the shorter way round
    // Its height above a place between its two feet.
    static float calculateParabola(float currentX, float startX, float endX, float height);
};
