/*
 * Measures the backend in process, with a real database file in a temporary folder. Game registers
 * and signs in one player, then sends requests as text through Ask, which also checks the replies.
 * Whole runs are set against bare transactions of like size, and the regular upkeep against
 * loading the player once.
 */
#include "Ratio.h"
#include "backend/request/Contract.h"
#include "services/backend/Server.h"
#include "support/GameContent.h"
#include "support/TemporaryFolder.h"

using engine::Json;
using engine::JsonTree;
using Kind = BackendRequest::Kind;

namespace {

constexpr int Runs = 1000;

// A player in a database of his own.
class Game {
public:
    Game() {
        UseGameContent();
        _backend = std::make_unique<host::Server>(host::Server::Options{_folder.Path + "/backend.db"});
        JsonTree account = {{"userName", "ada"}, {"password", "secret"}, {"displayName", "ada"}};
        Ask(Kind::Registration, "", account);
        _player = Ask(Kind::Authentication, "", account)["userId"];
        // The loop goes on after a match, so the last level open at 1 is the one played.
        for (const host::ListedLevel& level : _backend->Home().Content().Levels)
            if (level.IsOpenAt(1)) _level = level.GUID;
    }
    ~Game() { engine::Resources::SetRoots({}); }

    // As the game does it, with the messages that follow; now and then it is a new best.
    void Play(int number) {
        // Comes first because its reply holds the session ID that Level_End has to name.
        JsonTree begun = Ask(Kind::Event, "Level_Begin",
                             {{"startLevelData", {{"levelID", _level}, {"clientVersion", Backend::ClientVersion}}}});
        // The distance climbs by 101 a run and falls back after twenty: run 19 reaches 5919.5, run
        // 20 only 4020.5 and run 39 reaches 5939.5. After the first twenty, only the last of each
        // twenty sets a new best.
        Ask(Kind::Event, "Level_End",
            {{"endLevelData",
              {{"sessionID", begun["scriptData"]["sessionID"]},
               {"distance", 4000.5 + number + number % 20 * 100},
               {"time", 20'000},
               {"performance", {3, 2}},
               {"orbsCollected", 20},
               {"advanceObjectives", true}}}});
    }
    void OwnAllItems() {
        host::World& world = _backend->Home();
        // The items are added to a player held here in memory, so Save has to follow for later
        // loads to find them.
        host::Player me = *host::Player::Load(world, _player);
        for (int id = 0; id < 30'000; ++id)
            if (world.Content().FindItem(id))
                me.Record.Equipment[id] = std::make_shared<Data::Equipment::EquipmentData>(id);
        me.Save();
    }
    // What the game does once a second.
    void KeepUp() {
        _backend->KeepsLogin();
        _backend->Settle();
        _backend->TakeMessages();
    }
    void LoadPlayer() { benchmark::DoNotOptimize(host::Player::Load(_backend->Home(), _player)); }
    host::Store& Database() { return _backend->Home().Database; }

private:
    JsonTree Ask(Kind kind, const std::string& event, const JsonTree& data) {
        // Writing the request and parsing the reply are part of what is measured. An error reply
        // throws, so a refused request cannot pass for a quick one.
        JsonTree reply = Json::Parse(_backend->Answer(kind, event, Json::Write(data)));
        if (reply.contains("error")) throw std::runtime_error(reply.dump());
        _backend->TakeMessages();
        return reply;
    }

    // Declared before the server, so it is destroyed after it and the database keeps its folder
    // until the server is gone.
    TemporaryFolder _folder;
    std::unique_ptr<host::Server> _backend;
    std::string _player, _level;
};

void RunsWithTheBackend(benchmark::State& state) {
    Game game;
    for (auto _ : state)
        for (int run = 0; run < Runs; ++run) game.Play(run);
}

// The same file takes as many bytes as a player and his run have, twice for each run, and thinks nothing about them.
void BareTransactions(benchmark::State& state) {
    Game game;
    game.Play(0);
    host::Store& database = game.Database();
    // The join needs a session to find a row, which is why a run is played first.
    std::string bytes =
        database.First("SELECT player.data || notes || session.data FROM player JOIN session ON player = player.id")
            ->Text(0);
    database.Run("CREATE TABLE bare (id INTEGER PRIMARY KEY, data TEXT)");
    // The updates below need this row; without it they would match nothing and write nothing.
    database.Run("INSERT INTO bare VALUES (1, '')");
    // Two commits for each run, 2,000 in a pass, one for its beginning and one for its end.
    for (auto _ : state)
        for (int write = 0; write < 2 * Runs; ++write) {
            host::Store::Transaction transaction(database);
            std::rotate(bytes.begin(), bytes.begin() + 1, bytes.end());  // pages that stay the same are not written
            database.Run("UPDATE bare SET data = ? WHERE id = 1", bytes);
            transaction.Commit();
        }
}

void KeepingUp(benchmark::State& state) {
    Game game;
    game.OwnAllItems();
    game.Play(0);
    for (auto _ : state) game.KeepUp();
}

void LoadingAPlayer(benchmark::State& state) {
    Game game;
    game.OwnAllItems();
    for (auto _ : state) game.LoadPlayer();
}

// The constant exists for its initialiser, which registers the pair as the program starts. The
// names given as text match the two functions passed after them.
const bool isKeepingUpAdded = AddRatio(
    {"the backend's settling for a player with all items", "reading him once", 0.5, "KeepingUp", "LoadingAPlayer", 7},
    KeepingUp, LoadingAPlayer);

const bool isAdded = AddRatio({"beginning and ending 1,000 runs", "as many bare transactions of that size", 15,
                               "RunsWithTheBackend", "BareTransactions", 7},
                              RunsWithTheBackend, BareTransactions);

}  // namespace
