/*
 * Counts frames until a short interval has passed, then shows their average rate.
 */
#include "devtools/diagnostics/FPSCounter.h"

#include "engine/core/Time.h"

COMPONENT(FPSCounter, Component, Display, UpdateRate, Value)

const std::string& FPSCounter::Value() const {
    constexpr size_t Highest = 60;
    // The texts from 0 to 60 are made once and then handed out by reference.
    static const auto values = [] {
        std::array<std::string, Highest + 1> texts;
        for (size_t rate = 0; rate <= Highest; ++rate) texts[rate] = std::to_string(rate);
        return texts;
    }();
    // Rounds up and caps, which also keeps the index in range: 58.2 shows 59, and 75 shows 60.
    return values[size_t(std::fmin(std::ceil(_fps), float(Highest)))];
}

void FPSCounter::OnStart() {
    _frameCount = 0;
    _accumulatedDeltaTime = _fps = 0;
    _updateDelta = 1 / UpdateRate;
}

void FPSCounter::OnFrame() {
    ++_frameCount;
    _accumulatedDeltaTime += Time::Delta();
    if (_accumulatedDeltaTime < _updateDelta) return;
    _fps = float(_frameCount) / _accumulatedDeltaTime;
    _frameCount = 0;
    // Keeps the excess, so that updates hold their pace: at 6 per second, 0.18 seconds leaves
    // about 0.013 for the next interval.
    _accumulatedDeltaTime -= _updateDelta;
    Display->SetText(Value());
}
