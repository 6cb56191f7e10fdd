/*
 * Gathers what a run brings and turns it into player statistics, score, XP and display text.
 * Update adds time and distance while the level runs and the mode is not over. GameEnded then
 * takes over the checkpoint grades, which both UpdateUserStats and UpdateScoreOffline read, so it
 * has to come before them.
 */
#include "simulation/run/GameResult.h"

#include <algorithm>
#include <cmath>

#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "engine/data/TextFormat.h"
#include "foundation/TimeHelper.h"
#include "level/run/CheckpointManager.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "metagame/rules/RunRules.h"
#include "metagame/progress/PlayerStatsManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "simulation/run/GameModeManager.h"

using Data::Level::CheckpointGrade;
using Data::Statistic::Stat;

void GameResult::Init() {
    RuvizazCollected = 0;
    PowerupsCollected = 0;
    GameTime = Distance = Score = 0;
    IsBest = IsAdBoostAllowed = false;
    LootBoxCollected.clear();
    Stats.clear();
    // This must follow the clearing of Stats, which would wipe it.
    IncrementStat(Stat::GameStarted, 1);
}

void GameResult::Update() {
    const Level* level = Level::Instance();
    const BaseMode* mode = GameModeManager::ModeOfRun();
    // Time stands still in a pause and once the mode is over, so a won race keeps the time of its
    // finish.
    if (!level || level->IsPaused() || !mode || mode->IsOver()) return;
    GameTime += Time::Delta();
    if (const CheckpointManager* checkpoints = CheckpointManager::Instance())
        CheckpointsReachedCount = checkpoints->CheckpointsReachedCount();
    // The farthest point counts: going back from 120 to 100 leaves 120.
    Distance = std::max(Distance, level->VaziDistanceDone());
}

void GameResult::GameEnded() {
    if (const CheckpointManager* checkpoints = CheckpointManager::Instance()) {
        CheckpointPerformances = checkpoints->CheckpointPerformance();
        Difficulty = checkpoints->FindCurrentDifficulty(Distance);
    }
    const BaseMode* mode = GameModeManager::ModeOfRun();
    if (mode && mode->HasSucceeded()) IncrementStat(Stat::EventFinished, 1);
}

void GameResult::CollectLootBox(Data::Shared<Data::LootBox::LootBoxMissionData> mission) {
    // A mission that is already in the list adds neither a second chest nor another count to the
    // stat.
    if (std::ranges::find(LootBoxCollected, mission) != LootBoxCollected.end()) return;
    LootBoxCollected.push_back(std::move(mission));
    IncrementStat(Stat::Chest, 1);
}

void GameResult::UpdateUserStats() {
    auto add = [](Stat stat, double increment) {
        if (PlayerStatsManager* statistics = PlayerStatsManager::Instance())
            statistics->UpdateStatsAndTutorials(stat, increment);
    };
    add(Stat::InGameTime, GameTime);
    // This stat is kept in the metres that are shown, whereas Distance itself is in units.
    add(Stat::DistanceTravelled, DistanceFormula(Distance));
    for (const auto& [stat, value] : Stats) add(Stat(stat), value);
    // Grades of gold, silver and gold add 3 to the total, 1 to silver and 2 to gold. Any other
    // grade raises only the total and its own count in the user's record.
    for (CheckpointGrade grade : CheckpointPerformances) {
        if (UserManager* users = UserManager::Instance()) ++users->User->Server->Stats.CheckpointStats[int(grade)];
        add(Stat::CheckpointsTotal, 1);
        if (grade == CheckpointGrade::Silver) add(Stat::CheckpointsSilver, 1);
        if (grade == CheckpointGrade::Gold) add(Stat::CheckpointsGold, 1);
    }
}

void GameResult::UpdateScoreOffline() {
    const auto configuration = GameConfigurationManager::Instance();
    const auto& level = configuration->Level;
    Score = Rules::RunScore(level, Distance, CheckpointPerformances);
    const LevelManager* levels = LevelManager::Instance();
    // Without a level manager the run counts as a normal one.
    bool isEvent = levels && levels->PlayMode == LevelManager::PlayModes::Event;
    // The power below one flattens the gain: a score of 1000 gives about 126 before the factor,
    // and 2000 about 205 rather than double.
    XpEarned = std::pow(Score, 0.7f) * (isEvent ? level.XPEventGainFactor : level.XPNormalGainFactor);
}

double GameResult::DistanceFormula(double distance) {
    return double(GameConfigurationManager::Instance()->Level.DistanceModifier) * distance;
}

// Whole ones. The modifier falls just short of its decimal value, and a distance of whole hundredths must not.
int64_t GameResult::HundredthsOfMetres(double distance) {
    constexpr double slack = 0.01;
    // A float modifier of 0.7 is really about 0.69999999, so a distance of 10 gives 699.99999
    // here. Floor alone would make that 699; with the slack it is 700.
    return int64_t(std::floor(DistanceFormula(distance) * 100 + slack));
}

std::string GameResult::GetDisplayTime(float time) { return TimeHelper::FormatResultTime(time); }

std::string GameResult::GetResultTime(float time) { return GetDisplayTime(time); }

std::string GameResult::GetDisplayDistance(double distance, bool showDecimals) {
    std::string unit = TranslationSystem::Instance().GetString("Common_Meter");
    // Decimals are cut off, but whole metres are rounded to the nearest: 12.999 metres show as
    // 12.99 or as 13.
    return showDecimals ? engine::FormatNumber(double(HundredthsOfMetres(distance)) / 100, "0.00") + unit
                        : engine::FormatNumber(std::nearbyint(DistanceFormula(distance)), "0") + unit;
}

std::string GameResult::GetDisplayScore(double score) { return engine::FormatNumber(score, "0") + "pts"; }

int GameResult::GetMedalCount(const std::vector<CheckpointGrade>& performance, CheckpointGrade grade) {
    return int(std::ranges::count(performance, grade));
}
