/*
 * Keeps entries in the order they were added, with a running sum of their weights, so that the
 * total needs no pass over the list.
 */
#pragma once
#include <vector>

#include "engine/core/Random.h"
#include "foundation/Engine.h"

// Items with weights, for averages and for a weighted choice.
template <class T>
class WeightedList {
public:
    int Count() const { return int(_entries.size()); }
    int TotalWeight() const { return _totalWeight; }
    void Add(int weight, T item) {
        _entries.push_back({weight, std::move(item)});
        _totalWeight += weight;
    }
    // 0 and T() when there is no such entry.
    int GetWeight(int index) const { return IsValidIndex(index) ? _entries[size_t(index)].Weight : 0; }
    T GetItem(int index) const { return IsValidIndex(index) ? _entries[size_t(index)].Item : T(); }

    // The draw is used up entry by entry, and the one that brings it to 0 or below is chosen. With
    // weights 2 and 3, a draw of 4 leaves 2 and then -1: the second entry. An empty list gives
    // T().
    T PickRandom() const {
        int64_t rest = Random::RangeInclusive(0, _totalWeight);
        for (const Weighted& entry : _entries)
            if ((rest -= entry.Weight) <= 0) return entry.Item;
        return T();
    }

private:
    struct Weighted {
        int Weight;
        T Item;
    };
    bool IsValidIndex(int index) const { return index >= 0 && index < Count(); }

    std::vector<Weighted> _entries;
    int _totalWeight = 0;
};
