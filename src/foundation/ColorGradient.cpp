/*
 * Blends linearly between neighbouring colours of a table whose last entry leads back to its
 * first. The rainbow uses that whole circle, the gauge only the first two of its three stretches.
 */
#include "foundation/ColorGradient.h"

#include <algorithm>
#include <span>

namespace {
constexpr Color Rainbow[] = {Color::FromHex(0xff41dfff), Color::FromHex(0xd87dffff), Color::FromHex(0x5cfdffff),
                             Color::FromHex(0x2bff27ff), Color::FromHex(0xf5ff2fff), Color::FromHex(0xff4242ff)};
constexpr Color Gauge[] = {{1, 0, 0, 1}, {1, 1, 0, 1}, {0, 1, 0, 1}};

Color GetColor(float phase, std::span<const Color> colors) {
    if (!(phase > 0)) phase = 0;  // not a number either
    // Staying below 1 keeps the index inside the table. Gauge phase 0.75 arrives as about 0.5,
    // becomes 1.5 and lands halfway between yellow and green.
    phase = std::min(phase, 0.99999f) * float(colors.size());
    size_t index = size_t(phase);
    float share = phase - std::floor(phase);
    const Color& from = colors[index];
    const Color& to = colors[(index + 1) % colors.size()];
    auto blend = [share](float a, float b) { return a + (b - a) * share; };
    return {blend(from.R, to.R), blend(from.G, to.G), blend(from.B, to.B), blend(from.A, to.A)};
}
}  // namespace

Color ColorGradient::GetRainbowColor(float phase) { return GetColor(phase, Rainbow); }
// Less than the whole circle, so that the end is green and not red again.
Color ColorGradient::GetGaugeColor(float phase) { return GetColor(phase * 0.66666f, Gauge); }
