// Scene objects in the tables of the registry: files, bindings and the inspector know them as these.
#include "engine/core/Registry.h"
#include "engine/core/SceneObject.h"
#include "engine/physics/Layers.h"

namespace engine {

namespace {

// Wraps two accessors into the untyped form of the property table. As template arguments they are
// known at compile time, so the inner functions need no captured state. The property's type is
// what Get returns: the Name accessor has a deduced return type, which drops the reference and
// gives a std::string of its own.
template <auto Get, auto Set>
Property MakeProperty(std::string_view name, FieldMarks marks = {}) {
    using Value = decltype(Get(std::declval<const SceneObject&>()));
    // Assigns rather than constructs, so value must already point to a live Value.
    auto get = [](const void* node, void* value) {
        *static_cast<Value*>(value) = Get(*static_cast<const SceneObject*>(node));
    };
    // Both pointers are cast without a check; the caller must go by the property's type.
    auto set = [](void* node, const void* value) {
        Set(*static_cast<SceneObject*>(node), *static_cast<const Value*>(value));
    };
    return {name, &TypeOf<Value>(), get, set, std::move(marks), true};
}

using Node = SceneObject;
constexpr auto Name = [](const Node& n) { return n.Name(); };
constexpr auto SetName = [](Node& n, const std::string& name) { n.SetName(name); };
// LayerNumber gives the property a type of its own instead of int.
constexpr auto Layer = [](const Node& n) { return LayerNumber{n.Layer()}; };
// Throws for a layer outside 0 to 31, as SceneObject::SetLayer does.
constexpr auto SetLayer = [](Node& n, LayerNumber layer) { n.SetLayer(layer.Value); };
// The object's own flag, which can be true below an inactive parent.
constexpr auto Active = [](const Node& n) { return n.IsActiveSelf(); };
constexpr auto SetActive = [](Node& n, bool active) { n.SetActive(active); };
constexpr auto Place = [](const Node& n) { return n.LocalPosition(); };
constexpr auto SetPlace = [](Node& n, Vector2 place) { n.SetLocalPosition(place); };
constexpr auto Depth = [](const Node& n) { return n.LocalDepth(); };
constexpr auto SetDepth = [](Node& n, float depth) { n.SetLocalDepth(depth); };
constexpr auto Angle = [](const Node& n) { return n.LocalRotation(); };
constexpr auto SetAngle = [](Node& n, float degrees) { n.SetLocalRotation(degrees); };
constexpr auto Tilt = [](const Node& n) { return n.Tilt(); };
constexpr auto SetTilt = [](Node& n, Vector2 degrees) { n.SetTilt(degrees); };
constexpr auto Scale = [](const Node& n) { return n.LocalScale(); };
constexpr auto SetScale = [](Node& n, Vector3 scale) { n.SetLocalScale(scale); };
constexpr auto Smooth = [](const Node& n) { return n.IsSmooth(); };
constexpr auto SetSmooth = [](Node& n, bool smooth) { n.SetSmooth(smooth); };

// The whole pose in three values, as the inspector shows it.
constexpr auto Place3 = [](const Node& n) { return Vector3(n.LocalPosition(), n.LocalDepth()); };
constexpr auto SetPlace3 = [](Node& n, Vector3 place) { n.SetLocalPosition(place); };
constexpr auto Angles = [](const Node& n) { return Vector3(n.Tilt(), n.LocalRotation()); };
// The value (10, 20, 90) sets the tilt to (10, 20) and the rotation to 90.
constexpr auto SetAngles = [](Node& n, Vector3 degrees) { n.SetTilt(degrees), n.SetLocalRotation(degrees.z); };

std::unique_ptr<ClassInfo> MakeClass() {
    auto type = std::make_unique<ClassInfo>();
    type->Name = "SceneObject";
    type->Type = typeid(SceneObject);
    // Goes through the real type, as the Object part need not begin at the same address.
    type->ToObject = [](void* node) -> Object* { return static_cast<SceneObject*>(node); };
    // Null for an object of another class.
    type->FromObject = [](Object* object) -> void* { return dynamic_cast<SceneObject*>(object); };
    // Several names share one stored value: writing "rotation" also changes the z of
    // "localEulerAngles".
    type->Properties = {
        MakeProperty<Name, SetName>("name"),
        MakeProperty<Layer, SetLayer>("layer"),
        MakeProperty<Active, SetActive>("active"),
        MakeProperty<Place, SetPlace>("position"),
        MakeProperty<Depth, SetDepth>("depth"),
        MakeProperty<Angle, SetAngle>("rotation"),
        MakeProperty<Tilt, SetTilt>("tilt"),
        MakeProperty<Scale, SetScale>("scale"),
        MakeProperty<Smooth, SetSmooth>("smooth"),
        MakeProperty<Place3, SetPlace3>("localPosition", {.Ignored = true}),
        MakeProperty<Scale, SetScale>("localScale", {.Ignored = true}),
        MakeProperty<Angles, SetAngles>("localEulerAngles", {.Ignored = true}),
    };
    type->Operations = {
        {"SetActive",
         &TypeOf<bool>(),
         [](void* node, const void* active) {
             // The argument must point to a bool, the type given in this entry.
             static_cast<SceneObject*>(node)->SetActive(*static_cast<const bool*>(active));
         },
         {}},
    };
    return type;
}

}  // namespace

const ClassInfo& SceneObject::Class() {
    // The first call registers the class, whichever file's start-up code makes it; later calls
    // return the same reference.
    static const ClassInfo& type = Registry::Add(MakeClass());
    return type;
}
// Registers the class at program start even if nothing else asks for it.
static const ClassInfo& registered = SceneObject::Class();

}  // namespace engine
