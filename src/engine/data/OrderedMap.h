/*
 * Pairs lie in a vector in order of arrival, and a hash map leads from each key to its position
 * there. Lookups go through the hash map, walks and comparisons through the vector. Each change
 * must update both, and keys must not be altered while walking, or the positions no longer fit.
 */
#pragma once
#include <functional>
#include <initializer_list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

// A map that keeps the order in which its keys came. Replacing a value keeps its place; removing and
// adding again puts it last. Walk it as pairs: for (auto& [key, value] : map).
template <class K, class V>
class OrderedMap {
public:
    using key_type = K;
    using mapped_type = V;
    using value_type = std::pair<K, V>;
    using iterator = typename std::vector<value_type>::iterator;
    using const_iterator = typename std::vector<value_type>::const_iterator;
    // Texts are looked up without making a copy.
    using Lookup = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, const K&>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> items) {
        // A repeated key keeps its first place and takes the last value: a:1, b:2, a:3 gives a:3,
        // b:2.
        for (const value_type& item : items) (*this)[item.first] = item.second;
    }

    iterator begin() { return _items.begin(); }
    iterator end() { return _items.end(); }
    const_iterator begin() const { return _items.begin(); }
    const_iterator end() const { return _items.end(); }
    size_t size() const { return _items.size(); }
    bool empty() const { return _items.empty(); }
    void clear() { _items.clear(), _index.clear(); }

    bool contains(Lookup key) const { return _index.contains(key); }
    // The pointer holds only until a key is added or erased, since the vector may move its items.
    V* Find(Lookup key) {
        auto found = _index.find(key);
        return found == _index.end() ? nullptr : &_items[found->second].second;
    }
    const V* Find(Lookup key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    V ValueOr(Lookup key, V otherwise) const {
        const V* found = Find(key);
        return found ? *found : otherwise;
    }
    V& operator[](const K& key) {
        // The size before adding is the position the new pair will get; for a known key it is
        // ignored.
        auto [place, added] = _index.try_emplace(key, _items.size());
        if (added) _items.emplace_back(key, V());
        return _items[place->second].second;
    }
    V& at(Lookup key) {
        if (V* found = Find(key)) return *found;
        throw std::out_of_range("no such key in a map");
    }
    const V& at(Lookup key) const { return const_cast<OrderedMap*>(this)->at(key); }
    bool erase(Lookup key) {
        auto found = _index.find(key);
        if (found == _index.end()) return false;
        size_t place = found->second;
        _index.erase(found);
        _items.erase(_items.begin() + long(place));
        // Items behind the gap moved up by one: without the first of a, b, c, the positions of b
        // and c go from 1 and 2 to 0 and 1. Erasing therefore takes time in proportion to the
        // size.
        for (auto& [k, p] : _index)
            if (p > place) --p;
        return true;
    }
    // Order counts: equal pairs in another order are not equal.
    bool operator==(const OrderedMap& other) const { return _items == other._items; }

private:
    std::vector<value_type> _items;
    struct TextHash {
        using is_transparent = void;
        // Lookup by string_view needs both this transparent hash and the equal_to<> below.
        size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    using Hash = std::conditional_t<std::is_same_v<K, std::string>, TextHash, std::hash<K>>;
    std::unordered_map<K, size_t, Hash, std::equal_to<>> _index;
};

}  // namespace engine
