#pragma once
#include <vector>

#include "backend/records/Level.h"
#include "foundation/Singleton.h"
#include "level/patterns/PatternData.h"

// Counts and grades the checkpoints of a run. So far it places none.
class CheckpointManager : public Singleton<CheckpointManager> {
public:
    int CheckpointsReachedCount() const { return int(_performance.size()); }
    const std::vector<Data::Level::CheckpointGrade>& CheckpointPerformance() const { return _performance; }
    PatternData::PatternDifficulty FindCurrentDifficulty(float distance) const { return {}; }
    int LastCheckpointCreatedCount() const { return 0; }
    float NextCheckpointDistance() const { return 0; }

protected:
    std::vector<Data::Level::CheckpointGrade> _performance;
};
