#pragma once
#include <memory>
#include <span>
#include <vector>

#include "engine/core/Component.h"
#include "engine/physics/PhysicsMaterial.h"

namespace engine {

class Rigidbody;
struct ShapeState;

// A shape that belongs to the nearest body on its own object or an ancestor; without one it stands
// still, but its node may move it. A trigger is told of what touches it and stops nothing.
class Collider : public Component {
public:
    ~Collider() override;

    bool IsTrigger() const;
    void SetTrigger(bool trigger);
    float Density() const;
    void SetDensity(float density);
    std::shared_ptr<PhysicsMaterial> Material() const;  // none: the body's
    void SetMaterial(std::shared_ptr<PhysicsMaterial> material);
    Vector2 Offset() const;  // in the object's frame
    void SetOffset(Vector2 offset);

    // These answer for inactive colliders too.
    Rigidbody* Body() const;  // none for standing ones
    Vector2 Center() const;   // in the world
    Rect Bounds() const;      // in the world
    bool Contains(Vector2 worldPoint) const;

    // The shape in the object's frame, without the offset: an outline, or one point with a radius.
    virtual std::span<const Vector2> Outline() const = 0;
    virtual float OutlineRadius() const { return 0; }

    void OnEnabled() override;
    void OnDisabled() override;

    ShapeState& State() const { return *_state; }  // for the physics world

protected:
    Collider();
    void ShapeChanged();

private:
    std::unique_ptr<ShapeState> _state;
};

class CircleCollider final : public Collider {
public:
    float Radius() const { return _radius; }
    void SetRadius(float radius);
    std::span<const Vector2> Outline() const override;
    float OutlineRadius() const override { return _radius; }

private:
    float _radius = 16;
};

class BoxCollider final : public Collider {
public:
    Vector2 Size() const { return _corners[2] * 2.f; }
    void SetSize(Vector2 size);
    std::span<const Vector2> Outline() const override { return _corners; }

private:
    std::array<Vector2, 4> _corners{Vector2(-16, -16), {16, -16}, {16, 16}, {-16, 16}};
};

// Any simple outline, either way round, with any number of points, in the object's frame.
class PolygonCollider final : public Collider {
public:
    const std::vector<Vector2>& Points() const { return _points; }
    void SetPoints(std::vector<Vector2> points);
    std::span<const Vector2> Outline() const override { return _points; }

private:
    std::vector<Vector2> _points;
};

}  // namespace engine
