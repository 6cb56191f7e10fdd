#pragma once
#include "backend/records/Level.h"
#include "backend/records/LevelCourse.h"
#include "backend/records/Social.h"
#include "engine/data/Json.h"
#include "level/patterns/ThemeManager.h"
#include "simulation/rider/CharacterFilters.h"

// A level of the game. A copy may be changed without touching the listed one; its filters and
// checkpoints are shared.
struct LevelData : Data::Level::LevelData {
    static constexpr int NoSeed = std::numeric_limits<int>::min();

    int PatternsSeed = NoSeed;
    ThemeManager::ThemeType Theme{};
    std::vector<LevelPatternDifficultySpawnChance> PatternSpawnChance{{}};
    Data::Event::Mode Mode{};
    std::vector<std::string> StartingPatterns;
    std::string EndPattern;
    std::shared_ptr<CharacterFiltersData> CharacterFilters;
    std::shared_ptr<CheckpointData> Checkpoints = std::make_shared<CheckpointData>();
    ValueMap AdditionnalData;  // "RaceTotalDuration", "RaceTotalDistance"
};
