/*
 * Holds the tables of registered classes and enumerations and answers lookups by name or C++ type.
 * A ClassTable collects a class's members and hands them to Registry::Add when it is destroyed;
 * bases are linked later, at the first class lookup. The rest works on these descriptions: it
 * builds each ValueType once, sets references, creates records, and finds or visits members,
 * moving the owner's address from class to base as it climbs.
 */
#include "engine/core/Registry.h"

#include <charconv>
#include <mutex>

#include <cxxabi.h>

#include "engine/core/Component.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

struct Tables {
    // Owns the infos on the heap, so the plain pointers in the other tables stay valid while this
    // vector grows.
    std::vector<std::unique_ptr<ClassInfo>> OwnedClasses;
    std::vector<const ClassInfo*> Classes;
    std::unordered_map<std::type_index, ClassInfo*> ByType;
    std::unordered_map<std::string_view, ClassInfo*> ByName;
    std::unordered_map<std::type_index, EnumInfoTable> Enumerations;
    bool BasesAreResolved = false;
};
// Filled before main, so it is made on first use.
Tables& Registered() {
    static Tables tables;
    return tables;
}

// Classes register in any order; the bases are known once all have.
void ResolveBases() {
    Tables& all = Registered();
    // Add lowers the flag, so a class registered after a lookup makes the next one link all bases
    // again.
    if (all.BasesAreResolved) return;
    all.BasesAreResolved = true;
    for (auto& type : all.OwnedClasses) {
        auto base = all.ByType.find(type->BaseType);
        type->Base = base == all.ByType.end() ? nullptr : base->second;
        if (!type->Base && type->BaseType != typeid(void))
            Log::Error("{} has a base that is not registered", type->Name);
    }
}

// Registering happens before main, where nothing could catch an exception and a line in the log would be overlooked.
[[noreturn]] void RefuseSecond(std::string_view name) {
    fmt::print(stderr, "{} is registered twice\n", name);
    std::abort();
}

// Without a colon rfind gives npos, and npos + 1 is 0, so the whole name stays. The result is a
// view into the text passed in, which must outlive it.
std::string_view WithoutNamespaces(std::string_view name) { return name.substr(name.rfind(':') + 1); }

bool IsSetterOf(const Operation& operation, const Property& property) {
    // Types are compared by address, which relies on there being one ValueType per C++ type.
    if (!operation.Name.starts_with("Set") || operation.Argument != property.Type) return false;
    std::string_view name = operation.Name.substr(3);
    // A property `IsOpen` accepts both `SetIsOpen` and `SetOpen`.
    return name == property.Name || (property.Name.starts_with("Is") && name == property.Name.substr(2));
}

void FindSetters(ClassInfo& type) {
    for (Property& property : type.Properties)
        for (const Operation& operation : type.Operations)
            if (IsSetterOf(operation, property)) {
                // The search goes on after a match, so of two fitting setters the one listed last
                // stays.
                property.Set = operation.Call;
                property.HasPublicSetter = !operation.Marks.Private;
            }
}

}  // namespace

ClassInfo& Registry::Add(std::unique_ptr<ClassInfo> type) {
    Tables& all = Registered();
    ClassInfo& info = *type;
    FindSetters(info);
    all.BasesAreResolved = false;
    // Two file-local types of one name count as one type, and the fields of one would be read in the other.
    if (!all.ByType.try_emplace(info.Type, &info).second) RefuseSecond(info.Name);
    // Records of different namespaces may share a name; a component's name is its own.
    auto [place, added] = all.ByName.try_emplace(info.Name, &info);
    // A component takes the short name over from a record, whichever came first; between two
    // records the first keeps it. The one that loses the name is still found by type.
    if (!added && info.IsComponent) {
        if (place->second->IsComponent) RefuseSecond(info.Name);
        place->second = &info;
    }
    all.Classes.push_back(&info);
    all.OwnedClasses.push_back(std::move(type));
    return info;
}

ClassTable::ClassTable(std::string_view name, std::type_index type)
    : _info(new ClassInfo{.Name = WithoutNamespaces(name), .Type = type}) {}
ClassTable::~ClassTable() { Registry::Add(std::move(_info)); }

// The reference points into the vector and holds only until the next field is added. AddProperty
// and AddOperation work the same way.
Field& ClassTable::AddField(std::string_view name, const ValueType& type, decltype(Field::Address) address) {
    return _info->Fields.emplace_back(name, &type, address, FieldMarks{.Private = name.starts_with('_')});
}
Property& ClassTable::AddProperty(std::string_view name, const ValueType& type, decltype(Property::Get) get) {
    return _info->Properties.emplace_back(name, &type, get);
}
Operation& ClassTable::AddOperation(std::string_view name, const ValueType& argument, decltype(Operation::Call) call) {
    return _info->Operations.emplace_back(name, &argument, call);
}

