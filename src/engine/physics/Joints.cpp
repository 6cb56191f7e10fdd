/*
 * Holds the settings of joints and tells the physics world when a built joint no longer fits them.
 * Changes pass through Set, which drops the built joint before it writes the value. A connected
 * anchor is either given or automatic; HasBegun says whether the automatic one has been fixed, and
 * setters that make it outdated clear that flag.
 */
#include "engine/physics/Joints.h"

#include "engine/core/Log.h"
#include "engine/physics/world/PhysicsWorld.h"

namespace engine {

Joint::Joint(bool autoAnchor) : _state(std::make_unique<JointState>(*this, autoAnchor)) {}
Joint::~Joint() = default;

void Joint::OnEnabled() { PhysicsWorld::Get().Add(*_state); }
void Joint::OnDisabled() { PhysicsWorld::Get().Remove(*_state); }

template <class T>
void Joint::Set(T& member, T value) {
    if (member == value) return;
    // The dot product checks a float and a vector with one expression; other types, such as bool
    // and Ref, skip the check.
    if constexpr (std::is_same_v<T, float> || std::is_same_v<T, Vector2>)
        if (!std::isfinite(glm::dot(value, value)))
            return Log::WarningOnce("{} {}: refused a number that is not finite", Class().Name, Id());
    // Unbuilding comes before the write, so the world still sees the old value while it lets go of
    // the joint.
    PhysicsWorld::Get().Unbuild(*_state);
    member = value;
}

Rigidbody* Joint::Body() const { return BodyState::On(Node()); }

Rigidbody* Joint::ConnectedBody() const { return _state->Connected; }
void Joint::SetConnectedBody(Rigidbody* body) {
    // Set needs both arguments to have the same type, so the pointer is wrapped first.
    Ref<Rigidbody> connected = body;
    if (_state->Connected == connected) return;
    Set(_state->Connected, connected);
    _state->HasBegun = false;
}

Vector2 Joint::Anchor() const { return _state->Anchor; }
void Joint::SetAnchor(Vector2 anchor) {
    if (_state->Anchor == anchor) return;
    Set(_state->Anchor, anchor);
    // An automatic connected anchor follows the own one and must be found again; a given one stays
    // as it is.
    if (_state->IsAutoAnchor) _state->HasBegun = false;
}

Vector2 Joint::ConnectedAnchor() const {
    // Until the joint has begun, an automatic anchor is worked out from where the own anchor lies
    // now, in the connected body's frame or, without such a body, in the world.
    if (!_state->IsAutoAnchor || _state->HasBegun) return _state->ConnectedAnchor;
    return _state->Connected ? _state->Connected->Node().ToLocal(WorldAnchor()) : WorldAnchor();
}
void Joint::SetConnectedAnchor(Vector2 anchor) {
    Set(_state->ConnectedAnchor, anchor);
    // Cleared even if the anchor is equal to the stored one, since writing it makes it a given
    // anchor.
    _state->IsAutoAnchor = false;
}
bool Joint::IsAutoAnchor() const { return _state->IsAutoAnchor; }
void Joint::SetAutoAnchor(bool automatic) {
    if (_state->IsAutoAnchor == automatic) return;
    Set(_state->IsAutoAnchor, automatic);
    _state->HasBegun = false;
}

Vector2 Joint::WorldAnchor() const { return Node().ToWorld(_state->Anchor); }
Vector2 Joint::WorldConnectedAnchor() const {
    Vector2 anchor = ConnectedAnchor();
    return _state->Connected ? _state->Connected->Node().ToWorld(anchor) : anchor;
}

void DistanceLimit::SetDistance(float distance) { Set(_distance, distance); }
void SpringJoint::SetDistance(float distance) { Set(_distance, distance); }
void SpringJoint::SetFrequency(float frequency) { Set(_frequency, frequency); }
void SpringJoint::SetDamping(float damping) { Set(_damping, damping); }
void HingeJoint::SetHasLimits(bool hasLimits) { Set(_hasLimits, hasLimits); }
void HingeJoint::SetLowerLimit(float degrees) {
    if (_lower == degrees) return;
    Set(_lower, degrees);
    SetHasLimits(true);
}
void HingeJoint::SetUpperLimit(float degrees) {
    if (_upper == degrees) return;
    Set(_upper, degrees);
    SetHasLimits(true);
}

}  // namespace engine

using namespace engine;
COMPONENT(Joint, Component, (ConnectedBody, OptionalReference), SetConnectedBody, Anchor, SetAnchor, ConnectedAnchor,
          SetConnectedAnchor, IsAutoAnchor, SetAutoAnchor)
COMPONENT(DistanceLimit, Joint, Distance, SetDistance)
COMPONENT(SpringJoint, Joint, Distance, SetDistance, Frequency, SetFrequency, Damping, SetDamping)
COMPONENT(HingeJoint, Joint, LowerLimit, SetLowerLimit, UpperLimit, SetUpperLimit, HasLimits, SetHasLimits)
COMPONENT(FixedJoint, Joint)
