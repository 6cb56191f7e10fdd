/*
 * Keeps the leaderboards in the board table and answers questions about them. EnterBoard builds a
 * player's row, PutOnBoard stores it if it is an improvement, and the player is then told the new
 * rank. Ranks are not stored: StandingsOf derives them from the order of the rows at each reading,
 * with the seeded players put on the board first. The code of a board names its kind and its level
 * or event, and its prefix decides whether high or low scores win.
 */
#include "services/backend/Boards.h"

#include <algorithm>
#include <cmath>

#include "services/backend/Competitions.h"
#include "services/backend/SeededPlayers.h"
#include "services/backend/Server.h"

using namespace engine;

namespace host {

namespace {

// These two limit what a single question can ask for: the ids in a list, and the rows in each part
// of the reply.
constexpr size_t MostIds = 200;
constexpr int64_t MostRows = 500;

// Scores are multiplied by this before they are compared, so that larger is better on both kinds.
// In a race 900 and 1200 become -900 and -1200, and 900 leads.
int Direction(std::string_view code) { return code.starts_with("RACE_EVENT") ? -1 : 1; }

// "LEVELS.levelID.ID": the board, and which member of a row says what it belongs to.
struct Parts {
    std::string Board, Member, Id;
};
// "LEVELS.levelID.7" has its dots at 6 and 14 and gives "LEVELS", "levelID" and "7". A code
// without dots is all Board, with the others empty; the min calls keep substr from throwing there.
Parts PartsOf(const std::string& code) {
    size_t first = std::min(code.find('.'), code.size()), second = std::min(code.find('.', first + 1), code.size());
    return {code.substr(0, first), code.substr(std::min(first + 1, second), second - std::min(first + 1, second)),
            code.substr(std::min(second + 1, code.size()))};
}

JsonTree RowOf(const std::string& code, const Standing& standing) {
    Parts parts = PartsOf(code);
    return {{"rank", standing.Rank},           {"userId", standing.Player},
            {"userName", standing.Name},       {"score", standing.Score},
            {parts.Member, parts.Id},          {"torvekSkin", standing.TorvekSkin},
            {"lunsaSkin", standing.LunsaSkin}, {"level", standing.Level},
            {"loadout", standing.Loadout},     {"tag", standing.Tag}};
}

JsonTree RowsOf(const std::string& code, const std::vector<Standing>& standings, int64_t first, int64_t count) {
    JsonTree rows = JsonTree::array();
    int64_t size = int64_t(standings.size());
    // A negative start counts as 0 and one past the end gives no rows. With 10 standings, first 8
    // and count 5 give the last two.
    for (int64_t i = std::clamp<int64_t>(first, 0, size); i < size && count-- > 0; ++i)
        rows.push_back(RowOf(code, standings[size_t(i)]));
    return rows;
}

// Entries that are no strings or are too long are skipped without an error, as is whatever follows
// once the limit is reached.
std::vector<std::string> Texts(const JsonTree& question, const char* name) {
    std::vector<std::string> texts;
    const JsonTree* list = Json::Member(question, name);
    if (list && list->is_array())
        for (const JsonTree& text : *list)
            if (text.is_string() && text.get_ref<const std::string&>().size() <= LongestId && texts.size() < MostIds)
                texts.push_back(text.get<std::string>());
    return texts;
}

}  // namespace

std::string EventBoard(const Data::Event::EventData& event) {
    return event.Mode == Data::Event::Mode::Race ? Backend::RaceBoard(event.GUID) : Backend::TimedBoard(event.GUID);
}

int64_t StoredScore(const World& world, double score) {
    // Boards hold whole numbers: with a factor of 1000, 12.3456 is stored as 12346. PutOnBoard
    // expects scores converted like this.
    return std::llround(score * world.Config().Events.LeaderboardPrecisionCompensator);
}

std::vector<Standing> StandingsOf(World& world, const std::string& code) {
    PutSeededPlayersOn(world, code);
    std::vector<Standing> standings;
    // Equal scores are ordered by who reached them first, then by id, so the order is the same at
    // each reading. The rank is the place in that order, so ties get different ranks.
    for (const Store::Row& row :
         world.Database.Select(R"(SELECT player, name, score, board.torvek_skin, board.lunsa_skin,
            player.level, board.tag, loadout FROM board JOIN player ON id = player WHERE code = ?
            ORDER BY score * ? DESC, reached, player)",
                               code, Direction(code)))
        standings.push_back({row.Text(0), row.Text(1), int(standings.size()) + 1, row.Integer(2), int(row.Integer(3)),
                             int(row.Integer(4)), int(row.Integer(5)), int(row.Integer(6)), row.Text(7)});
    return standings;
}

