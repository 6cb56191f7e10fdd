#pragma once
#include "engine/core/Math.h"
#include "foundation/Engine.h"

namespace MoverHelper {
// The speed after this frame: 95 % of it would be lost in a second without acceleration.
Vector2 AccelerateTowards(Vector2 currentSpeed, Vector2 acceleration, float maxSpeed);
}  // namespace MoverHelper
