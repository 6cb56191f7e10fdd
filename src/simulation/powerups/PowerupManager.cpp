/*
 * Plans when crates appear and what they hold, and applies a power-up when one is collected.
 * OnWake fills the Powerups map that the lookups need, Initialize resets the checkpoint distances,
 * and InitializeRandom seeds the draw and fixes the kinds for the run. ShouldSpawnPowerup compares
 * the built length with evenly spaced places between two checkpoints, and GenerateNextPowerup sets
 * the next kind. ActivatePowerUp gives the effect and updates statistics and lessons, which unlock
 * kinds for later teaching runs.
 */
#include "simulation/powerups/PowerupManager.h"

#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "level/run/CheckpointManager.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "level/run/LevelPatternGenerator.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/GameModeManager.h"

COMPONENT(PowerupManager, Component, CheckpointsData, PowerMultiplyCurrency, PowerGhost, PowerCurrencyMagnet,
          PowerSweatNova, PowerUpCountToUnlockNext, StopWatchPercentToSpawn)

using Data::Equipment::Stats;
using Data::Event::Mutators;
using Data::Statistic::Stat;

namespace {
// Ties a kind to its pickup statistic, its chance value and the kind learned after it. None in
// Unlocks ends the chain.
struct Kind {
    EffectType Type;
    Stat Collected;
    Stats Chance;
    EffectType Unlocks;
};
constexpr Kind Kinds[] = {
    {EffectType::Currency, Stat::CurrencyMultiplierCollected, Stats::TimeOrbMultiplierChanceFactor, EffectType::Magnet},
    {EffectType::Magnet, Stat::MagnetCollected, Stats::MagnetChanceFactor, EffectType::GhostPowerup},
    {EffectType::GhostPowerup, Stat::GhostCollected, Stats::GhostChanceFactor, EffectType::SweatNova},
    {EffectType::SweatNova, Stat::SweatNovaCollected, Stats::SweatNovaChanceFactor, EffectType::None},
};
const Kind* FindKind(EffectType type) {
    const Kind* found = std::ranges::find(Kinds, type, &Kind::Type);
    return found == std::end(Kinds) ? nullptr : found;
}

// Null as long as there is no UserManager, so callers have to test the result.
Data::Tutorial::Tutorial* Progress() {
    UserManager* users = UserManager::Instance();
    return users ? &users->User->Server->Tutorials : nullptr;
}

// The same in the runs that teach: all others have every kind from the start.
Data::Tutorial::Tutorial* Lessons() {
    const LevelManager* levels = LevelManager::Instance();
    return levels && levels->PlayMode == LevelManager::PlayModes::Normal ? Progress() : nullptr;
}
}  // namespace

void PowerupManager::OnWake() {
    Singleton::OnWake();
    // The map points at members of this object and owns nothing; the infos live as long as the
    // manager.
    for (PowerUpInfo* info : std::initializer_list<PowerUpInfo*>{&PowerMultiplyCurrency, &PowerGhost,
                                                                 &PowerCurrencyMagnet, &PowerSweatNova})
        Powerups[info->Type()] = info;
}

// ---- a run ----

void PowerupManager::Initialize() {
    // Both are cleared first because OnCheckpointCreated copies next into previous; otherwise the
    // first stretch would start at a distance from the last run.
    _previousCheckpointDistance = _nextCheckpointDistance = 0;
    OnCheckpointCreated();
    const auto configuration = GameConfigurationManager::Instance();
    // An empty list from the backend leaves the one set on the component in use.
    if (!configuration->Level.CheckpointsData.empty()) CheckpointsData = configuration->Level.CheckpointsData;
}

void PowerupManager::OnCheckpointCreated() {
    _crateCount = 0;
    // The end of the old stretch is the start of the new one. ShouldSpawnPowerup fills in the new
    // end.
    _previousCheckpointDistance = _nextCheckpointDistance;
}

