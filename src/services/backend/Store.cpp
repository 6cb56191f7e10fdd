#include "services/backend/Store.h"

#include <filesystem>

#include <sqlite3.h>

#include "engine/core/Log.h"

namespace host {

namespace {

// Each step brings a database from the version before it. Never change one that players have.
const char* const Migrations[] = {R"(
    CREATE TABLE meta (name TEXT PRIMARY KEY, value) WITHOUT ROWID;
    CREATE TABLE account (player TEXT PRIMARY KEY, user_name TEXT UNIQUE, salt TEXT NOT NULL, password_hash TEXT NOT NULL,
        seeded INTEGER NOT NULL DEFAULT 0, skill REAL NOT NULL DEFAULT 1) WITHOUT ROWID;
    CREATE TABLE player (id TEXT PRIMARY KEY REFERENCES account(player), data TEXT NOT NULL, notes TEXT NOT NULL,
        name TEXT NOT NULL, search_name TEXT NOT NULL, friend_code TEXT UNIQUE NOT NULL, level INTEGER NOT NULL,
        paragon INTEGER NOT NULL, last_online INTEGER NOT NULL DEFAULT 0, tag INTEGER NOT NULL,
        torvek_skin INTEGER NOT NULL, lunsa_skin INTEGER NOT NULL, login TEXT NOT NULL DEFAULT '');
    CREATE INDEX player_by_name ON player (search_name);
    CREATE VIEW profile AS SELECT id, name, search_name, friend_code, level, paragon, torvek_skin, lunsa_skin, last_online,
        (SELECT COUNT(*) FROM friend WHERE a = player.id) AS friends, tag FROM player;
    CREATE TABLE identity (service TEXT, external_id TEXT, player TEXT NOT NULL REFERENCES player(id),
        PRIMARY KEY (service, external_id)) WITHOUT ROWID;
    CREATE TABLE friend (a TEXT REFERENCES player(id), b TEXT REFERENCES player(id), since INTEGER NOT NULL,
        PRIMARY KEY (a, b)) WITHOUT ROWID;
    CREATE TABLE friend_request (id TEXT PRIMARY KEY, maker TEXT NOT NULL REFERENCES player(id),
        addressee TEXT NOT NULL REFERENCES player(id), date INTEGER NOT NULL, answer_at INTEGER NOT NULL DEFAULT 0,
        UNIQUE (maker, addressee)) WITHOUT ROWID;
    CREATE TABLE challenge (id TEXT PRIMARY KEY, maker TEXT NOT NULL REFERENCES player(id),
        addressee TEXT NOT NULL REFERENCES player(id), data TEXT NOT NULL, expires INTEGER NOT NULL,
        move_at INTEGER NOT NULL DEFAULT 0) WITHOUT ROWID;
    CREATE INDEX challenge_by_maker ON challenge (maker);
    CREATE INDEX challenge_by_addressee ON challenge (addressee);
    CREATE TABLE event (id TEXT PRIMARY KEY, type INTEGER NOT NULL, state INTEGER NOT NULL, starts INTEGER NOT NULL,
        ends INTEGER NOT NULL, data TEXT NOT NULL, speed REAL NOT NULL DEFAULT 0) WITHOUT ROWID;
    CREATE INDEX event_by_state ON event (state, type, ends);
    CREATE TABLE board (code TEXT, player TEXT REFERENCES player(id), score INTEGER NOT NULL, reached INTEGER NOT NULL,
        torvek_skin INTEGER NOT NULL, lunsa_skin INTEGER NOT NULL, level INTEGER NOT NULL, loadout TEXT NOT NULL,
        tag INTEGER NOT NULL, PRIMARY KEY (code, player)) WITHOUT ROWID;
    CREATE TABLE ghost (id TEXT PRIMARY KEY, player TEXT NOT NULL REFERENCES player(id), type INTEGER NOT NULL,
        level TEXT NOT NULL, seed INTEGER NOT NULL, distance REAL NOT NULL, version INTEGER NOT NULL,
        date INTEGER NOT NULL, recording TEXT NOT NULL);
    CREATE INDEX ghost_by_player ON ghost (player, level);
    CREATE TABLE reward (id TEXT PRIMARY KEY, player TEXT NOT NULL REFERENCES player(id), reference TEXT NOT NULL,
        status INTEGER NOT NULL, made INTEGER NOT NULL, data TEXT NOT NULL, UNIQUE (player, reference));
    CREATE TABLE session (player TEXT PRIMARY KEY REFERENCES player(id), id TEXT NOT NULL, data TEXT NOT NULL) WITHOUT ROWID;
    CREATE TABLE lootbox (id TEXT PRIMARY KEY, player TEXT NOT NULL REFERENCES player(id), data TEXT NOT NULL);
    CREATE INDEX lootbox_by_player ON lootbox (player);
    CREATE TABLE fanchest (id TEXT PRIMARY KEY, player TEXT NOT NULL REFERENCES player(id), progress INTEGER NOT NULL);
    CREATE INDEX fanchest_by_player ON fanchest (player);
    CREATE TABLE shop_user (player TEXT PRIMARY KEY REFERENCES player(id), data TEXT NOT NULL) WITHOUT ROWID;
    CREATE TABLE pending_goods (id INTEGER PRIMARY KEY, player TEXT NOT NULL REFERENCES player(id), data TEXT NOT NULL);
    CREATE INDEX pending_goods_by_player ON pending_goods (player);
    CREATE TABLE run_history (id INTEGER PRIMARY KEY, player TEXT NOT NULL REFERENCES player(id), level TEXT NOT NULL,
        distance REAL NOT NULL, seconds REAL NOT NULL);
    CREATE TABLE message (id INTEGER PRIMARY KEY, player TEXT NOT NULL REFERENCES player(id), code TEXT NOT NULL,
        data TEXT NOT NULL);
    CREATE INDEX message_by_player ON message (player);
)"};

}  // namespace

Store::Store(const std::string& file) {
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(file).parent_path(), ignored);
    Open(file);
    int state = Script("SELECT * FROM sqlite_master");
    if (state == SQLITE_NOTADB || state == SQLITE_CORRUPT) {
        engine::Log::Error("{} is damaged; a new one is made beside it", file);
        _database.reset();
        std::filesystem::rename(file, file + ".damaged");
        Open(file);
    }
    std::filesystem::permissions(file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write,
                                 ignored);
    // With the log, a killed program loses nothing and a power cut at most the newest moments.
    for (const char* setting : {"PRAGMA journal_mode = WAL", "PRAGMA synchronous = NORMAL", "PRAGMA foreign_keys = ON"})
        if (Script(setting) != SQLITE_OK) Fail(setting);
    Migrate();
}

