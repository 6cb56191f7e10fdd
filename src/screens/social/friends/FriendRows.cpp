/*
 * Hands out rows from a stock of spares and takes them back when a list is emptied, so that a list
 * can be rebuilt without cloning every row again.
 */
#include "screens/social/friends/FriendRows.h"

FriendEntry& FriendRows::Add(const FriendEntry& original, Rectangle& list) {
    // Clones only if no spare is left: with 3 rows in use 4 are wanted, and one spare is enough.
    PrepareOne(original, list, _rows.size() + 1);
    FriendEntry& row = *_rows.emplace_back(_spare.back());
    _spare.pop_back();
    row.Forget();
    row.Node().MoveToLast();
    row.Node().SetActive(true);
    return row;
}

void FriendRows::Clear() {
    SetActive(false);
    // Put back in reverse since Add takes from the end: rows A, B, C are stored as C, B, A, and A
    // is used first again. SetActive walks _rows, so it has to run before they are moved.
    _spare.insert(_spare.end(), _rows.rbegin(), _rows.rend());
    _rows.clear();
}

void FriendRows::PrepareOne(const FriendEntry& original, Rectangle& list, size_t wanted) {
    if (_rows.size() + _spare.size() >= wanted) return;
    _spare.emplace_back(Clone(&original, &list.Node()))->Node().SetActive(false);
}

void FriendRows::SetActive(bool active) {
    for (FriendEntry* row : _rows) row->Node().SetActive(active);
}
