#pragma once
#include <box2d/box2d.h>

#include "engine/core/SceneObject.h"

namespace engine {

// The library is tuned for metres: nothing moves faster than 2 lengths per step, and what is slower
// than one length per second doesn't bounce. Masses, and so impulses ÷ speed, are the game's own.
constexpr float UnitsPerMetre = 32;

inline b2Vec2 ToMetres(Vector2 units) { return {units.x / UnitsPerMetre, units.y / UnitsPerMetre}; }
inline Vector2 ToUnits(b2Vec2 metres) { return {metres.x * UnitsPerMetre, metres.y * UnitsPerMetre}; }

inline float Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }
inline bool IsFinite(Vector2 v) { return std::isfinite(v.x) && std::isfinite(v.y); }

// From one frame into another: the images of both axes, and that of the origin.
struct Frame {
    Vector2 X{1, 0}, Y{0, 1}, Origin{0, 0};

    Vector2 operator*(Vector2 point) const { return X * point.x + Y * point.y + Origin; }
    Frame operator*(const Frame& f) const { return {X * f.X.x + Y * f.X.y, X * f.Y.x + Y * f.Y.y, *this * f.Origin}; }
    bool IsNear(const Frame& f) const {
        auto isNear = [](Vector2 a, Vector2 b) { return glm::distance(a, b) <= 1e-4f * (1 + glm::length(a)); };
        return isNear(X, f.X) && isNear(Y, f.Y) && isNear(Origin, f.Origin);
    }
};

// From an object's frame into that of its body. Bodies turn but have no size: scales, the body's own
// among them, go into the shapes.
inline Frame FrameInBody(const SceneObject& object, const SceneObject& body) {
    Frame frame;
    for (const SceneObject* node = &object; node != &body; node = node->Parent()) {
        Vector2 scale(node->LocalScale());
        float degrees = node->LocalRotation();
        frame = Frame{Rotated({scale.x, 0}, degrees), Rotated({0, scale.y}, degrees), node->LocalPosition()} * frame;
    }
    const Matrix& world = body.WorldMatrix();
    float back = -body.Rotation();
    return Frame{Rotated(Vector2(world[0]), back), Rotated(Vector2(world[1]), back), {0, 0}} * frame;
}

// Calls back for each fixture that may reach into a box.
template <class F>
void ForEachFixtureIn(const b2World& world, const b2AABB& box, F call) {
    struct Query : b2QueryCallback {
        F& Call;
        explicit Query(F& call) : Call(call) {}
        bool ReportFixture(b2Fixture* fixture) override { return Call(fixture), true; }
    } query(call);
    world.QueryAABB(&query, box);
}

inline void Wake(b2Body& body) {
    if (!body.IsAwake()) body.SetAwake(true);  // an awake one would forget how long it has rested
}

}  // namespace engine
