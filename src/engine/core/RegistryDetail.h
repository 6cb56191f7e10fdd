// How the registration macros fill the tables of Registry.h. Nobody else includes this file. Its templates
// are compiled anew for each class and member, so whatever needs no type stands in Registry.cpp.
#pragma once
#include <atomic>

namespace engine {

// An incomplete type is enough here, as JsonForm<DateTime> names it only by reference.
struct DateTime;

// ---- ValueType of every supported C++ type ----

template <class T>
struct IsShared : std::false_type {};
// Target exists in the matching specialisation alone, so code may name it only after value has
// been tested with if constexpr. IsRef works the same way.
template <class T>
struct IsShared<std::shared_ptr<T>> : std::true_type {
    using Target = T;
};
template <class T>
struct IsRef : std::false_type {};
template <class T>
struct IsRef<Ref<T>> : std::true_type {
    using Target = T;
};
template <class T>
struct IsOptional : std::false_type {};
template <class T>
struct IsOptional<std::optional<T>> : std::true_type {};

// The members asked for are those that DescribeValue's list branch calls. std::array has neither
// clear nor emplace_back and therefore gets a branch of its own. ordered_json has them all, so it
// must be told apart before this test.
template <class T>
concept ListLike = requires(T t) {
    typename T::value_type;
    t.clear();
    t.emplace_back();
    t.size();
} && !std::is_same_v<T, std::string>;
// mapped_type keeps sets out: they have a key_type but no value to hand to ForEach or Insert.
template <class T>
concept MapLike = requires(T t) {
    typename T::key_type;
    typename T::mapped_type;
    t.clear();
    t.size();
};
template <class T>
constexpr bool IsFixedArray = false;
template <class T, size_t N>
constexpr bool IsFixedArray<std::array<T, N>> = true;

// A type that writes and reads its own JSON form specialises this, beside the type itself:
//   template <> struct engine::JsonForm<Recording> {
//       static constexpr bool Exists = true;
//       static void Write(const Recording&, nlohmann::ordered_json&);
//       static void Read(const nlohmann::ordered_json&, Recording&);  // may throw std::runtime_error
//   };
template <class T>
struct JsonForm {
    // Without a specialisation there is no Write or Read either, so both may be named only behind
    // a test of Exists.
    static constexpr bool Exists = false;
};
template <>
struct JsonForm<DateTime> {  // {"$date": text}
    static constexpr bool Exists = true;
    static void Write(const DateTime&, nlohmann::ordered_json&);
    static void Read(const nlohmann::ordered_json&, DateTime&);
};
template <>
struct JsonForm<std::vector<uint8_t>> {  // base64
    static constexpr bool Exists = true;
    static void Write(const std::vector<uint8_t>&, nlohmann::ordered_json&);
    static void Read(const nlohmann::ordered_json&, std::vector<uint8_t>&);
};

// The parentheses value-initialise, so a plain number starts at 0 rather than undefined. The
// caller owns the result and must give it back to DeleteValue of the same T, since a void* no
// longer knows its destructor.
template <class T>
void* NewValue() {
    return new T();
}
template <class T>
void DeleteValue(void* value) {
    delete static_cast<T*>(value);
}
template <class T>
void CopyValue(void* to, const void* from) {
    *static_cast<T*>(to) = *static_cast<const T*>(from);
}
// Copies by way of a temporary, so the getter of one object and the setter of the other both run
// with whatever else they do. The property needs both, and the temporary needs a T that can be
// made without arguments.
template <class T>
void CopyProperty(const Property& property, void* to, const void* from) {
    T value{};
    property.Get(from, &value);
    property.Set(to, &value);
}

// The first branch that fits decides the Kind, so their order matters: exact types come before the
// shapes found by concept. Element and Key point to the descriptions of the inner types, so
// std::vector<std::optional<float>> becomes a List whose Element is an Optional whose Element is a
// Float.
template <class T>
void DescribeValue(ValueType& v) {
    v.Size = sizeof(T);
    // Kind tells integers apart by size alone, and this adds the sign: uint32_t is Int32 with
    // IsUnsigned true. For an enum it is false, whatever its underlying type.
    v.IsUnsigned = std::is_unsigned_v<T>;
    if constexpr (std::is_default_constructible_v<T>) {
        v.New = NewValue<T>;
        v.Delete = DeleteValue<T>;
        // Ends the old value and makes a fresh one at the same address, so pointers to the holder
        // stay usable: an int32_t of 7 becomes 0, a filled list becomes empty.
        v.Clear = [](void* p) { static_cast<T*>(p)->~T(), new (p) T(); };
    }

    // Must come first. std::vector<uint8_t> is ListLike as well, and as a list it would ask for
    // TypeOf<uint8_t>, which the static_assert on integers refuses.
    if constexpr (JsonForm<T>::Exists) {
        v.Kind = ValueKind::Custom;
        v.WriteJson = [](const void* p, nlohmann::ordered_json& json) {
            JsonForm<T>::Write(*static_cast<const T*>(p), json);
        };
        v.ReadJson = [](const nlohmann::ordered_json& json, void* p) { JsonForm<T>::Read(json, *static_cast<T*>(p)); };
    } else if constexpr (std::is_same_v<T, bool>)
        v.Kind = ValueKind::Bool;
    else if constexpr (std::is_same_v<T, float>)
        v.Kind = ValueKind::Float;
    else if constexpr (std::is_same_v<T, double>)
        v.Kind = ValueKind::Double;
    else if constexpr (std::is_integral_v<T>) {
        // bool is integral too and has one byte, which is why it is handled above. An int16_t
        // member stops the build here.
        static_assert(sizeof(T) == 4 || sizeof(T) == 8, "registered integers have 32 or 64 bits");
        v.Kind = sizeof(T) == 4 ? ValueKind::Int32 : ValueKind::Int64;
    } else if constexpr (std::is_enum_v<T>) {
        v.Kind = ValueKind::Enumeration;
        // Numbers travel as int64_t whatever the underlying type. SetNumber casts without looking
        // for an enumerator of that value, so checking is up to the caller.
        v.GetNumber = [](const void* p) { return int64_t(*static_cast<const T*>(p)); };
        v.SetNumber = [](void* p, int64_t n) { *static_cast<T*>(p) = T(n); };
    } else if constexpr (std::is_same_v<T, std::string>)
        v.Kind = ValueKind::Text;
    else if constexpr (std::is_same_v<T, Vector2>)
        v.Kind = ValueKind::Vector2;
    else if constexpr (std::is_same_v<T, Vector3>)
        v.Kind = ValueKind::Vector3;
    else if constexpr (std::is_same_v<T, Vector4>)
        v.Kind = ValueKind::Vector4;
    else if constexpr (std::is_same_v<T, Color>)
        v.Kind = ValueKind::Color;
    else if constexpr (std::is_same_v<T, Binding>)
        v.Kind = ValueKind::Binding;
    else if constexpr (std::is_same_v<T, nlohmann::ordered_json>)
        v.Kind = ValueKind::Json;
    else if constexpr (IsRef<T>::value) {
        using Target = typename IsRef<T>::Target;
        v.Kind = ValueKind::Reference;
        v.GetObject = [](const void* p) -> Object* {
            Target* target = static_cast<const T*>(p)->Get();
            // A Target derived from Object converts at compile time. Any other Target, such as an
            // interface, needs the cast at run time and must therefore be polymorphic. An empty
            // Ref gives null either way.
            if constexpr (std::is_base_of_v<Object, Target>)
                return target;
            else
                return dynamic_cast<Object*>(target);
        };
        // A null object empties the Ref and counts as success. An object of another class returns
        // false and leaves the Ref as it was.
        v.SetObject = [](void* p, Object* object) {
            Target* target = dynamic_cast<Target*>(object);
            if (object && !target) return false;
            *static_cast<T*>(p) = target;
            return true;
        };
    } else if constexpr (IsShared<T>::value) {
        using Target = typename IsShared<T>::Target;
        if constexpr (std::is_base_of_v<Asset, Target>) {
            v.Kind = ValueKind::Asset;
            v.AssetClass = typeid(Target);
            // An asset class that can't be made without arguments gets no Element and no
            // MakeAsset, but can still be fetched and assigned through GetAsset and SetAsset.
            if constexpr (std::is_default_constructible_v<Target>) {
                v.Element = &TypeOf<Target>();
                // Replaces what the pointer held and returns the address of the new asset itself,
                // not of the pointer. Element describes what lies at that address.
                v.MakeAsset = [](void* p) -> void* { return (*static_cast<T*>(p) = std::make_shared<Target>()).get(); };
            }
            v.GetAsset = [](const void* p) { return std::shared_ptr<Asset>(*static_cast<const T*>(p)); };
            // As with SetObject, null empties the pointer, and an asset of the wrong class returns
            // false without changing anything.
            v.SetAsset = [](void* p, const std::shared_ptr<Asset>& asset) {
                auto target = std::dynamic_pointer_cast<Target>(asset);
                if (asset && !target) return false;
                *static_cast<T*>(p) = target;
                return true;
            };
        } else {
            v.Kind = ValueKind::SharedRecord;
            v.Element = &TypeOf<Target>();
            // Gives the address together with the class it belongs to. For null, actual is left
            // untouched, so the result has to be tested first.
            v.GetShared = [](const void* p, std::type_index& actual) -> void* {
                Target* target = static_cast<const T*>(p)->get();
                if (!target) return nullptr;
                actual = typeid(*target);
                // actual names the most derived class, so the address must be that of the whole
                // object. With several bases, Target may lie some bytes inside it, and
                // dynamic_cast<void*> goes back to the start.
                if constexpr (std::is_polymorphic_v<Target>)
                    return dynamic_cast<void*>(target);
                else
                    return target;
            };
            // A null type empties the pointer. static_pointer_cast checks nothing at run time, so
            // typeid(Target) is passed along to tell CreateShared which type the result will be
            // taken for.
            v.MakeShared = [](void* p, const ClassInfo* type) {
                *static_cast<T*>(p) =
                    type ? std::static_pointer_cast<Target>(type->CreateShared(typeid(Target))) : nullptr;
            };
        }
    } else if constexpr (IsOptional<T>::value) {
        using Element = typename T::value_type;
        v.Kind = ValueKind::Optional;
        v.Element = &TypeOf<Element>();
        v.Count = [](const void* p) { return size_t(static_cast<const T*>(p)->has_value()); };
        // Calls each once or not at all, with a null key, as the lists do. Only maps pass a key.
        v.ForEach = [](void* p, const std::function<void(const void*, void*)>& each) {
            if (auto& value = *static_cast<T*>(p)) each(nullptr, &*value);
        };
        // A second Append does not add: emplace ends the value already there and puts a new one in
        // its place.
        v.Append = [](void* p) -> void* { return &static_cast<T*>(p)->emplace(); };
    } else if constexpr (MapLike<T>) {
        using KeyType = typename T::key_type;
        v.Kind = ValueKind::Map;
        v.Key = &TypeOf<KeyType>();
        v.Element = &TypeOf<typename T::mapped_type>();
        v.Count = [](const void* p) { return size_t(static_cast<const T*>(p)->size()); };
        v.ForEach = [](void* p, const std::function<void(const void*, void*)>& each) {
            for (auto& [key, value] : *static_cast<T*>(p)) each(&key, &value);
        };
        // operator[] makes a default value for a new key and returns the existing one for a
        // duplicate, so writing through the result overwrites the earlier entry.
        v.Insert = [](void* p, const void* key) -> void* {
            return &(*static_cast<T*>(p))[*static_cast<const KeyType*>(key)];
        };
    } else if constexpr (IsFixedArray<T>) {
        using Element = typename T::value_type;
        v.Kind = ValueKind::List;  // without Append: elements are written in place
        v.Element = &TypeOf<Element>();
        // This is the fixed N of the array and says nothing about how many elements have been
        // written.
        v.Count = [](const void* p) { return static_cast<const T*>(p)->size(); };
        v.ForEach = [](void* p, const std::function<void(const void*, void*)>& each) {
            for (auto& element : *static_cast<T*>(p)) each(nullptr, &element);
        };
    } else if constexpr (ListLike<T>) {
        // std::vector<bool> packs its elements into bits, which have no address that ForEach or
        // Append could give out.
        static_assert(!std::is_same_v<T, std::vector<bool>>, "use a list of another type");
        v.Kind = ValueKind::List;
        v.Element = &TypeOf<typename T::value_type>();
        v.Count = [](const void* p) { return size_t(static_cast<const T*>(p)->size()); };
        v.ForEach = [](void* p, const std::function<void(const void*, void*)>& each) {
            for (auto& element : *static_cast<T*>(p)) each(nullptr, &element);
        };
        // The address holds until the list changes. The next Append may move a vector's elements,
        // so an element is to be filled before another is added.
        v.Append = [](void* p) -> void* {
            auto& list = *static_cast<T*>(p);
            list.emplace_back();
            return &list.back();
        };
    } else
        v.Kind = ValueKind::Record;
}

// Descriptions are made on first use, also by the worker's thread, and may refer to each other. Nobody
// else sees one before the outermost is finished.
void DescribeOnce(ValueType& value, std::atomic<bool>& isReady, std::type_index type, void (*describe)(ValueType&));

template <class T>
const ValueType& TypeOf() {
    // The static is complete before DescribeOnce fills it. Were it filled by its own initialiser,
    // a type that refers back to itself would enter that initialiser again, which the language
    // forbids. As it is, the inner call can return the address at once.
    static ValueType value;
    static std::atomic<bool> isReady;
    // TypeOf<void>() returns the empty description, which stands for an operation without an
    // argument.
    if constexpr (!std::is_void_v<T>)
        if (!isReady.load(std::memory_order_acquire)) DescribeOnce(value, isReady, typeid(T), DescribeValue<T>);
    return value;
}

// Those that nearly every class has are compiled once.
#define ENGINE_COMMON_TYPES(each)                                                                                    \
    each(bool) each(int32_t) each(int64_t) each(float) each(double) each(std::string) each(Vector2) each(Vector3)    \
        each(Vector4) each(Color) each(std::vector<int32_t>) each(std::vector<float>) each(std::vector<std::string>) \
            each(Ref<SceneObject>) each(std::vector<Ref<SceneObject>>)
// Keeps files that include this from instantiating TypeOf for these types. One source file must
// instantiate the same list explicitly, or linking fails. A type with a comma outside parentheses,
// such as a map, can't be an entry, since the macro would split it.
#define ENGINE_DECLARE_TYPE(T) extern template const ValueType& TypeOf<T>();
ENGINE_COMMON_TYPES(ENGINE_DECLARE_TYPE)

// ---- members ----

template <class M>
struct MemberTraits;
// Member functions without a closer match land here too, such as those with two arguments. They
// find no Argument in it, so registering one fails to compile.
template <class C, class T>
struct MemberTraits<T C::*> {
    using Type = T;
};
template <class C, class R>
struct MemberTraits<R (C::*)()> {
    using Argument = void;
};
// Result decides what AddMember makes of a function. A const function without arguments that
// returns a value becomes a property. Without const there is no Result, so it becomes an operation
// and its return value is dropped. A const function returning void is an operation as well.
template <class C, class R>
struct MemberTraits<R (C::*)() const> {
    using Argument = void;
    using Result = R;
};
template <class C, class R, class A>
struct MemberTraits<R (C::*)(A)> {
    using Argument = A;
};
template <class C, class R, class A>
struct MemberTraits<R (C::*)(A) const> {
    using Argument = A;
};
// noexcept is part of a function's type, so such a function would not match the form without it.
template <class C, class R>
struct MemberTraits<R (C::*)() noexcept> : MemberTraits<R (C::*)()> {};

template <class T>
struct Describe;  // the member list of one class

// Fills the table of one class, and hands it to the registry at the end.
class ClassTable {
public:
    ClassTable(std::string_view name, std::type_index type);
    ~ClassTable();
    ClassInfo& Info() { return *_info; }

