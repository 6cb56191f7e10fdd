/*
 * Makes the library's fixtures for a collider, decides which shapes may meet and measures the gap
 * between two. Build takes the outline through the body's frame and makes a circle or convex
 * polygons from it, so the body and the frame must be set and the old fixtures gone. Each fixture
 * keeps a pointer to its state, which must therefore stay at its address as long as the fixture
 * lives.
 */
#include "engine/physics/world/ShapeState.h"

#include <box2d/b2_distance.h>

#include "engine/core/Log.h"
#include "engine/physics/Layers.h"
#include "engine/physics/world/Ground.h"
#include "engine/physics/world/JointState.h"
#include "engine/physics/world/Outline.h"

namespace engine {

ShapeState::ShapeState(Collider& owner) : Owner(owner) { Fixtures.reserve(1); }  // waking allocates nothing
// Defined here, where GroundPiece is a complete type; the header only declares it, and the unique
// pointer must be able to delete it.
ShapeState::~ShapeState() = default;

const PhysicsMaterial& ShapeState::Surface() const {
    static const PhysicsMaterial plain;
    // The collider's own material wins over that of its body, and the plain one is the last
    // resort.
    if (Material) return *Material;
    return Home && Home->Material ? *Home->Material : plain;
}

bool ShapeState::Meet(const ShapeState& a, const ShapeState& b) {
    if (!Layers::Meet(a.Layer, b.Layer)) return false;
    // The list of the younger one, with the higher id, is the only one searched: for ids 12 and 7,
    // the 7 is looked up in the list of 12.
    const ShapeState& younger = a.Owner.Id() > b.Owner.Id() ? a : b;
    const ShapeState& older = &younger == &a ? b : a;
    const std::vector<uint64_t>& ignored = younger.Ignored;
    if (std::find(ignored.begin(), ignored.end(), older.Owner.Id()) != ignored.end()) return false;
    if (a.IsTrigger || b.IsTrigger || !a.Home || !b.Home) return true;
    // Either body's list would show a joint between the two, so the shorter one is searched.
    const BodyState& tied = a.Home->Joints.size() < b.Home->Joints.size() ? *a.Home : *b.Home;
    const BodyState* other = &tied == a.Home ? b.Home : a.Home;
    return std::none_of(tied.Joints.begin(), tied.Joints.end(), [&](const JointState* joint) {
        return joint->Bodies[0] == other || joint->Bodies[1] == other;
    });
}

// ---- fixtures --------------------------------------------------------------------------------------

namespace {
// Fills the fields directly, without the hull and the welding of Set, so the corners must already
// be convex, counter-clockwise and apart from each other.
b2PolygonShape ToPolygon(const ConvexPart& part) {
    b2PolygonShape polygon;
    polygon.m_count = part.Count;
    for (int i = 0; i < part.Count; ++i) {
        polygon.m_vertices[i] = ToMetres(part.Corners[size_t(i)]);
        Vector2 edge = part.Corners[size_t((i + 1) % part.Count)] - part.Corners[size_t(i)];
        // For a counter-clockwise part this points outward: the bottom edge (1, 0) gives (0, -1).
        polygon.m_normals[i] = b2Vec2(edge.y, -edge.x);
        polygon.m_normals[i].Normalize();
    }
    b2MassData mass;
    polygon.ComputeMass(&mass, 1);
    polygon.m_centroid = mass.center;
    return polygon;
}
}  // namespace

b2Fixture* ShapeState::AddFixture(const b2Shape& shape, bool isSensor) {
    b2FixtureDef definition;
    definition.shape = &shape;
    definition.isSensor = isSensor;
    definition.userData.pointer = reinterpret_cast<uintptr_t>(this);
    // The library clones the shape, so a local one will do. Density stays at its default of zero,
    // and the fixture adds no mass by itself.
    return Body->CreateFixture(&definition);
}

std::vector<Vector2> ShapeState::Build() {
    static std::vector<Vector2> outline;  // kept: drops get their circles in every frame
    outline.clear();
    for (Vector2 point : Owner.Outline()) {
        outline.push_back(InBody * (point + Offset));
        if (IsFinite(outline.back())) continue;
        Log::WarningOnce("{} ({}): a size that is not finite", Owner.Node().Name(), Owner.Id());
        return {};
    }
    if (float radius = Owner.OutlineRadius(); radius > 0) {
        b2CircleShape circle;
        circle.m_p = ToMetres(outline[0]);
        // A circle cannot become an ellipse, so the longer axis counts: radius 2 under a scale of
        // 1 by 3 gives 6 units.
        circle.m_radius = radius * std::max(glm::length(InBody.X), glm::length(InBody.Y)) / UnitsPerMetre;
        if (circle.m_radius > 0) Fixtures.push_back(AddFixture(circle, IsTrigger));
        return {};
    }
    // A box may be thinner than what an outline of many points keeps.
    bool isBox = dynamic_cast<BoxCollider*>(&Owner);
    // A mirrored frame makes the outline run clockwise. Tidy turns it back itself; a box skips
    // Tidy and is turned here, or its normals would point inward.
    if (!isBox)
        Tidy(outline);
    else if (SignedArea(outline) < 0)
        std::reverse(outline.begin(), outline.end());
    bool isGround = !isBox && !IsTrigger && !IsDynamic();
    for (const ConvexPart& part : ConvexParts(outline))
        Fixtures.push_back(AddFixture(ToPolygon(part), IsTrigger || isGround));
    return isGround ? outline : std::vector<Vector2>();
}

// ---- distance --------------------------------------------------------------------------------------

namespace {
Gap GapBetween(const b2Fixture& a, const b2Fixture& b) {
    b2DistanceInput input;
    input.proxyA.Set(a.GetShape(), 0);
    input.proxyB.Set(b.GetShape(), 0);
    input.transformA = a.GetBody()->GetTransform();
    input.transformB = b.GetBody()->GetTransform();
    // The radii are taken off below instead, so that the width can fall below zero.
    input.useRadii = false;
    b2SimplexCache cache;
    cache.count = 0;
    b2DistanceOutput output;
    b2Distance(&output, &cache, &input);
    b2Vec2 between = output.pointB - output.pointA;
    between.Normalize();
    float radiusA = input.proxyA.m_radius, radiusB = input.proxyB.m_radius;
    // This is halfway between the two surfaces. Circles of radius 2 and 1 with centres at 0 and 5
    // have them at 2 and 4, so the width is 2 and the middle 3.
    b2Vec2 middle = 0.5f * (output.pointA + output.pointB + (radiusA - radiusB) * between);
    return {(output.distance - radiusA - radiusB) * UnitsPerMetre, ToUnits(middle)};
}
}  // namespace

Gap GapBetween(const ShapeState& a, const ShapeState& b) {
    // Without fixtures on one side this stays as it is: the largest width, and the point between
    // the centres.
    Gap least{std::numeric_limits<float>::max(), (a.Owner.Center() + b.Owner.Center()) * 0.5f};
    for (b2Fixture* one : a.Fixtures)
        for (b2Fixture* other : b.Fixtures)
            if (Gap gap = GapBetween(*one, *other); gap.Width < least.Width) least = gap;
    return least;
}

}  // namespace engine
