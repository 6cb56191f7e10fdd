/*
 * Enters area and buoyancy effectors into the physics world while they are enabled and takes them
 * out again; no force is applied here, and their fields are plain numbers without setters.
 */
#include "engine/physics/Effectors.h"

#include "engine/physics/world/PhysicsWorld.h"

namespace engine {

void AreaEffector::OnEnabled() { PhysicsWorld::Get().Add(*this); }
void AreaEffector::OnDisabled() { PhysicsWorld::Get().Remove(*this); }
void BuoyancyEffector::OnEnabled() { PhysicsWorld::Get().Add(*this); }
void BuoyancyEffector::OnDisabled() { PhysicsWorld::Get().Remove(*this); }

}  // namespace engine

using namespace engine;
COMPONENT(AreaEffector, Component, Force, Direction)
COMPONENT(BuoyancyEffector, Component, Density, LinearDrag, AngularDrag, FlowAngle, FlowForce, FlowVariation,
          SurfaceLevel)
