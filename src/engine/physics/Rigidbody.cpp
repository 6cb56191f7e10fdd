/*
 * Gives a node a body in the physics world and keeps its settings in a BodyState that lasts as
 * long as the component. The library's body exists only between enabling and disabling, so getters
 * and setters choose between it and the stored values. Settings are stored first and then passed
 * on, which does nothing while there is no body; Add reads them when one is made. Poses are
 * written to the node and the body together, so that neither looks moved to the other.
 */
#include "engine/physics/Rigidbody.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/physics/world/Outline.h"
#include "engine/physics/world/PhysicsWorld.h"

namespace engine {

namespace {

PhysicsWorld& WorldOfBodies() { return PhysicsWorld::Get(); }

// Numbers that are not finite would spread through the whole world. One line per body is enough.
bool Accepts(const Rigidbody& body, Vector2 value) {
    if (IsFinite(value)) return true;
    Log::WarningOnce("Rigidbody {}: refused a number that is not finite", body.Id());
    return false;
}
// The zero is finite, so the answer depends on the value alone.
bool Accepts(const Rigidbody& body, float value) { return Accepts(body, Vector2(value, 0)); }

// Follows the rules of the fixtures without building them: a circle takes the larger scale, so
// radius 5 at (2, 1) counts as 10 and gives about 314. A clockwise outline has a negative area,
// hence the abs.
float AreaOf(const Collider& collider) {
    Vector2 scale = glm::abs(collider.Node().Scale());
    float radius = collider.OutlineRadius() * std::max(scale.x, scale.y);
    return radius > 0 ? Pi * radius * radius : std::abs(SignedArea(collider.Outline())) * scale.x * scale.y;
}

}  // namespace

Rigidbody::Rigidbody() : _state(std::make_unique<BodyState>(*this)) {}
Rigidbody::~Rigidbody() = default;

// Colliders join on waking, before the body is on. Until Add runs they belong to it but have no
// fixtures.
void Rigidbody::OnWake() { WorldOfBodies().Adopt(*_state); }
void Rigidbody::OnEnabled() { WorldOfBodies().Add(*_state); }
void Rigidbody::OnDisabled() { WorldOfBodies().Remove(*_state); }
// Leaves the colliders to the next body above, or to themselves if there is none.
void Rigidbody::OnDestroyed() { WorldOfBodies().Forget(*_state); }

BodyType Rigidbody::Type() const { return _state->Type; }
void Rigidbody::SetType(BodyType type) {
    if (_state->Type == type) return;
    _state->Type = type;
    WorldOfBodies().ChangeType(*_state);
}

// ---- pose --------------------------------------------------------------------------------------------

Vector2 Rigidbody::Position() const {
    // Nothing stops a kinematic body, so its target counts as reached already. A dynamic one may
    // be held up on the way and reports where it is.
    return _state->Type == BodyType::Kinematic && _state->Target ? *_state->Target : Node().Position();
}
// Jumps without meeting what lies between, and cancels a pending Move, which would otherwise pull
// the body away again.
void Rigidbody::SetPosition(Vector2 position) {
    if (!Accepts(*this, position)) return;
    _state->Target.reset();
    if (!_state->Body) return Node().SetPosition(position);
    float rotation = Node().Rotation();
    SceneObjectAccess::WriteWorldPose(Node(), position, rotation);
    WorldOfBodies().Place(*_state, position, rotation);
}

float Rigidbody::Rotation() const { return Node().Rotation(); }
void Rigidbody::SetRotation(float degrees) {
    if (!Accepts(*this, degrees)) return;
    if (!_state->Body) return Node().SetRotation(degrees);
    Vector2 position = Node().Position();
    SceneObjectAccess::WriteWorldPose(Node(), position, degrees);
    WorldOfBodies().Place(*_state, position, degrees);
}

// Takes effect in the next Step, which sweeps the body there; of several calls before it the last
// one counts.
void Rigidbody::Move(Vector2 position) {
    if (Accepts(*this, position)) _state->Target = position;
}

// ---- motion ------------------------------------------------------------------------------------------

Vector2 Rigidbody::Velocity() const {
    // A frozen body reports the stored value, not the small velocities the solver may give it.
    return _state->Body && !_state->IsFrozen ? ToUnits(_state->Body->GetLinearVelocity()) : _state->Velocity;
}
// Without a body the value waits for Add. On a frozen body it can be read back but has no effect,
// and SetFrozen clears it on release.
void Rigidbody::SetVelocity(Vector2 velocity) {
    if (!Accepts(*this, velocity)) return;
    if (_state->Body && !_state->IsFrozen)
        _state->Body->SetLinearVelocity(ToMetres(velocity));
    else
        _state->Velocity = velocity;
}

float Rigidbody::AngularVelocity() const {
    return _state->Body && !_state->IsFrozen ? _state->Body->GetAngularVelocity() * RadiansToDegrees
                                             : _state->AngularVelocity;
}
void Rigidbody::SetAngularVelocity(float velocity) {
    if (!Accepts(*this, velocity)) return;
    if (!_state->Body || _state->IsFrozen)
        _state->AngularVelocity = velocity;
    else if (!_state->IsRotationFrozen)
        _state->Body->SetAngularVelocity(velocity * DegreesToRadians);
}

// Works through the velocity, so it causes no spin and also adds up while the body is off. An
// impulse of 10 on a mass of 2 adds 5 units per second.
void Rigidbody::AddImpulse(Vector2 impulse) { SetVelocity(Velocity() + impulse / Mass()); }
void Rigidbody::AddLocalImpulse(Vector2 impulse) { AddImpulse(Node().DirectionToWorld(impulse)); }

// ---- settings ----------------------------------------------------------------------------------------

float Rigidbody::Mass() const {
    if (!_state->IsAutoMass) return _state->Mass;
    // Colliders may have changed since the last step, so waiting shapes and masses are settled
    // before the value is read.
    if (_state->Body) return WorldOfBodies().Sync(), _state->AutoMass;
    // Without a body there are no fixtures to weigh, so the areas are added up here. As in
    // UpdateMass, a sum of zero gives 1.
    float mass = 0;
    for (Collider* collider : Colliders())
        if (collider->IsEnabled() && !collider->IsTrigger()) mass += collider->Density() * AreaOf(*collider);
    return mass > 0 ? mass : 1;
}
void Rigidbody::SetMass(float mass) {
    // Zero is refused too, because AddImpulse divides by the mass.
    if (!Accepts(*this, mass) || mass <= 0) return;
    _state->Mass = mass;
    _state->UpdateMass();
}
bool Rigidbody::IsAutoMass() const { return _state->IsAutoMass; }
void Rigidbody::SetAutoMass(bool automatic) {
    _state->IsAutoMass = automatic;
    _state->UpdateMass();
}

float Rigidbody::Drag() const { return _state->Drag; }
void Rigidbody::SetDrag(float drag) {
    if (!Accepts(*this, drag)) return;
    _state->Drag = drag;
    _state->Apply();
}
float Rigidbody::AngularDrag() const { return _state->AngularDrag; }
void Rigidbody::SetAngularDrag(float drag) {
    if (!Accepts(*this, drag)) return;
    _state->AngularDrag = drag;
    _state->Apply();
}
float Rigidbody::GravityScale() const { return _state->GravityScale; }
void Rigidbody::SetGravityScale(float scale) {
    if (_state->GravityScale == scale || !Accepts(*this, scale)) return;
    _state->GravityScale = scale;
    _state->Apply();
    // A sleeping body would not notice the new gravity and would stay where it hangs.
    if (_state->Body) Wake(*_state->Body);
}

std::shared_ptr<PhysicsMaterial> Rigidbody::Material() const { return _state->Material; }
void Rigidbody::SetMaterial(std::shared_ptr<PhysicsMaterial> material) { _state->Material = std::move(material); }

bool Rigidbody::IsRotationFrozen() const { return _state->IsRotationFrozen; }
void Rigidbody::SetRotationFrozen(bool frozen) {
    if (_state->IsRotationFrozen == frozen) return;
    _state->IsRotationFrozen = frozen;
    // Rotation is held by an inertia of zero, so the mass data must be set again.
    _state->UpdateMass();
}

bool Rigidbody::IsFrozen() const { return _state->IsFrozen; }
// Clears the velocities in the state and in the body, so a released body starts from rest. Apply
// switches gravity off or on, and UpdateMass sets the very large or the normal mass.
void Rigidbody::SetFrozen(bool frozen) {
    if (_state->IsFrozen == frozen) return;
    _state->IsFrozen = frozen;
    _state->Velocity = {0, 0};
    _state->AngularVelocity = 0;
    _state->Apply();
    _state->UpdateMass();
    if (!_state->Body) return;
    _state->Body->SetLinearVelocity({0, 0});
    _state->Body->SetAngularVelocity(0);
    Wake(*_state->Body);
}

bool Rigidbody::IsSimulated() const { return _state->IsSimulated; }
void Rigidbody::SetSimulated(bool simulated) {
    if (_state->IsSimulated == simulated) return;
    _state->IsSimulated = simulated;
    WorldOfBodies().ChangeSimulated(*_state);
}

bool Rigidbody::IsContinuous() const { return _state->IsContinuous; }
void Rigidbody::SetContinuous(bool continuous) {
    _state->IsContinuous = continuous;
    _state->Apply();
}
bool Rigidbody::CanSleep() const { return _state->CanSleep; }
void Rigidbody::SetCanSleep(bool canSleep) {
    _state->CanSleep = canSleep;
    _state->Apply();
}
bool Rigidbody::IsSmooth() const { return _state->IsSmooth; }
void Rigidbody::SetSmooth(bool smooth) {
    _state->IsSmooth = smooth;
    // While the body is off the wish is only stored; Add passes it to the node and Remove takes it
    // back.
    if (_state->Body) Node().SetSmooth(smooth);
}

// Nested bodies own the colliders nearest to them, so those are left out. Inactive ones are
// included, and callers test for themselves whether a collider is on.
std::vector<Collider*> Rigidbody::Colliders() const {
    std::vector<Collider*> all = Node().GetAllInChildren<Collider>(Inactive::Include);
    std::erase_if(all, [&](Collider* collider) { return collider->Body() != this; });
    return all;
}

}  // namespace engine

using namespace engine;
ENUMERATION(BodyType, Dynamic, Kinematic, Static)
COMPONENT(Rigidbody, Component, Type, SetType, Mass, SetMass, IsAutoMass, SetAutoMass, Drag, SetDrag, AngularDrag,
          SetAngularDrag, GravityScale, SetGravityScale, Material, SetMaterial, IsRotationFrozen, SetRotationFrozen,
          IsFrozen, SetFrozen, IsSimulated, SetSimulated, IsContinuous, SetContinuous, CanSleep, SetCanSleep, IsSmooth,
          SetSmooth, (Position, Ignored), (Velocity, Ignored), (SetVelocity, Ignored), (AngularVelocity, Ignored),
          (SetAngularVelocity, Ignored))
