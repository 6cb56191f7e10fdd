#pragma once
#include <type_traits>

// For any kind of map.

template <class Map, class Default>
typename Map::mapped_type GetOrDefault(const Map& map, const typename Map::key_type& key, Default otherwise) {
    if (map.contains(key)) return map.at(key);
    if constexpr (std::is_invocable_v<Default>)
        return otherwise();
    else
        return otherwise;
}

// Adds to the key's number, or to its list.
template <class Map, class Value>
void UpdateOrAdd(Map& map, const typename Map::key_type& key, Value value) {
    if constexpr (std::is_arithmetic_v<typename Map::mapped_type>)
        map[key] += value;
    else
        map[key].push_back(value);
}
