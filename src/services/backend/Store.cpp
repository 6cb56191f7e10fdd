/*
 * Keeps one SQLite database usable and runs statements on it. Opening, under a lock file, compares
 * the database with its copy by the time stored in both, sets a damaged or older one aside, goes
 * on from the copy or anew, and brings the tables to the newest version. Requests then pass
 * through Prepare, Bind and Execute, which hand back rows that no longer depend on SQLite. A
 * failed statement becomes a StoreError, whose result code decides during opening between repair
 * and giving up. The copy is renewed as the log grows and again at closing, through separate
 * connections.
 */
#include "services/backend/Store.h"

#include <filesystem>

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

#include "engine/core/Log.h"

namespace fs = std::filesystem;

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
)",
                                  "CREATE TABLE clock_set_back (reading INTEGER PRIMARY KEY)",
                                  "ALTER TABLE board DROP COLUMN level"};  // boards say at which level he is now
// Three scripts make this 3. The script at index n takes a database from version n to n + 1, and a
// fresh file has version 0, so a script may only be appended.
constexpr int64_t NewestVersion = std::size(Migrations);

// SQLite keeps two more files beside the database while it is open, and after a killed program.
constexpr const char* FileEndings[] = {"", "-wal", "-shm"};

void GiveToOwnerAlone(const std::string& file) {
    std::error_code ignored;
    fs::permissions(file, fs::perms::owner_read | fs::perms::owner_write, ignored);
}

// Nothing when it can be tried.
const char* WhyUseless(const std::string& file) {
    std::error_code error;
    const fs::file_status status = fs::status(file, error);
    if (!fs::exists(status)) return "it is missing";
    if (!fs::is_regular_file(status) || access(file.c_str(), R_OK | W_OK) != 0) return "it cannot be read";
    return fs::file_size(file, error) == 0 ? "it is empty" : nullptr;
}

// Up to which moment it goes. None unless all of it is whole, and of a version that this game knows.
std::optional<int64_t> TimeOf(const std::string& file) {
    // Gives one row when the check finds nothing and the version is from 1 to 3, otherwise no row.
    // A whole database without a stored time still gives its row, holding NULL, which is read as
    // 0: that counts as a time, not as none.
    constexpr const char* question = R"(SELECT (SELECT value FROM meta WHERE name = 'time')
        FROM pragma_quick_check, pragma_user_version WHERE quick_check = 'ok' AND user_version BETWEEN 1 AND ?)";
    const Connection database = OpenChecked(file);
    if (!database) return {};
    // For itself alone, SQLite reads it without writing anything beside it: a full disk must not make it seem damaged.
    sqlite3_exec(database.get(), "PRAGMA locking_mode = EXCLUSIVE", nullptr, nullptr, nullptr);
    sqlite3_stmt* prepared = nullptr;
    if (sqlite3_prepare_v2(database.get(), question, -1, &prepared, nullptr) != SQLITE_OK) return {};
    // Owns the statement from here on. Declared after the connection, it is destroyed before it.
    Statement statement(prepared);
    sqlite3_bind_int64(prepared, 1, NewestVersion);
    if (sqlite3_step(prepared) != SQLITE_ROW) return {};
    return sqlite3_column_int64(prepared, 0);
}

