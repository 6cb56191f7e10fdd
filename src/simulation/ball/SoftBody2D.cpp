/*
 * Simulates a soft disc as a core body with a ring of small bodies and bends a mesh to match.
 * OnWake collects the ring, notes its places at rest and works out which ring bodies each vertex
 * follows. Each physics step then corrects the area and turns the ring's displacements into vertex
 * positions. EvaluatePoint reads the same displacements, so it answers for the last step.
 */
#include "simulation/ball/SoftBody2D.h"

#include "foundation/EngineExtensions.h"
#include "simulation/ball/AttachedObject.h"
#include "simulation/ball/DiscMesh.h"

RECORD(SoftBody2D::ContourSettings, void, Count, Distance, Radius, Density, Damping, Frequency, Stretch, Extend)
RECORD(SoftBody2D::VolumeConservationSettings, void, Active, Force, Damping, Power)
COMPONENT(SoftBody2D, Component, Contour, VolumeConservation, (CollidersRoot, OptionalReference), Body, Mesh,
          (OnCollisionTarget, OptionalReference), Layer)

// ---- making the ring ----

void SoftBody2D::OnWake() {
    if (!CollidersRoot) Generate();
    _baseDrag = Body->Drag();

    // The edge of the disc is the outer edge of the ring's circles at rest, 1 with the default
    // settings.
    if (!Mesh->Mesh) Mesh->Mesh = MakeDiscMesh(Contour.Distance + Contour.Radius);
    engine::Mesh& mesh = Mesh->OwnMesh();
    mesh.IsDynamic = true;
    // Undoes the mirroring of MakeDiscMesh: 0.5 - x/2 becomes 0.5 + x/2.
    for (Vector2& coordinate : mesh.Coordinates) coordinate.x = 1 - coordinate.x;

    // The order found here is the order of the ring. Area joins each body to the next, so they
    // must follow one another around the core. AddVertex and Area need this list filled first.
    for (Rigidbody* body : CollidersRoot->GetAllInChildren<Rigidbody>(Inactive::Include))
        _ring.push_back({Body->Node().ToLocal(body->Node().Position()), body, body->Get<CircleCollider>()});
    for (const Vector3& vertex : mesh.Vertices) AddVertex(vertex * Mesh->Node().LocalScale());
    _displacements.assign(_ring.size(), {0, 0});
    _initialArea = Area();
    // The circles overlap at rest: by default neighbours are about 0.2 apart with a radius of 0.5
    // each. If they collided, they would push the ring apart.
    for (const ColliderData& a : _ring)
        for (const ColliderData& b : _ring)
            if (a.Collider != b.Collider) Physics::Ignore(*a.Collider, *b.Collider);
}

// Makes the scene objects only; the lists that the steps work with are filled by OnWake after
// this.
void SoftBody2D::Generate() {
    Destroy(CollidersRoot.Get());
    CollidersRoot = SceneObject::Create("Colliders", &Node());
    CollidersRoot->SetLayer(Layer.Value);
    for (int i = 0; i < Contour.Count; ++i) AddRingBody(i);
}

void SoftBody2D::AddRingBody(int index) {
    // With 16 bodies each stands 22.5 degrees on from the last, beginning at the core's right.
    Vector2 place = Rotated({1, 0}, -360.f / float(Contour.Count) * float(index)) * Contour.Distance;
    SceneObject* object = SceneObject::Create("Collider_" + std::to_string(index), CollidersRoot);
    object->SetLayer(Layer.Value);
    object->SetLocalPosition(place);

    object->Add<Rigidbody>([&](Rigidbody& body) {
        body.SetContinuous(Body->IsContinuous());
        body.SetCanSleep(Body->CanSleep());
        body.SetGravityScale(Body->GravityScale());
        body.SetMaterial(Body->Material());
        body.SetDrag(Body->Drag());
        body.SetAngularDrag(Body->AngularDrag());
        body.SetSmooth(Body->IsSmooth());
        body.SetAutoMass(true);
        body.SetRotationFrozen(true);
    });
    object->Add<CircleCollider>([&](CircleCollider& circle) {
        circle.SetRadius(Contour.Radius);
        circle.SetDensity(Contour.Density);
    });
    auto limit = [&](Vector2 connectedAnchor, float distance) {
        object->Add<DistanceLimit>([&](DistanceLimit& joint) {
            joint.SetConnectedBody(Body);
            joint.SetConnectedAnchor(connectedAnchor);
            joint.SetDistance(distance);
        });
    };
    // Two limits work together: one around the place at rest, one around the core's centre. By
    // default the second equals the distance at rest, so a body can be pressed inwards but not
    // pulled out beyond it.
    limit(place, Contour.Stretch);
    limit({0, 0}, Contour.Distance + Contour.Extend);
    object->Add<SpringJoint>([&](SpringJoint& spring) {
        spring.SetConnectedBody(Body);
        spring.SetConnectedAnchor(place);
        // A spring of length 0 anchored at the place at rest pulls the body back to that very
        // place, which turns with the core.
        spring.SetDistance(0);
        spring.SetDamping(Contour.Damping);
        spring.SetFrequency(Contour.Frequency);
    });
    object->Add<AttachedObject>([&](AttachedObject& attached) { attached.Object = this; });
    object->Add<OnCollision>([&](OnCollision& relay) { relay.Target = OnCollisionTarget; });
}

