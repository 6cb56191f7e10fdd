/*
 * Keeps a collider's settings in a ShapeState, which the physics world holds from OnEnabled to
 * OnDisabled. Setters that alter the shape return early on an equal value, refuse numbers that are
 * not finite, store the new one and then have the world rebuild the shape. The questions about
 * place and extent work from Outline, OutlineRadius and the node's transform alone, so they need
 * no shape built in the world.
 */
#include "engine/physics/Collider.h"

#include "engine/core/Log.h"
#include "engine/physics/world/PhysicsWorld.h"

namespace engine {

namespace {

bool Accepts(const Collider& collider, Vector2 value) {
    if (IsFinite(value)) return true;
    Log::WarningOnce("{} {}: refused a number that is not finite", collider.Class().Name, collider.Id());
    return false;
}

}  // namespace

Collider::Collider() : _state(std::make_unique<ShapeState>(*this)) {}
Collider::~Collider() = default;

void Collider::OnEnabled() { PhysicsWorld::Get().Add(*_state); }
void Collider::OnDisabled() { PhysicsWorld::Get().Remove(*_state); }

void Collider::ShapeChanged() { PhysicsWorld::Get().Rebuild(*_state); }

bool Collider::IsTrigger() const { return _state->IsTrigger; }
void Collider::SetTrigger(bool trigger) {
    if (_state->IsTrigger == trigger) return;
    _state->IsTrigger = trigger;
    PhysicsWorld::Get().Pairs().Remove(*_state);  // from now on other hooks are called
    ShapeChanged();
}

float Collider::Density() const { return _state->Density; }
void Collider::SetDensity(float density) {
    if (_state->Density == density || !Accepts(*this, {density, 0})) return;
    _state->Density = density;
    ShapeChanged();
}

std::shared_ptr<PhysicsMaterial> Collider::Material() const { return _state->Material; }
void Collider::SetMaterial(std::shared_ptr<PhysicsMaterial> material) { _state->Material = std::move(material); }

Vector2 Collider::Offset() const { return _state->Offset; }
void Collider::SetOffset(Vector2 offset) {
    if (_state->Offset == offset || !Accepts(*this, offset)) return;
    _state->Offset = offset;
    ShapeChanged();
}

Rigidbody* Collider::Body() const {
    BodyState* body = BodyState::Nearest(&Node());
    return body ? &body->Owner : nullptr;
}

// The middle of the box around the outline in the object's frame, not its centroid: (0,0), (6,0),
// (0,6) give (3,3). Without points the offset itself is the place.
Vector2 Collider::Center() const {
    std::span<const Vector2> outline = Outline();
    if (outline.empty()) return Node().ToWorld(Offset());
    Vector2 low = outline[0], high = low;
    for (Vector2 point : outline) low = glm::min(low, point), high = glm::max(high, point);
    return Node().ToWorld(Offset() + (low + high) * 0.5f);
}

Rect Collider::Bounds() const {
    // Starting from the centre gives an empty outline a rectangle of no size at that place.
    Vector2 low = Center(), high = low, scale = glm::abs(Node().Scale());
    for (Vector2 point : Outline()) {
        Vector2 place = Node().ToWorld(Offset() + point);
        low = glm::min(low, place), high = glm::max(high, place);
    }
    // A circle stays a circle under uneven scale and takes the larger axis: radius 16 with scale
    // (2,-3) becomes 48.
    float radius = OutlineRadius() * std::max(scale.x, scale.y);
    return {low - Vector2(radius, radius), high - low + Vector2(2 * radius, 2 * radius)};
}

bool Collider::Contains(Vector2 point) const {
    // A circle's outline is a single point, so half the width of its bounds is the scaled radius.
    if (OutlineRadius() > 0) return glm::distance(point, Center()) <= Bounds().Width() / 2;
    // A node flattened on one axis has no inverse transform and no inside, so this must come
    // before ToLocal.
    if (Vector2 scale = Node().Scale(); scale.x * scale.y == 0) return false;
    // Inside when a line from the point to the right crosses the outline an odd number of times.
    std::span<const Vector2> outline = Outline();
    Vector2 p = Node().ToLocal(point) - Offset();
    bool isInside = false;
    for (size_t i = 0; i < outline.size(); ++i) {
        Vector2 a = outline[i], b = outline[(i + 1) % outline.size()];
        // Comparing both ends with the same > counts a corner level with the point for one edge
        // only and skips level edges, so the division is never by zero. For the default box and
        // (0,0) only the right edge, at x = 16, counts: one crossing, inside.
        if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (b.x - a.x) * (p.y - a.y) / (b.y - a.y)) isInside = !isInside;
    }
    return isInside;
}

void CircleCollider::SetRadius(float radius) {
    if (_radius == radius || !Accepts(*this, {radius, 0})) return;
    _radius = radius;
    ShapeChanged();
}
std::span<const Vector2> CircleCollider::Outline() const {
    // Static, because the returned span points at it after the call.
    static constexpr Vector2 center{0, 0};
    return {&center, 1};
}

void BoxCollider::SetSize(Vector2 size) {
    if (Size() == size || !Accepts(*this, size)) return;
    Vector2 half = size * 0.5f;
    // Size() doubles the third corner, so the order must stay: size (10,4) puts (5,2) there.
    _corners = {-half, {half.x, -half.y}, half, {-half.x, half.y}};
    ShapeChanged();
}

void PolygonCollider::SetPoints(std::vector<Vector2> points) {
    // Every point is checked before anything is stored, so one bad point leaves the old outline
    // whole.
    for (Vector2 point : points)
        if (!Accepts(*this, point)) return;
    if (_points == points) return;
    _points = std::move(points);
    ShapeChanged();
}

}  // namespace engine

using namespace engine;
COMPONENT(Collider, Component, IsTrigger, SetTrigger, Density, SetDensity, Material, SetMaterial, Offset, SetOffset)
COMPONENT(CircleCollider, Collider, Radius, SetRadius)
COMPONENT(BoxCollider, Collider, Size, SetSize)
COMPONENT(PolygonCollider, Collider, Points, SetPoints)
