#pragma once
#include <gmock/gmock.h>

#include "engine/core/Loop.h"
#include "presentation/animation/transitions/AnimationFade.h"

// Animations run in steps of a tenth of a second.
class AnimationTest : public testing::Test {
protected:
    void TearDown() override {
        Time::SetScale(1);
        Loop::Clear();
    }
    static void Step(int count = 1) {
        while (count-- > 0) Loop::Frame(100'000'000);
    }

    // On an element of its own, whose alpha is the progress.
    static AnimationFade* MakeFade(float duration) {
        SceneObject* object = SceneObject::Create("fading");
        object->Add<CanvasGroup>();
        return object->Add<AnimationFade>([=](AnimationFade& fade) { fade.DurationIn = fade.DurationOut = duration; });
    }
    static float AlphaOf(const AnimationUnit* fade) { return fade->Get<CanvasGroup>()->Alpha; }

    // The value after each step.
    template <class F>
    static std::vector<float> Watch(int steps, F value) {
        std::vector<float> values;
        while (steps-- > 0) {
            Step();
            values.push_back(std::round(value() * 1000) / 1000);
        }
        return values;
    }
    static std::vector<float> WatchAlpha(int steps, const AnimationUnit* fade) {
        return Watch(steps, [=] { return AlphaOf(fade); });
    }
};
