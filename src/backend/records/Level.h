#pragma once
#include "backend/records/Equipment.h"

namespace Data::Level {

enum class CheckpointGrade { None, Bronze, Silver, Gold };
enum class GhostDataType { NormalBest, Challenge, EventEntry, Analytic };

// What everybody knows of a level; the level list adds how it is built.
struct LevelData {
    std::string Name;
    std::string GUID;
    CelebrationType Celebration{};
    int UnlockLevel = 0;
    bool UseForEvent = true;
};

struct StartLevelData {
    std::string LevelID;
    std::string EventID;      // of an event run
    std::string ChallengeID;  // of a challenge run
    int TorvekSkin = 0, LunsaSkin = 0;
    Equipment::EquipmentLoadout EquipmentLoadout;
    int ClientVersion = 0;
};

struct EndLevelData {
    std::string SessionID;
    std::vector<std::string> LootBoxCollected;  // missions whose box was picked up
    float Distance = 0;
    int64_t Time = 0;                          // milliseconds
    std::vector<CheckpointGrade> Performance;  // medals in order
    int FansHit = 0, OrbsCollected = 0, MagnetsUsed = 0, StopwatchesUsed = 0, GhostsUsed = 0;
    bool AdvanceObjectives = false;
    bool EventSuccess = false;
};

struct EndLevelRankingResult {
    int OldScore = 0, NewScore = 0, OldRank = 0, NewRank = 0;
};

// A stored ghost as the backend returns it.
struct GhostData {
    std::string BackendPlayerID;
    int Type = 0;  // a GhostDataType
    std::string LevelID;
    int Seed = 0;
    std::string Location;
    std::string DatePlayed;
    float Distance = 0;
    int ClientVersion = 0;
    std::string Ghost;  // the recording
};

struct GhostDataRequest {
    GhostDataType Type{};
    std::string LevelID;
    int Seed = 0;
    float Distance = 0;
    int ClientVersion = 0;
    std::string Ghost;
};

}  // namespace Data::Level
