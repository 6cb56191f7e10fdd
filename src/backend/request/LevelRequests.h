#pragma once
#include "backend/records/GameConfiguration.h"
#include "backend/records/Level.h"
#include "backend/records/Social.h"
#include "backend/records/User.h"
#include "backend/request/Request.h"

// Runs, their ghosts, and the numbers that tune them.
namespace Backend::Request::Level {

struct BeginResponse : Response {
    std::string SessionID;                     // goes back with the run's end
    std::vector<float> CurrentGameplayValues;  // the run's tuning, by equipment stat
    Data::User::CurrencyData Currencies;       // after the start, which may take a ticket
};
// The client version is filled in.
RoutineOf<BeginResponse> Begin(Data::Level::StartLevelData start);

// A run as the game has counted it.
struct PlayedRun {
    std::vector<Shared<Data::LootBox::LootBoxMissionData>> LootBoxCollected;
    float Distance = 0;  // world units
    float GameTime = 0;  // seconds
    std::vector<Data::Level::CheckpointGrade> CheckpointPerformances;
    OrderedMap<Data::Statistic::Stat, double> Stats;
};
struct EndResponse : Response {
    int Score = 0;
    float Distance = 0;  // as the backend accepts it
    bool BestDistance = false;
    bool RankSuccess = false;
    int RuvizazAwarded = 0, NewRuvizazTotal = 0;
    int XpEarned = 0;
    bool OfferAd = false;
    int AdExtraRuvizaz = 0;
    std::vector<Shared<Data::LootBox::LootBoxData>> NewLootBoxes;
    std::vector<Shared<Data::LootBox::LootBoxMissionData>> NewMissions;
    Shared<Data::Challenge::Entry> ChallengeData;  // none: the run was no challenge
    int DailyTicket = 0, WeeklyTicket = 0;
};
RoutineOf<EndResponse> End(const std::string& sessionID, const PlayedRun& run);

struct GetLevelsResponse : Response {
    JsonTree LevelsData;  // the level list knows how to read them
};
RoutineOf<GetLevelsResponse> GetLevels();

}  // namespace Backend::Request::Level

namespace Backend::Request::Ghost {

struct GetGhostResponse : Response {
    Shared<Data::Level::GhostData> GhostData;
};
RoutineOf<GetGhostResponse> GetGhost(const std::string& ghostID);

struct SaveGhostResponse : Response {
    std::string GhostID;
};
RoutineOf<SaveGhostResponse> SaveGhost(const Data::Level::GhostDataRequest& ghost);

}  // namespace Backend::Request::Ghost

namespace Backend::Request::GameConfiguration {

struct GetConfigResponse : Response {
    Shared<Data::GameConfiguration> ConfigData;
    std::string ServerVersion;
};
RoutineOf<GetConfigResponse> GetConfig(const std::string& configType);

}  // namespace Backend::Request::GameConfiguration