    // The entry comes back by reference because ClassBuilder still has to set Copy and the marks,
    // which depend on the member's type or on the macro's entry.
    Field& AddField(std::string_view name, const ValueType& type, decltype(Field::Address) address);
    Property& AddProperty(std::string_view name, const ValueType& type, decltype(Property::Get) get);
    Operation& AddOperation(std::string_view name, const ValueType& argument, decltype(Operation::Call) call);

private:
    std::unique_ptr<ClassInfo> _info;
};

// Turns members into table entries. T and Member are known at compile time, so the lambdas capture
// nothing and the tables need only untyped pointers. The owner passed to them must be the address
// of a T.
template <class T, bool IsComponentClass>
class ClassBuilder : public ClassTable {
public:
    using ClassTable::ClassTable;

    // A mark is anything callable with FieldMarks&. They run from left to right, so of two that
    // set the same thing the later one wins.
    template <auto Member, class... Mark>
    void Add(std::string_view name, Mark... marks) {
        [[maybe_unused]] FieldMarks& all = AddMember<Member>(name).Marks;
        (marks(all), ...);
    }

private:
    // The member may belong to a base that is not registered itself.
    template <auto Member>
    auto& AddMember(std::string_view name) {
        using Traits = MemberTraits<decltype(Member)>;
        // Sorts a member by its type alone: data becomes a field, a const getter a property, and
        // any other function an operation.
        if constexpr (std::is_member_object_pointer_v<decltype(Member)>) {
            using Value = typename Traits::Type;
            Field& field = AddField(name, TypeOf<Value>(),
                                    [](void* owner) -> void* { return &(static_cast<T*>(owner)->*Member); });
            // CopyValue assigns, so a member that can't be assigned, such as a std::unique_ptr, is
            // registered without Copy.
            if constexpr (IsComponentClass && std::is_copy_assignable_v<Value>) field.Copy = CopyValue<Value>;
            return field;
        } else if constexpr (!std::is_void_v<ResultOf<Traits>>) {
            using Value = Stored<std::remove_cvref_t<ResultOf<Traits>>>;
            // value must point to an existing Value, which is assigned to and not constructed. A
            // getter that returns SceneObject* writes into a Ref<SceneObject>.
            Property& property = AddProperty(name, TypeOf<Value>(), [](const void* owner, void* value) {
                *static_cast<Value*>(value) = (static_cast<const T*>(owner)->*Member)();
            });
            if constexpr (IsComponentClass) property.Copy = CopyProperty<Value>;
            return property;
        } else if constexpr (std::is_void_v<typename Traits::Argument>) {
            return AddOperation(name, TypeOf<void>(),
                                [](void* owner, const void*) { (static_cast<T*>(owner)->*Member)(); });
        } else {
            using Value = Stored<std::remove_cvref_t<typename Traits::Argument>>;
            // argument must point to the stored type and not to the declared one: a std::string
            // where the function takes a std::string_view, a Ref<V> where it takes V*.
            return AddOperation(name, TypeOf<Value>(), [](void* owner, const void* argument) {
                (static_cast<T*>(owner)->*Member)(*static_cast<const Value*>(argument));
            });
        }
    }

