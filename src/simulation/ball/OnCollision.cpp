/*
 * Hands the trigger and contact events of its own object to a list of targets, all through Relay.
 * Waking fills the list with Target alone, and AddTarget extends it; a Target changed later counts
 * only after Initialize.
 */
#include "simulation/ball/OnCollision.h"

#include <algorithm>

#include "simulation/ball/AttachedObject.h"
#include "simulation/ball/AttachedRigidbody.h"

COMPONENT(OnCollision, Component, (Target, OptionalReference), StringParameter)
COMPONENT(AttachedObject, Component, Object)
COMPONENT(AttachedRigidbody, Component, Rigidbody)

void OnCollision::Initialize() {
    ClearTargets();
    AddTarget(Target);
}

void OnCollision::AddTarget(ICollisionTarget* target) {
    // Null is ignored, and a target already listed is not added again, so it hears each event
    // once.
    if (target && std::ranges::find(_targets, Ref(target)) == _targets.end()) _targets.push_back(target);
}

// A handler may add or clear targets, and destroy them.
template <class Event>
void OnCollision::Relay(void (ICollisionTarget::*handler)(Event&, const std::string&), Event& event) {
    // Targets that are gone are dropped before the loop, not in it, where the places would shift.
    // The loop goes by index because an added target may move the vector's storage; it still hears
    // this event.
    std::erase_if(_targets, [](const Ref<ICollisionTarget>& target) { return !target; });
    for (size_t i = 0; i < _targets.size(); ++i)
        if (ICollisionTarget* target = _targets[i]) (target->*handler)(event, StringParameter);
}

void OnCollision::OnTriggerEntered(Collider& other) { Relay(&ICollisionTarget::CustomOnTriggerEntered, other); }
void OnCollision::OnTriggerStaying(Collider& other) { Relay(&ICollisionTarget::CustomOnTriggerStaying, other); }
void OnCollision::OnTriggerExited(Collider& other) { Relay(&ICollisionTarget::CustomOnTriggerExited, other); }
void OnCollision::OnContactBegan(const Contact& contact) { Relay(&ICollisionTarget::CustomOnContactBegan, contact); }
