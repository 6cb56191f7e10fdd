#pragma once
#include "engine/core/Math.h"
#include "foundation/Engine.h"

// Colours by a phase from 0 to 1.
namespace ColorGradient {
Color GetRainbowColor(float phase);  // a closed circle
Color GetGaugeColor(float phase);    // red, yellow, green
}  // namespace ColorGradient
