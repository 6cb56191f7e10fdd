#pragma once
#include <array>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "engine/core/Macros.h"
#include "engine/core/Math.h"
#include "engine/core/Ref.h"

// One registration per class, record and enumeration. The same table serves content files, cloning,
// JSON, calls by name and the inspector.
//
//   COMPONENT(Health, Component, HurtInvincibility, HurtStars, Hurt, IsDead)
//   RECORD(Score, void, (Value, Key("score")), (Skins, Key("skins"), IndexedBy<SkinSlot>))
//   ENUMERATION(BodyType, Dynamic, Kinematic, Static)
//
// They stand in the .cpp file, outside of namespaces. Members are told apart by their type: a variable
// is a field; a const function without arguments is a property; any other function with at most one
// argument is an operation. `SetX` beside the property `X` or `IsX` makes it writable: files and clones
// then treat it like a field, unless it is marked as Ignored. To list private members, a class says
// `REFLECTS(Health);`; those whose names do not begin with "_" are marked as Private.
namespace engine {

class Asset;
class Component;
class SceneObject;
class Binding;
struct ClassInfo;
struct EnumInfoTable;
struct ValueType;

// ---- values ---------------------------------------------------------------------------------

enum class ValueKind : uint8_t {
    None,  // no value: an operation without argument
    Bool,
    Int32,
    Int64,
    Float,
    Double,
    Text,
    Vector2,
    Vector3,
    Vector4,
    Color,
    Enumeration,
    Reference,     // Ref<T> to a scene object or component
    Asset,         // std::shared_ptr<T>, T an Asset
    Record,        // registered structure, held by value
    SharedRecord,  // std::shared_ptr<T> to a registered structure
    Optional,
    List,
    Map,
    Binding,
    Json,    // any tree: nlohmann::ordered_json
    Custom,  // brings its own JSON form, see JsonForm in RegistryDetail.h
};

// How to handle a value of one C++ type without knowing the type.
struct ValueType {
    ValueKind Kind = ValueKind::None;
    std::type_index Cpp = typeid(void);
    size_t Size = 0;
    bool IsUnsigned = false;
    const ValueType* Element = nullptr;  // of a list, a map or an optional; what an asset or shared record holds
    const ValueType* Key = nullptr;      // of a map

    void* (*New)() = nullptr;
    void (*Delete)(void*) = nullptr;
    void (*Clear)(void*) = nullptr;  // back to a freshly constructed value

    // Enumeration: the underlying number.
    int64_t (*GetNumber)(const void*) = nullptr;
    void (*SetNumber)(void*, int64_t) = nullptr;

    // Reference: the object named; setting answers false when it is of another type.
    Object* (*GetObject)(const void*) = nullptr;
    bool (*SetObject)(void*, Object*) = nullptr;

    // Asset: the same, and what to load.
    std::type_index AssetClass = typeid(void);
    void* (*MakeAsset)(void*) =
        nullptr;  // puts a new one in place, of type Element; none where the class has no plain form
    std::shared_ptr<Asset> (*GetAsset)(const void*) = nullptr;
    bool (*SetAsset)(void*, const std::shared_ptr<Asset>&) = nullptr;

    // Shared record: its address and actual type; making one of a registered type (none: reset).
    void* (*GetShared)(const void*, std::type_index& actual) = nullptr;
    void (*MakeShared)(void*, const ClassInfo*) = nullptr;

    // List, map and optional. A map is walked in its own order.
    size_t (*Count)(const void*) = nullptr;
    void (*ForEach)(void*, const std::function<void(const void* key, void* value)>&) = nullptr;
    void* (*Append)(void*) = nullptr;                   // new element at the end of a list, or the optional's value
    void* (*Insert)(void*, const void* key) = nullptr;  // a map's element under this key, made if absent

    // Own JSON form.
    void (*WriteJson)(const void*, nlohmann::ordered_json&) = nullptr;
    void (*ReadJson)(const nlohmann::ordered_json&, void*) = nullptr;

