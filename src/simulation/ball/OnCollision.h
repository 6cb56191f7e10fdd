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
