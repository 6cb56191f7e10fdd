#pragma once
#include "engine/core/Registry.h"

namespace engine {

// In a list with one entry for each value of an enumeration: that of the value with this name. A list that is too
// short grows, an array cannot; null when there is no such entry.
inline void* NamedEntry(const Field& field, void* list, std::string_view name) {
    const EnumInfoTable* names = Registry::FindEnumeration(field.Marks.IndexedBy);
    const std::optional<int64_t> index = names ? names->Parse(name) : std::nullopt;
    if (!index || *index < 0 || *index > 4096) return nullptr;
    while (field.Type->Append && field.Type->Count(list) <= size_t(*index)) field.Type->Append(list);
    void* found = nullptr;
    int64_t place = 0;
    field.Type->ForEach(list, [&](const void*, void* entry) {
        if (place++ == *index) found = entry;
    });
    return found;
}

}  // namespace engine
