#pragma once
#include <vector>

namespace Rules {

// The entry for a value that the backend sent, which a list may lack.
template <class T, class Index>
T EntryOf(const std::vector<T>& list, Index index, T otherwise = {}) {
    return size_t(index) < list.size() ? list[size_t(index)] : otherwise;
}

}  // namespace Rules
