#pragma once
#include <utility>

// How a player's level is told: the text's key, and its number. Beyond the last level the paragon level counts on.
inline std::pair<const char*, int> PlayerLevelText(int level, int paragonLevel) {
    if (paragonLevel < 1) return {"Common_Level", level};
    return {"Common_LevelParagon", paragonLevel};
}
