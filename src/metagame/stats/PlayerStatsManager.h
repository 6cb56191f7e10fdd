#pragma once
#include "backend/records/Level.h"
#include "backend/records/Statistic.h"

// Keeps the player's statistics.
class PlayerStatsManager {
public:
    static void UpdateStatsAndTutorials(Data::Statistic::Stat stat, double increment) {}
    static void CountCheckpoint(Data::Level::CheckpointGrade grade) {}
};
