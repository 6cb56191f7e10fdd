#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "backend/records/Equipment.h"

namespace Backend::Request::Leaderboard {
struct Row;
}

// A row of any leaderboard. Other players chose these names: escape them where they are shown.
struct LeaderboardEntry {
    std::string Username, UserId;
    int64_t Rank = 0;  // 1 is the best
    double Score = 0;  // as it is shown
    int TorvekSkin = 0, LunsaSkin = 0;
    int Level = 0;
    int Tag = 0;
    std::vector<Data::Equipment::EquipmentData> Loadout;

    // Of a level's, a race's or a timed board. None for a row without rank or score.
    static std::optional<LeaderboardEntry> FromRow(const Backend::Request::Leaderboard::Row& row);
};
