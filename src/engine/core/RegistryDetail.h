// How the registration macros fill the tables of Registry.h. Nobody else includes this file.
#pragma once
#include <atomic>

namespace engine {

struct DateTime;

// ---- ValueType of every supported C++ type ----

template <class T> struct IsShared : std::false_type {};
template <class T> struct IsShared<std::shared_ptr<T>> : std::true_type { using Target = T; };
template <class T> struct IsRef : std::false_type {};
template <class T> struct IsRef<Ref<T>> : std::true_type { using Target = T; };
template <class T> struct IsOptional : std::false_type {};
template <class T> struct IsOptional<std::optional<T>> : std::true_type {};

template <class T> concept ListLike = requires(T t) {
    typename T::value_type; t.clear(); t.emplace_back(); t.size();
} && !std::is_same_v<T, std::string>;
template <class T> concept MapLike = requires(T t) {
    typename T::key_type; typename T::mapped_type; t.clear(); t.size();
};
template <class T> constexpr bool IsFixedArray = false;
template <class T, size_t N> constexpr bool IsFixedArray<std::array<T, N>> = true;

// A type that writes and reads its own JSON form specialises this, beside the type itself:
//   template <> struct engine::JsonForm<Recording> {
//       static constexpr bool Exists = true;
//       static void Write(const Recording&, nlohmann::ordered_json&);
//       static void Read(const nlohmann::ordered_json&, Recording&);  // may throw std::runtime_error
//   };
template <class T> struct JsonForm { static constexpr bool Exists = false; };
template <> struct JsonForm<DateTime> {  // {"$date": text}
    static constexpr bool Exists = true;
    static void Write(const DateTime&, nlohmann::ordered_json&);
    static void Read(const nlohmann::ordered_json&, DateTime&);
};
template <> struct JsonForm<std::vector<uint8_t>> {  // base64
    static constexpr bool Exists = true;
    static void Write(const std::vector<uint8_t>&, nlohmann::ordered_json&);
    static void Read(const nlohmann::ordered_json&, std::vector<uint8_t>&);
};

template <class T> ValueType MakeValueType() {
    ValueType v;
    v.Cpp = typeid(T);
    v.Size = sizeof(T);
    if constexpr (std::is_default_constructible_v<T>)
        v.Make = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
    if constexpr (std::is_default_constructible_v<T>)
        v.Transfer = [](void (*get)(const void*, void*), const void* from, void (*set)(void*, const void*), void* to) {
            T value{};
            get(from, &value);
            set(to, &value);
        };
    if constexpr (std::is_copy_assignable_v<T>)
        v.Copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    if constexpr (std::is_default_constructible_v<T> && std::is_move_assignable_v<T>)
        v.Clear = [](void* to) { *static_cast<T*>(to) = T(); };
    if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string> ||
                  std::is_same_v<T, Color> || IsRef<T>::value || IsShared<T>::value ||
                  std::is_same_v<T, Vector2> || std::is_same_v<T, Vector3> || std::is_same_v<T, Vector4>)
        v.Equal = [](const void* a, const void* b) { return *static_cast<const T*>(a) == *static_cast<const T*>(b); };

