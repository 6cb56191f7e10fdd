#pragma once
#include <memory>
#include <string>

struct sqlite3;
struct sqlite3_stmt;

namespace host {

struct CloseSqlite {
    void operator()(sqlite3* database) const;
    void operator()(sqlite3_stmt* statement) const;
};
using Connection = std::unique_ptr<sqlite3, CloseSqlite>;
using Statement = std::unique_ptr<sqlite3_stmt, CloseSqlite>;

// SQLite takes a wrong bit in a text for a part of it. In the files that are opened here, each page ends with a stamp
// of what it holds, and one without its right stamp reads as damaged, also when another program has written it. The log
// beside a file has checks of its own.
Connection OpenChecked(const std::string& file, int flags = 0);  // SQLite's; none when it cannot be opened
// Takes over the file of an earlier game, which had no stamps. Answers with SQLite's result; where that is not OK, the
// file stays as it is.
int StampPages(const std::string& file);

}  // namespace host
