#pragma once
#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/physics/PhysicsMaterial.h"

namespace engine {

class Rigidbody;

// A shape that belongs to the nearest body on its own object or an ancestor; without one it stands
// still, but its node may move it. A trigger is told of what touches it and stops nothing.
class Collider : public Component {
public:
    ~Collider() override;

    bool IsTrigger() const;
    void SetTrigger(bool);
    float Density() const;
    void SetDensity(float);
    std::shared_ptr<PhysicsMaterial> Material() const;  // none: the body's
    void SetMaterial(std::shared_ptr<PhysicsMaterial>);
    Vector2 Offset() const;  // in the object's frame
    void SetOffset(Vector2);

    Rigidbody* Body() const;  // none for standing ones
    Vector2 Center() const;   // in the world
    Rect Bounds() const;      // in the world
    bool Contains(Vector2 worldPoint) const;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    void OnLoaded() override;

protected:
    Collider();

private:
    REFLECTS(Collider);
    friend class PhysicsWorld;
    friend class CircleCollider;
    friend class BoxCollider;
    friend class PolygonCollider;
    struct ShapeData;
    std::unique_ptr<ShapeData> _data;
};

class CircleCollider : public Collider {
public:
    float Radius() const;
    void SetRadius(float);
};

class BoxCollider : public Collider {
public:
    Vector2 Size() const;
    void SetSize(Vector2);
};

// Any simple outline, either way round, with any number of points, in the object's frame.
class PolygonCollider : public Collider {
public:
    const std::vector<Vector2>& Points() const;
    void SetPoints(std::vector<Vector2>);
};

}  // namespace engine
