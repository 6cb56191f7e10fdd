#pragma once
#include <string>

#include "engine/core/SceneObject.h"

// A value of the running game, such as "Vazi/Body:Rigidbody.Velocity.x" or "Vazi:Position".
class Watch {
public:
    explicit Watch(std::string name);  // throws std::runtime_error when it cannot be one
    // The value as text, empty while there is no such object. Throws when the object has no such value.
    std::string Read();
    std::string ReadFrom(const engine::SceneObject& node) const;  // whatever its path is
    const std::string& Path() const { return _path; }
    const std::string& Name() const { return _name; }
    bool WasFound() const { return _wasFound; }  // its object, at any time

private:
    std::string _name, _path;
    std::vector<std::string> _parts;  // what stands behind the colon, between the dots
    engine::Ref<engine::SceneObject> _node;
    bool _wasFound = false;
};