// Answers with SQLite's result. It opens connections of its own, so a worker can run it while the
// Store goes on using its connection.
int WritePages(const std::string& from, const std::string& to) {
    const Connection source = OpenChecked(from), target = OpenChecked(to, SQLITE_OPEN_CREATE);
    if (!source || !target) return SQLITE_CANTOPEN;
    GiveToOwnerAlone(to);
    // The file itself takes over what its log holds, and would serve without it. SQLite finds the log when it reads.
    sqlite3_exec(source.get(), "SELECT 1 FROM sqlite_master", nullptr, nullptr, nullptr);
    // A passive checkpoint moves what it can without waiting for others. Its result does not
    // matter, since the backup also reads pages that are still in the log.
    sqlite3_wal_checkpoint_v2(source.get(), nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
    sqlite3_backup* backup = sqlite3_backup_init(target.get(), "main", source.get(), "main");
    // A failed start leaves its error at the target connection, not at the source.
    if (!backup) return sqlite3_errcode(target.get());
    sqlite3_backup_step(backup, -1);
    return sqlite3_backup_finish(backup);
}

// The earlier copy stays until all of the new one has been read and written.
bool Copy(const std::string& from, const std::string& to) {
    // In the same folder as the target, so that the rename can replace the earlier copy in one
    // step. For a target ending in ".copy" this ends in ".copy.new".
    const std::string fresh = to + ".new";
    std::error_code error;
    // An interrupted attempt may have left one behind.
    fs::remove(fresh, error);
    const int result = WritePages(from, fresh);
    if (result == SQLITE_OK) fs::rename(fresh, to, error);
    if (result == SQLITE_OK && !error) return true;
    engine::Log::Warning("No copy of backend.db was made: {}", error ? error.message() : sqlite3_errstr(result));
    fs::remove(fresh, error);
    return false;
}

// Two games that open the file at the same moment would repair it, or copy it, over each other.
class Turn {
public:
    // Waits until the lock is free. The lock belongs to this one opening of the file, so two turns
    // exclude each other within one process as well, and a thread that asks for a second turn
    // while holding one waits forever.
    explicit Turn(const std::string& file) : _lock(open((file + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
        flock(_lock, LOCK_EX);
    }
    // Closing the descriptor gives up the lock; the lock file itself stays.
    ~Turn() { close(_lock); }
    // A copy would close the same descriptor a second time.
    Turn(const Turn&) = delete;

private:
    int _lock;
};

}  // namespace

// Only these two results let the constructor replace the file. Anything else, such as a full disk,
// leaves it in place and goes to the caller.
bool StoreError::IsDamage() const { return Result == SQLITE_NOTADB || Result == SQLITE_CORRUPT; }

// ---- opening and closing ----

Store::Store(std::string file) : _file(std::move(file)) {
    std::error_code ignored;
    fs::create_directories(fs::path(_file).parent_path(), ignored);
    // Taken after the folder exists, because the lock file lies in it, and held to the end of the
    // constructor, so that checking, repairing and copying are one piece.
    const Turn turn(_file);
    // The files beside it take over its mode, and would keep it from a time when it could only be read.
    for (const char* ending : FileEndings) GiveToOwnerAlone(_file + ending);
    for (const std::string& file : {_file, CopyFile()}) {
        const StoreError error("it cannot be taken over from the earlier game", StampPages(file));
        if (error.Result != SQLITE_OK && !error.IsDamage()) throw error;
    }
    // None when the copy is missing, damaged or of an unknown version; from here on that means
    // there is nothing to go back to.
    const std::optional<int64_t> copied = TimeOf(CopyFile());
    try {
        // A missing file counts as damage only when a copy can replace it. Without one, as at the
        // very first start, Open simply creates the file and no repair is noted.
        if (const char* fault = WhyUseless(_file); fault && copied) throw StoreError(fault, SQLITE_CORRUPT);
        Open();
        // MAX gives a row even when no time is stored, so there is always a value to read, then 0.
        const int64_t time = First("SELECT MAX(value) FROM meta WHERE name = 'time'")->Integer(0);
        if (copied == time) return;
        // With a time of 500 here and 900 in the copy, the copy takes over. With 900 here and 500
        // there, the copy is renewed below. A missing copy compares as less than any time, so it
        // leads there too.
        if (time < copied) throw StoreError("it is older than its copy", SQLITE_CORRUPT);
    } catch (const StoreError& error) {
        if (!error.IsDamage()) throw;
        engine::Log::Warning("{}; {} takes its place", error.what(), copied ? "its copy" : "a new one");
        // Frees the name, and takes the old log away with the file, before anything new is put
        // there.
        SetAside();
        // The copy stays good, should this be interrupted.
        if (copied && !fs::copy_file(CopyFile(), _file, ignored)) {
            // Half a file must not remain: the next opening shall find it missing and try the copy
            // again.
            fs::remove(_file, ignored);
            throw StoreError("there is no room for its copy", SQLITE_FULL);
        }
        _repaired = copied ? Repair::FromCopy : Repair::Anew;
        // Outside the try block, so a second failure goes to the caller instead of starting
        // another repair.
        Open();
    }
    Copy(_file, CopyFile());
}

Store::~Store() {
    // Must come before the turn is taken. The worker needs a turn as well, so waiting for it while
    // holding one would never end.
    if (_copying) _copying->Get();
    const Turn turn(_file);
    Copy(_file, CopyFile());
}

void Store::KeepCopy() {
    // The paths are captured by value and the worker never touches this Store, whose connection
    // stays with its own thread.
    _copying = engine::Worker::Run([from = _file, to = CopyFile()] {
        const Turn turn(from);
        return Copy(from, to);
    });
}

// The order matters: the check comes before anything is changed, and the settings before Migrate,
// because SQLite does not switch the journal mode or foreign keys inside a transaction. Foreign
// keys are set for a connection, not for the file, and so are needed at every opening.
void Store::Open() {
    _database = OpenChecked(_file, SQLITE_OPEN_CREATE);
    if (!_database) throw StoreError("it cannot be opened", SQLITE_CANTOPEN);
    GiveToOwnerAlone(_file);
    // Stops at the first problem. A file that is no database at all already fails within Select,
    // whose error counts as damage too.
    if (Select("PRAGMA quick_check(1)").front().Text(0) != "ok") throw StoreError("it is damaged", SQLITE_CORRUPT);
    // With the log, a killed program loses nothing and a power cut at most the newest moments.
    for (const char* setting : {"PRAGMA journal_mode = WAL", "PRAGMA synchronous = NORMAL", "PRAGMA foreign_keys = ON"})
        if (Script(setting) != SQLITE_OK) Fail(setting);
    auto onCommit = [](void* store, sqlite3*, const char*, int pages) {
        static_cast<Store*>(store)->NoteLog(pages);
        return SQLITE_OK;
    };
    // Replaces the hook by which SQLite would shorten the log itself, so that work now rests on
    // NoteLog. SQLite keeps the address of this Store.
    sqlite3_wal_hook(_database.get(), onCommit, this);
    Migrate();
}

// A long log goes into the file off the frame; by itself, SQLite would do that within a request.
void Store::NoteLog(int pages) {
    constexpr int LongLog = 1000;
    // True only when a commit passes a multiple of 1000 pages: from 990 to 1010 the quotient rises
    // from 0 to 1, from 1010 to 1500 it stays 1. When the log starts over, the smaller number is
    // remembered and the count begins again.
    if (pages / LongLog > std::exchange(_loggedPages, pages) / LongLog) KeepCopy();
}

void Store::Close() {
    // Statements go first, since SQLite does not close a connection that still has some.
    _statements.clear();
    _database.reset();
}

// Somebody may be able to save more from it, so no earlier one is overwritten.
void Store::SetAside() {
    Close();
    std::string aside = _file + ".damaged";
    // The names tried end in ".damaged", ".damaged2", ".damaged3" and so on.
    for (int number = 2; fs::exists(aside); ++number) aside = fmt::format("{}.damaged{}", _file, number);
    std::error_code absent;
    // The log moves along under the matching name. It may hold the newest changes, and it must not
    // be applied to the file that comes next.
    for (const char* ending : FileEndings) fs::rename(_file + ending, aside + ending, absent);
}

// ---- SQLite ----

int Store::Script(const char* sql) { return sqlite3_exec(_database.get(), sql, nullptr, nullptr, nullptr); }

void Store::Migrate() {
    // The scripts and the new version number take effect together. If a script fails, the
    // exception leaves this scope, everything is rolled back and the next opening starts from the
    // same version.
    Transaction transaction(*this);
    int64_t version = Select("PRAGMA user_version").front().Integer(0);
    // SQLITE_ERROR does not count as damage, so a file from a newer game is left alone.
    if (version < 0 || version > NewestVersion) throw StoreError("a newer version of the game wrote it", SQLITE_ERROR);
    // A database of version 2 runs only the last script, one of version 3 none. Script is needed
    // because one text may hold many statements, of which a prepared one would take just the
    // first.
    for (size_t next = size_t(version); next < std::size(Migrations); ++next)
        if (Script(Migrations[next]) != SQLITE_OK) Fail("migration");
    std::string done = fmt::format("PRAGMA user_version = {}", NewestVersion);
    if (Script(done.c_str()) != SQLITE_OK) Fail("migration");
    transaction.Commit();
}

void Store::Fail(const char* what) const {
    // Reads the connection's latest error, so no other call to SQLite may come between the failure
    // and this.
    throw StoreError(fmt::format("{}: {}", what, sqlite3_errmsg(_database.get())), sqlite3_errcode(_database.get()));
}

// ---- statements ----

sqlite3_stmt* Store::Prepare(const char* sql) {
    // The key only refers to the text, so it must outlive the Store, as literals do. After a
    // failed preparation the entry stays empty and the next call tries again.
    auto& kept = _statements[sql];
    if (kept) return kept.get();
    sqlite3_stmt* statement = nullptr;
    if (sqlite3_prepare_v3(_database.get(), sql, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr) != SQLITE_OK)
        Fail(sql);
    kept.reset(statement);
    return statement;
}

// Places count from 1. Values survive the reset of a statement, so each call must bind all of its
// places or an earlier call's value is used again.
void Store::Bind(sqlite3_stmt* statement, int place, int64_t value) { sqlite3_bind_int64(statement, place, value); }
void Store::Bind(sqlite3_stmt* statement, int place, double value) { sqlite3_bind_double(statement, place, value); }
void Store::Bind(sqlite3_stmt* statement, int place, std::string_view value) {
    // A null pointer would be stored as NULL, which NOT NULL columns refuse, so an empty view
    // becomes empty text.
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
    // Also done after a failure, so that the kept statement can be used again; the reset leaves
    // the failed step's error for Fail to read.
    sqlite3_reset(statement);
    if (result != SQLITE_DONE) Fail(sqlite3_sql(statement));
    return rows;
}

// SQLite counts the latest INSERT, UPDATE or DELETE. After other statements, such as BEGIN, this
// is still the earlier number.
int Store::Changes() const { return sqlite3_changes(_database.get()); }

// ---- rows ----

int64_t Store::Row::Integer(size_t column) const {
    // Columns count from 0, unlike the places of Bind. A fraction is cut towards zero, 2.9 to 2,
    // and text reads as 0.
    if (const int64_t* value = std::get_if<int64_t>(&_values[column])) return *value;
    return int64_t(Number(column));
}
double Store::Row::Number(size_t column) const {
    if (const double* value = std::get_if<double>(&_values[column])) return *value;
    const int64_t* value = std::get_if<int64_t>(&_values[column]);
    return value ? double(*value) : 0;
}
const std::string& Store::Row::Text(size_t column) const {
    // Lives as long as the program, so that a reference to it can be returned.
    static const std::string none;
    const std::string* value = std::get_if<std::string>(&_values[column]);
    return value ? *value : none;
}

// ---- transactions ----

Store::Transaction::Transaction(Store& store) : _store(store) { _store.Run("BEGIN IMMEDIATE"); }
void Store::Transaction::Commit() {
    // If this throws, the transaction still counts as open and the destructor rolls it back.
    _store.Run("COMMIT");
    _isOpen = false;
}
Store::Transaction::~Transaction() {
    // Script reports failure by its result, where Run would throw out of a destructor.
    if (_isOpen) _store.Script("ROLLBACK");
}

}  // namespace host
