/*
 * Registers the fields of a level and its parts as records, gives each newly constructed level an
 * identifier, and merges its difficulties into one value.
 */
#include "level/run/LevelData.h"

#include "engine/data/Digest.h"

RECORD(DistanceSpawnChances, void, Distance, WeightStart, WeightOnUse, WeightIncrease)
RECORD(LevelPatternDifficultySpawnChance, void, Difficulty, SpawnChancePerDistance)
RECORD(CheckpointData, void, StartingDistanceAfterLast, DistanceProgressionAfterLast)
RECORD(LevelData, Data::Level::LevelData, PatternsSeed, Theme, PatternSpawnChance, Mode, StartingPatterns, EndPattern,
       CharacterFilters, Checkpoints, AdditionnalData)

LevelData::LevelData() { GUID = NewIdentifier(); }

PatternData::PatternDifficulty LevelData::Difficulties() const {
    int all = 0;
    // Difficulties are bits: entries with 1 and 4 give 5, and an empty list gives 0.
    for (const LevelPatternDifficultySpawnChance& chance : PatternSpawnChance) all |= chance.Difficulty;
    return PatternData::PatternDifficulty(all);
}
