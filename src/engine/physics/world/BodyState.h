#pragma once
#include "engine/physics/Rigidbody.h"
#include "engine/physics/world/Units.h"

namespace engine {

struct JointState;
struct ShapeState;

// What a Rigidbody is set to, and what it has in the physics world.
struct BodyState {
    explicit BodyState(Rigidbody& owner) : Owner(owner) { Shapes.reserve(1); }  // waking allocates nothing

    Rigidbody& Owner;
    BodyType Type = BodyType::Dynamic;
    float Mass = 1, Drag = 0, AngularDrag = 0, GravityScale = 1;
    std::shared_ptr<PhysicsMaterial> Material;
    bool IsAutoMass = false, IsRotationFrozen = false, IsFrozen = false, IsSimulated = true;
    bool IsContinuous = false, CanSleep = true, IsSmooth = false;
    // While it is frozen, swept or out of the world. Else the library's body has them.
    Vector2 Velocity{0, 0};
    float AngularVelocity = 0;
    std::optional<Vector2> Target;  // of Move

    // ---- in the world ----
    b2Body* Body = nullptr;
    std::vector<ShapeState*> Shapes;  // of its colliders that are on
    std::vector<JointState*> Joints;  // that hold it
    BodyState* Above = nullptr;       // the nearest body among the ancestors
    int Depth = 0;                    // how many there are
    b2Vec2 NodePosition{0, 0};        // the pose that its node has
    float NodeAngle = 0;
    bool HasNodeMoved = false;  // in this step
    float AutoMass = 1;
    bool IsMassOld = false;

    static Rigidbody* On(const SceneObject& object);
    // The one that colliders on the object belong to: its own or the nearest above.
    static BodyState* Nearest(const SceneObject* object);

    void Create(b2World& world);
    void Place(Vector2 position, float degrees);
    void Apply();  // the settings
    void UpdateMass();
    void StartMove();
    void EndMove();
};

b2BodyType LibraryType(BodyType type);
b2Body* CreateBody(b2World& world, const SceneObject& node, b2BodyType type);
void WakeWithTouching(b2Body& body);
// Hinges have limits, so an angle is told from the same one a turn further.
float NearestTurn(float degrees, float radians);

}  // namespace engine
