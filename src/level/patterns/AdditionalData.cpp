/*
 * Holds whole records beside plain JSON values and builds a record the first time it is asked for.
 * From then on the one in _shared counts, and its entry among the values is null. Callers get the
 * very same record, so their changes are saved without another Set.
 */
#include "level/patterns/AdditionalData.h"

#include "engine/core/Log.h"

namespace {
// How a record names its type in a file: PathData, and SelectableData[] for a list.
std::string Mark(const ValueType& type) {
    return type.Kind == ValueKind::List ? Mark(*type.Element) + "[]" : type.Name();
}

JsonTree Marked(const ValueType& type, const void* value) {
    JsonTree tree = Json::ToTree(type, value), marked{{"$type", Mark(type)}};
    // An object's fields stand beside its "$type"; a list has no fields and goes under "$values".
    if (tree.is_object())
        marked.update(tree);
    else
        marked["$values"] = std::move(tree);
    return marked;
}
}  // namespace

void AdditionalData::Set(const std::string& key, JsonTree value) {
    // A record left here would overwrite the new value at the next writing.
    _shared.erase(key);
    ValueMap::Set(key, std::move(value));
}

void AdditionalData::Remove(const std::string& key) {
    _shared.erase(key);
    Values.erase(key);
}

std::shared_ptr<void> AdditionalData::Shared(const std::string& key, const ValueType& type) {
    if (auto known = _shared.find(key); known != _shared.end())
        return known->second.Type == &type ? known->second.Value : nullptr;
    const JsonTree* value = Values.Find(key);
    if (!value || value->is_null()) return nullptr;
    // The reader decides what is made, never the file.
    const JsonTree* mark = value->is_object() ? Json::Member(*value, "$type") : nullptr;
    if (!mark || *mark != Mark(type)) {
        Log::WarningOnce("{} holds no {}", key, Mark(type));
        return nullptr;
    }
    std::shared_ptr<void> record = type.Make();
    try {
        Json::FromTree(*value, type, record.get());
    } catch (const JsonError& error) {
        Log::WarningOnce("cannot read the value of {}: {}", key, error.what());
        // The value stays among the others untouched, so the next saving writes it as it was read.
        return nullptr;
    }
    // The empty entry keeps the key in place until Write fills it from the record.
    Values[key] = nullptr;
    _shared[key] = {record, &type};
    return record;
}

void engine::JsonForm<AdditionalData>::Write(const AdditionalData& data, JsonTree& tree) {
    JsonForm<ValueMap>::Write(data, tree);
    for (const auto& [key, record] : data._shared) tree[key] = Marked(*record.Type, record.Value.get());
}
void engine::JsonForm<AdditionalData>::Read(const JsonTree& tree, AdditionalData& data) {
    // Records of earlier contents would otherwise be written over what is read now.
    data._shared.clear();
    JsonForm<ValueMap>::Read(tree, data);
}
