/*
 * Stores recordings of runs and finds them again by id. An ordinary recording gets a new id, and
 * older ones of the same player and level are cleared away with it; one for an event has an id
 * made of event and player, so a later upload takes the place of the earlier. Uploads have to
 * parse as a recording before they are kept. An id without a stored row may still belong to a
 * player who comes with the game, for whom a run is made up from his score on the event's board.
 */
#include "engine/data/Digest.h"
#include "engine/data/Json.h"
#include "services/backend/Boards.h"
#include "services/backend/Competitions.h"
#include "services/backend/Events.h"
#include "services/backend/Ghosts.h"
#include "services/backend/InventedRuns.h"
#include "services/backend/SeededPlayers.h"
#include "simulation/ghosts/VaziPlaybackDataConverter.h"

using Data::Level::GhostData;
using Data::Level::GhostDataRequest;
using Data::Level::GhostDataType;

namespace host {

namespace {

constexpr int KeptRecordings = 5;  // of each player and level, beside those that challenges show

// Goes by the column order of the query in FindGhost, which is not that of the table: the id is
// left out.
GhostData ReadGhost(const Store::Row& row) {
    GhostData ghost;
    ghost.BackendPlayerID = row.Text(0);
    ghost.Type = int(row.Integer(1));
    ghost.LevelID = row.Text(2);
    ghost.Seed = int(row.Integer(3));
    ghost.Distance = float(row.Number(4));
    ghost.ClientVersion = int(row.Integer(5));
    ghost.DatePlayed = std::to_string(row.Integer(6));
    ghost.Ghost = row.Text(7);
    return ghost;
}

// Replacing matters for event recordings, whose id comes again with each upload. The date is the
// world's own time, not one told by the client.
void Put(World& world, const std::string& id, const std::string& player, const GhostDataRequest& ghost) {
    world.Database.Run("INSERT OR REPLACE INTO ghost VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)", id, player, int(ghost.Type),
                       ghost.LevelID, ghost.Seed, double(ghost.Distance), ghost.ClientVersion, world.Now(),
                       ghost.Ghost);
}

// Parses only to see whether it succeeds; the result is dropped.
bool IsRecording(const std::string& text) {
    try {
        VaziPlaybackDataConverter::ReadJson(text);
        return true;
    } catch (const engine::JsonError&) {
        return false;
    }
}

// "EVevent-player" of a player who comes with the game, and stands on its board.
std::optional<GhostData> InventEventGhost(World& world, const std::string& id) {
    // The first dash divides the id: in "EV12-ab" it stands at 4, so the event is "12" and the
    // player "ab". A player's id may contain dashes, an event's may not.
    size_t dash = id.find('-');
    if (!id.starts_with("EV") || dash == id.npos) return {};
    std::string player = id.substr(dash + 1);
    std::optional<Data::Event::EventData> event = FindEvent(world, id.substr(2, dash - 2));
    // For anybody else a missing recording stays missing; nothing is made up in a real player's
    // name.
    if (!event || !IsSeeded(world, player)) return {};
    // As it was last shown: he may have done better since.
    auto row = world.Database.First("SELECT score, reached FROM board WHERE code = ? AND player = ?",
                                    EventBoard(*event), player);
    if (!row) return {};
    // Boards hold scores multiplied by the compensator. If that were 100, a stored 4250 would mean
    // 42.5.
    double score = row->Number(0) / world.Config().Events.LeaderboardPrecisionCompensator;
    return GhostData{.BackendPlayerID = player,
                     .Type = int(GhostDataType::EventEntry),
                     .LevelID = event->LevelGUID,
                     .Seed = event->LevelSeed,
                     .DatePlayed = std::to_string(row->Integer(1)),
                     .ClientVersion = event->ClientVersion,
                     .Ghost = InventEventRun(*event, score, world.Rotation(id, 0))};
}

// ---- events ----

Answer Get(Player& me, const Given& given) {
    std::optional<GhostData> ghost = FindGhost(me.Home(), given.Text("ghostID"));
    if (!ghost) return FailureCodes::Ghost_NotFound;
    return Answer().With("ghostData", *ghost);
}

Answer Save(Player& me, const Given& given) {
    auto ghost = given.Record<GhostDataRequest>("ghostData");
    bool isKnownKind = ghost.Type >= GhostDataType::NormalBest && ghost.Type <= GhostDataType::Analytic;
    // The limit is scaled by the same modifier as the distance. A NaN fails both comparisons and
    // is refused with the rest.
    bool isPossible = ghost.Distance >= 0 && ghost.Distance < LongestWay * me.Config().Level.DistanceModifier;
    if (!isKnownKind || !isPossible || !me.Content().FindLevel(ghost.LevelID) || !IsRecording(ghost.Ghost))
        return FailureCodes::Ghost_FailedToSave;
    return Answer().With("ghostID", AddGhost(me.Home(), me.Id, ghost));
}

// Clears the id from the answer but leaves a refusal standing, as that is kept apart from the
// members.
Answer SaveAnalytical(Player& me, const Given& given) {
    Answer answer = Save(me, given);
    answer.Members.clear();
    return answer;
}

Answer UploadForEvent(Player& me, const Given& given) {
    std::optional<Data::Event::EventData> event = FindEvent(me.Home(), given.Text("eventID"));
    if (!event) return FailureCodes::Ghost_FailedToSaveInvalidEvent;
    std::string recording = given.Text("ghost");
    if (!IsRecording(recording)) return FailureCodes::Ghost_FailedToSave;
    // Level, seed and version are taken from the event and not from the client, so the recording
    // fits the event it is filed under. The distance is stored as 0.
    Put(me.Home(), Backend::EventGhost(event->GUID, me.Id), me.Id,
        {GhostDataType::EventEntry, event->LevelGUID, event->LevelSeed, 0, event->ClientVersion, recording});
    return {};
}

}  // namespace

// A stored recording goes before an invented one.
std::optional<GhostData> FindGhost(World& world, const std::string& id) {
    constexpr const char* byId =
        "SELECT player, type, level, seed, distance, version, date, recording FROM ghost WHERE id = ?";
    if (auto row = world.Database.First(byId, id)) return ReadGhost(*row);
    return InventEventGhost(world, id);
}

bool MayShowGhost(const Player& player, const std::string& id) {
    return id.empty() || player.Database().First("SELECT 1 FROM ghost WHERE id = ? AND player = ?", id, player.Id);
}

std::string AddGhost(World& world, const std::string& player, const GhostDataRequest& ghost) {
    std::string id = engine::NewIdentifier();
    Put(world, id, player, ghost);
    // Keeps the newest five of this player and level, with `rowid` deciding between equal dates.
    // Of seven the two oldest go, unless a challenge shows them. Event entries are neither counted
    // nor deleted. Each challenge must have a `ghostIDFrom`, if only an empty one: with a NULL in
    // its list, NOT IN holds for no row and nothing would be cleared.
    world.Database.Run(R"(DELETE FROM ghost WHERE player = ?1 AND level = ?2 AND type <> ?3
        AND id NOT IN (SELECT data ->> '$.ghostIDFrom' FROM challenge)
        AND id NOT IN (SELECT id FROM ghost WHERE player = ?1 AND level = ?2 AND type <> ?3 ORDER BY date DESC, rowid DESC LIMIT ?4))",
                       player, ghost.LevelID, int(GhostDataType::EventEntry), KeptRecordings);
    return id;
}

const Feature GhostEvents = {nullptr,
                             {
                                 {"Ghost_Get", FailureCodes::Ghost_NotFound, Get},
                                 {"Ghost_SaveGhost", FailureCodes::Ghost_FailedToSave, Save},
                                 {"Ghost_SaveAnalyticalGhost", FailureCodes::Ghost_FailedToSave, SaveAnalytical},
                                 {"Event_UploadGhost", FailureCodes::Ghost_FailedToSave, UploadForEvent},
                             }};

}  // namespace host