    std::shared_ptr<void> Make() const;  // a freshly constructed value
    // The class of a record, the enumeration of a number; none where not registered.
    const ClassInfo* Class() const;
    const EnumInfoTable* Enumeration() const;
    std::string Name() const;  // for messages: "Button" for a reference to one
    // A value of this type can name scene objects, itself or somewhere inside. Shared records do not count.
    bool HoldsReferences() const;

private:
    mutable std::optional<bool> _holdsReferences;
};

template <class T>
const ValueType& TypeOf();  // below

// Makes a reference name this object or, where that is of another type, the first component on it
// that fits; a reference to a scene object takes a component's own. False when nothing fits.
bool SetReference(const ValueType& type, void* reference, Object* object);

// ---- marks ----------------------------------------------------------------------------------

struct FieldMarks {
    std::string_view JsonKey;                  // else the field's name
    bool Optional = false;                     // a reference that may stay empty
    bool Private = false;                      // shown by the inspector on request only
    bool Ignored = false;                      // neither in files and JSON nor copied by clones
    std::type_index IndexedBy = typeid(void);  // an array with one entry per value of this enumeration
    std::string_view Names;                    // a text that names something: "text", "sound"
    // For the inspector.
    std::string_view DisplayName;
    int Order = 0;
    bool CanEdit = true;
    bool ShowNested = false;  // list the value's own fields below it
    struct Button {
        std::string_view DisplayName;
        int Order;
        int R, G, B;
    };
    std::vector<Button> Buttons;  // an operation with its own buttons
};

constexpr auto Key(std::string_view name) {
    return [=](FieldMarks& m) { m.JsonKey = name; };
}
template <class E>
void IndexedBy(FieldMarks& m) {
    m.IndexedBy = typeid(E);
}
inline void OptionalReference(FieldMarks& m) { m.Optional = true; }
inline void TextKey(FieldMarks& m) { m.Names = "text"; }     // a key of the translations
inline void SoundPath(FieldMarks& m) { m.Names = "sound"; }  // a sound effect by its path
inline void Private(FieldMarks& m) { m.Private = true; }
inline void Ignored(FieldMarks& m) { m.Ignored = true; }
inline void ShowNested(FieldMarks& m) { m.ShowNested = true; }
constexpr auto InspectorMember(std::string_view displayName, int order = 0, bool canEdit = true) {
    return [=](FieldMarks& m) { m.DisplayName = displayName, m.Order = order, m.CanEdit = canEdit; };
}
constexpr auto InspectorButton(std::string_view displayName, int order, int r, int g, int b) {
    return [=](FieldMarks& m) { m.Buttons.push_back({displayName, order, r, g, b}); };
}

// ---- tables ---------------------------------------------------------------------------------

struct Field {
    std::string_view Name;
    const ValueType* Type;
    void* (*Address)(void* owner);  // owner: the class that declares the field
    FieldMarks Marks;
    void (*Copy)(void* to, const void* from) = nullptr;  // values; for fields of components, where the type allows it

    std::string_view JsonKey() const { return Marks.JsonKey.empty() ? Name : Marks.JsonKey; }
};

struct Property {
    std::string_view Name;
    const ValueType* Type;
    void (*Get)(const void* owner, void* value);
    void (*Set)(void* owner, const void* value) = nullptr;  // none: read-only
    FieldMarks Marks;
    bool HasPublicSetter = false;
    void (*Copy)(const Property&, void* to, const void* from) = nullptr;  // owners; for properties of components
};

struct Operation {
    std::string_view Name;
    const ValueType* Argument;  // Kind None when it takes nothing
    void (*Call)(void* owner, const void* argument);
    FieldMarks Marks;
};

// Hooks of Component, as bits of ClassInfo::Hooks; the passes walk only the classes that have one.
enum Hook : uint32_t {
    HookStart = 1,
    HookPhysicsStep = 2,
    HookFrame = 4,
    HookLateFrame = 8,
    HookTriggerEntered = 16,
    HookTriggerStaying = 32,
    HookTriggerExited = 64,
    HookContactBegan = 128,
    HookContactStaying = 256,
    HookContactEnded = 512,
    HookAppPaused = 1024,
    HookAppFocus = 2048,
};

struct ClassInfo {
    std::string_view Name;  // without namespaces, as content files write it
    std::type_index Type = typeid(void);
    std::type_index BaseType = typeid(void);
    const ClassInfo* Base = nullptr;  // resolved when the tables are closed
    bool IsComponent = false;
    uint32_t Hooks = 0;               // with the base's
    int LateOrder = 0;                // late-frame pass: cameras -100, backgrounds -50, all others 0
    void* (*Create)() = nullptr;      // a new one; none for abstract classes
    void (*Delete)(void*) = nullptr;  // records only
    void* (*ToBase)(void*) = nullptr;
    Object* (*ToObject)(void*) = nullptr;    // components only
    void* (*FromObject)(Object*) = nullptr;  // components only; none when of another type
    std::vector<Field> Fields;               // own ones, as declared
    std::vector<Property> Properties;
    std::vector<Operation> Operations;