void Store::Open(const std::string& file) {
    sqlite3* database = nullptr;
    int result = sqlite3_open(file.c_str(), &database);
    _database.reset(database);
    if (result != SQLITE_OK) Fail("cannot be opened");
    sqlite3_busy_timeout(database, 2000);  // another window writes
}

void Store::Closer::operator()(sqlite3* database) const { sqlite3_close(database); }
void Store::Closer::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

int Store::Script(const char* sql) { return sqlite3_exec(_database.get(), sql, nullptr, nullptr, nullptr); }

void Store::Migrate() {
    Transaction transaction(*this);
    int64_t version = Select("PRAGMA user_version").front().Integer(0);
    if (version > int64_t(std::size(Migrations)))
        throw std::runtime_error("backend.db was written by a newer version of the game");
    for (size_t next = size_t(version); next < std::size(Migrations); ++next)
        if (Script(Migrations[next]) != SQLITE_OK) Fail("migration");
    std::string done = fmt::format("PRAGMA user_version = {}", std::size(Migrations));
    if (Script(done.c_str()) != SQLITE_OK) Fail("migration");
    transaction.Commit();
}

void Store::Fail(const char* what) const {
    throw std::runtime_error(
        fmt::format("backend.db: {}: {}", what, _database ? sqlite3_errmsg(_database.get()) : "no memory"));
}

// ---- statements ----

sqlite3_stmt* Store::Prepare(const char* sql) {
    auto& kept = _statements[sql];
    if (kept) return kept.get();
    sqlite3_stmt* statement = nullptr;
    if (sqlite3_prepare_v3(_database.get(), sql, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr) != SQLITE_OK)
        Fail(sql);
    kept.reset(statement);
    return statement;
}

void Store::Bind(sqlite3_stmt* statement, int place, int64_t value) { sqlite3_bind_int64(statement, place, value); }
void Store::Bind(sqlite3_stmt* statement, int place, double value) { sqlite3_bind_double(statement, place, value); }
void Store::Bind(sqlite3_stmt* statement, int place, std::string_view value) {
    sqlite3_bind_text(statement, place, value.data() ? value.data() : "", int(value.size()), SQLITE_TRANSIENT);
}

std::vector<Store::Row> Store::Execute(sqlite3_stmt* statement) {
    std::vector<Row> rows;
    int result;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
        Row& row = rows.emplace_back();
        for (int column = 0, count = sqlite3_column_count(statement); column < count; ++column) {
            int kind = sqlite3_column_type(statement, column);
            if (kind == SQLITE_INTEGER)
                row._values.emplace_back(int64_t(sqlite3_column_int64(statement, column)));
            else if (kind == SQLITE_FLOAT)
                row._values.emplace_back(sqlite3_column_double(statement, column));
            else if (kind == SQLITE_TEXT)
                row._values.emplace_back(
                    std::string(reinterpret_cast<const char*>(sqlite3_column_text(statement, column)),
                                size_t(sqlite3_column_bytes(statement, column))));
            else
                row._values.emplace_back();
        }
    }
    sqlite3_reset(statement);
    if (result != SQLITE_DONE) Fail(sqlite3_sql(statement));
    return rows;
}

int Store::Changes() const { return sqlite3_changes(_database.get()); }

// ---- rows ----

int64_t Store::Row::Integer(size_t column) const {
    if (const int64_t* value = std::get_if<int64_t>(&_values[column])) return *value;
    return int64_t(Number(column));
}
double Store::Row::Number(size_t column) const {
    if (const double* value = std::get_if<double>(&_values[column])) return *value;
    const int64_t* value = std::get_if<int64_t>(&_values[column]);
    return value ? double(*value) : 0;
}
const std::string& Store::Row::Text(size_t column) const {
    static const std::string none;
    const std::string* value = std::get_if<std::string>(&_values[column]);
    return value ? *value : none;
}

// ---- transactions ----

Store::Transaction::Transaction(Store& store) : _store(store) { _store.Run("BEGIN IMMEDIATE"); }
void Store::Transaction::Commit() {
    _store.Run("COMMIT");
    _isOpen = false;
}
Store::Transaction::~Transaction() {
    if (_isOpen) _store.Script("ROLLBACK");
}

}  // namespace host