bool AddEnumeration(std::string_view name, std::type_index type, EnumValues values) {
    if (Registered().Enumerations.contains(type)) RefuseSecond(name);
    EnumInfoTable& table = Registered().Enumerations[type] = {WithoutNamespaces(name), values};
    // Stable, so that names sharing a number keep their declared order: A=1, B=0, C=1 becomes B,
    // A, C, and ToText(1) answers A.
    std::stable_sort(table.Values.begin(), table.Values.end(),
                     [](const auto& a, const auto& b) { return a.Number < b.Number; });
    // The value only gives ENUMERATION something to initialise a static with, which is what runs
    // the registration.
    return true;
}

const ClassInfo* Registry::FindClass(std::string_view name) {
    ResolveBases();
    auto found = Registered().ByName.find(name);
    return found == Registered().ByName.end() ? nullptr : found->second;
}

const ClassInfo* Registry::FindClass(std::type_index type) {
    ResolveBases();
    auto found = Registered().ByType.find(type);
    return found == Registered().ByType.end() ? nullptr : found->second;
}

const EnumInfoTable* Registry::FindEnumeration(std::type_index type) {
    auto found = Registered().Enumerations.find(type);
    return found == Registered().Enumerations.end() ? nullptr : &found->second;
}

const std::vector<const ClassInfo*>& Registry::Classes() {
    ResolveBases();
    return Registered().Classes;
}

// ---- descriptions of types ----

void DescribeOnce(ValueType& value, std::atomic<bool>& isReady, std::type_index type, void (*describe)(ValueType&)) {
    // Recursive, because describing a type may ask for the types inside it on the same thread.
    static std::recursive_mutex lock;
    static std::vector<std::atomic<bool>*> begun;
    std::lock_guard guard(lock);
    if (value.Cpp == type) return;  // perhaps not finished: a record may hold lists of itself
    // Set before describing, so that a type that contains itself returns at the check above
    // instead of recursing without end.
    value.Cpp = type;
    bool isOutermost = begun.empty();
    begun.push_back(&isReady);
    describe(value);
    // Inner types wait for the outermost one. For a record R with a list of R, the list is
    // finished first but points to the unfinished R; its flag is raised only together with R's, so
    // a raised flag means that all it leads to is ready.
    if (!isOutermost) return;
    // The exchange empties the list, which makes the next call an outermost one again. The release
    // order publishes the finished descriptions along with the flag.
    for (std::atomic<bool>* one : std::exchange(begun, {})) one->store(true, std::memory_order_release);
}

#define ENGINE_DEFINE_TYPE(T) template const ValueType& TypeOf<T>();
ENGINE_COMMON_TYPES(ENGINE_DEFINE_TYPE)

std::shared_ptr<void> ValueType::Make() const { return {New(), Delete}; }
const ClassInfo* ValueType::Class() const { return Registry::FindClass(Cpp); }
const EnumInfoTable* ValueType::Enumeration() const { return Registry::FindEnumeration(Cpp); }

namespace {
bool FindReference(const ValueType& type, std::vector<const ValueType*>& seen) {
    if (type.Kind == ValueKind::Reference || type.Kind == ValueKind::Binding) return true;
    // A type met before adds nothing new, and stopping here ends the recursion for records that
    // contain themselves.
    if (std::find(seen.begin(), seen.end(), &type) != seen.end()) return false;
    seen.push_back(&type);
    if (type.Kind == ValueKind::List || type.Kind == ValueKind::Map || type.Kind == ValueKind::Optional)
        return FindReference(*type.Element, seen);
    // Shared records and assets end here with false: what they point to is not searched.
    if (type.Kind != ValueKind::Record) return false;
    for (const ClassInfo* info = type.Class(); info; info = info->Base)
        for (const Field& field : info->Fields)
            if (FindReference(*field.Type, seen)) return true;
    return false;
}
}  // namespace

bool ValueType::HoldsReferences() const {
    // The answer is worked out once and kept. A record that is not registered counts as holding
    // none, so the classes inside must be registered before the first call.
    if (!_holdsReferences) {
        std::vector<const ValueType*> seen;
        _holdsReferences = FindReference(*this, seen);
    }
    return *_holdsReferences;
}

