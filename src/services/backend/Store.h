#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

#include "engine/core/Worker.h"
#include "engine/data/Json.h"
#include "services/backend/CheckedPages.h"

namespace host {

// Why the file cannot serve. Where it is not damaged, the disk is full or somebody else has the folder.
struct StoreError : std::runtime_error {
    StoreError(const std::string& what, int result) : runtime_error("backend.db: " + what), Result(result) {}
    bool IsDamage() const;
    int Result;  // SQLite's
};

// The database: one file that all players of this computer share. Statements are prepared once and take
// their values by position; nothing that comes from outside ever becomes part of one.
class Store {
public:
    // Throws when it cannot be used. A copy is kept beside it, as of its last opening or closing or of the last
    // KeepCopy, and takes its place when it is missing, damaged or older. Without either it begins anew.
    explicit Store(std::string file);
    ~Store();

    enum class Repair { None, FromCopy, Anew };
    Repair Repaired() const { return _repaired; }  // what the opening had to do

    void KeepCopy();  // while the game goes on

    // One line of an answer. Absent values read as 0 and as empty text.
    class Row {
    public:
        int64_t Integer(size_t column) const;
        double Number(size_t column) const;
        const std::string& Text(size_t column) const;
        template <class T>
        T Record(size_t column) const {
            return engine::Json::Deserialize<T>(Text(column));
        }

    private:
        friend class Store;
        std::vector<std::variant<int64_t, double, std::string>> _values;
    };

    template <class... Values>
    std::vector<Row> Select(const char* sql, const Values&... values) {
        sqlite3_stmt* statement = Prepare(sql);
        int place = 0;
        (Bind(statement, ++place, values), ...);
        return Execute(statement);
    }
    template <class... Values>
    std::optional<Row> First(const char* sql, const Values&... values) {
        std::vector<Row> rows = Select(sql, values...);
        if (rows.empty()) return {};
        return std::move(rows.front());
    }
    // How many rows it has changed.
    template <class... Values>
    int Run(const char* sql, const Values&... values) {
        Select(sql, values...);
        return Changes();
    }

    // All of what happens until Commit, or nothing.
    class Transaction {
    public:
        explicit Transaction(Store& store);
        ~Transaction();
        void Commit();

    private:
        Store& _store;
        bool _isOpen = true;
    };

private:
    void Open();
    void Close();
    void Migrate();
    void NoteLog(int pages);
    void SetAside();
    std::string CopyFile() const { return _file + ".copy"; }
    int Script(const char* sql);  // answers with SQLite's result
    sqlite3_stmt* Prepare(const char* sql);
    void Bind(sqlite3_stmt* statement, int place, int64_t value);
    void Bind(sqlite3_stmt* statement, int place, int value) { Bind(statement, place, int64_t(value)); }
    void Bind(sqlite3_stmt* statement, int place, bool value) { Bind(statement, place, int64_t(value)); }
    void Bind(sqlite3_stmt* statement, int place, double value);
    void Bind(sqlite3_stmt* statement, int place, std::string_view value);
    std::vector<Row> Execute(sqlite3_stmt* statement);
    int Changes() const;
    [[noreturn]] void Fail(const char* what) const;

    std::string _file;
    Repair _repaired = Repair::None;
    int _loggedPages = 0;
    std::optional<engine::WorkerResult<bool>> _copying;  // the last that was asked for
    Connection _database;
    std::unordered_map<std::string_view, Statement> _statements;  // by their literal texts
};

}  // namespace host
