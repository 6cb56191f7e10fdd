#pragma once
#include <deque>

#include "level/patterns/Pattern.h"
#include "level/run/DifficultySpawnChanceRandom.h"

// Builds the road while the ball flies: two patterns stand ahead of it and two behind. The same seed gives the
// same road.
class LevelPatternGenerator : public Component {
public:
    int PatternParentCountToKeep = 2;
    std::string GeneratedPatterns;           // the ids of this run, with commas between them
    float DistanceBetweenPatterns = 0;       // from ground to ground; a link bridges it
    float DistanceOffsetToCheckpoint = 120;  // a checkpoint is asked for so much earlier
    bool HasSpawnedPowerupTutorial = false;

    // Builds the first three patterns at once; none when the level cannot be built.
    void Create(std::shared_ptr<const LevelData> levelData, const Data::Event::EventData* eventData,
                const PatternList& levelPatternsData);
    void Clear();
    void SetCurrentPattern(Pattern* pattern);  // the ball has come into it

    // None of them outside a run.
    Pattern* Current() const { return _currentPattern; }
    Pattern* First() const { return _loadedPattern.empty() ? nullptr : _loadedPattern.front().Get(); }  // the oldest
    Pattern* Last() const { return _loadedPattern.empty() ? nullptr : _loadedPattern.back().Get(); }

    bool IsBuilding() const { return !_loadRoutine.IsFinished(); }
    bool IsStartingPatternDeleted() const { return _deletedPatternLength > 0; }
    float TotalGeneratedLength() const;
    float TotalLengthToCurrentPattern(Vector2 position) const;  // from the start to this place
    // Where the pattern goes that follows this exit.
    static Vector3 GetPosition(const PatternData& patternData, float distanceBetweenPatterns, Pattern* previousPattern,
                               const PatternConnection* exitConnection);

protected:
    Ref<Pattern> _currentPattern;

private:
    using PatternDifficulty = PatternData::PatternDifficulty;
    struct PatternWeight {
        std::string PatternID;
        int Increase = 0;  // each time that another one is picked
        int Weight = 0;
    };
    struct Choice {
        std::shared_ptr<PatternData> Record;
        PatternDifficulty Difficulty{};
    };

    // ---- streaming ----
    void GenerateStartGamePattern();
    Steps<> GenerateNextPatternsRoutine(Ref<Pattern> previousPattern);
    Steps<> CreatePatternsRoutine(Ref<Pattern> previous);
    Steps<> CreatePatternRoutine(Ref<Pattern> previousPattern, Ref<PatternConnection> exitConnection);
    void PlaceFinishLine(Pattern& endPattern) const;
    Steps<> SetCurrentPatternRoutine(Ref<Pattern> pattern);
    Task KeepAhead();
    Steps<> ThinOutParentPatterns(Ref<Pattern> pattern);
    void DeleteParentPatterns(Pattern* pattern);
    void DeleteChildrenRecursive(Pattern* pattern);
    void Delete(Pattern& pattern);
    void ForgetDestroyedPatterns();
    void ClearLoadedPatterns();

    // ---- choosing, in PatternSelection.cpp ----
    bool PrepareSelection(std::shared_ptr<const LevelData> level, const Data::Event::EventData* event,
                          const PatternList& patterns);
    void FindEligiblePatterns(const LevelData& level, const PatternList& patterns);
    void FindOpeningPatterns(const LevelData& level, const PatternList& patterns);
    void FindPowerupTutorials(const PatternList& patterns);
    void FindEndPattern(const LevelData& level, const PatternList& patterns);
    Choice Choose(const Pattern* previousPattern);
    Choice ChooseOpening();
    Choice ChooseEnd();
    Choice ChoosePowerupTutorial();
    Choice ChooseRegular(const Pattern* previousPattern);
    PatternDifficulty FillPossiblePattern(const Pattern* previousPattern, float totalLengthSpawned);
    PatternDifficulty DrawCandidates(const Pattern* previousPattern, float totalLengthSpawned);
    float FindPatternFitLength(float lookAhead) const;
    void KeepBestFit(float patternFitLength);
    void FallBack(PatternDifficulty difficulty);
    std::shared_ptr<PatternData> PickByWeight();
    PatternDifficulty FitDifficulty(const Choice& choice) const;
    void Retire(const PatternData& pattern);
    bool IsAlive(const PatternData& pattern) const;

    std::vector<Ref<Pattern>> _loadedPattern;  // the oldest first
    float _deletedPatternLength = 0;
    Steps<> _loadRoutine;

    ThemeManager::ThemeType _currentTheme{};
    PatternList _eligiblePatternsForThisRun;  // by their ids
    PatternList _powerupTutorialPatterns;
    std::deque<std::shared_ptr<PatternData>> _startPattern;  // still to come
    std::shared_ptr<PatternData> _endPattern;
    float _endDistance = 0;  // 0: the road has no end
    bool _hasSpawnedEndPattern = false;
    std::vector<PatternWeight> _patternWeights;
    std::optional<DifficultySpawnChanceRandom> _difficultyRandom;
    std::optional<BalancedRandom> _themeWeightRandom;
    PatternList _tempPatterns;  // the candidates of one choice
    std::vector<PatternWeight*> _tempWeights;
};
