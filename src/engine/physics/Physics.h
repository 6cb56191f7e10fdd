#pragma once
#include <vector>

#include "engine/physics/Contact.h"
#include "engine/physics/Joints.h"
#include "engine/physics/Layers.h"

namespace engine {

// Questions to the physics world; they see every change of a node made before them.
class Physics {
public:
    static Vector2 Gravity();
    static void SetGravity(Vector2 unitsPerSecondSquared);

    // Colliders and triggers alike, also those wholly inside one another.
    static bool OverlapCircle(Vector2 center, float radius, LayerMask mask = {});
    static Collider* ColliderAt(Vector2 point, LayerMask mask = {});  // the youngest of several
    // Where two shapes touch, else the middle between their nearest points.
    static Vector2 MeetingPoint(const Collider& a, const Collider& b);
    static void Ignore(Collider& a, Collider& b);  // these two never meet

    // Inside an exit or end hook: the pair ended because a collider was removed or switched off.
    static bool EndedByRemoval();

    // Shapes, joints and contacts as lines in the world, for a picture that shows them over the scene.
    struct Line {
        Vector2 From, To;
        Color Tint;
    };
    static std::vector<Line> DebugLines();
};

}  // namespace engine
