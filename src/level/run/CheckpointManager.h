#pragma once
#include <vector>

#include "foundation/Singleton.h"
#include "level/run/LevelData.h"

class Pattern;
class Vazi;

// Says when the road gets its next checkpoint: one where each difficulty begins, then at growing distances.
// Grades the player who reaches one, and refills his bar.
class CheckpointManager : public Singleton<CheckpointManager> {
public:
    using CheckpointGrade = Data::Level::CheckpointGrade;
    using PatternDifficulty = PatternData::PatternDifficulty;

    // Shares of the bar that a medal needs.
    float GoldTreshold = 1, SilverTreshold = 0.75f, BronzeTreshold = 0.5f;
    // Slow motion: the time scale, and for how many real seconds.
    float ReviveSlowValue = 0.1f, ReviveSlowTimeSecond = 1;
    float MedalSlowValue = 0.1f, MedalSlowTimeSecond = 1;
    float ReviveMinLifeTimePercent = 0.4f;  // share of the bar

    void InitNewGame(std::shared_ptr<const LevelData> data, const PatternList& elligiblePatterns);
    void Clear();

    // ---- while the road is built ----
    // The checkpoint pattern that is due at this length of road, or none.
    std::shared_ptr<PatternData> TrySpawnCheckpoint(const Pattern* previousPattern, float distance);
    float NextCheckpointDistance() const { return _nextCheckpointDistance; }  // 0: no difficulty's mark lies ahead
    void SetNextCheckpointDistance(float distance) { _nextCheckpointDistance = distance; }
    int LastCheckpointCreatedCount() const { return _lastCheckpointCreatedCount; }
    PatternDifficulty FindCurrentDifficulty(float distance) const;

    // ---- in play ----
    void Reached(Vector2 position, bool recover);  // `recover`: by the rider who had fallen off
    int CheckpointsReachedCount() const { return int(_checkpointPerformance.size()); }
    const std::vector<CheckpointGrade>& CheckpointPerformance() const { return _checkpointPerformance; }
    ::Vazi* Vazi() const;

protected:
    std::vector<CheckpointGrade> _checkpointPerformance;

private:
    const LevelPatternDifficultySpawnChance* FindDifficultySpawnChance(float distance) const;
    const LevelPatternDifficultySpawnChance* FindNextDifficultySpawnChance(float distance) const;
    float FindNextCheckpointDistance(float distance) const;
    PatternDifficulty TakeDueDifficulties(float distance);
    std::shared_ptr<PatternData> ChooseCheckpoint(PatternDifficulty due, const Pattern* previousPattern) const;
    void CountCheckpoint(PatternDifficulty due);

    CheckpointGrade CalculatePerformance() const;
    void Revive(::Vazi& ball) const;
    void Reward(::Vazi& ball, CheckpointGrade grade) const;

    std::shared_ptr<const LevelData> _data;
    PatternList _checkpoints;                      // that may still come
    PatternDifficulty _checkpointsDifficulties{};  // still waiting for theirs
    float _nextCheckpointDistance = 0;
    // Of those that count: the spacing grows with each.
    float _lastCheckpointDistance = 0;
    int _lastCheckpointCreatedCount = 0;
};
