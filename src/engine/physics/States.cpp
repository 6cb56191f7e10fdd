/*
 * Gives a collider's shape its surface and its fixtures in the physics world, and measures the gap
 * between two shapes. Each fixture made here carries the address of its ShapeState, which StateOf
 * reads to get back from the library to the engine, so a state must not move while its fixtures
 * live.
 */
#include "engine/physics/States.h"

#include <box2d/b2_distance.h>

#include "engine/physics/Ground.h"

namespace engine {

ShapeState::ShapeState(Collider& owner) : Owner(owner) {}
ShapeState::~ShapeState() = default;

const PhysicsMaterial& ShapeState::Surface() const {
    static const PhysicsMaterial plain;
    if (Material) return *Material;
    return Home && Home->Material ? *Home->Material : plain;
}

b2Fixture* ShapeState::AddFixture(const b2Shape& shape, bool isSensor) {
    b2FixtureDef definition;
    definition.shape = &shape;
    definition.isSensor = isSensor;
    definition.userData.pointer = reinterpret_cast<uintptr_t>(this);
    return Body->CreateFixture(&definition);
}

Gap GapBetween(const ShapeState& a, const ShapeState& b) {
    Gap least{std::numeric_limits<float>::max(), (a.Owner.Center() + b.Owner.Center()) * 0.5f};
    for (b2Fixture* one : a.Fixtures)
        for (b2Fixture* other : b.Fixtures) {
            b2DistanceInput input;
            input.proxyA.Set(one->GetShape(), 0);
            input.proxyB.Set(other->GetShape(), 0);
            input.transformA = a.Body->GetTransform();
            input.transformB = b.Body->GetTransform();
            input.useRadii = false;
            b2SimplexCache cache;
            cache.count = 0;
            b2DistanceOutput output;
            b2Distance(&output, &cache, &input);
            b2Vec2 between = output.pointB - output.pointA;
            between.Normalize();
            float radiusA = input.proxyA.m_radius, radiusB = input.proxyB.m_radius;
            // The cores were measured without their radii, so these come off here. Cores 1 m apart
            // with radii of 0.25 m each leave 0.5 m, which is 16 units; cores that overlap have
            // distance 0 and give a width below 0.
            float width = (output.distance - radiusA - radiusB) * UnitsPerMetre;
            if (width >= least.Width) continue;
            b2Vec2 middle = 0.5f * (output.pointA + output.pointB + (radiusA - radiusB) * between);
            least = {width, ToUnits(middle)};
        }
    return least;
}

}  // namespace engine
