#pragma once
#include <span>

#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"

namespace engine {

struct ContactPoint {
    Vector2 Position;
    Vector2 Normal;  // from the other side towards the receiver
};

// What a contact hook is told. There may be no points.
struct Contact {
    Collider* Own;
    Collider* Other;
    SceneObject* OtherObject;  // that of the other's body, else of its collider
    std::span<const ContactPoint> Points;
};

}  // namespace engine
