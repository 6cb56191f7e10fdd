// Which pattern comes next, and at which difficulty. Ghosts and events rely on the order of the draws.
#include <algorithm>

#include "foundation/EnumInfo.h"
#include "level/run/CheckpointManager.h"
#include "level/run/LevelManager.h"
#include "level/run/LevelPatternGenerator.h"
#include "simulation/powerups/PowerupManager.h"
#include "simulation/run/GameModeManager.h"

namespace {
// Decides which pattern the road gets next and at which difficulty. PrepareSelection fills the
// pools for a run: eligible patterns with their weights, the opening queue, the power-up tutorials
// and, in a race, the end pattern. Choose then asks opening, end, tutorial and regular choice in
// that order and takes the first that yields a record. A regular choice gathers candidates in
// _tempPatterns, narrows them to the room ahead and lets one weighted draw decide. The random
// generators carry their state from call to call, so a draw added or left out shifts those that
// follow.
std::shared_ptr<PatternData> FindPattern(const PatternList& patterns, const std::string& id) {
    auto found = std::ranges::find_if(patterns, [&](const auto& pattern) { return pattern && pattern->Id == id; });
    return found == patterns.end() ? nullptr : *found;
}
}  // namespace

// ---- before the run ----

bool LevelPatternGenerator::PrepareSelection(std::shared_ptr<const LevelData> level,
                                             const Data::Event::EventData* event, const PatternList& patterns) {
    auto refuse = [&](std::string_view reason) {
        Log::Error("The level {} cannot be built: {}", level->Name, reason);
        return false;
    };
    // The theme has to be set first: the eligible patterns, their weights and FitDifficulty all
    // read it.
    _currentTheme = level->Theme;
    // This and FindOpeningPatterns append to their lists without clearing them, so both expect to
    // start from empty ones.
    FindEligiblePatterns(*level, patterns);
    if (_eligiblePatternsForThisRun.empty()) return refuse("no pattern has its theme and difficulties");
    FindOpeningPatterns(*level, patterns);
    if (_startPattern.empty()) return refuse("its opening pattern is missing");
    // Has to run before FindEndPattern, which measures the tutorial patterns too.
    FindPowerupTutorials(patterns);

    using enum Data::Event::Mode;
    if (level->Mode == Race || (event && event->Mode == Race)) FindEndPattern(*level, patterns);
    // _endDistance is set only when the mode of the run is a RaceMode, so a missing end pattern
    // refuses the level only where the road would really need it.
    if (_endDistance > 0 && !_endPattern) return refuse("its end pattern is missing");

    _hasSpawnedEndPattern = false;
    HasSpawnedPowerupTutorial = false;
    _difficultyRandom.emplace(level);
    const BaseMode* mode = GameModeManager::ModeOfRun();
    // The weighted pick has a generator of its own, seeded by the mode. Without a mode the seed is
    // 0.
    _themeWeightRandom.emplace().InitRandom(mode ? mode->Seed : 0);
    return true;
}

void LevelPatternGenerator::FindEligiblePatterns(const LevelData& level, const PatternList& patterns) {
    for (const auto& pattern : patterns) {
        // Checkpoints are left out because CheckpointManager supplies them. A weight of 0 or less
        // bars a pattern from this theme.
        if (!pattern || pattern->IsCheckpoint || pattern->WeightIn(_currentTheme) <= 0) continue;
        // One difficulty in common with the level is enough here; DrawCandidates checks the drawn
        // one later.
        if (HasOneFlag(pattern->DifficultiesIn(_currentTheme), level.Difficulties()))
            _eligiblePatternsForThisRun.push_back(pattern);
    }
    // PickByWeight draws an index, so the order of the list decides which pattern a seed yields.
    // Sorting by id makes that independent of the order in which the patterns were handed in.
    std::ranges::stable_sort(_eligiblePatternsForThisRun, {}, &PatternData::Id);
    for (const auto& pattern : _eligiblePatternsForThisRun) {
        int weight = pattern->WeightIn(_currentTheme);
        // A pattern starts at its theme weight and also gains by it: 30 in the theme gives an
        // increase of 30 and a weight of 30.
        _patternWeights.push_back({pattern->Id, weight, weight});
    }
}

