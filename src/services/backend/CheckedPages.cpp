#include "services/backend/CheckedPages.h"

#include <cstring>
#include <filesystem>
#include <fstream>

#include <sqlite3.h>

#include "engine/data/Files.h"
#include "services/backend/Player.h"

using engine::Json;
using engine::JsonTree;

namespace host {

namespace {

constexpr int PageSize = 4096, StampSize = 8, StampPlace = PageSize - StampSize;
constexpr int Header = 100;  // read by itself, before the size of the pages is known

const sqlite3_io_methods* usual;  // how SQLite treats a file otherwise

uint64_t StampOf(const char* page) { return HashOf({page, StampPlace}); }

bool IsRight(const char* page) {
    uint64_t stamp;
    std::memcpy(&stamp, page + StampPlace, sizeof stamp);
    return stamp == StampOf(page);
}

void StampPage(char* page) {
    const uint64_t stamp = StampOf(page);
    std::memcpy(page + StampPlace, &stamp, sizeof stamp);
}

// SQLite also reads parts of a page. Only whole, it can be proved.
int Read(sqlite3_file* file, void* bytes, int count, sqlite3_int64 place) {
    if (place + count <= Header) return usual->xRead(file, bytes, count, place);
    char page[PageSize];
    const int start = int(place % PageSize);
    const int result = usual->xRead(file, page, PageSize, place - start);
    if (result != SQLITE_OK && result != SQLITE_IOERR_SHORT_READ) return result;
    if (start + count > PageSize || !IsRight(page)) return SQLITE_CORRUPT;
    std::memcpy(bytes, page + start, size_t(count));
    return SQLITE_OK;
}

int Write(sqlite3_file* file, const void* bytes, int count, sqlite3_int64 place) {
    if (count != PageSize) return usual->xWrite(file, bytes, count, place);
    char page[PageSize];
    std::memcpy(page, bytes, sizeof page);
    StampPage(page);
    return usual->xWrite(file, page, count, place);
}

int Open(sqlite3_vfs* system, const char* name, sqlite3_file* file, int flags, int* flagsThen) {
    const int result = sqlite3_vfs_find(nullptr)->xOpen(system, name, file, flags, flagsThen);
    if (result != SQLITE_OK || !(flags & SQLITE_OPEN_MAIN_DB)) return result;
    static const sqlite3_io_methods checked = [file] {
        usual = file->pMethods;
        sqlite3_io_methods methods = *usual;
        methods.iVersion = 2;  // the later ones map the file into memory, past these two
        methods.xRead = Read;
        methods.xWrite = Write;
        return methods;
    }();
    file->pMethods = &checked;
    return result;
}

// SQLite's way to its files, but for the two operations above.
const char* CheckedFiles() {
    static sqlite3_vfs checked = [] {
        sqlite3_vfs system = *sqlite3_vfs_find(nullptr);
        system.pNext = nullptr;
        system.zName = "checked pages";
        system.xOpen = Open;
        return system;
    }();
    static const bool isKnown = sqlite3_vfs_register(&checked, false) == SQLITE_OK;
    return isKnown ? checked.zName : nullptr;
}

Connection Connect(const std::string& file, int flags, const char* files) {
    sqlite3* opened = nullptr;
    const int result = sqlite3_open_v2(file.c_str(), &opened, flags | SQLITE_OPEN_READWRITE, files);
    Connection connection(opened);
    if (result != SQLITE_OK) return nullptr;
    sqlite3_busy_timeout(opened, 2000);  // another window writes
    return connection;
}

// Nothing of the text is unknown or reads as something else. Members may have been added since.
template <class T>
bool ReadsAsWritten(const char* text) {
    try {
        const JsonTree written = Json::Parse(text), read = Json::ToTree(Json::FromTree<T>(written));
        JsonTree both = read;
        both.update(written, true);
        return both == read;
    } catch (const std::exception&) {
        return false;
    }
}

// Without stamps, a wrong bit only shows where it breaks the file or the record of a player.
int Check(sqlite3* old) {
    auto isFault = [](void*, int, char** answer, char**) { return int(std::string_view(answer[0]) != "ok"); };
    auto isNoPlayer = [](void*, int, char** row, char**) {
        return int(!ReadsAsWritten<Data::User::Server>(row[0]) || !ReadsAsWritten<PlayerNotes>(row[1]));
    };
    int result = sqlite3_exec(old, "PRAGMA quick_check(1)", isFault, nullptr, nullptr);
    if (result == SQLITE_OK) result = sqlite3_exec(old, "SELECT data, notes FROM player", isNoPlayer, nullptr, nullptr);
    return result == SQLITE_ABORT || result == SQLITE_ERROR ? SQLITE_CORRUPT : result;
}

// Writes all of the old file into another, with room for the stamps.
int MakeRoom(const std::string& from, const std::string& to) {
    const Connection old = Connect(from, 0, nullptr);
    if (!old) return SQLITE_CANTOPEN;
    if (const int result = Check(old.get()); result != SQLITE_OK) return result;
    int room = StampSize;
    sqlite3_file_control(old.get(), "main", SQLITE_FCNTL_RESERVE_BYTES, &room);
    // First its log goes into it, which would be taken for that of the new file.
    const std::unique_ptr<char, decltype(&sqlite3_free)> steps(
        sqlite3_mprintf("PRAGMA journal_mode = DELETE; VACUUM INTO %Q", to.c_str()), sqlite3_free);
    return sqlite3_exec(old.get(), steps.get(), nullptr, nullptr, nullptr);
}

}  // namespace

void CloseSqlite::operator()(sqlite3* database) const { sqlite3_close(database); }
void CloseSqlite::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

Connection OpenChecked(const std::string& file, int flags) {
    Connection connection = Connect(file, flags, CheckedFiles());
    int room = StampSize;  // in the pages of a new file; others have it already
    if (connection) sqlite3_file_control(connection.get(), "main", SQLITE_FCNTL_RESERVE_BYTES, &room);
    return connection;
}

int StampPages(const std::string& file) {
    constexpr int RoomInHeader = 20;
    if (std::ifstream header(file, std::ios::binary); header.seekg(RoomInHeader).get() != 0) return SQLITE_OK;

    const std::string roomy = file + ".roomy";
    std::error_code ignored;
    std::filesystem::remove(roomy, ignored);
    const int result = MakeRoom(file, roomy);
    std::string pages = result == SQLITE_OK ? engine::Files::Read(roomy).value_or("") : "";
    std::filesystem::remove(roomy, ignored);
    if (result != SQLITE_OK) return result;
    for (size_t place = 0; place + PageSize <= pages.size(); place += PageSize) StampPage(&pages[place]);
    return !pages.empty() && engine::Files::Write(file, pages) ? SQLITE_OK : SQLITE_FULL;
}

}  // namespace host
