#pragma once
#include "backend/records/Level.h"
#include "backend/records/LevelCourse.h"
#include "backend/records/Social.h"
#include "engine/data/Json.h"
#include "level/patterns/PatternData.h"
#include "simulation/rider/CharacterFilters.h"

// A level of the game.
struct LevelData : Data::Level::LevelData {
    static constexpr int NoSeed = std::numeric_limits<int>::min();

    int PatternsSeed = NoSeed;
    ThemeManager::ThemeType Theme{};
    std::vector<LevelPatternDifficultySpawnChance> PatternSpawnChance{{0, {{0, 1, 1, 1}}}};
    Data::Event::Mode Mode{};
    std::vector<std::string> StartingPatterns;
    std::string EndPattern;
    std::shared_ptr<CharacterFiltersData> CharacterFilters;
    CheckpointData Checkpoints;
    ValueMap AdditionnalData;  // "RaceTotalDuration", "RaceTotalDistance"

    LevelData();
    // For one run, which may change it. The filters stay shared.
    std::shared_ptr<LevelData> Clone() const { return std::make_shared<LevelData>(*this); }
    PatternData::PatternDifficulty Difficulties() const;  // all that it has a chance for
};

using LevelList = std::vector<std::shared_ptr<LevelData>>;
