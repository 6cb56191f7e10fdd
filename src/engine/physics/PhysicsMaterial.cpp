#include "engine/physics/PhysicsMaterial.h"

#include <cmath>

#include "engine/core/Log.h"

namespace engine {

namespace {
void Set(float& member, float value) {
    if (std::isfinite(value) && value >= 0) member = value;
    else Log::WarningOnce("refused {} for a physics material", value);
}
}  // namespace

void PhysicsMaterial::SetFriction(float friction) { Set(_friction, friction); }
void PhysicsMaterial::SetBounciness(float bounciness) { Set(_bounciness, bounciness); }

}  // namespace engine
