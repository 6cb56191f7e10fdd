/*
 * Gives typed access to an enumeration's registered values. The table is built on first use and
 * then shared by all callers; values and names have matching indexes.
 */
#pragma once
#include <string_view>
#include <vector>

#include "engine/core/Registry.h"
#include "foundation/Engine.h"

// The values of a registered enumeration, ascending (negative ones last), and their names.
template <class T>
class EnumInfo {
public:
    using UnderlyingType = std::underlying_type_t<T>;

    static int Count() { return int(Values().size()); }
    static const std::vector<T>& Values() { return Get().Values; }
    static const std::vector<std::string_view>& Names() { return Get().Names; }
    // Searches instead of taking the first value, because negative ones stand last. With no values
    // the answer is T().
    static T MinValue() { return Count() ? *std::ranges::min_element(Values()) : T(); }
    static T MaxValue() { return Count() ? *std::ranges::max_element(Values()) : T(); }
    static T GetValue(int64_t number) { return T(number); }  // also one without a name

private:
    struct Table {
        std::vector<T> Values;
        std::vector<std::string_view> Names;
    };
    static const Table& Get() {
        static const Table table = Make();
        return table;
    }
    static Table Make() {
        // A copy, so that sorting leaves the registry's own order alone.
        auto values = EnumerationOf<T>().Values;
        // As unsigned, -1 becomes the largest number: 0, -1, 1, 2 sorts to 0, 1, 2, -1. Equal
        // numbers keep their registered order.
        std::ranges::stable_sort(values, {}, [](const auto& value) { return uint64_t(value.Number); });
        Table table;
        for (const auto& value : values) {
            table.Values.push_back(T(value.Number));
            table.Names.push_back(value.Name);
        }
        return table;
    }
};