void LevelPatternGenerator::FindOpeningPatterns(const LevelData& level, const PatternList& patterns) {
    // An empty first id counts as no opening at all, even if others follow. The queue then stays
    // empty and PrepareSelection refuses the level.
    if (level.StartingPatterns.empty() || level.StartingPatterns.front().empty()) return;
    // Ids without a pattern are skipped, which shortens the opening; order and repeats are kept.
    for (const std::string& id : level.StartingPatterns)
        if (auto pattern = FindPattern(patterns, id)) _startPattern.push_back(pattern);
}

void LevelPatternGenerator::FindPowerupTutorials(const PatternList& patterns) {
    _powerupTutorialPatterns.clear();
    for (const auto& [type, powerup] : PowerupManager::Instance()->Powerups)
        if (auto pattern = FindPattern(patterns, powerup->TutorialPatternID))
            _powerupTutorialPatterns.push_back(pattern);
}

void LevelPatternGenerator::FindEndPattern(const LevelData& level, const PatternList& patterns) {
    constexpr float WayToGate = 420;  // in the end pattern, at least
    _endPattern = FindPattern(patterns, level.EndPattern);
    const auto* race = dynamic_cast<const RaceMode*>(GameModeManager::ModeOfRun());
    if (!race) return;
    float longest = 0;  // of those that may come just before it
    for (const PatternList* list : {&_eligiblePatternsForThisRun, &_powerupTutorialPatterns})
        for (const auto& pattern : *list) longest = std::max(longest, pattern->Length);
    // With a finish at 3000 and a longest pattern of 400, this gives 3000 - 400 - 420 = 2180. A
    // pattern that begins there ends at 2580 at the latest, which leaves 420 to the gate, gaps
    // aside. A short race would fall to 0 or below, which means a road without end, hence the
    // minimum of 1.
    _endDistance = std::max(race->FinishLine() - longest - WayToGate, 1.f);
}

// ---- the choice ----

LevelPatternGenerator::Choice LevelPatternGenerator::Choose(const Pattern* previousPattern) {
    // A later source is asked only when the earlier ones gave nothing. While opening patterns
    // remain, no power-up is generated and no weight changes.
    Choice choice = ChooseOpening();
    if (!choice.Record) choice = ChooseEnd();
    if (!choice.Record) choice = ChoosePowerupTutorial();
    if (!choice.Record) choice = ChooseRegular(previousPattern);
    choice.Difficulty = FitDifficulty(choice);
    // Comes after FitDifficulty and works on the pool only; the choice itself keeps the record
    // alive.
    if (choice.Record->UseOnce) Retire(*choice.Record);
    return choice;
}

LevelPatternGenerator::Choice LevelPatternGenerator::ChooseOpening() {
    if (_startPattern.empty()) return {};
    // The opening is fixed but its difficulty is still drawn, from the length before this pattern
    // is added.
    Choice choice{_startPattern.front(), _difficultyRandom->GetRandom(TotalGeneratedLength())};
    _startPattern.pop_front();
    return choice;
}

LevelPatternGenerator::Choice LevelPatternGenerator::ChooseEnd() {
    // With an end distance of 2180 and a gap of 20, a road of 2160 still gets another pattern, and
    // one of 2161 gets the end. No difficulty is drawn for it, so FitDifficulty receives zero.
    if (_endDistance <= 0 || TotalGeneratedLength() + DistanceBetweenPatterns <= _endDistance) return {};
    _hasSpawnedEndPattern = true;
    return {_endPattern};
}

// A power-up that the player does not know yet is shown in a pattern of its own, once in a run.
LevelPatternGenerator::Choice LevelPatternGenerator::ChoosePowerupTutorial() {
    PowerupManager& powerups = *PowerupManager::Instance();
    if (!powerups.ShouldSpawnPowerup(false)) return {};
    // Runs before the checks below, because they need to know which power-up is next. It therefore
    // also advances when no tutorial follows.
    powerups.GenerateNextPowerup();

    bool isNormalRun = LevelManager::Instance()->PlayMode == LevelManager::PlayModes::Normal;
    EffectType next = powerups.NextSpawnedPowerup;
    if (HasSpawnedPowerupTutorial || !isNormalRun || powerups.HasCompletedPowerupTutorial(next)) return {};
    HasSpawnedPowerupTutorial = true;
    PowerUpInfo* const* powerup = powerups.Powerups.Find(next);
    // If the power-up or its pattern is not found, the record is null and Choose goes on to a
    // regular pattern.
    return {powerup ? FindPattern(_powerupTutorialPatterns, (*powerup)->TutorialPatternID) : nullptr,
            _difficultyRandom->GetRandom(TotalGeneratedLength())};
}

