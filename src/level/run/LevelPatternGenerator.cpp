/*
 * Builds the road of a run as a tree of patterns, one behind each exit, keeps it ahead of the ball
 * and takes old parts down. Create builds the first generations at once; after that,
 * SetCurrentPattern starts a routine that grows the newest pattern and thins out and deletes old
 * ancestors in small steps. _loadedPattern holds the standing patterns in the order they were
 * built, and the entry and exit links join them. Lengths of deleted ancestors are kept in
 * _deletedPatternLength, so distances still count from the start of the run.
 */
#include "level/run/LevelPatternGenerator.h"

#include <algorithm>

#include "hazards/breakables/BreakablePeople.h"
#include "level/curves/OrbCurve.h"
#include "level/patterns/PatternConnection.h"
#include "level/run/Checkpoint.h"
#include "level/terrain/GameTerrain.h"
#include "level/terrain/PatternLinks.h"
#include "simulation/powerups/TimeOrb.h"
#include "simulation/run/GameModeManager.h"

COMPONENT(LevelPatternGenerator, Component, PatternParentCountToKeep, (GeneratedPatterns, Ignored),
          DistanceBetweenPatterns, DistanceOffsetToCheckpoint, TotalGeneratedLength)

namespace {
constexpr int MostGenerations = 10;  // that one crossing builds or takes down

// Looks only at the first and last node of a path; ground that juts out between them does not
// affect the gap.
void ConsiderEnds(FarthestPoint& farthest, const WPath::PathData& path, Vector2 origin) {
    if (path.Nodes.empty()) return;
    farthest.Consider(origin + path.Nodes.front()->LocalPosition);
    farthest.Consider(origin + path.Nodes.back()->LocalPosition);
}

// Follows the first exit only; other branches may be shorter.
bool HasGrandchild(const Pattern& pattern) {
    return !pattern.LinkedExitPatterns.empty() && !pattern.LinkedExitPatterns.front()->LinkedExitPatterns.empty();
}
}  // namespace

// ---- a run ----

void LevelPatternGenerator::Create(std::shared_ptr<const LevelData> levelData, const Data::Event::EventData* eventData,
                                   const PatternList& levelPatternsData) {
    Clear();
    // Clear leaves this text alone, so the pattern ids of the last run can be read until the next
    // Create.
    GeneratedPatterns.clear();
    if (PrepareSelection(std::move(levelData), eventData, levelPatternsData)) GenerateStartGamePattern();
}

void LevelPatternGenerator::GenerateStartGamePattern() {
    // With one exit each, the three rounds give a start pattern, its child and its grandchild.
    // Drain runs every step now instead of over several frames, so the road stands when Create
    // returns.
    for (int generation = 0; generation < 3; ++generation) GenerateNextPatternsRoutine(Last()).Drain();
}

void LevelPatternGenerator::Clear() {
    // The running task must stop before the patterns go, or it would go on building onto them.
    StopTasks();
    _loadRoutine = {};
    ClearLoadedPatterns();
    _currentPattern = nullptr;
    _eligiblePatternsForThisRun.clear();
    _startPattern.clear();
    _patternWeights.clear();
    _endPattern = nullptr;
    _endDistance = 0;
    _difficultyRandom.reset();
    _themeWeightRandom.reset();
}

// ---- keeping ahead of the ball ----

void LevelPatternGenerator::SetCurrentPattern(Pattern* pattern) {
    // Finishes the work of the last crossing at once, so that no pattern stays half built or
    // unconnected when the ball is faster than the steps.
    _loadRoutine.Drain();
    ForgetDestroyedPatterns();
    _loadRoutine = SetCurrentPatternRoutine(pattern);
    StartTask(KeepAhead());
}

Task LevelPatternGenerator::KeepAhead() { co_await _loadRoutine; }

Steps<> LevelPatternGenerator::SetCurrentPatternRoutine(Ref<Pattern> pattern) {
    _currentPattern = pattern;
    if (GameResult* result = GameModeManager::CurrentResult()) result->Difficulty = pattern->Difficulty;

    // Grows until two generations stand ahead; if they already do, nothing is built or deleted
    // here. Once the end pattern is out nothing grows any more, and the limit is what ends the
    // loop.
    for (int round = 0; round < MostGenerations && !HasGrandchild(*pattern); ++round) {
        co_yield GenerateNextPatternsRoutine(Last());
        co_yield ThinOutParentPatterns(pattern);
        DeleteParentPatterns(pattern);
    }
    // Only the newest pattern has grown, and the ball may be on another branch.
    if (pattern->LinkedExitPatterns.empty()) co_yield GenerateNextPatternsRoutine(pattern);
}