    if constexpr (JsonForm<T>::Exists) {
        v.Kind = ValueKind::Custom;
        v.WriteJson = [](const void* p, nlohmann::ordered_json& json) { JsonForm<T>::Write(*static_cast<const T*>(p), json); };
        v.ReadJson = [](const nlohmann::ordered_json& json, void* p) { JsonForm<T>::Read(json, *static_cast<T*>(p)); };
    } else if constexpr (std::is_same_v<T, bool>) v.Kind = ValueKind::Bool;
    else if constexpr (std::is_same_v<T, float>) v.Kind = ValueKind::Float;
    else if constexpr (std::is_same_v<T, double>) v.Kind = ValueKind::Double;
    else if constexpr (std::is_integral_v<T>) {
        static_assert(sizeof(T) == 4 || sizeof(T) == 8, "registered integers have 32 or 64 bits");
        v.Kind = sizeof(T) == 4 ? ValueKind::Int32 : ValueKind::Int64;
    } else if constexpr (std::is_enum_v<T>) {
        v.Kind = ValueKind::Enumeration;
        v.GetNumber = [](const void* p) { return int64_t(*static_cast<const T*>(p)); };
        v.SetNumber = [](void* p, int64_t n) { *static_cast<T*>(p) = T(n); };
    } else if constexpr (std::is_same_v<T, std::string>) v.Kind = ValueKind::Text;
    else if constexpr (std::is_same_v<T, Vector2>) v.Kind = ValueKind::Vector2;
    else if constexpr (std::is_same_v<T, Vector3>) v.Kind = ValueKind::Vector3;
    else if constexpr (std::is_same_v<T, Vector4>) v.Kind = ValueKind::Vector4;
    else if constexpr (std::is_same_v<T, Color>) v.Kind = ValueKind::Color;
    else if constexpr (std::is_same_v<T, Binding>) v.Kind = ValueKind::Binding;
    else if constexpr (std::is_same_v<T, nlohmann::ordered_json>) v.Kind = ValueKind::Json;
    else if constexpr (IsRef<T>::value) {
        using Target = typename IsRef<T>::Target;
        v.Kind = ValueKind::Reference;
        v.GetObject = [](const void* p) -> Object* {
            Target* target = static_cast<const T*>(p)->Get();
            if constexpr (std::is_base_of_v<Object, Target>) return target;
            else return dynamic_cast<Object*>(target);
        };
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
            if constexpr (std::is_default_constructible_v<Target>) {
                v.Element = &TypeOf<Target>();
                v.MakeAsset = [](void* p) -> void* { return (*static_cast<T*>(p) = std::make_shared<Target>()).get(); };
            }
            v.GetAsset = [](const void* p) { return std::shared_ptr<Asset>(*static_cast<const T*>(p)); };
            v.SetAsset = [](void* p, const std::shared_ptr<Asset>& asset) {
                auto target = std::dynamic_pointer_cast<Target>(asset);
                if (asset && !target) return false;
                *static_cast<T*>(p) = target;
                return true;
            };
        } else {
            v.Kind = ValueKind::SharedRecord;
            v.Element = &TypeOf<Target>();
            v.GetShared = [](const void* p, std::type_index& actual) -> void* {
                Target* target = static_cast<const T*>(p)->get();
                if (!target) return nullptr;
                actual = typeid(*target);
                if constexpr (std::is_polymorphic_v<Target>) return dynamic_cast<void*>(target);
                else return target;
            };
            v.MakeShared = [](void* p, const ClassInfo* type) {
                auto& pointer = *static_cast<T*>(p);
                if (!type) return pointer.reset();
                std::shared_ptr<void> made = type->CreateShared();
                void* address = made.get();
                while (type && type->Type != typeid(Target)) {
                    address = type->Base ? type->ToBase(address) : nullptr;
                    type = type->Base;
                }
                if (!type) throw std::logic_error("a record of another type");
                pointer = T(made, static_cast<Target*>(address));
            };
        }
    } else if constexpr (IsOptional<T>::value) {
        using Element = typename T::value_type;
        v.Kind = ValueKind::Optional;
        v.Element = &TypeOf<Element>();
        v.Count = [](const void* p) { return size_t(static_cast<const T*>(p)->has_value()); };
        v.ForEach = [](void* p, const std::function<void(const void*, void*)>& each) {
            if (auto& value = *static_cast<T*>(p)) each(nullptr, &*value);
        };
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
        v.Insert = [](void* p, const void* key) -> void* {
            return &(*static_cast<T*>(p))[*static_cast<const KeyType*>(key)];
        };
    } else if constexpr (IsFixedArray<T>) {
        using Element = typename T::value_type;
        v.Kind = ValueKind::List;  // without Append: elements are written in place
        v.Element = &TypeOf<Element>();
        v.Count = [](const void* p) { return static_cast<const T*>(p)->size(); };
        v.ForEach = [](void* p, const std::function<void(const void*, void*)>& each) {
            for (auto& element : *static_cast<T*>(p)) each(nullptr, &element);
        };
    } else if constexpr (ListLike<T>) {
        static_assert(!std::is_same_v<T, std::vector<bool>>, "use a list of another type");
        v.Kind = ValueKind::List;
        v.Element = &TypeOf<typename T::value_type>();
        v.Count = [](const void* p) { return size_t(static_cast<const T*>(p)->size()); };
        v.ForEach = [](void* p, const std::function<void(const void*, void*)>& each) {
            for (auto& element : *static_cast<T*>(p)) each(nullptr, &element);
        };
        v.Append = [](void* p) -> void* {
            auto& list = *static_cast<T*>(p);
            list.emplace_back();
            return &list.back();
        };
    } else v.Kind = ValueKind::Record;
    return v;
}