std::string ValueType::Name() const {
    // The demangler allocates with malloc, hence std::free. On failure it gives null, and the raw
    // type name is used.
    std::unique_ptr<char, decltype(&std::free)> demangled(abi::__cxa_demangle(Cpp.name(), nullptr, nullptr, nullptr),
                                                          std::free);
    std::string name = demangled ? demangled.get() : Cpp.name();
    // Keeps what stands between the outer angle brackets: `engine::Ref<engine::Button>` becomes
    // `engine::Button`, and then `Button`.
    if (Kind == ValueKind::Reference || Kind == ValueKind::Asset || Kind == ValueKind::SharedRecord)
        name = name.substr(name.find('<') + 1, name.rfind('>') - name.find('<') - 1);
    return std::string(WithoutNamespaces(name));
}

bool SetReference(const ValueType& type, void* reference, Object* object) {
    // Without an object this counts as success and leaves the reference untouched.
    if (!object || type.SetObject(reference, object)) return true;
    // From a component only its scene object is tried as a substitute, not its sibling components.
    if (auto* component = dynamic_cast<Component*>(object)) return type.SetObject(reference, &component->Node());
    // The cast relies on an Object that is no Component being a SceneObject. The order of its
    // components decides which fitting one is taken.
    for (Component* component : static_cast<SceneObject*>(object)->Components())
        if (type.SetObject(reference, component)) return true;
    return false;
}

bool ClassInfo::Is(const ClassInfo& other) const {
    // Comparing addresses is enough, as a type has only one ClassInfo. A class counts as being
    // itself.
    for (const ClassInfo* type = this; type; type = type->Base)
        if (type == &other) return true;
    return false;
}

std::shared_ptr<void> ClassInfo::CreateShared(std::type_index as) const {
    // Owned from the start with the actual class's Delete, so the record is freed even if the loop
    // below throws.
    std::shared_ptr<void> made(Create(), Delete);
    void* address = made.get();
    for (const ClassInfo* type = this; type->Type != as; type = type->Base) {
        if (!type->Base) throw std::logic_error("a record of another type");
        address = type->ToBase(address);
    }
    // Shares ownership with `made` but points to the base part, so the last owner still deletes
    // the record as its actual class.
    return {made, address};
}

namespace {
template <class Member>
ClassInfo::Found<Member> FindMember(const ClassInfo* type, std::vector<Member> ClassInfo::* list, std::string_view name,
                                    void* owner) {
    // Searches from the class upwards, so a member of a derived class hides one of the same name
    // in its base. The owner may be null when only the description is wanted.
    for (; type; type = type->Base) {
        for (const Member& member : type->*list)
            if (member.Name == name) return {&member, owner};
        if (owner && type->Base) owner = type->ToBase(owner);
    }
    return {};
}

template <class Member>
void Visit(const ClassInfo& type, std::vector<Member> ClassInfo::* list, void* owner,
           const ClassInfo::Visitor<Member>& each) {
    // Recursion puts the base's members first. A name listed in both classes is visited twice,
    // whereas FindMember stops at the derived one.
    if (type.Base) Visit(*type.Base, list, type.ToBase(owner), each);
    for (const Member& member : type.*list) each(member, owner);
}
}  // namespace

ClassInfo::Found<Field> ClassInfo::FindField(std::string_view name, void* owner) const {
    return FindMember(this, &ClassInfo::Fields, name, owner);
}
ClassInfo::Found<Property> ClassInfo::FindProperty(std::string_view name, void* owner) const {
    return FindMember(this, &ClassInfo::Properties, name, owner);
}
ClassInfo::Found<Operation> ClassInfo::FindOperation(std::string_view name, void* owner) const {
    return FindMember(this, &ClassInfo::Operations, name, owner);
}

void ClassInfo::ForEachField(void* owner, const Visitor<Field>& each) const {
    Visit(*this, &ClassInfo::Fields, owner, each);
}
void ClassInfo::ForEachProperty(void* owner, const Visitor<Property>& each) const {
    Visit(*this, &ClassInfo::Properties, owner, each);
}
void ClassInfo::ForEachOperation(void* owner, const Visitor<Operation>& each) const {
    Visit(*this, &ClassInfo::Operations, owner, each);
}

std::string EnumInfoTable::ToText(int64_t number) const {
    for (const Value& value : Values)
        if (value.Number == number) return std::string(value.Name);
    return std::to_string(number);
}

std::optional<int64_t> EnumInfoTable::Parse(std::string_view text) const {
    for (const Value& value : Values)
        if (value.Name == text) return value.Number;
    int64_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text has to be a number: "12" gives 12, while "12x" and an empty text give
    // nothing. Numbers without a name are accepted, so what ToText prints for them can be read
    // back.
    if (error == std::errc() && end == text.data() + text.size() && !text.empty()) return number;
    return {};
}

}  // namespace engine
