#pragma once
#include <vector>

#include "backend/records/Level.h"

// Counts and grades the checkpoints of a run.
class CheckpointManager {
public:
    static int CheckpointsReachedCount() { return int(_performance.size()); }
    static const std::vector<Data::Level::CheckpointGrade>& CheckpointPerformance() { return _performance; }
    static int FindCurrentDifficulty(float distance) { return 0; }
    static float NextCheckpointDistance() { return 0; }

private:
    inline static std::vector<Data::Level::CheckpointGrade> _performance;
};
