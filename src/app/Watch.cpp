/*
 * Turns text such as OBJECT:COMPONENT.FIELD into a value of a live object. The constructor only
 * cuts the text into an object path and names; Read searches for the object at each call until it
 * has one, then hands it to ReadFrom. There the leading names are resolved through the class
 * information, and the remaining ones are followed as keys in the resulting JSON tree.
 */
#include "app/Watch.h"

#include "engine/core/Scene.h"
#include "engine/data/Json.h"

using namespace engine;

namespace {
// The first object of the path's first name, wherever it stands, and the path below it.
SceneObject* FindObject(std::string_view path) {
    std::string_view first = path.substr(0, path.find('/'));
    // Climbing from each component to its root also meets parents that have no component of their
    // own. Inactive objects count too.
    for (Component* component : Scenes::FindAll<Component>(Inactive::Include))
        for (SceneObject* node = &component->Node(); node; node = node->Parent())
            if (node->Name() == first)
                if (SceneObject* found = path == first ? node : node->Find(path.substr(first.size() + 1))) return found;
    return nullptr;
}

// For people: enumerations and objects by their names.
JsonTree Shown(const ValueType& type, const void* value) {
    if (const EnumInfoTable* names = type.Enumeration()) return names->ToText(type.GetNumber(value));
    Object* object = type.Kind == ValueKind::Reference ? type.GetObject(value) : nullptr;
    if (auto* component = dynamic_cast<Component*>(object)) return component->Node().Name();
    return object ? JsonTree(static_cast<SceneObject*>(object)->Name()) : Json::ToTree(type, value);
}

// Fields go before properties. A property has no address to read from, so its getter fills a
// temporary value made for its type.
JsonTree ReadMember(const ClassInfo& type, void* owner, const std::string& name) {
    if (auto field = type.FindField(name, owner)) return Shown(*field.Item->Type, field.Item->Address(field.Owner));
    if (auto property = type.FindProperty(name, owner)) {
        std::shared_ptr<void> value = property.Item->Type->Make();
        property.Item->Get(property.Owner, value.get());
        return Shown(*property.Item->Type, value.get());
    }
    throw std::runtime_error(fmt::format("{} has no {}", type.Name, name));
}

// The member that the first names mean; those that are left name a part of its value.
JsonTree ReadNamed(const SceneObject& node, std::span<const std::string>& names) {
    // The caller's span shrinks with each name used: of Rigidbody.Velocity.x only x is left for
    // ReadFrom.
    std::string first = names[0];
    names = names.subspan(1);
    if (first == "Position") return Json::ToTree(node.Position());
    if (first == "Rotation") return node.Rotation();
    for (Component* component : node.Components()) {
        if (component->Class().Name != first) continue;
        if (names.empty()) throw std::runtime_error("which value of " + first + "?");
        std::string member = names[0];
        names = names.subspan(1);
        // The cast to void* gives the start of the whole object, which a Component pointer need
        // not be.
        return ReadMember(component->Class(), dynamic_cast<void*>(component), member);
    }
    return ReadMember(SceneObject::Class(), const_cast<SceneObject*>(&node), first);
}
}  // namespace

Watch::Watch(std::string name) : _name(std::move(name)) {
    size_t colon = _name.find(':');
    if (colon == _name.npos) throw std::runtime_error("\"" + _name + "\" is no OBJECT:COMPONENT.FIELD");
    _path = _name.substr(0, colon);
    // Running up to and including the size yields at least one part, if an empty one, so ReadNamed
    // may take names[0].
    for (size_t start = colon + 1; start <= _name.size();) {
        size_t end = std::min(_name.find('.', start), _name.size());
        _parts.push_back(_name.substr(start, end - start));
        start = end + 1;
    }
}

std::string Watch::Read() {
    if (!_node) _node = FindObject(_path);
    if (!_node) return {};
    _wasFound = true;
    return ReadFrom(*_node);
}

std::string Watch::ReadFrom(const SceneObject& node) const {
    std::span<const std::string> names = _parts;
    JsonTree value = ReadNamed(node, names);
    for (const std::string& name : names) {
        const JsonTree* part = value.is_object() ? Json::Member(value, name) : nullptr;
        if (!part) throw std::runtime_error("no part " + name);
        // Copied first, because part points into the very tree that is being replaced.
        value = JsonTree(*part);
    }
    return value.is_string() ? value.get<std::string>() : Json::Write(value);
}
