/*
 * Decides where checkpoints go while the road is built, and grades and rewards them in play.
 * InitNewGame has to come first: it collects the checkpoint patterns and finds the first mark.
 * TrySpawnCheckpoint then asks which difficulties are due, chooses a pattern for them and counts
 * it. While difficulties are waiting, the marks in the level data set the pace; once the last has
 * had its checkpoint, a spacing that grows with each one takes over. In play, Reached grades the
 * bar as it stands, then revives the rider or rewards the player.
 */
#include "level/run/CheckpointManager.h"

#include <algorithm>

#include "level/run/Level.h"
#include "level/run/LevelPatternGenerator.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/powerups/CurrencyManager.h"
#include "simulation/powerups/PowerupManager.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/RunUi.h"
#include "simulation/run/TimeScaleManager.h"

COMPONENT(CheckpointManager, Component, GoldTreshold, SilverTreshold, BronzeTreshold, ReviveSlowValue,
          ReviveSlowTimeSecond, MedalSlowValue, MedalSlowTimeSecond, ReviveMinLifeTimePercent, NextCheckpointDistance,
          CheckpointsReachedCount)

namespace {
bool IsCheckpointOf(const LevelData& level, const PatternData& pattern) {
    // Start and end patterns are placed by the level itself, so they are kept out of the choice,
    // as are patterns without a difficulty or weight in this theme.
    bool framesTheLevel = pattern.Id == level.EndPattern || std::ranges::count(level.StartingPatterns, pattern.Id);
    bool isInTheme = int(pattern.DifficultiesIn(level.Theme)) != 0 && pattern.WeightIn(level.Theme) > 0;
    return pattern.IsCheckpoint && isInTheme && !framesTheLevel;
}

bool HasBegun(const LevelPatternDifficultySpawnChance& chance, float distance) {
    return std::ranges::any_of(chance.SpawnChancePerDistance, [&](const DistanceSpawnChances& band) {
        // The comparison is strict, so at distance 0 a band that starts at 0 has not begun. Either
        // weight is enough: a band that starts with 0 but gains 1 counts.
        return band.Distance < distance && (band.WeightStart >= 1 || band.WeightIncrease >= 1);
    });
}

std::string_view SoundOf(Data::Level::CheckpointGrade grade) {
    using enum Data::Level::CheckpointGrade;
    switch (grade) {
        case Bronze: return SoundIDs::Game::CheckpointReached_Bronze;
        case Silver: return SoundIDs::Game::CheckpointReached_Silver;
        case Gold: return SoundIDs::Game::CheckpointReached_Gold;
        default: return SoundIDs::Game::CheckpointReached_None;
    }
}
}  // namespace

void CheckpointManager::InitNewGame(std::shared_ptr<const LevelData> data, const PatternList& elligiblePatterns) {
    Clear();
    _data = std::move(data);
    for (const auto& pattern : elligiblePatterns)
        if (pattern && IsCheckpointOf(*_data, *pattern)) _checkpoints.push_back(pattern);
    _lastCheckpointDistance = 0;
    _lastCheckpointCreatedCount = 0;
    _checkpointsDifficulties = _data->Difficulties();
    // Needs `_data` from above. Nothing has begun at distance 0, so the search starts from the
    // easiest difficulty.
    _nextCheckpointDistance = FindNextCheckpointDistance(0);
}

void CheckpointManager::Clear() {
    _checkpoints.clear();
    _checkpointPerformance.clear();
    // Without data the searches below find no difficulty, which reads as difficulty 0 and distance
    // 0.
    _data = nullptr;
}

// ---- the marks of the difficulties ----

// The hardest one that has begun, else the easiest of all.
const LevelPatternDifficultySpawnChance* CheckpointManager::FindDifficultySpawnChance(float distance) const {
    if (!_data) return nullptr;
    const LevelPatternDifficultySpawnChance *hardest = nullptr, *easiest = nullptr;
    for (const LevelPatternDifficultySpawnChance& chance : _data->PatternSpawnChance) {
        if (!easiest || chance.Difficulty < easiest->Difficulty) easiest = &chance;
        if (HasBegun(chance, distance) && (!hardest || chance.Difficulty > hardest->Difficulty)) hardest = &chance;
    }
    return hardest ? hardest : easiest;
}

