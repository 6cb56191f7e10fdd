/*
 * Stores nothing: Instance returns null, and UpdateStatsAndTutorials ignores both its arguments.
 */
#pragma once
#include "backend/records/Statistic.h"

// Keeps the player's statistics.
class PlayerStatsManager {
public:
    static PlayerStatsManager* Instance() { return nullptr; }

    void UpdateStatsAndTutorials(Data::Statistic::Stat stat, double increment) {}
};
