#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "level/patterns/PatternData.h"

// A piece of level as it stands in a run.
class Pattern : public Component {
public:
    std::shared_ptr<PatternData> Data;
    float Length = 0;
    PatternData::PatternDifficulty Difficulty{};
    int DifficultyIndex = 0;  // of the highest one that it was built with
};
