#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "backend/records/Equipment.h"

// A row of any leaderboard.
struct LeaderboardEntry {
    std::string Username, UserId;
    int64_t Rank = 0;
    double Score = 0;
    int TorvekSkin = 0, LunsaSkin = 0;
    int Level = 0;
    int Tag = 0;
    std::vector<Data::Equipment::EquipmentData> Loadout;
};