// Descriptions are made on first use, also by the worker's thread, and may refer to each other. Nobody
// else sees one before the outermost is finished.
class MakingTypes {
public:
    explicit MakingTypes(std::atomic<bool>& isReady);
    ~MakingTypes();
};

template <class T> const ValueType& TypeOf() {
    static ValueType value;
    static std::atomic<bool> isReady;
    if (!isReady.load(std::memory_order_acquire)) {
        MakingTypes making(isReady);
        if constexpr (!std::is_void_v<T>)
            if (value.Cpp == typeid(void)) {
                value.Cpp = typeid(T);  // before the rest: a record may hold lists of itself
                value = MakeValueType<T>();
            }
    }
    return value;
}

// ---- members ----

template <class M> struct MemberTraits;
template <class C, class T> struct MemberTraits<T C::*> { using Owner = C; using Type = T; };
template <class C, class R> struct MemberTraits<R (C::*)()> { using Owner = C; using Argument = void; };
template <class C, class R> struct MemberTraits<R (C::*)() const> { using Owner = C; using Argument = void; using Result = R; };
template <class C, class R, class A> struct MemberTraits<R (C::*)(A)> { using Owner = C; using Argument = A; };
template <class C, class R, class A> struct MemberTraits<R (C::*)(A) const> { using Owner = C; using Argument = A; };
template <class C, class R> struct MemberTraits<R (C::*)() noexcept> : MemberTraits<R (C::*)()> {};

template <class T> struct Describe;  // the member list of one class

template <class T> class ClassBuilder {
public:
    explicit ClassBuilder(ClassInfo& info) : _info(info) {}

    template <auto Member, class... Marks> void Add(std::string_view name, Marks... marks) {
        using Traits = MemberTraits<decltype(Member)>;
        using Owner = typename Traits::Owner;
        FieldMarks all;
        (marks(all), ...);
        // The member may belong to a base that is not registered itself.
        if constexpr (std::is_member_object_pointer_v<decltype(Member)>) {
            _info.Fields.push_back({name, &TypeOf<typename Traits::Type>(),
                [](void* owner) -> void* { return &(static_cast<T*>(owner)->*Member); }, std::move(all)});
        } else if constexpr (requires { typename Traits::Result; } && !std::is_void_v<ResultOf<Traits>>) {
            using Value = std::remove_cvref_t<ResultOf<Traits>>;
            _info.Properties.push_back({name, &TypeOf<Stored<Value>>(), [](const void* owner, void* value) {
                *static_cast<Stored<Value>*>(value) = (static_cast<const T*>(owner)->*Member)();
            }, nullptr, std::move(all)});
        } else {
            using Argument = typename Traits::Argument;
            if constexpr (std::is_void_v<Argument>) {
                _info.Operations.push_back({name, &TypeOf<void>(),
                    [](void* owner, const void*) { (static_cast<T*>(owner)->*Member)(); }, std::move(all)});
            } else {
                using Value = Stored<std::remove_cvref_t<Argument>>;
                auto call = [](void* owner, const void* argument) {
                    (static_cast<T*>(owner)->*Member)(*static_cast<const Value*>(argument));
                };
                _info.Operations.push_back({name, &TypeOf<Value>(), call, std::move(all)});
                for (Property& property : _info.Properties)
                    if (IsSetterOf(name, property.Name) && property.Type == &TypeOf<Value>())
                        property.Set = call;
            }
        }
        (void)sizeof(Owner);
    }

private:
    static bool IsSetterOf(std::string_view setter, std::string_view property) {
        if (!setter.starts_with("Set")) return false;
        setter.remove_prefix(3);
        return setter == property || (property.starts_with("Is") && setter == property.substr(2));
    }
    template <class Traits> struct ResultHolder { using Type = void; };
    template <class Traits> requires requires { typename Traits::Result; }
    struct ResultHolder<Traits> { using Type = typename Traits::Result; };
    template <class Traits> using ResultOf = typename ResultHolder<Traits>::Type;
    // Operations take and give pointers; tables hold them as Ref. Views of texts are held as texts.
    template <class V> struct StoredHolder {
        using Type = std::conditional_t<std::is_same_v<V, std::string_view>, std::string, V>;
    };
    template <class V> struct StoredHolder<V*> { using Type = Ref<V>; };
    template <class V> using Stored = typename StoredHolder<V>::Type;

    ClassInfo& _info;
};

