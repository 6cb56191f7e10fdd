#pragma once
#include "engine/core/Component.h"

namespace engine {

// Both act through the trigger colliders beside them, once per body and step.

// Pushes whatever is inside.
class AreaEffector : public Component {
public:
    float Force = 0;      // signed
    float Direction = 0;  // degrees in the object's frame
};

// A pool of liquid: lift, drag and flow for the submerged share of each body.
class BuoyancyEffector : public Component {
public:
    float Density = 1;
    float LinearDrag = 1;
    float AngularDrag = 1;
    float FlowAngle = 0;  // degrees
    float FlowForce = 0;
    float FlowVariation = 0;
    float SurfaceLevel = 0;  // height in the object's frame
};

}  // namespace engine