LevelPatternGenerator::Choice LevelPatternGenerator::ChooseRegular(const Pattern* previousPattern) {
    // Has to come first, since it fills the candidates that the next line reads.
    PatternDifficulty difficulty = FillPossiblePattern(previousPattern, TotalGeneratedLength());
    // A checkpoint bypasses the weights: it was never eligible, so PickByWeight would find no
    // entry for it.
    return {_tempPatterns.front()->IsCheckpoint ? _tempPatterns.front() : PickByWeight(), difficulty};
}

// ---- candidates ----

// Leaves at least one.
PatternData::PatternDifficulty LevelPatternGenerator::FillPossiblePattern(const Pattern* previousPattern,
                                                                          float totalLengthSpawned) {
    _tempPatterns.clear();
    CheckpointManager& checkpoints = *CheckpointManager::Instance();
    // A road of 1000 with a gap of 20 looks ahead to 1000 + 40 + 120 = 1160.
    float lookAhead = totalLengthSpawned + 2 * DistanceBetweenPatterns + DistanceOffsetToCheckpoint;
    if (auto checkpoint = checkpoints.TrySpawnCheckpoint(previousPattern, lookAhead)) {
        _tempPatterns.push_back(checkpoint);
        // A checkpoint takes over the difficulty of the newest pattern without a draw. The index
        // is a bit position, so 2 becomes 1 << 2 = 4; a negative index leaves the answer to
        // CheckpointManager.
        int newest = Last()->DifficultyIndex;
        return newest < 0 ? checkpoints.FindCurrentDifficulty(totalLengthSpawned) : PatternDifficulty(1 << newest);
    }
    PatternDifficulty difficulty = DrawCandidates(previousPattern, totalLengthSpawned);
    KeepBestFit(FindPatternFitLength(lookAhead));
    if (_tempPatterns.empty()) FallBack(difficulty);
    return difficulty;
}

// Draws difficulties until some pattern has one of them, fits the exit and does not stand already.
PatternData::PatternDifficulty LevelPatternGenerator::DrawCandidates(const Pattern* previousPattern,
                                                                     float totalLengthSpawned) {
    // A limit, so that an exit no free pattern fits leads to FallBack instead of an endless loop.
    constexpr int MostDraws = 1000;
    PatternDifficulty difficulty{};
    for (int draws = 0; draws < MostDraws && _tempPatterns.empty(); ++draws) {
        difficulty = _difficultyRandom->GetRandom(totalLengthSpawned);
        if (int(difficulty) == 0) break;
        for (const auto& pattern : _eligiblePatternsForThisRun) {
            // A pattern that still stands on the road is passed over, so the same one is not seen
            // twice at once.
            if (!HasOneFlag(pattern->DifficultiesIn(_currentTheme), difficulty) || IsAlive(*pattern)) continue;
            if (!previousPattern || previousPattern->AngleFitsExit(pattern->GetEntryConnection()->Angle))
                _tempPatterns.push_back(pattern);
        }
    }
    return difficulty;
}

// The room up to the next checkpoint or the end of the race.
float LevelPatternGenerator::FindPatternFitLength(float lookAhead) const {
    // With the next checkpoint at 1500 and a look-ahead of 1160, the room is 340. A race end at
    // 1400 would cut it to 240.
    float room = CheckpointManager::Instance()->NextCheckpointDistance() - lookAhead;
    if (room <= 0) room = std::numeric_limits<float>::infinity();  // it was due, and there was none to place
    // The way to the race end may be zero or negative here. Every candidate then overshoots, and
    // KeepBestFit settles on about the shortest.
    return _endDistance > 0 ? std::min(room, _endDistance - lookAhead) : room;
}

