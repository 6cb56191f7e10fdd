#pragma once
#include <vector>

#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "simulation/ball/OnCollision.h"

// What makes the ball squashy: a core and a ring of small bodies around it, tied to it by springs. Once
// per step the ring is kept near its area, and the core's mesh is bent to follow it.
class SoftBody2D : public Component {
public:
    struct ContourSettings {
        int Count = 16;         // bodies in the ring
        float Distance = 0.5f;  // at rest, from the core's centre
        float Radius = 0.5f;
        float Density = 0.05f;
        float Damping = 0.5f;  // of the springs
        float Frequency = 5;
        float Stretch = 0.5f;  // farthest from the place at rest
        float Extend = 0;      // farthest from the core, beyond Distance
    };
    struct VolumeConservationSettings {
        bool Active = true;
        float Force = 100;  // impulse of the outward push
        float Damping = 0.5f;
        float Power = 0.5f;  // kept with the others; no step reads it
    };
    ContourSettings Contour;
    VolumeConservationSettings VolumeConservation;
    Ref<SceneObject> CollidersRoot;  // holds the ring; made when there is none
    Ref<Rigidbody> Body;
    Ref<MeshRenderer> Mesh;
    Ref<ICollisionTarget> OnCollisionTarget;  // told of the ring's contacts
    LayerNumber Layer;

    Vector2 Position() const { return Body->Node().Position(); }
    void SetPosition(Vector2 position);  // the ring goes with the core
    void GlideTo(Vector2 position);      // the same, but drawn on its way there
    Vector2 Velocity() const { return Body->Velocity(); }
    void SetVelocity(Vector2 velocity);  // the ring keeps its own motion
    void SetVelocityToAllBodies(Vector2 velocity);
    float AngularVelocity() const { return Body->AngularVelocity(); }
    void SetAngularVelocity(float degreesPerSecond);
    void SetAngularVelocityToAllBodies(float degreesPerSecond);
    void SetPhysicMaterialToAllBodies(const std::shared_ptr<PhysicsMaterial>& material);
    void SetDragToAllBodies(float drag);
    float GravityScale() const { return Body->GravityScale(); }
    void SetGravityScale(float scale);  // of the ring alone
    float Rotation() const { return Body->Node().Rotation(); }
    void SetRotation(float degrees) { Body->Node().SetRotation(degrees); }
    float BaseDrag() const { return _baseDrag; }
    void SetBaseDrag(float drag) { _baseDrag = drag; }
    void FreezePosition() { Body->SetFrozen(true); }
    void UnfreezePosition() { Body->SetFrozen(false); }
    int CollidersCount() const { return int(_ring.size()); }
    float Area() const;  // enclosed by the ring; never 0

    // Where a point of the core's unturned frame lies on the deformed body.
    Vector2 EvaluatePoint(Vector2 localPoint) const;

    void Generate();
    void OnWake() override;
    void OnPhysicsStep() override;

private:
    struct ColliderData {         // of a body in the ring
        Vector2 InitialPosition;  // in the core's frame
        Ref<Rigidbody> Body;
        Ref<CircleCollider> Collider;
    };
    struct Influence {
        uint32_t Body;  // in the ring
        float Weight;
    };
    struct Vertex {
        Vector3 AtRest;          // scaled
        uint32_t InfluencesEnd;  // its own follow those of the vertex before
    };

    void AddRingBody(int index);
    void AddVertex(Vector3 atRest);
    void ConserveVolume();
    void BendMesh();

    float _baseDrag = 0;
    std::vector<ColliderData> _ring;
    std::vector<Vector2> _displacements;  // of each ring body from its place at rest
    std::vector<Vertex> _vertices;        // of the mesh
    std::vector<Influence> _influences;
    float _initialArea = 1;
    float _conservationRatio = 0;
};
