/*
 * Gives typed access to a map of JSON values by key and converts the whole map to and from a tree.
 * A typed getter looks the value up, lets Json convert it and passes both through Noted, which
 * warns if a value was there but could not be read. Absent and null values come back empty without
 * a warning.
 */
#include "engine/core/Log.h"
#include "engine/data/Json.h"

namespace engine {

namespace {
template <class T>
std::optional<T> Noted(const std::string& key, const JsonTree* value, std::optional<T> read) {
    // The replace handler keeps dump from throwing on invalid UTF-8 while the warning is written.
    if (value && !read)
        Log::WarningOnce("cannot read the value {} of {}",
                         value->dump(-1, ' ', false, JsonTree::error_handler_t::replace), key);
    return read;
}
}  // namespace

const JsonTree* ValueMap::Find(const std::string& key) const {
    const JsonTree* value = Values.Find(key);
    return value && !value->is_null() ? value : nullptr;
}

std::optional<int> ValueMap::Integer(const std::string& key) const {
    const JsonTree* value = Find(key);
    std::optional<int64_t> number = value ? Json::AsInteger(*value) : std::nullopt;
    // 3000000000 does not survive the cast to int, so it counts as unreadable instead of wrapping.
    if (number && *number != int(*number)) number.reset();
    return Noted<int>(key, value, number);
}
std::optional<float> ValueMap::Number(const std::string& key) const {
    const JsonTree* value = Find(key);
    return Noted<float>(key, value, value ? Json::AsNumber(*value) : std::nullopt);
}
std::optional<bool> ValueMap::Flag(const std::string& key) const {
    const JsonTree* value = Find(key);
    return Noted<bool>(key, value, value ? Json::AsFlag(*value) : std::nullopt);
}
std::optional<std::string> ValueMap::Text(const std::string& key) const {
    const JsonTree* value = Find(key);
    return Noted<std::string>(key, value, value ? Json::AsText(*value) : std::nullopt);
}

void JsonForm<ValueMap>::Write(const ValueMap& map, JsonTree& tree) { tree = Json::ToTree(map.Values); }
void JsonForm<ValueMap>::Read(const JsonTree& tree, ValueMap& map) {
    map.Values = tree.is_null() ? decltype(map.Values)() : Json::FromTree<decltype(map.Values)>(tree);
}

}  // namespace engine