void PowerupManager::InitializeRandom(int seed, const Data::Event::EventData* eventData) {
    auto hasMutator = [&](Mutators mutator) { return eventData && std::ranges::count(eventData->Mutators, mutator); };
    _powerUpRandom = SeededRandom(uint64_t(seed));
    _spawnAllPowerups = hasMutator(Mutators::PlentifulPowerups);
    _mutatorType = EffectType::None;
    _currentPlayAvailablePowerups.clear();

    if (Data::Tutorial::Tutorial* lessons = Lessons()) {
        OrderedMap<int, int>& counts = lessons->PowerupsTutorials;
        // The keys of this map are the unlocked kinds, so a new player needs the first key here or
        // the run would have no kinds at all.
        if (counts.empty()) counts[int(EffectType::Currency)] = 0;
        for (const auto& [type, count] : counts) _currentPlayAvailablePowerups.push_back(EffectType(type));
        return;
    }
    for (const auto& [type, info] : Powerups) _currentPlayAvailablePowerups.push_back(type);
    // Has to follow the filling of the list, since ActivateForWholeRun takes the kind out again.
    if (hasMutator(Mutators::MagneticPersonality)) ActivateForWholeRun(EffectType::Magnet);
    if (hasMutator(Mutators::Haunted)) ActivateForWholeRun(EffectType::GhostPowerup);
}

// Gives the ball a power-up with the largest float as its time left and removes the kind from the
// pool, as crates need not offer what already runs. Without a ball the kind is removed all the
// same.
void PowerupManager::ActivateForWholeRun(EffectType type) {
    if (Vazi* ball = GameManager::Instance()->Vazi())
        if (auto effect = ActivatePowerUp(type, *ball)) effect->DurationLeft = std::numeric_limits<float>::max();
    _mutatorType = type;
    std::erase(_currentPlayAvailablePowerups, type);
}

// ---- crates ----

PowerupManager::LevelEnd PowerupManager::FindLevelEnd() const {
    const Level* level = Level::Instance();
    const Pattern* last = level && level->PatternGenerator ? level->PatternGenerator->Last() : nullptr;
    const CheckpointManager* checkpoints = CheckpointManager::Instance();
    if (!last || !checkpoints) return {};
    return {level->PatternGenerator->TotalGeneratedLength(), last->Length, last->DifficultyIndex,
            checkpoints->NextCheckpointDistance()};
}

int PowerupManager::CrateCount(int difficulty) const {
    if (CheckpointsData.empty()) return 0;
    // A difficulty outside the table takes the nearest entry: with 3 entries, -1 reads the first
    // and 7 the last.
    return CheckpointsData[size_t(std::clamp(difficulty, 0, int(CheckpointsData.size()) - 1))].CrateCount;
}

bool PowerupManager::ShouldSpawnPowerup(bool removeLastPatternDistance) {
    if (_spawnAllPowerups) return true;
    LevelEnd end = FindLevelEnd();
    // Stored even if the answer turns out to be no, because OnCheckpointCreated needs it as the
    // start of the next stretch.
    _nextCheckpointDistance = end.NextCheckpoint;
    int count = CrateCount(end.Difficulty);
    if (_crateCount >= count) return false;
    // Cutting the stretch into count + 1 parts keeps the due places off the checkpoints. From 100
    // to 500 with 3 crates the spacing is 100, so they are due past 200, 300 and 400.
    float spacing = (_nextCheckpointDistance - _previousCheckpointDistance) / float(count + 1);
    float distance = end.Distance - (removeLastPatternDistance ? end.LastPatternLength : 0);
    return distance > _previousCheckpointDistance + spacing * float(_crateCount + 1);
}

void PowerupManager::GenerateNextPowerup() {
    if (const Data::Tutorial::Tutorial* lessons = Lessons())
        for (EffectType type : _currentPlayAvailablePowerups) {
            const int* count = lessons->PowerupsTutorials.Find(int(type));
            // A kind picked up 2 times out of 3 is still being learned and is set without a draw;
            // at 3 the loop moves on to the next kind.
            if (count && *count < PowerUpCountToUnlockNext) return void(NextSpawnedPowerup = type);
        }
    NextSpawnedPowerup = SelectPowerUp(_currentPlayAvailablePowerups);
}

