#pragma once
#include <string>
#include <vector>

#include "engine/Engine.h"
#include "foundation/Engine.h"

// Who is told of contacts that belong to his logic but happen on another object.
class ICollisionTarget {
public:
    virtual ~ICollisionTarget() = default;
    virtual void CustomOnTriggerEntered(Collider& other, const std::string& parameter) {}
    virtual void CustomOnTriggerStaying(Collider& other, const std::string& parameter) {}
    virtual void CustomOnTriggerExited(Collider& other, const std::string& parameter) {}
    virtual void CustomOnContactBegan(const Contact& contact, const std::string& parameter) {}
};

// Relays the contacts of its object's colliders to others, each with the same text.
class OnCollision : public Component {
public:
    Ref<ICollisionTarget> Target;  // the first one
    std::string StringParameter;

    void Initialize();  // back to the first one
    void AddTarget(ICollisionTarget* target);
    void ClearTargets() { _targets.clear(); }

    void OnWake() override { Initialize(); }
    void OnTriggerEntered(Collider& other) override;
    void OnTriggerStaying(Collider& other) override;
    void OnTriggerExited(Collider& other) override;
    void OnContactBegan(const Contact& contact) override;

private:
    template <class Event>
    void Relay(void (ICollisionTarget::*handler)(Event&, const std::string&), Event& event);

    std::vector<Ref<ICollisionTarget>> _targets;
};
