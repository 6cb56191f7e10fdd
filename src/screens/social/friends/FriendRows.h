#pragma once
#include "screens/social/friends/FriendEntry.h"

// The rows of one list of players. Those that are not needed wait in the list, switched off: they outlast every
// level, unlike what comes from the level's pool.
class FriendRows {
public:
    using Rows = std::vector<Ref<FriendEntry>>;

    FriendEntry& Add(const FriendEntry& original, Rectangle& list);  // blank, at the list's end
    void Clear();
    // Makes one spare row if there are fewer than so many in all.
    void PrepareOne(const FriendEntry& original, Rectangle& list, size_t wanted);
    void SetActive(bool active);

    // Puts them in this order at the end of their list.
    template <class IsBefore>
    void Sort(IsBefore isBefore) {
        std::ranges::stable_sort(_rows, isBefore, [](const Ref<FriendEntry>& row) -> FriendEntry& { return *row; });
        for (FriendEntry* row : _rows) row->Node().MoveToLast();
    }

    int Count() const { return int(_rows.size()); }
    bool IsEmpty() const { return _rows.empty(); }
    Rows::const_iterator begin() const { return _rows.begin(); }
    Rows::const_iterator end() const { return _rows.end(); }

private:
    Rows _rows, _spare;
};
