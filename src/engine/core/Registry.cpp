#include "engine/core/Registry.h"

#include <charconv>
#include <mutex>

#include <cxxabi.h>

#include "engine/core/Component.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

struct Tables {
    std::vector<std::unique_ptr<ClassInfo>> OwnedClasses;
    std::vector<std::unique_ptr<EnumInfoTable>> OwnedEnumerations;
    std::vector<const ClassInfo*> Classes;
    std::unordered_map<std::type_index, ClassInfo*> ByType;
    std::unordered_map<std::string_view, ClassInfo*> ByName;
    std::unordered_map<std::type_index, EnumInfoTable*> EnumerationByType;
    std::unordered_map<std::string_view, EnumInfoTable*> EnumerationByName;
    bool BasesAreResolved = false;
};
// Filled before main, so it is made on first use.
Tables& All() {
    static Tables tables;
    return tables;
}

// Classes register in any order; the bases are known once all have.
void ResolveBases() {
    Tables& all = All();
    if (all.BasesAreResolved) return;
    all.BasesAreResolved = true;
    for (auto& type : all.OwnedClasses) {
        auto base = all.ByType.find(type->BaseType);
        type->Base = base == all.ByType.end() ? nullptr : base->second;
        if (!type->Base && type->BaseType != typeid(void))
            Log::Error("{} has a base that is not registered", type->Name);
    }
}

}  // namespace

ClassInfo& Registry::Add(std::unique_ptr<ClassInfo> type) {
    Tables& all = All();
    ClassInfo& info = *type;
    all.BasesAreResolved = false;
    all.ByType[info.Type] = &info;
    // Records of different namespaces may share a name; a component's name is its own.
    auto [place, added] = all.ByName.try_emplace(info.Name, &info);
    if (!added && info.IsComponent) {
        if (place->second->IsComponent) Log::Error("two components are called {}", info.Name);
        place->second = &info;
    }
    all.Classes.push_back(&info);
    all.OwnedClasses.push_back(std::move(type));
    return info;
}

void Registry::Add(std::unique_ptr<EnumInfoTable> table) {
    Tables& all = All();
    std::stable_sort(table->Values.begin(), table->Values.end(),
                     [](const auto& a, const auto& b) { return a.Number < b.Number; });
    all.EnumerationByType[table->Type] = table.get();
    all.EnumerationByName.try_emplace(table->Name, table.get());
    all.OwnedEnumerations.push_back(std::move(table));
}

const ClassInfo* Registry::FindClass(std::string_view name) {
    ResolveBases();
    auto found = All().ByName.find(name);
    return found == All().ByName.end() ? nullptr : found->second;
}

const ClassInfo* Registry::FindClass(std::type_index type) {
    ResolveBases();
    auto found = All().ByType.find(type);
    return found == All().ByType.end() ? nullptr : found->second;
}

const EnumInfoTable* Registry::FindEnumeration(std::type_index type) {
    auto found = All().EnumerationByType.find(type);
    return found == All().EnumerationByType.end() ? nullptr : found->second;
}

const EnumInfoTable* Registry::FindEnumeration(std::string_view name) {
    auto found = All().EnumerationByName.find(name);
    return found == All().EnumerationByName.end() ? nullptr : found->second;
}

const std::vector<const ClassInfo*>& Registry::Classes() {
    ResolveBases();
    return All().Classes;
}

// ---- descriptions of types ----

namespace {
struct TypesInWork {
    std::recursive_mutex Lock;
    int Depth = 0;
    std::vector<std::atomic<bool>*> Finished;
};
TypesInWork& InWork() {
    static TypesInWork work;
    return work;
}
}  // namespace

MakingTypes::MakingTypes(std::atomic<bool>& isReady) {
    InWork().Lock.lock();
    ++InWork().Depth;
    InWork().Finished.push_back(&isReady);
}
MakingTypes::~MakingTypes() {
    TypesInWork& work = InWork();
    if (--work.Depth == 0) {
        for (std::atomic<bool>* isReady : work.Finished) isReady->store(true, std::memory_order_release);
        work.Finished.clear();
    }
    work.Lock.unlock();
}

const ClassInfo* ValueType::Class() const { return Registry::FindClass(Cpp); }
const EnumInfoTable* ValueType::Enumeration() const { return Registry::FindEnumeration(Cpp); }

namespace {
bool FindReference(const ValueType& type, std::vector<const ValueType*>& seen) {
    if (type.Kind == ValueKind::Reference || type.Kind == ValueKind::Binding) return true;
    if (std::find(seen.begin(), seen.end(), &type) != seen.end()) return false;
    seen.push_back(&type);
    if (type.Kind == ValueKind::List || type.Kind == ValueKind::Map || type.Kind == ValueKind::Optional)
        return FindReference(*type.Element, seen);
    if (type.Kind != ValueKind::Record) return false;
    for (const ClassInfo* info = type.Class(); info; info = info->Base)
        for (const Field& field : info->Fields)
            if (FindReference(*field.Type, seen)) return true;
    return false;
}
}  // namespace

bool ValueType::HoldsReferences() const {
    std::vector<const ValueType*> seen;
    if (!_holdsReferences) _holdsReferences = FindReference(*this, seen);
    return *_holdsReferences;
}

std::string ValueType::Name() const {
    std::unique_ptr<char, decltype(&std::free)> demangled(
        abi::__cxa_demangle(Cpp.name(), nullptr, nullptr, nullptr), std::free);
    std::string name = demangled ? demangled.get() : Cpp.name();
    if (Kind == ValueKind::Reference || Kind == ValueKind::Asset || Kind == ValueKind::SharedRecord)
        name = name.substr(name.find('<') + 1, name.rfind('>') - name.find('<') - 1);
    return name.substr(name.rfind(':') + 1);
}

bool SetReference(const ValueType& type, void* reference, Object* object) {
    if (!object || type.SetObject(reference, object)) return true;
    if (auto* component = dynamic_cast<Component*>(object)) return type.SetObject(reference, &component->Node());
    for (Component* component : static_cast<SceneObject*>(object)->Components())
        if (type.SetObject(reference, component)) return true;
    return false;
}

bool ClassInfo::Is(const ClassInfo& other) const {
    for (const ClassInfo* type = this; type; type = type->Base)
        if (type == &other) return true;
    return false;
}

namespace {
template <class Member>
ClassInfo::Found<Member> FindMember(const ClassInfo* type, std::vector<Member> ClassInfo::*list,
                                    std::string_view name, void* owner) {
    for (; type; type = type->Base) {
        for (const Member& member : type->*list)
            if (member.Name == name) return {&member, owner};
        if (owner && type->Base) owner = type->ToBase(owner);
    }
    return {};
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

void ClassInfo::ForEachField(void* owner, const std::function<void(const Field&, void*)>& each) const {
    if (Base) Base->ForEachField(owner ? ToBase(owner) : nullptr, each);
    for (const Field& field : Fields) each(field, owner);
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
    if (error == std::errc() && end == text.data() + text.size() && !text.empty()) return number;
    return {};
}

}  // namespace engine