PatternData::PatternDifficulty CheckpointManager::FindCurrentDifficulty(float distance) const {
    const LevelPatternDifficultySpawnChance* current = FindDifficultySpawnChance(distance);
    return PatternDifficulty(current ? current->Difficulty : 0);
}

// Only Intro has a successor by its number. All others carry the next mark in their own list.
const LevelPatternDifficultySpawnChance* CheckpointManager::FindNextDifficultySpawnChance(float distance) const {
    const LevelPatternDifficultySpawnChance* current = FindDifficultySpawnChance(distance);
    if (!current) return nullptr;
    // Widened before 1 is added, so that the sum cannot overflow.
    for (const LevelPatternDifficultySpawnChance& chance : _data->PatternSpawnChance)
        if (chance.Difficulty == int64_t(current->Difficulty) + 1) return &chance;
    return current;
}

float CheckpointManager::FindNextCheckpointDistance(float distance) const {
    const LevelPatternDifficultySpawnChance* chance = FindNextDifficultySpawnChance(distance);
    if (!chance) return 0;
    // Relies on bands in rising order. With bands at 0, 300 and 800, distance 300 gives 800, and
    // distance 800 gives 0, which means that no mark is left.
    for (const DistanceSpawnChances& band : chance->SpawnChancePerDistance)
        if (band.Distance > distance) return band.Distance;
    return 0;
}

// ---- placing them ----

std::shared_ptr<PatternData> CheckpointManager::TrySpawnCheckpoint(const Pattern* previousPattern, float distance) {
    if (_checkpoints.empty()) return nullptr;
    // This also moves the next mark on, even if no pattern is found for the difficulty below.
    PatternDifficulty due = TakeDueDifficulties(distance);
    // The negative of a single bit has that bit and all higher ones: with 4 due, 31 & -4 is 28,
    // which drops 1 and 2. The test is needed because a due of 0 would clear everything.
    if (int(due) > 0) _checkpointsDifficulties &= PatternDifficulty(-int(due));  // easier ones have had their turn

    std::shared_ptr<PatternData> choice = ChooseCheckpoint(due, previousPattern);
    if (!choice) return nullptr;
    // Taken out of the list, it cannot come again before the next InitNewGame.
    if (choice->UseOnce) std::erase(_checkpoints, choice);
    PowerupManager::Instance()->OnCheckpointCreated();
    CountCheckpoint(due);
    return choice;
}

// Those that get a checkpoint at this distance; none while it is not due.
PatternData::PatternDifficulty CheckpointManager::TakeDueDifficulties(float distance) {
    bool areMarksUsedUp = _lastCheckpointCreatedCount > 0 || _nextCheckpointDistance == 0;
    if (areMarksUsedUp) {
        const CheckpointData& spacing = _data->Checkpoints;
        // The first counted checkpoint adds no growth. With a starting distance of 500 and a
        // progression of 100, the next one is due 500 after the first and 600 after the second.
        float growth = spacing.DistanceProgressionAfterLast * float(_lastCheckpointCreatedCount - 1);
        _nextCheckpointDistance = _lastCheckpointDistance + spacing.StartingDistanceAfterLast + growth;
        return distance > _nextCheckpointDistance ? _checkpointsDifficulties : PatternDifficulty{};
    }
    if (distance <= _nextCheckpointDistance) return {};
    // The search starts at the present distance, not at the old mark. If one long pattern passes
    // two marks, they yield a single checkpoint, for the hardest difficulty that has begun.
    _nextCheckpointDistance = FindNextCheckpointDistance(distance);
    return FindCurrentDifficulty(distance);
}

// One that comes only once and fits goes before the first of the list.
std::shared_ptr<PatternData> CheckpointManager::ChooseCheckpoint(PatternDifficulty due,
                                                                 const Pattern* previousPattern) const {
    if (!HasOneFlag(due, _checkpointsDifficulties)) return nullptr;
    std::shared_ptr<PatternData> first;
    for (const auto& pattern : _checkpoints) {
        if (!HasOneFlag(due, pattern->DifficultiesIn(_data->Theme))) continue;
        // At the start of the road there is no previous pattern, so any angle fits. The angle only
        // matters for patterns that come once; the fallback `first` is returned without regard to
        // it.
        bool fits = !previousPattern || previousPattern->AngleFitsExit(pattern->GetEntryConnection()->Angle);
        if (pattern->UseOnce && fits) return pattern;
        if (!first) first = pattern;
    }
    return first;
}