// ---- building ----

Steps<> LevelPatternGenerator::GenerateNextPatternsRoutine(Ref<Pattern> previousPattern) {
    if (_hasSpawnedEndPattern) co_return;
    if (previousPattern)
        co_yield CreatePatternsRoutine(previousPattern);
    else
        co_yield CreatePatternRoutine(nullptr, nullptr);
}

// One pattern behind each exit.
Steps<> LevelPatternGenerator::CreatePatternsRoutine(Ref<Pattern> previous) {
    for (const Ref<PatternConnection>& exit : previous->GetExitPoints()) {
        co_yield CreatePatternRoutine(previous, exit);
        // Last() is the pattern just built for this exit, so its ground has to be connected before
        // the next exit gets its own.
        co_yield ConnectPatternTerrainToPreviousPatternRoutine(*Last(), *previous);
        co_yield Empty;
    }
}

Steps<> LevelPatternGenerator::CreatePatternRoutine(Ref<Pattern> previousPattern,
                                                    Ref<PatternConnection> exitConnection) {
    Choice choice = Choose(previousPattern);
    Pattern* pattern = SceneObject::Create("Pattern", &Node())->Add<Pattern>();
    pattern->Node().SetPosition(GetPosition(*choice.Record, DistanceBetweenPatterns, previousPattern, exitConnection));
    // Links and list entry are made before the first co_yield, so a Clear between two steps also
    // finds and deletes a pattern that is still being built.
    pattern->LinkedEntryPattern = previousPattern;
    if (previousPattern)
        previousPattern->LinkedExitPatterns.push_back(pattern);
    else
        _currentPattern = pattern;
    _loadedPattern.push_back(pattern);
    GeneratedPatterns += (GeneratedPatterns.empty() ? "" : ",") + choice.Record->Id;

    co_yield pattern->InitRoutine(choice.Record, _currentTheme, choice.Difficulty, true);
    if (!previousPattern) pattern->NormalizeTerrainsUV();
    // Comes after InitRoutine, since the gate, crowd and orbs are looked up among the pattern's
    // children.
    if (_hasSpawnedEndPattern) PlaceFinishLine(*pattern);
    co_yield Empty;
}

// The end pattern is straight, and begins where the patterns before it happen to end. Its gate makes up for that, so
// that a race is as long as it says; the crowd stays behind it, and the orbs lead up to it.
void LevelPatternGenerator::PlaceFinishLine(Pattern& endPattern) const {
    const auto* race = dynamic_cast<const RaceMode*>(GameModeManager::ModeOfRun());
    auto* gate = endPattern.Node().GetInChildren<Checkpoint>();
    if (!race || !gate) return;
    // The total already includes the end pattern, so its length is taken off and only the way up
    // to the gate is added. With a finish at 1000, a total of 1010, a length of 100 and the gate
    // 40 in, this gives 950, and the gate moves on by 50. Past the finish already, at 1020 say, it
    // stays where it is.
    float soFar = TotalGeneratedLength() - endPattern.Length + endPattern.DistanceTo(gate->Node().Position());
    Vector2 onwards(std::max(race->FinishLine() - soFar, 0.f), 0);
    gate->Node().MoveInWorld(onwards);
    for (BreakablePeople* crowd : endPattern.Node().GetAllInChildren<BreakablePeople>())
        crowd->Node().MoveInWorld(onwards);
    // Compared after the gate has moved, so orbs that it has passed stay on.
    for (TimeOrb* orb : endPattern.Node().GetAllInChildren<TimeOrb>())
        if (orb->Node().Position().x > gate->Node().Position().x) orb->Node().SetActive(false);
}

// The entry goes onto the exit; then the pattern is pushed on until the two grounds are the gap apart.
Vector3 LevelPatternGenerator::GetPosition(const PatternData& patternData, float distanceBetweenPatterns,
                                           Pattern* previousPattern, const PatternConnection* exitConnection) {
    if (!previousPattern || !exitConnection) return {0, 0, 0};
    Vector3 exit(exitConnection->Node().Position(), exitConnection->Node().Depth());
    const PatternObjectData* entry = patternData.GetEntryConnection();
    // Without an entry connection, the pattern's own origin goes onto the exit.
    if (!entry) return exit;
    Vector3 entryOnExit = exit - entry->Position();
    if (previousPattern->GetTerrains().empty() || patternData.GetTerrains().empty()) return entryOnExit;

    Vector2 onwards = TravelDirection(*exitConnection->PatternObjectData);
    // The old ground is measured from the exit and the new ground from its entry. These two points
    // coincide once the entry is on the exit, so the results can be subtracted.
    FarthestPoint foremost{onwards}, rearmost{-TravelDirection(*entry)};
    for (const GameTerrain* terrain : previousPattern->GetTerrains())
        ConsiderEnds(foremost, *terrain->Curve->Data, terrain->Node().Position() - Vector2(exit));
    for (const auto& record : patternData.GetTerrains())
        ConsiderEnds(rearmost, *CurveObject::FromPatternObjectData(*record), record->Position() - entry->Position());

    // If the old ground reaches 3 beyond the exit and the new one begins 2 before its entry, they
    // overlap by 3 - (-2) = 5. With a gap of 1, the pattern is pushed on by 6.
    float overlap = glm::dot(onwards, foremost.Point - rearmost.Point);
    return entryOnExit + Vector3(onwards * (overlap + distanceBetweenPatterns), 0);
}

