/*
 * Bends a progress from 0 to 1 into easings and pulses. The shapes in the unnamed namespace
 * describe the ease-in curves; Out and InOut derive the other two variants from them, and EASE
 * stretches the result between a start and an end. CalculateEasing and CalculatePulse use the enum
 * value as an index into a table of functions, so tables and enums must keep the same order.
 */
#include "presentation/animation/AnimationEasing.h"

ENUMERATION(EaseType, linear, easeInQuad, easeOutQuad, easeInOutQuad, easeInCubic, easeOutCubic, easeInOutCubic,
            easeInQuart, easeOutQuart, easeInOutQuart, easeInQuint, easeOutQuint, easeInOutQuint, easeInSine,
            easeOutSine, easeInOutSine, easeInExpo, easeOutExpo, easeInOutExpo, easeInCirc, easeOutCirc, easeInOutCirc,
            easeInBounce, easeOutBounce, easeInOutBounce, easeInBack, easeOutBack, easeInOutBack, easeInElastic,
            easeOutElastic, easeInOutElastic, spring, customAnimationCurve)
ENUMERATION(PulseType, punch, sin, cos, step, jump, jumpAndBounce, customAnimationCurve)

namespace {

using Shape = float (*)(float);

float Linear(float v) { return std::clamp(v, 0.f, 1.f); }
float Quad(float v) { return v * v; }
float Cubic(float v) { return v * v * v; }
float Quart(float v) { return v * v * v * v; }
float Quint(float v) { return v * v * v * v * v; }
float Sine(float v) { return 1 - std::cos(v * Pi / 2); }
float Expo(float v) { return std::exp2(10 * (v - 1)); }
float Circ(float v) { return 1 - std::sqrt(1 - v * v); }
float Back(float v) { return v * v * (2.70158f * v - 1.70158f); }
// It dips to about -0.2 where Back dips to -0.1. InOut halves that, so easeInOutBack undershoots
// as far as easeInBack.
float WideBack(float v) { return v * v * (3.5949094f * v - 2.5949094f); }
float Bounce(float v) {
    // The hops below describe a landing at the end, so the value is turned round to put the small
    // ones first. For 0.5 the second branch gives 1 - 0.765625, about 0.234.
    v = 1 - v;
    auto hop = [v](float middle, float height) { return 7.5625f * (v - middle) * (v - middle) + height; };
    if (v < 1 / 2.75f) return 1 - hop(0, 0);
    if (v < 2 / 2.75f) return 1 - hop(1.5f / 2.75f, 0.75f);
    if (v < 2.5f / 2.75f) return 1 - hop(2.25f / 2.75f, 0.9375f);
    return 1 - hop(2.625f / 2.75f, 0.984375f);
}
float Elastic(float v) {
    // Without this the start would be off by about -0.0005.
    if (v == 0 || v == 1) return v;
    return -std::exp2(10 * (v - 1)) * std::sin((v - 1 - 0.075f) * 2 * Pi / 0.3f);
}
float Spring(float v) {
    v = std::clamp(v, 0.f, 1.f);
    float swing = std::sin(v * Pi * (0.2f + 2.5f * v * v * v)) * std::pow(1 - v, 2.2f);
    return (swing + v) * (1 + 1.2f * (1 - v));
}

// Every shape starts slowly; turned round it ends slowly, and half of each does both.
template <Shape In>
float Out(float v) {
    return 1 - In(1 - v);
}
template <Shape In>
float InOut(float v) {
    // Both halves meet at 0.5. With Quad, 0.25 gives 0.125 and 0.75 gives 0.875.
    return v < 0.5f ? In(2 * v) / 2 : 1 - In(2 - 2 * v) / 2;
}

float Wave(float v) { return v == 0 || v == 1 ? 0 : std::sin(2 * Pi * v); }
float Hop(float v) { return 4 * v * (1 - v); }
float Hops(float v) {
    // Three hops of falling height fill 0.58, 0.24 and 0.18 of the time. At 0.7 the second is at
    // its middle, so the result is 0.37.
    if (v < 0.58f) return Hop(v / 0.58f);
    if (v < 0.82f) return 0.37f * Hop((v - 0.58f) / 0.24f);
    return 0.2f * Hop((v - 0.82f) / 0.18f);
}

}  // namespace

#define EASE(name, shape) \
    float AnimationEasing::name(float start, float end, float value) { return start + (end - start) * shape(value); }
