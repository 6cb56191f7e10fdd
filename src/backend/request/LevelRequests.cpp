/*
 * Starts and ends runs and fetches levels, ghosts and configuration. Begin's reply carries a
 * session id that the caller keeps and gives to End with the counted run. End translates the
 * game's statistics into the record the backend expects, and looks at the signed-in player's
 * tutorials to decide whether objectives take part.
 */
#include "backend/request/LevelRequests.h"

#include "backend/user/UserManager.h"

using Backend::Request::Response;
using namespace Backend::Request::Level;
using namespace Backend::Request::Ghost;
using Backend::Request::GameConfiguration::GetConfigResponse;

RECORD(BeginResponse, Response, SessionID, CurrentGameplayValues, Currencies)
RECORD(EndResponse, Response, Score, Distance, BestDistance, RankSuccess, RuvizazAwarded,
       (NewRuvizazTotal, Key("ruvizazTotal")), XpEarned, OfferAd, AdExtraRuvizaz,
       (NewLootBoxes, Key("awardedLootBoxes")), (NewMissions, Key("missionsData")), ChallengeData, DailyTicket,
       WeeklyTicket)
RECORD(GetLevelsResponse, Response, LevelsData)
RECORD(GetGhostResponse, Response, GhostData)
RECORD(SaveGhostResponse, Response, GhostID)
RECORD(GetConfigResponse, Response, ConfigData, ServerVersion)

namespace Backend::Request {

using Data::Statistic::Stat;

// The record is a copy, so whatever client version the caller put in is replaced without touching
// his own.
RoutineOf<Level::BeginResponse> Level::Begin(Data::Level::StartLevelData start) {
    start.ClientVersion = ClientVersion;
    return Ask<BeginResponse>("Level_Begin", start);
}

RoutineOf<Level::EndResponse> Level::End(const std::string& sessionID, const PlayedRun& run) {
    // Objectives start with the second lesson in the menu, and orbs count for them alone.
    using Data::Tutorial::TutorialSection;
    // User and Server are dereferenced unchecked, so the player's data must be loaded before a run
    // ends.
    const Data::User::Server& player = *UserManager::Instance()->User->Server;
    bool hasObjectives = HasOneFlag(player.Tutorials.CompletedTutorials, TutorialSection::MenuB);

    // A statistic the run never touched counts as 0, and fractions are cut off: 3.9 becomes 3.
    auto count = [&](Stat stat) { return int(run.Stats.ValueOr(stat, 0)); };
    // Time goes out in whole milliseconds, 61.5 seconds as 61500. Before that tutorial is done, 40
    // orbs are sent as 0 and objectives do not advance. EventSuccess asks only whether the
    // statistic is present, not for its value.
    Data::Level::EndLevelData end{
        .SessionID = sessionID,
        .Distance = run.Distance,
        .Time = std::llround(double(run.GameTime) * 1000),  // as the results show it
        .Performance = run.CheckpointPerformances,
        .FansHit = count(Stat::FansHit),
        .OrbsCollected = hasObjectives ? count(Stat::OrbCollected) : 0,
        .MagnetsUsed = count(Stat::MagnetCollected),
        .StopwatchesUsed = count(Stat::CurrencyMultiplierCollected),
        .GhostsUsed = count(Stat::GhostCollected),
        .AdvanceObjectives = hasObjectives,
        .EventSuccess = run.Stats.contains(Stat::EventFinished),
    };
    // Only the ids cross; the list must hold no null entries.
    for (const auto& mission : run.LootBoxCollected) end.LootBoxCollected.push_back(mission->Id);
    return Ask<EndResponse>("Level_End", end);
}

RoutineOf<Level::GetLevelsResponse> Level::GetLevels() { return Ask<GetLevelsResponse>("Level_GetLevelsData"); }

RoutineOf<Ghost::GetGhostResponse> Ghost::GetGhost(const std::string& ghostID) {
    return Ask<GetGhostResponse>("Ghost_Get", ghostID);
}
RoutineOf<Ghost::SaveGhostResponse> Ghost::SaveGhost(const Data::Level::GhostDataRequest& ghost) {
    return Ask<SaveGhostResponse>("Ghost_SaveGhost", ghost);
}

RoutineOf<GameConfiguration::GetConfigResponse> GameConfiguration::GetConfig(const std::string& configType) {
    return Ask<GetConfigResponse>("GameConfiguration_Get", configType, ClientVersion);
}

}  // namespace Backend::Request
