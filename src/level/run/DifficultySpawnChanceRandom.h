#pragma once
#include "foundation/BalancedRandom.h"
#include "level/run/LevelData.h"

// Draws the difficulty of the next pattern, by the level's weights at that length of road and the run's seed.
class DifficultySpawnChanceRandom {
public:
    explicit DifficultySpawnChanceRandom(std::shared_ptr<const LevelData> data);

    PatternData::PatternDifficulty GetRandom(float distance);  // none when no difficulty has a weight
    // The band that holds there, for each difficulty of the level.
    const std::vector<DistanceSpawnChances>& CurrentSpawnChance(float distance);
    void SetDebugInfo();

private:
    BalancedRandom::Weights WeightsOf(int DistanceSpawnChances::* weight) const;
    void Arm();

    std::vector<DistanceSpawnChances> _currentSpawnChances;
    BalancedRandom _difficultyRandom;
    std::shared_ptr<const LevelData> _data;
    // For a debugger; see SetDebugInfo.
    std::string _weightsDifficulty, _weightsDistance, _weightsStart, _weightsOnUse, _weightsIncrease, _currentWeights;
};
