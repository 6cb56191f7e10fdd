#pragma once
#include <span>

#include "backend/records/GameConfiguration.h"
#include "backend/records/Level.h"

// What a run is worth.
namespace Rules {

using LevelConfig = Data::GameConfiguration::LevelConfig;

float RunScore(const LevelConfig& config, float distance, std::span<const Data::Level::CheckpointGrade> medals);

// `factor` holds what equipment and mutators add.
int RunExperience(const LevelConfig& config, float score, bool isEvent, float factor);
int RunRuvizaz(const LevelConfig& config, float score, bool isEvent, int playerLevel, float factor);

}  // namespace Rules