// A vertex follows the ring bodies in its direction, the more the farther out it lies. The middle stays.
void SoftBody2D::AddVertex(Vector3 atRest) {
    // Twice the angle between neighbours, 45 degrees for 16 bodies. A body in the vertex's
    // direction weighs 1, one 22.5 degrees off weighs 0.5, and from 45 degrees on none counts.
    float reach = 360.f / float(Contour.Count) * 2;
    // The middle has no direction. It gets no influences, so the division by sum below is never
    // reached for it.
    bool isMiddle = glm::dot(atRest, atRest) < 1e-10f;
    size_t first = _influences.size();
    float sum = 0;
    for (uint32_t i = 0; i < _ring.size() && !isMiddle; ++i) {
        float weight = 1 - std::abs(SignedAngle(_ring[i].Body->Node().LocalPosition(), Vector2(atRest))) / reach;
        if (weight <= 0) continue;
        _influences.push_back({i, weight});
        sum += weight;
    }
    // Scales the weights to add up to the vertex's share of the way out: 1 at the edge, 0.5
    // halfway.
    float magnified = glm::length(atRest) / (Contour.Distance + Contour.Radius);
    for (size_t i = first; i < _influences.size(); ++i) _influences[i].Weight *= magnified / sum;
    _vertices.push_back({atRest, uint32_t(_influences.size())});
}

// ---- each step ----

void SoftBody2D::OnPhysicsStep() {
    if (VolumeConservation.Active) ConserveVolume();
    BendMesh();
}

// Adds up the triangles between the core and each pair of neighbours. The sign depends on which
// way round the ring runs, hence the absolute value. The tiny area in place of 0 keeps
// ConserveVolume from dividing by zero.
float SoftBody2D::Area() const {
    Vector2 center = Body->Position();
    float sum = 0;
    for (size_t i = 0; i < _ring.size(); ++i) {
        Vector2 a = _ring[i].Body->Position() - center, b = _ring[(i + 1) % _ring.size()].Body->Position() - center;
        sum += a.x * b.y - a.y * b.x;
    }
    return sum == 0 ? 1e-5f : std::abs(sum * 0.5f);
}

void SoftBody2D::ConserveVolume() {
    Vector2 center = Body->Position();
    float ratio = Area() / _initialArea;
    // A pressed ring is pushed outwards by an impulse that builds up. At half the area the target
    // is 1, and with a Damping of 0.5 the ratio goes 0.5, 0.75 and on towards it.
    if (ratio <= 1) {
        float target = 1 / ratio - 1;
        _conservationRatio += (target - _conservationRatio) * std::clamp(VolumeConservation.Damping, 0.f, 1.f);
        for (const ColliderData& body : _ring)
            body.Body->AddImpulse(Normalized(body.Body->Position() - center) *
                                  (VolumeConservation.Force * _conservationRatio));
    } else {
        // A ring too large is drawn in directly. Area grows with the square of the distance, so at
        // a ratio of 1.44 each distance is divided by 1.2.
        for (const ColliderData& body : _ring)
            body.Body->SetPosition(center + (body.Body->Position() - center) / std::sqrt(ratio));
    }
}

