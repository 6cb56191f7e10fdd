#pragma once
#include <vector>

// The weight of a difficulty from one distance on.
struct DistanceSpawnChances {
    float Distance = 0;
    int WeightStart = 0;
    int WeightOnUse = 0;     // after it was drawn
    int WeightIncrease = 0;  // with every draw
};

// How often patterns of one difficulty come.
struct LevelPatternDifficultySpawnChance {
    int Difficulty = 0;                                        // a flag of PatternDifficulty
    std::vector<DistanceSpawnChances> SpawnChancePerDistance;  // ascending
};

// Spacing of the checkpoints after those that the difficulties bring.
struct CheckpointData {
    float StartingDistanceAfterLast = 5000;
    float DistanceProgressionAfterLast = 1500;
};
