#pragma once
#include <vector>

// How often patterns of one difficulty come, from each distance on.
struct LevelPatternDifficultySpawnChance {
    struct DistanceSpawnChances {
        float Distance = 0;
        float WeightStart = 1, WeightOnUse = 1, WeightIncrease = 1;
    };
    int Difficulty = 0;  // flags of PatternDifficulty
    std::vector<DistanceSpawnChances> SpawnChancePerDistance{{}};
};

// Spacing of the checkpoints after those that the difficulties bring.
struct CheckpointData {
    float StartingDistanceAfterLast = 5000;
    float DistanceProgressionAfterLast = 1500;
};
