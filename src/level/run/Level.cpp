#include "level/run/Level.h"

#include "level/run/LevelPatternGenerator.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaRagdoll.h"

RECORD(LevelPatternDifficultySpawnChance::DistanceSpawnChances, void, Distance, WeightStart, WeightOnUse,
       WeightIncrease)
RECORD(LevelPatternDifficultySpawnChance, void, Difficulty, SpawnChancePerDistance)
RECORD(CheckpointData, void, StartingDistanceAfterLast, DistanceProgressionAfterLast)
RECORD(LevelData, Data::Level::LevelData, PatternsSeed, Theme, PatternSpawnChance, Mode, StartingPatterns, EndPattern,
       CharacterFilters, Checkpoints, AdditionnalData)

COMPONENT(Level, Component, (Vazi, OptionalReference), (PatternGenerator, OptionalReference))

void Level::OnWake() {
    Singleton::OnWake();
    Countdown.Vazi = Vazi;
}

float Level::VaziDistanceDone() const {
    if (!Vazi) return 0;
    return Vazi->LastRagdoll ? Vazi->LastRagdoll->Node().Position().x : Vazi->Position().x;
}
