#pragma once
#include "engine/core/Asset.h"

namespace engine {

// How a surface slides and bounces. Shared by many bodies; may be made and changed at run time.
// Below 32 units/s nothing bounces.
class PhysicsMaterial : public Asset {
public:
    PhysicsMaterial() = default;
    PhysicsMaterial(float friction, float bounciness) { SetFriction(friction), SetBounciness(bounciness); }
    float Friction() const { return _friction; }
    float Bounciness() const { return _bounciness; }
    // Numbers below 0 or not finite are refused.
    void SetFriction(float friction);
    void SetBounciness(float bounciness);

private:
    float _friction = 0.4f;
    float _bounciness = 0;
};

}  // namespace engine