void SoftBody2D::BendMesh() {
    Vector2 center = Body->Position();
    // Turning back by the core's rotation leaves only the deformation; a ball that merely rolls
    // has no displacements.
    float turn = -Body->Rotation() * DegreesToRadians;
    for (size_t i = 0; i < _ring.size(); ++i)
        _displacements[i] = Rotate(_ring[i].Body->Position() - center, turn) - _ring[i].InitialPosition;

    engine::Mesh& mesh = Mesh->OwnMesh();
    Vector3 unscaled = 1.f / Mesh->Node().LocalScale();
    // Runs on across all vertices and is not reset, since the influences lie in the order of the
    // vertices.
    size_t i = 0;
    for (size_t k = 0; k < _vertices.size(); ++k) {
        Vector2 shift{0, 0};
        for (; i < _vertices[k].InfluencesEnd; ++i)
            shift += _displacements[_influences[i].Body] * _influences[i].Weight;
        mesh.Vertices[k] = (_vertices[k].AtRest + Vector3(shift, 0)) * unscaled;
    }
    mesh.Changed();
}

Vector2 SoftBody2D::EvaluatePoint(Vector2 localPoint) const {
    Vector2 center = Position();
    float turn = Rotation() * DegreesToRadians;
    Vector2 point = Rotate(localPoint, turn), opposite = center - point;
    float influence = 2 * 360.f / float(Contour.Count);  // degrees, though the angles below are radians: she
                                                         // follows the whole ring, not the dent below her
    Vector2 shift{0, 0};
    float sum = 0;
    for (size_t i = 0; i < _ring.size(); ++i) {
        Vector2 way = _ring[i].Body->Node().Position() - opposite;
        // With 16 bodies influence is 45 and the angle at most about 3.14, so the weights lie
        // between 0.93 and 1.
        float weight = std::clamp(1 - std::atan2(way.y, way.x) / influence, 0.f, 1.f);
        shift += _displacements[i] * weight;
        sum += weight;
    }
    if (sum == 0) return center;
    // As in AddVertex, the shift grows from nothing at the centre to its full size at the edge. It
    // is in the core's frame and must be turned before it is added.
    float magnified = glm::length(point) / (Contour.Distance + Contour.Radius);
    return center + point + Rotate(shift * (magnified / sum), turn);
}

// ---- the body as a whole ----

void SoftBody2D::SetPosition(Vector2 position) {
    // Everything moves by the same way, so the ring keeps its present shape.
    Vector2 way = position - Position();
    Body->Node().MoveInWorld(way);
    for (const ColliderData& body : _ring) body.Body->Node().MoveInWorld(way);
}

void SoftBody2D::GlideTo(Vector2 position) {
    Vector2 way = position - Position();
    Body->SetPosition(position);
    for (const ColliderData& body : _ring) body.Body->SetPosition(body.Body->Position() + way);
}

void SoftBody2D::SetVelocity(Vector2 velocity) {
    // Only the difference is added: if the core goes from 2 to 5, each ring body gains 3 and its
    // wobble remains.
    Vector2 change = velocity - Velocity();
    Body->SetVelocity(velocity);
    for (const ColliderData& body : _ring) body.Body->SetVelocity(body.Body->Velocity() + change);
}

void SoftBody2D::SetVelocityToAllBodies(Vector2 velocity) {
    Body->SetVelocity(velocity);
    for (const ColliderData& body : _ring) body.Body->SetVelocity(velocity);
}

void SoftBody2D::SetAngularVelocity(float degreesPerSecond) {
    Body->SetAngularVelocity(degreesPerSecond);
    // The ring's turn is given as motion across the line to the core, and replaces whatever motion
    // the bodies had.
    for (const ColliderData& body : _ring) {
        Vector2 way = body.Body->Position() - Body->Position();
        body.Body->SetVelocity(Velocity() + Normalized({-way.y, way.x}) * degreesPerSecond);
    }
}

void SoftBody2D::SetAngularVelocityToAllBodies(float degreesPerSecond) {
    Body->SetAngularVelocity(degreesPerSecond);
    for (const ColliderData& body : _ring) body.Body->SetAngularVelocity(degreesPerSecond);
}

void SoftBody2D::SetPhysicMaterialToAllBodies(const std::shared_ptr<PhysicsMaterial>& material) {
    Body->SetMaterial(material);
    for (const ColliderData& body : _ring) body.Body->SetMaterial(material);
}

// BaseDrag stays as it was, so it can be passed here to return to it.
void SoftBody2D::SetDragToAllBodies(float drag) {
    Body->SetDrag(drag);
    for (const ColliderData& body : _ring) body.Body->SetDrag(drag);
}

void SoftBody2D::SetGravityScale(float scale) {
    for (const ColliderData& body : _ring) body.Body->SetGravityScale(scale);
}
