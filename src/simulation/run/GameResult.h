#pragma once
#include <memory>
#include <string>
#include <vector>

#include "backend/records/Level.h"
#include "backend/records/LootBox.h"
#include "backend/records/Social.h"
#include "backend/records/Statistic.h"
#include "level/patterns/PatternData.h"

// What a run has brought. Held by std::shared_ptr: the backend's reply completes it after its mode is gone.
class GameResult {
public:
    double RuvizazCollected = 0;
    int PowerupsCollected = 0;
    float GameTime = 0;  // seconds of play
    float Distance = 0;  // farthest, in units
    float Score = 0;
    bool IsBest = false;
    float XpEarned = 0;
    bool IsAdBoostAllowed = false;
    int AdExtraRuvizaz = 0;
    std::vector<Data::Shared<Data::LootBox::LootBoxMissionData>> LootBoxCollected;
    bool IsShelfFull = false;  // none of these chests came home
    int CheckpointsReachedCount = 0;
    Data::Shared<Data::Challenge::Entry> ChallengeData;
    std::vector<Data::Level::CheckpointGrade> CheckpointPerformances;
    PatternData::PatternDifficulty Difficulty{};
    Data::OrderedMap<int, double> Stats;  // by Data::Statistic::Stat

    void Init();
    void IncrementStat(Data::Statistic::Stat stat, double value) { Stats[int(stat)] += value; }
    void Update();  // each frame of live play
    void GameEnded();
    void CollectLootBox(Data::Shared<Data::LootBox::LootBoxMissionData> mission);
    void UpdateUserStats();
    void UpdateScoreOffline();

    static double DistanceFormula(double distance);  // to the metres that are shown
    static int64_t HundredthsOfMetres(double distance);
    static std::string GetDisplayTime(float time);
    static std::string GetResultTime(float time);  // the same text
    static std::string GetDisplayDistance(double distance, bool showDecimals);
    static std::string GetDisplayScore(double score);
    static int GetMedalCount(const std::vector<Data::Level::CheckpointGrade>& performance,
                             Data::Level::CheckpointGrade grade);
};