// ---- taking down ----

// Ground and orbs are most of a pattern. Of one that is about to go they go first, a piece in each frame.
Steps<> LevelPatternGenerator::ThinOutParentPatterns(Ref<Pattern> pattern) {
    // Goes up one parent more than are kept, to the first that DeleteParentPatterns will delete:
    // with 2 kept, the third parent.
    for (int generation = 0; pattern && generation <= PatternParentCountToKeep; ++generation)
        pattern = pattern->LinkedEntryPattern;
    // The reference is tested again after each yield, because the pattern may be destroyed between
    // two steps.
    while (pattern) {
        Component* piece = pattern->Node().GetInChildren<GameTerrain>();
        if (!piece) piece = pattern->Node().GetInChildren<OrbCurve>();
        if (!piece) break;
        Destroy(&piece->Node());
        co_yield Empty;
    }
}

void LevelPatternGenerator::DeleteParentPatterns(Pattern* pattern) {
    const Pattern* child = nullptr;  // through which the walk came
    for (int generation = 0; pattern && generation < MostGenerations; ++generation) {
        Pattern* parent = pattern->LinkedEntryPattern;
        if (generation > PatternParentCountToKeep) {
            // Only the ancestor's own length is kept. Side branches deleted below add nothing,
            // since the ball did not travel them.
            _deletedPatternLength += pattern->Length;
            // The branch through which the walk came leads to the ball and is spared; the others
            // would lose their parent, so they go with everything behind them.
            for (Pattern* branch : pattern->LinkedExitPatterns)
                if (branch != child) DeleteChildrenRecursive(branch);
            Delete(*pattern);
        }
        child = std::exchange(pattern, parent);
    }
}

void LevelPatternGenerator::DeleteChildrenRecursive(Pattern* pattern) {
    if (!pattern) return;
    // Children go first, as they are reached through their parent's links.
    for (Pattern* child : pattern->LinkedExitPatterns) DeleteChildrenRecursive(child);
    Delete(*pattern);
}

void LevelPatternGenerator::Delete(Pattern& pattern) {
    // Taken off the list first, so that no later walk over it meets a pattern that is being
    // destroyed.
    std::erase(_loadedPattern, Ref(&pattern));
    pattern.Terminate();
    Destroy(&pattern.Node());
}

// The inspector can delete any of them.
void LevelPatternGenerator::ForgetDestroyedPatterns() {
    std::erase(_loadedPattern, nullptr);
    for (Pattern* pattern : _loadedPattern) std::erase(pattern->LinkedExitPatterns, nullptr);
}

void LevelPatternGenerator::ClearLoadedPatterns() {
    // A lost reference at the front would make First() null and end the loop below while patterns
    // still stand. The loop itself moves on because Delete takes each pattern off the list.
    ForgetDestroyedPatterns();
    while (Pattern* oldest = First()) Delete(*oldest);
    _loadedPattern.clear();
    _deletedPatternLength = 0;
}

// ---- distances ----

float LevelPatternGenerator::TotalGeneratedLength() const {
    float length = _deletedPatternLength;
    for (const Pattern* pattern : _loadedPattern)
        if (pattern) length += pattern->Length;
    return length;
}

float LevelPatternGenerator::TotalLengthToCurrentPattern(Vector2 position) const {
    // With 300 deleted, patterns of 50 and 80 before the current one and the ball 12 into it, the
    // result is 442. A ball still behind the start gives 0 instead of a negative distance.
    float length = _deletedPatternLength;
    for (const Pattern* pattern : _loadedPattern) {
        if (!pattern) continue;
        if (pattern == Current()) return std::max(length + pattern->DistanceTo(position), 0.f);
        length += pattern->Length;
    }
    // Reached when the current pattern is not in the list; the result is then the length of
    // everything built.
    return length;
}