std::optional<int> CountPlayersOn(World& world, const std::string& code) {
    std::string id = PartsOf(code).Id;
    std::optional<Data::Event::EventData> event = FindEvent(world, id);
    // The code is built again from the level or event found and has to agree, so a real id under
    // the wrong board name gives no count.
    bool exists = event ? code == EventBoard(*event) : world.Content().FindLevel(id) && code == Backend::LevelBoard(id);
    if (!exists) return {};
    return int(StandingsOf(world, code).size());
}

// Returns true if the row is new or better. On a race board 1100 against a stored 1200 gives (1100
// - 1200) * -1 = 100 and replaces it; on a level board it gives -100 and the old row stays whole.
// An equal score changes nothing, which preserves the earlier time that breaks ties.
bool PutOnBoard(World& world, const std::string& code, const Standing& standing, int64_t reached) {
    return world.Database.Run(
               R"(INSERT INTO board (code, player, score, reached, torvek_skin, lunsa_skin, loadout, tag)
        VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8) ON CONFLICT DO UPDATE SET score = excluded.score, reached = excluded.reached,
        torvek_skin = excluded.torvek_skin, lunsa_skin = excluded.lunsa_skin,
        loadout = excluded.loadout, tag = excluded.tag WHERE (excluded.score - score) * ?9 > 0)",
               code, standing.Player, standing.Score, reached, standing.TorvekSkin, standing.LunsaSkin,
               standing.Loadout, standing.Tag, Direction(code)) > 0;
}

void EnterBoard(Player& player, const std::string& code, double score,
                const std::vector<Data::Equipment::EquipmentData>& worn) {
    const Data::User::Server& record = player.Record;
    Standing standing{player.Id,
                      record.DisplayName,
                      0,
                      StoredScore(player.Home(), score),
                      record.Skins.TorvekCurrentSkin,
                      record.Skins.LunsaCurrentSkin,
                      record.Level,
                      record.Tag,
                      Json::Serialize(worn)};
    // Without an improvement there is no message either.
    if (!PutOnBoard(player.Home(), code, standing, player.Now())) return;

    // The rank was 0 until here, as it is known only once the new row has its place among the
    // others.
    for (const Standing& other : StandingsOf(player.Home(), code))
        if (other.Player == player.Id) standing.Rank = other.Rank;
    // For a level the message names only the kind of board, for the others the full code.
    std::string board = PartsOf(code).Board;
    player.Tell(NewHighScoreMessage, {{"board", board == Backend::LevelBoards ? board : code},
                                      {"row", RowOf(code, standing)},
                                      {"rank", standing.Rank}});
}

// ---- questions ----

JsonTree QueryBoard(World& world, const std::string& player, const JsonTree& question) {
    std::string code = Json::Text(question, "leaderboardShortCode");
    std::vector<Standing> standings = StandingsOf(world, code);
    if (Json::Flag(question, "social")) {
        std::vector<std::string> friends = Texts(question, "friendIds");
        // Filtering comes after ranking, so friends at 3 and 40 keep those ranks, while offset and
        // the counts below refer to the shortened list. The player stays in it without being
        // named.
        std::erase_if(standings, [&](const Standing& standing) {
            return standing.Player != player &&
                   std::find(friends.begin(), friends.end(), standing.Player) == friends.end();
        });
    }
    auto number = [&](const char* name) { return std::clamp<int64_t>(Json::Integer(question, name), 0, MostRows); };
    // Of 50 standings, includeLast 3 gives those from index 47 on. The parts are cut
    // independently, so a row can appear in more than one.
    int64_t last = std::min(number("includeLast"), int64_t(standings.size()));
    return {{"data", RowsOf(code, standings, Json::Integer(question, "offset"), number("entryCount"))},
            {"first", RowsOf(code, standings, 0, number("includeFirst"))},
            {"last", RowsOf(code, standings, int64_t(standings.size()) - last, last)}};
}

JsonTree QueryEntries(World& world, const std::string& player, const JsonTree& question) {
    std::string wanted = Json::Text(question, "player");
    // Without a name the question is about the player who asks.
    if (wanted.empty()) wanted = player;
    JsonTree reply = JsonTree::object(), counts = JsonTree::object();
    for (const std::string& code : Texts(question, "leaderboards")) {
        std::vector<Standing> standings = StandingsOf(world, code);
        // A count is given for each board asked about, but a row only where the player has one; a
        // missing code in the reply means no entry.
        counts[code] = standings.size();
        for (const Standing& standing : standings)
            if (standing.Player == wanted) reply[code] = RowOf(code, standing);
    }
    reply["scriptData"] = {{"counts", counts}};
    return reply;
}

}  // namespace host