// When any candidate is longer than the room, only the one stays that fills it best.
void LevelPatternGenerator::KeepBestFit(float patternFitLength) {
    auto overshoots = [&](const auto& pattern) { return pattern->Length > patternFitLength; };
    // Also returns on an empty list, which front() below relies on. When all fit, the whole list
    // stays for the weighted pick.
    if (std::ranges::none_of(_tempPatterns, overshoots)) return;
    auto miss = [&](const auto& pattern) { return std::abs(patternFitLength - pattern->Length); };
    std::shared_ptr<PatternData> best = _tempPatterns.front();
    // A later pattern has to be closer by at least 1. With a room of 340, a length of 350 beats
    // 300, but 339.5 does not replace 339. The best may itself be longer than the room.
    for (const auto& pattern : _tempPatterns)
        if (miss(pattern) - miss(best) <= -1) best = pattern;
    _tempPatterns.assign(1, best);
}

// The road must go on, also with a pattern that does not fit.
void LevelPatternGenerator::FallBack(PatternDifficulty difficulty) {
    // Neither the exit angle nor patterns already standing are considered any more, only the
    // difficulty.
    for (const auto& pattern : _eligiblePatternsForThisRun)
        if (HasAllFlag(pattern->DifficultiesIn(_currentTheme), difficulty)) _tempPatterns.push_back(pattern);
    // The pool is never empty here: PrepareSelection refuses an empty one and Retire spares the
    // last.
    if (_tempPatterns.empty()) _tempPatterns = _eligiblePatternsForThisRun;
}

bool LevelPatternGenerator::IsAlive(const PatternData& pattern) const {
    return std::ranges::any_of(_loadedPattern, [&](const Pattern* alive) { return alive->Data->Id == pattern.Id; });
}

// ---- the pick ----

// The one that is picked drops to no weight, and the other candidates gain.
std::shared_ptr<PatternData> LevelPatternGenerator::PickByWeight() {
    _tempWeights.clear();
    BalancedRandom::Weights weights, increases;
    for (const auto& pattern : _tempPatterns) {
        // The entry must exist, as the result is dereferenced unchecked. That holds because the
        // pool and the weights are filled and thinned together.
        PatternWeight& weight = *std::ranges::find(_patternWeights, pattern->Id, &PatternWeight::PatternID);
        _tempWeights.push_back(&weight);
        weights.push_back(weight.Weight);
        increases.push_back(weight.Increase);
    }
    _themeWeightRandom->SetWeightsSettings(weights, BalancedRandom::Weights(weights.size(), 0), increases, true);
    size_t index = size_t(_themeWeightRandom->GetRandom(true, true)) % _tempPatterns.size();
    // Written back after the draw, so the next pick continues from these weights even among other
    // candidates. Patterns that were not candidates keep theirs.
    for (size_t i = 0; i < _tempWeights.size(); ++i) _tempWeights[i]->Weight = _themeWeightRandom->CurrentWeights()[i];
    return _tempPatterns[index];
}

// The difficulty that was drawn, else the next harder one that the pattern has, else its easiest.
PatternData::PatternDifficulty LevelPatternGenerator::FitDifficulty(const Choice& choice) const {
    PatternDifficulty supported = choice.Record->DifficultiesIn(_currentTheme);
    if (HasAllFlag(supported, choice.Difficulty)) return choice.Difficulty;
    // The search takes the first match and so relies on values listed from easy to hard. If a
    // pattern has 1 and 4, a drawn 2 becomes 4 and a drawn 8 falls back to 1.
    const auto& all = EnumInfo<PatternDifficulty>::Values();
    for (PatternDifficulty difficulty : all)
        if (difficulty > choice.Difficulty && HasAllFlag(supported, difficulty)) return difficulty;

    Log::Info("Pattern {} doesn't have any difficulty set!", choice.Record->FileName);
    for (PatternDifficulty difficulty : all)
        if (HasAllFlag(supported, difficulty)) return difficulty;
    return choice.Difficulty;
}

// The last one stays, or the road would end.
void LevelPatternGenerator::Retire(const PatternData& pattern) {
    auto isIt = [&](const auto& eligible) { return eligible->Id == pattern.Id; };
    if (std::ranges::all_of(_eligiblePatternsForThisRun, isIt)) return;
    // Both lists must lose the pattern together, or PickByWeight would look for an entry that is
    // gone. Pointers in _tempWeights are stale after this; the next pick refills them.
    std::erase_if(_patternWeights, [&](const PatternWeight& weight) { return weight.PatternID == pattern.Id; });
    std::erase_if(_eligiblePatternsForThisRun, isIt);
}
