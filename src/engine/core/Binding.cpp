/*
 * Turns a call written as a name and a loosely typed value into a real one on a component or scene
 * object. Run walks the list and hands each target to CallByName, which looks for the name among
 * the class's operations and then, for names that begin with Set, among its fields. Converted
 * builds the argument in the type that is wanted before the call is made. A failure ends one call,
 * not the list.
 */
#include "engine/core/Binding.h"

#include "engine/core/Component.h"
#include "engine/core/FrameTimes.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"

namespace engine {

namespace {

// The argument as a value of the type that is asked for: a number also as text or enumeration, an
// asset by its path, a scene object as its component.
std::shared_ptr<void> Converted(const Binding::Argument& argument, const ValueType& type) {
    std::shared_ptr<void> value = type.Make();
    if (const auto* object = std::get_if<Ref<Object>>(&argument)) {
        if (type.Kind != ValueKind::Reference) throw std::runtime_error("an object was given for a plain value");
        if (!SetReference(type, value.get(), *object)) throw std::runtime_error("an object of another type was given");
        return value;
    }
    // Plain values take the same road as values in content files: they become JSON, which is then
    // read as the wanted type. At most one of these lines applies, and an empty argument leaves
    // the tree null.
    JsonTree tree;
    if (auto flag = std::get_if<bool>(&argument)) tree = *flag;
    if (auto number = std::get_if<int>(&argument)) tree = *number;
    if (auto number = std::get_if<float>(&argument)) tree = *number;
    if (auto vector = std::get_if<Vector2>(&argument)) tree = {vector->x, vector->y};
    if (auto vector = std::get_if<Vector3>(&argument)) tree = {vector->x, vector->y, vector->z};
    if (auto text = std::get_if<std::string>(&argument)) tree = *text;
    if (tree.is_null()) throw std::runtime_error("an argument is missing");
    Json::FromTree(tree, type, value.get());
    return value;
}

bool CallMember(const ClassInfo& type, void* owner, std::string_view name, const Binding::Argument& argument) {
    if (auto operation = type.FindOperation(name, owner)) {
        const ValueType& wanted = *operation.Item->Argument;
        // An operation without a parameter ignores the argument, so an event's value may be passed
        // to it.
        if (wanted.Kind == ValueKind::None)
            operation.Item->Call(operation.Owner, nullptr);
        else
            operation.Item->Call(operation.Owner, Converted(argument, wanted).get());
        return true;
    }
    // "SetVolume" leads here to the field "Volume" when no operation has that name.
    if (!name.starts_with("Set")) return false;
    auto field = type.FindField(name.substr(3), owner);
    if (!field || !field.Item->Copy) return false;
    field.Item->Copy(field.Item->Address(field.Owner), Converted(argument, *field.Item->Type).get());
    return true;
}

}  // namespace

bool CallByName(Object& target, std::string_view operation, const Binding::Argument& argument) {
    if (auto* component = dynamic_cast<Component*>(&target)) {
        FrameTimes::Share share(component->Class());
        return CallMember(component->Class(), component->Class().FromObject(component), operation, argument);
    }
    auto& node = dynamic_cast<SceneObject&>(target);
    bool found = CallMember(SceneObject::Class(), &node, operation, argument);
    // A copy, since a called component may change the node's list; the references turn false for
    // those destroyed meanwhile.
    std::vector<Ref<Component>> components(node.Components().begin(), node.Components().end());
    for (const Ref<Component>& component : components)
        if (component) found |= CallByName(*component, operation, argument);
    return found;
}

void Binding::Run(const Argument& event) const {
    const std::vector<Call> calls = Calls;  // a call may destroy whoever owns the binding
    for (const Call& call : calls) {
        Object* target = call.Target;
        if (!target) continue;
        try {
            // A false answer and an exception are both logged here, and the next call goes ahead.
            if (!CallByName(*target, call.Operation, call.PassEvent ? event : call.With))
                Log::Error("a binding calls {}, which its target does not have", call.Operation);
        } catch (...) {
            Log::CaughtException("a binding's call of " + call.Operation);
        }
    }
}

}  // namespace engine