    // Stands in for traits without a Result, so that ResultOf can be asked of each function and
    // yields void instead of an error.
    template <class Traits>
    struct ResultHolder {
        using Type = void;
    };
    template <class Traits>
        requires requires { typename Traits::Result; }
    struct ResultHolder<Traits> {
        using Type = typename Traits::Result;
    };
    template <class Traits>
    using ResultOf = typename ResultHolder<Traits>::Type;
    // Operations take and give pointers; tables hold them as Ref. Views of texts are held as texts.
    template <class V>
    struct StoredHolder {
        using Type = std::conditional_t<std::is_same_v<V, std::string_view>, std::string, V>;
    };
    template <class V>
    struct StoredHolder<V*> {
        using Type = Ref<V>;
    };
    template <class V>
    using Stored = typename StoredHolder<V>::Type;
};

// A hook that T or a base overrides has another type than Component's own. Hooks must be public.
template <class T, class Root>
constexpr uint32_t HooksOf() {
    // If T overrides OnFrame, &T::OnFrame is a pointer to a member of T and HookFrame is set. If
    // not, the name is found in Component, both types are equal and the bit stays 0.
    uint32_t hooks = 0;
// Taking the address needs a single function of that name, so a class that overloads a hook does
// not compile.
#define ENGINE_HOOK(name) \
    if constexpr (!std::is_same_v<decltype(&T::On##name), decltype(&Root::On##name)>) hooks |= Hook##name;
    ENGINE_HOOK(Start)
    ENGINE_HOOK(PhysicsStep)
    ENGINE_HOOK(Frame)
    ENGINE_HOOK(LateFrame)
    ENGINE_HOOK(TriggerEntered)
    ENGINE_HOOK(TriggerStaying)
    ENGINE_HOOK(TriggerExited)
    ENGINE_HOOK(ContactBegan)
    ENGINE_HOOK(ContactStaying)
    ENGINE_HOOK(ContactEnded)
    ENGINE_HOOK(AppPaused)
    ENGINE_HOOK(AppFocus)
#undef ENGINE_HOOK
    return hooks;
}

// Runs while static variables are initialised and returns true just to have a value for one. The
// table is handed over when builder is destroyed, so everything must be set before the return.
template <class T, class BaseClass, bool IsComponentClass>
bool AddClass(std::string_view name) {
    ClassBuilder<T, IsComponentClass> builder(name, typeid(T));
    ClassInfo& info = builder.Info();
    info.IsComponent = IsComponentClass;
    // A class that fails this test is still registered with its members, but has no Create.
    if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>) {
        info.Create = NewValue<T>;
        if constexpr (!IsComponentClass) info.Delete = DeleteValue<T>;
    }
    if constexpr (!std::is_void_v<BaseClass>) {
        static_assert(std::is_base_of_v<BaseClass, T>);
        info.BaseType = typeid(BaseClass);
        // The step through T* lets the compiler adjust the address. If BaseClass lies 16 bytes
        // into T, the result is 16 bytes further on; a bare cast from void* would miss that.
        info.ToBase = [](void* object) -> void* { return static_cast<BaseClass*>(static_cast<T*>(object)); };
    }
    if constexpr (IsComponentClass) {
        info.Hooks = HooksOf<T, Component>();
        info.ToObject = [](void* object) -> Object* { return static_cast<T*>(object); };
        // Returns null for an object that is not a T, whereas ToObject needs no check because each
        // T is an Object.
        info.FromObject = [](Object* object) -> void* { return dynamic_cast<T*>(object); };
        // Optional: a class that neither declares nor inherits LateOrder keeps the default of
        // ClassInfo.
        if constexpr (requires { T::LateOrder; }) info.LateOrder = T::LateOrder;
    }
    Describe<T>::Members(builder);
    return true;
}

using EnumValues = std::initializer_list<EnumInfoTable::Value>;
bool AddEnumeration(std::string_view name, std::type_index type, EnumValues values);
template <class E>
bool AddEnumeration(std::string_view name, EnumValues values) {
    return AddEnumeration(name, typeid(E), values);
}

}  // namespace engine

// An entry is a bare name or a name with marks in parentheses. Speed becomes
// Add<&Self::Speed>("Speed"), and (Speed, Mark) becomes Add<&Self::Speed>("Speed", Mark).
#define ENGINE_MEMBER(Type, entry) ENGINE_CONCAT(ENGINE_MEMBER_, ENGINE_IS_PARENS(entry))(Type, entry)
#define ENGINE_MEMBER_0(Type, name) builder.template Add<&Type::name>(#name);
#define ENGINE_MEMBER_1(Type, entry) ENGINE_MEMBER_MARKED(Type, ENGINE_STRIP entry)
// This extra step lets ENGINE_STRIP expand first, so that its commas separate the name from the
// marks. __VA_OPT__ below drops the comma if there are no marks.
#define ENGINE_MEMBER_MARKED(Type, ...) ENGINE_MEMBER_MARKED_(Type, __VA_ARGS__)
#define ENGINE_MEMBER_MARKED_(Type, name, ...) builder.template Add<&Type::name>(#name __VA_OPT__(, ) __VA_ARGS__);
#define ENGINE_ENUM_VALUE(Type, name) {#name, int64_t(Type::name)},

// Belongs at global scope, after the full definition of Type, as it specialises a template of
// engine and opens a namespace. BaseClass is void for a class without a registered base. The
// registered name is Type exactly as written, with any namespace in front.
#define ENGINE_DESCRIBE(Type, BaseClass, isComponent, ...)                                         \
    template <>                                                                                    \
    struct engine::Describe<Type> {                                                                \
        using Self = Type;                                                                         \
        template <class Builder>                                                                   \
        static void Members([[maybe_unused]] Builder& builder) {                                   \
            FOR_EACH(ENGINE_MEMBER, Self, __VA_ARGS__)                                             \
        }                                                                                          \
    };                                                                                             \
    namespace engine::registrations {                                                              \
    static const bool ENGINE_UNIQUE(type) = engine::AddClass<Type, BaseClass, isComponent>(#Type); \
    }