    bool Is(const ClassInfo& other) const;
    std::shared_ptr<void> CreateShared(std::type_index as) const;  // a new record; points to this class or base of it

    // With inherited ones. `owner` points to this class; the answer's owner to the declaring class.
    template <class Member>
    struct Found {
        const Member* Item = nullptr;
        void* Owner = nullptr;
        explicit operator bool() const { return Item; }
    };
    Found<Field> FindField(std::string_view name, void* owner) const;
    Found<Property> FindProperty(std::string_view name, void* owner) const;
    Found<Operation> FindOperation(std::string_view name, void* owner) const;
    // Call back for each member, the base's first.
    template <class Member>
    using Visitor = std::function<void(const Member&, void* declaringOwner)>;
    void ForEachField(void* owner, const Visitor<Field>& each) const;
    void ForEachProperty(void* owner, const Visitor<Property>& each) const;
    void ForEachOperation(void* owner, const Visitor<Operation>& each) const;
};

struct EnumInfoTable {
    std::string_view Name;
    struct Value {
        std::string_view Name;
        int64_t Number;
    };
    std::vector<Value> Values;  // ascending; of several names for one number the first declared comes first

    std::string ToText(int64_t number) const;  // a number without a name prints as the number
    std::optional<int64_t> Parse(std::string_view nameOrNumber) const;
};

// All that is registered in this program.
class Registry {
public:
    static const ClassInfo* FindClass(std::string_view name);  // components and records, by short name
    static const ClassInfo* FindClass(std::type_index type);
    static const EnumInfoTable* FindEnumeration(std::type_index type);
    static const std::vector<const ClassInfo*>& Classes();

    static ClassInfo& Add(std::unique_ptr<ClassInfo>);
};

template <class T>
const ClassInfo& ClassOf() {
    static const ClassInfo* type = Registry::FindClass(typeid(T));
    if (!type) throw std::logic_error(std::string("class not registered: ") + typeid(T).name());
    return *type;
}
template <class E>
const EnumInfoTable& EnumerationOf() {
    static const EnumInfoTable* table = Registry::FindEnumeration(typeid(E));
    if (!table) throw std::logic_error(std::string("enumeration not registered: ") + typeid(E).name());
    return *table;
}
template <class E>
std::string NameOf(E value) {
    return EnumerationOf<E>().ToText(int64_t(value));
}

}  // namespace engine

#include "engine/core/RegistryDetail.h"

// ---- the three registrations ------------------------------------------------------------------

#define REFLECTS(Type) friend struct engine::Describe<Type>

#define COMPONENT(Type, BaseClass, ...) ENGINE_DESCRIBE(Type, BaseClass, true, __VA_ARGS__)
// A structure with a JSON form. BaseClass is `void` when it has none.
#define RECORD(Type, BaseClass, ...) ENGINE_DESCRIBE(Type, BaseClass, false, __VA_ARGS__)

#define ENUMERATION(Type, ...)                                                                                         \
    namespace engine::registrations {                                                                                  \
    static const bool ENGINE_UNIQUE(enumeration) = engine::AddEnumeration<Type>(#Type, {FOR_EACH(ENGINE_ENUM_VALUE,    \
                                                                                                 Type, __VA_ARGS__)}); \
    }
