#include "Ratio.h"
#include "services/backend/Server.h"
#include "support/GameContent.h"
#include "support/TemporaryFolder.h"

using engine::Json;
using engine::JsonTree;
using Kind = BackendRequest::Kind;

namespace {

// A player in a database of his own.
class Game {
public:
    Game() {
        UseGameContent();
        _backend = std::make_unique<host::Server>(host::Server::Options{_folder.Path + "/backend.db"});
        JsonTree account = {{"userName", "ada"}, {"password", "secret"}, {"displayName", "ada"}};
        Ask(Kind::Registration, "", account);
        Ask(Kind::Authentication, "", account);
        _level = _backend->Home().Content().Levels.back().GUID;
        for (const host::ListedLevel& level : _backend->Home().Content().Levels)
            if (!level.IsTutorial() && level.UnlockLevel <= 1) _level = level.GUID;
    }
    ~Game() { engine::Resources::SetRoots({}); }

    void PlayOnce() {
        JsonTree begun = Ask(Kind::Event, "Level_Begin", {{"startLevelData", {{"levelID", _level}, {"clientVersion", 160}}}});
        Ask(Kind::Event, "Level_End", {{"endLevelData", {{"sessionID", begun["scriptData"]["sessionID"]}, {"distance", 4000.5}, {"time", 20'000}}}});
    }
    host::Store& Database() { return _backend->Home().Database; }

private:
    JsonTree Ask(Kind kind, const std::string& event, const JsonTree& data) {
        JsonTree reply = Json::Parse(_backend->Answer(kind, event, Json::Write(data)));
        if (reply.contains("error")) throw std::runtime_error(reply.dump());
        return reply;
    }

    TemporaryFolder _folder;
    std::unique_ptr<host::Server> _backend;
    std::string _level;
};

void RunsWithTheBackend(benchmark::State& state) {
    Game game;
    for (auto _ : state) game.PlayOnce();
}

// The same file writes a player of the same size twice, as a run does, and thinks nothing about it.
void BareTransactions(benchmark::State& state) {
    Game game;
    game.PlayOnce();
    host::Store& database = game.Database();
    std::string player = database.First("SELECT data || notes FROM player JOIN account ON player = id WHERE NOT seeded")->Text(0);
    database.Run("CREATE TABLE bare (id INTEGER PRIMARY KEY, data TEXT)");
    database.Run("INSERT INTO bare VALUES (1, '')");
    for (auto _ : state)
        for (int write = 0; write < 2; ++write) {
            host::Store::Transaction transaction(database);
            player[0] = player[0] == '{' ? ' ' : '{';
            database.Run("UPDATE bare SET data = ? WHERE id = 1", player);
            transaction.Commit();
        }
}

RATIO("beginning and ending a run", "as many bare transactions of that size", 30, RunsWithTheBackend, BareTransactions);

}  // namespace