// A hook that T or a base overrides has another type than Component's own. Hooks must be public.
template <class T, class Root> constexpr uint32_t HooksOf() {
    uint32_t hooks = 0;
#define ENGINE_HOOK(name) \
    if constexpr (!std::is_same_v<decltype(&T::On##name), decltype(&Root::On##name)>) hooks |= Hook##name;
        ENGINE_HOOK(Start) ENGINE_HOOK(PhysicsStep) ENGINE_HOOK(Frame) ENGINE_HOOK(LateFrame)
        ENGINE_HOOK(TriggerEntered) ENGINE_HOOK(TriggerStaying) ENGINE_HOOK(TriggerExited)
        ENGINE_HOOK(ContactBegan) ENGINE_HOOK(ContactStaying) ENGINE_HOOK(ContactEnded)
        ENGINE_HOOK(AppPaused) ENGINE_HOOK(AppFocus)
#undef ENGINE_HOOK
    return hooks;
}

template <class T, class BaseClass, bool IsComponentClass> bool AddClass(std::string_view name) {
    auto owned = std::make_unique<ClassInfo>();
    ClassInfo& info = *owned;
    info.Name = name.substr(name.rfind(':') + 1);
    info.Type = typeid(T);
    info.IsComponent = IsComponentClass;
    if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>) {
        info.Create = []() -> void* { return new T(); };
        if constexpr (!IsComponentClass)
            info.CreateShared = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
    }
    if constexpr (!std::is_void_v<BaseClass>) {
        static_assert(std::is_base_of_v<BaseClass, T>);
        info.BaseType = typeid(BaseClass);
        info.ToBase = [](void* object) -> void* { return static_cast<BaseClass*>(static_cast<T*>(object)); };
    }
    if constexpr (IsComponentClass) {
        info.Hooks = HooksOf<T, Component>();
        info.ToObject = [](void* object) -> Object* { return static_cast<T*>(object); };
        info.FromObject = [](Object* object) -> void* { return dynamic_cast<T*>(object); };
        if constexpr (requires { T::LateOrder; }) info.LateOrder = T::LateOrder;
    }
    ClassBuilder<T> builder(info);
    Describe<T>::Members(builder);
    Registry::Add(std::move(owned));
    return true;
}

template <class E> bool AddEnumeration(std::string_view name, std::vector<EnumInfoTable::Value> values) {
    auto table = std::make_unique<EnumInfoTable>();
    table->Name = name.substr(name.rfind(':') + 1);
    table->Type = typeid(E);
    table->Underlying = &TypeOf<std::conditional_t<sizeof(E) == 8, int64_t, int32_t>>();
    table->Values = std::move(values);
    Registry::Add(std::move(table));
    return true;
}

}  // namespace engine

#define ENGINE_MEMBER(Type, entry) ENGINE_CONCAT(ENGINE_MEMBER_, ENGINE_IS_PARENS(entry))(Type, entry)
#define ENGINE_MEMBER_0(Type, name) builder.template Add<&Type::name>(#name);
#define ENGINE_MEMBER_1(Type, entry) ENGINE_MEMBER_MARKED(Type, ENGINE_STRIP entry)
#define ENGINE_MEMBER_MARKED(Type, ...) ENGINE_MEMBER_MARKED_(Type, __VA_ARGS__)
#define ENGINE_MEMBER_MARKED_(Type, name, ...) builder.template Add<&Type::name>(#name __VA_OPT__(,) __VA_ARGS__);
#define ENGINE_ENUM_VALUE(Type, name) {#name, int64_t(Type::name)},

#define ENGINE_DESCRIBE(Type, BaseClass, isComponent, ...)                                    \
    template <> struct engine::Describe<Type> {                                              \
        using Self = Type;                                                                   \
        template <class Builder> static void Members([[maybe_unused]] Builder& builder) {    \
            FOR_EACH(ENGINE_MEMBER, Self, __VA_ARGS__)                                       \
        }                                                                                    \
    };                                                                                       \
    namespace engine::registrations {                                                        \
    static const bool ENGINE_UNIQUE(type) = engine::AddClass<Type, BaseClass, isComponent>(#Type); \
    }