// Draws a kind in proportion to its chance factor. With factors 1, 3 and 4 the sum is 8; a random
// 0.45 becomes 3.6, which passes the first total of 1 and falls below the second of 4, so the
// second kind wins. The list is a copy, so erasing from it leaves the caller's whole.
EffectType PowerupManager::SelectPowerUp(std::vector<EffectType> kinds) {
    std::erase(kinds, _mutatorType);
    if (kinds.empty()) return EffectType::None;
    float sum = 0;
    for (EffectType type : kinds) sum += PowerupSpawnChanceFactor(type);
    double drawn = _powerUpRandom.Next() * double(sum);
    float total = 0;
    for (EffectType type : kinds) {
        total += PowerupSpawnChanceFactor(type);
        if (drawn < double(total)) return type;
    }
    // Reached when no total exceeds the draw, for example when all factors are 0. One kind is then
    // picked by index, without weights.
    return kinds[size_t(_powerUpRandom.Next(int(kinds.size())))];
}

float PowerupManager::PowerupSpawnChanceFactor(EffectType type) {
    const Kind* kind = FindKind(type);
    return kind ? GameManager::Instance()->CurrentGameplayValues[kind->Chance] : 0;
}

// ---- collecting ----

std::shared_ptr<BaseEffect> PowerupManager::ActivatePowerUp(EffectType type, Vazi& vazi) {
    PowerUpInfo* const* info = Powerups.Find(type);
    if (!info) {
        Log::Warning("No info has been set for power of type {}", NameOf(type));
        return nullptr;
    }
    auto effect = (*info)->CreateEffect(vazi);
    SoundManager::Instance()->PlaySound(SoundIDs::Game::Powerup_Collected);
    vazi.ActivateEffect(effect);
    vazi.OnCollectedPowerUp();
    UpdatePowerupsTutorials(type);
    if (GameResult* result = GameModeManager::CurrentResult()) result->IncrementStat(Stat::PowerupsCollected, 1);
    // Handed back so that ActivateForWholeRun can change the time left.
    return effect;
}

void PowerupManager::UpdatePowerupsTutorials(EffectType type) {
    if (GameManager::Instance()->IsEditing) return;
    // Relies on the type being in Kinds. ActivatePowerUp has found it in Powerups before, which
    // OnWake fills with the same four kinds.
    const Kind& kind = *FindKind(type);
    GameModeManager::CountStat(kind.Collected, 1);
    Data::Tutorial::Tutorial* lessons = Lessons();
    if (!lessons) return;

    // The third pickup of Currency makes the count 3 and adds Magnet, which InitializeRandom then
    // offers in the next teaching run. If Magnet is there already, it keeps its count.
    int count = ++lessons->PowerupsTutorials[int(type)];
    if (count >= PowerUpCountToUnlockNext && kind.Unlocks != EffectType::None)
        lessons->PowerupsTutorials[int(kind.Unlocks)];  // adds it with 0
    // The check keeps the list free of duplicates. One pickup is enough to complete this lesson,
    // whatever the unlock count is.
    if (!HasCompletedPowerupTutorial(type)) lessons->CompletedStatTutorials.push_back(int(kind.Collected));
}

bool PowerupManager::HasCompletedPowerupTutorial(EffectType type) const {
    const Kind* kind = FindKind(type);
    const Data::Tutorial::Tutorial* progress = Progress();
    return kind && progress && std::ranges::count(progress->CompletedStatTutorials, int(kind->Collected));
}

// ---- a colour that goes round with each use ----

Color PowerupManager::GetCurrentFeedbackColor(EffectType type, Color startColor) const {
    return _feedbackColors.ValueOr(type, startColor);
}

int PowerupManager::GetFeedbackColorCount(EffectType type) const {
    PowerUpInfo* const* info = Powerups.Find(type);
    return info ? int((*info)->FeedbackColors.size()) : 0;
}

Color PowerupManager::GetNewFeedbackColor(EffectType type, Color startColor, int index) {
    int count = GetFeedbackColorCount(type);
    // Without colours the remainder below would divide by 0.
    if (count == 0) return GetCurrentFeedbackColor(type, startColor);
    // The index wraps and must not be negative: with 3 colours, index 4 gives the second. The
    // colour is stored so that GetCurrentFeedbackColor returns it until the next change.
    return _feedbackColors[type] = Powerups.at(type)->FeedbackColors[size_t(index % count)];
}
