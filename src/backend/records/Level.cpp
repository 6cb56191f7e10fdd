/*
 * Lists the enumerators and fields of the level records for the registry macros. The records for a
 * run's start, end, ranking and ghost give each field a Key, while LevelData goes by bare member
 * names. The same member can have different Keys: ClientVersion is "clientVersion" when a run
 * starts but "patternVersion" in both ghost records, and LevelID is "levelID" there but "level"
 * here.
 */
#include "backend/records/Level.h"

#include "engine/core/Registry.h"

using namespace Data::Level;

// GhostData holds its Type as a plain int and GhostDataRequest as the enumeration, so the declared
// order counts: NormalBest is 0, Analytic 3.
ENUMERATION(CheckpointGrade, None, Bronze, Silver, Gold)
ENUMERATION(GhostDataType, NormalBest, Challenge, EventEntry, Analytic)

RECORD(Data::Level::LevelData, void, Name, GUID, Celebration, UnlockLevel, UseForEvent)
RECORD(StartLevelData, void, (LevelID, Key("levelID")), (EventID, Key("eventID")), (ChallengeID, Key("challengeID")),
       (TorvekSkin, Key("torvekSkin")), (LunsaSkin, Key("lunsaSkin")), (EquipmentLoadout, Key("equipmentLoadout")),
       (ClientVersion, Key("clientVersion")))
RECORD(EndLevelData, void, (SessionID, Key("sessionID")), (LootBoxCollected, Key("lootBoxCollected")),
       (Distance, Key("distance")), (Time, Key("time")), (Performance, Key("performance")), (FansHit, Key("fansHit")),
       (OrbsCollected, Key("orbsCollected")), (MagnetsUsed, Key("magnetsUsed")),
       (StopwatchesUsed, Key("stopwatchesUsed")), (GhostsUsed, Key("ghostsUsed")),
       (AdvanceObjectives, Key("advanceObjectives")), (EventSuccess, Key("eventSuccess")))
RECORD(EndLevelRankingResult, void, (OldScore, Key("oldScore")), (NewScore, Key("newScore")), (OldRank, Key("oldRank")),
       (NewRank, Key("newRank")))
RECORD(GhostData, void, (BackendPlayerID, Key("backendPlayerID")), (Type, Key("type")), (LevelID, Key("level")),
       (Seed, Key("seed")), (Location, Key("location")), (DatePlayed, Key("date")), (Distance, Key("distance")),
       (ClientVersion, Key("patternVersion")), (Ghost, Key("ghost")))
RECORD(GhostDataRequest, void, (Type, Key("type")), (LevelID, Key("level")), (Seed, Key("seed")),
       (Distance, Key("distance")), (ClientVersion, Key("patternVersion")), (Ghost, Key("ghost")))