EASE(linear, Linear)
EASE(easeInQuad, Quad)
EASE(easeOutQuad, Out<Quad>)
EASE(easeInOutQuad, InOut<Quad>)
EASE(easeInCubic, Cubic)
EASE(easeOutCubic, Out<Cubic>)
EASE(easeInOutCubic, InOut<Cubic>)
EASE(easeInQuart, Quart)
EASE(easeOutQuart, Out<Quart>)
EASE(easeInOutQuart, InOut<Quart>)
EASE(easeInQuint, Quint)
EASE(easeOutQuint, Out<Quint>)
EASE(easeInOutQuint, InOut<Quint>)
EASE(easeInSine, Sine)
EASE(easeOutSine, Out<Sine>)
EASE(easeInOutSine, InOut<Sine>)
EASE(easeInExpo, Expo)
EASE(easeOutExpo, Out<Expo>)
EASE(easeInOutExpo, InOut<Expo>)
EASE(easeInCirc, Circ)
EASE(easeOutCirc, Out<Circ>)
EASE(easeInOutCirc, InOut<Circ>)
EASE(easeInBounce, Bounce)
EASE(easeOutBounce, Out<Bounce>)
EASE(easeInOutBounce, InOut<Bounce>)
EASE(easeInBack, Back)
EASE(easeOutBack, Out<Back>)
EASE(easeInOutBack, InOut<WideBack>)
EASE(easeInElastic, Elastic)
EASE(easeOutElastic, Out<Elastic>)
EASE(easeInOutElastic, InOut<Elastic>)
EASE(spring, Spring)
#undef EASE

float AnimationEasing::CalculateEasing(EaseType easeType, float start, float end, float value) {
    static constexpr Ease* shapes[] = {
        linear,        easeInQuad,     easeOutQuad,      easeInOutQuad,   easeInCubic,   easeOutCubic,   easeInOutCubic,
        easeInQuart,   easeOutQuart,   easeInOutQuart,   easeInQuint,     easeOutQuint,  easeInOutQuint, easeInSine,
        easeOutSine,   easeInOutSine,  easeInExpo,       easeOutExpo,     easeInOutExpo, easeInCirc,     easeOutCirc,
        easeInOutCirc, easeInBounce,   easeOutBounce,    easeInOutBounce, easeInBack,    easeOutBack,    easeInOutBack,
        easeInElastic, easeOutElastic, easeInOutElastic, spring,
    };
    // This checks the number of entries but not their order.
    static_assert(std::size(shapes) == size_t(EaseType::spring) + 1);
    // customAnimationCurve is 100, beyond the table, and gives 0 here; its callers have to use
    // CalculateCurve instead.
    return size_t(easeType) < std::size(shapes) ? shapes[size_t(easeType)](start, end, value) : 0;
}

float AnimationEasing::punch(float amplitude, float value) {
    // One swing takes 0.3 of the time, and its height halves with each tenth; at 0.075 it stands
    // at about 0.59 of the amplitude.
    return value == 0 || value == 1 ? 0 : amplitude * std::exp2(-10 * value) * std::sin(2 * Pi * value / 0.3f);
}
float AnimationEasing::sin(float amplitude, float value) { return amplitude * Wave(value); }
// The mirror image of sin: it swings down first and is 0 at both ends.
float AnimationEasing::cos(float amplitude, float value) { return -amplitude * Wave(value); }
// At both ends Wave is 0, so the result there is the full amplitude.
float AnimationEasing::step(float amplitude, float value) { return Wave(value) >= 0 ? amplitude : -amplitude; }
float AnimationEasing::jump(float amplitude, float value) { return amplitude * Hop(value); }
float AnimationEasing::jumpAndBounce(float amplitude, float value) { return amplitude * Hops(value); }

float AnimationEasing::CalculatePulse(PulseType punchType, float amplitude, float value) {
    static constexpr Pulse* shapes[] = {punch, sin, cos, step, jump, jumpAndBounce};
    return size_t(punchType) < std::size(shapes) ? shapes[size_t(punchType)](amplitude, value) : 0;
}

// From 350 to 10 the way of -340 becomes 20, and halfway gives 360: the result is not brought back
// into one turn. The single correction is enough while the angles differ by at most 540.
float AnimationEasing::clerp(float start, float end, float value) {
    float way = end - start;
    if (way < -180) way += 360;
    if (way > 180) way -= 360;
    return start + way * value;
}

float AnimationEasing::calculateParabola(float currentX, float startX, float endX, float height) {
    // The feet must lie apart, as their distance divides. Between 0 and 10 with height 4, a place
    // at 2.5 gives 3.
    return height * Hop((currentX - startX) / (endX - startX));
}