// The spacing begins with the checkpoint of the last difficulty.
void CheckpointManager::CountCheckpoint(PatternDifficulty due) {
    PatternDifficulty waiting = Minus(_checkpointsDifficulties, due);
    // With 24 waiting and 8 due, 16 remains and nothing is counted. When 16 is due next, nothing
    // would remain, so `_checkpointsDifficulties` keeps 16: the spaced checkpoints that follow are
    // drawn for it.
    if (int(waiting) != 0) {
        _checkpointsDifficulties = waiting;
        return;
    }
    _lastCheckpointDistance = Level::Instance()->PatternGenerator->TotalGeneratedLength();
    ++_lastCheckpointCreatedCount;
}

// ---- reaching them ----

Vazi* CheckpointManager::Vazi() const { return GameManager::Instance()->Vazi(); }

void CheckpointManager::Reached(Vector2 position, bool recover) {
    ::Vazi* ball = Vazi();
    if (!ball) return;
    // Graded before anything else, because reviving and rewarding both change the bar that the
    // grade is read from.
    CheckpointGrade grade = CalculatePerformance();
    // A grade of None is stored too, since the size of this list is the number of checkpoints
    // reached.
    _checkpointPerformance.push_back(grade);

    const CurrencyManager& currencies = *CurrencyManager::Instance();
    currencies.CreateFlyingTimeOrbs(currencies.MaxFlyingTimeOrbs, position, false, false);
    if (recover)
        Revive(*ball);
    else
        Reward(*ball, grade);
    if (grade != CheckpointGrade::None) RunUi::Current().ShowMedal(grade);
}

CheckpointManager::CheckpointGrade CheckpointManager::CalculatePerformance() const {
    const Lifetime& bar = *Vazi()->Lifetime;
    auto holds = [&](float share) { return bar.Current() >= bar.MaxLifetime() * share; };
    // From the highest share down, so the first that holds is the best medal. With the default
    // shares, 80 of 100 misses gold at 100 and gets silver at 75.
    if (holds(GoldTreshold)) return CheckpointGrade::Gold;
    if (holds(SilverTreshold)) return CheckpointGrade::Silver;
    return holds(BronzeTreshold) ? CheckpointGrade::Bronze : CheckpointGrade::None;
}

void CheckpointManager::Revive(::Vazi& ball) const {
    ball.Recover();
    TimeScaleManager::Instance()->Change(ReviveSlowValue, ReviveSlowTimeSecond);

    // The bar scales a checkpoint's bonus by the ball's factor; of a factor 0 nothing would be left.
    float least = ball.Lifetime->MaxLifetime() * ReviveMinLifeTimePercent;
    float factor = ball.CurrentGameplayValues().CheckpointLifetimeBonusFactor();
    // This also keeps the division below away from 0. The plain Bonus type is used so that the
    // checkpoint factor does not apply.
    if (factor <= 0) return ball.ChangeLifetime(least, ChangeTypes::Bonus, LevelObjectType::Other);
    // Dividing cancels the factor that is applied later. With a bar of 100 and a share of 0.4, a
    // factor of 0.2 gives 200, which scales to 40. A factor of 1 gives max(40, 100), a full bar.
    float amount = std::max(least / factor, ball.Lifetime->MaxLifetime());
    ball.ChangeLifetime(amount, ChangeTypes::BonusCheckpoint, LevelObjectType::Other);
}

void CheckpointManager::Reward(::Vazi& ball, CheckpointGrade grade) const {
    // The sound plays without a medal too, while slow motion is kept for medals. The refill is a
    // full bar before the ball's factor, whatever the grade.
    SoundManager::Instance()->PlaySound(SoundOf(grade));
    if (grade != CheckpointGrade::None) TimeScaleManager::Instance()->Change(MedalSlowValue, MedalSlowTimeSecond);
    ball.ChangeLifetime(ball.Lifetime->MaxLifetime(), ChangeTypes::BonusCheckpoint, LevelObjectType::Other);
}
