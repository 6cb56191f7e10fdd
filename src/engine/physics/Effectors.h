#pragma once
#include "engine/core/Component.h"

namespace engine {

// Both act through the trigger colliders beside them, once per body and step.

// Pushes whatever is inside, light and heavy things to the same speed.
class AreaEffector : public Component {
public:
    float Force = 0;      // signed; on each unit of mass
    float Direction = 0;  // degrees in the object's frame

    void OnEnabled() override;
    void OnDisabled() override;
};

// A pool of liquid: lift, drag and flow for the submerged share of each body. The lift goes against the
// body's own pull; with the density of the liquid it floats just below the surface.
class BuoyancyEffector : public Component {
public:
    float Density = 1;
    float LinearDrag = 1;  // per second
    float AngularDrag = 1;
    float FlowAngle = 0;  // degrees in the object's frame
    float FlowForce = 0;
    float FlowVariation = 0;  // drawn anew in each step, up to so much more or less
    float SurfaceLevel = 0;   // height in the object's frame

    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace engine
