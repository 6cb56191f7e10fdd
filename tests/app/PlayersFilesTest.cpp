// Whatever happens to one of his files, the player goes on with what he had.
#include <filesystem>
#include <fstream>

#include "backend/request/RewardRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/UserManager.h"
#include "engine/data/Files.h"
#include "support/StartedGame.h"

namespace fs = std::filesystem;

namespace {

using Folder = std::map<std::string, std::string>;  // the files' contents

// Takes only regular files directly in the folder; subfolders are left out, and so are missing
// again after WriteFolder.
Folder ReadFolder() {
    Files::Finish();
    Folder files;
    for (const fs::directory_entry& file : fs::directory_iterator(Files::DataFolder()))
        if (file.is_regular_file()) files[file.path().filename()] = *Files::Read(file.path());
    return files;
}

// The folder is removed first, or files from the start before would leak into this case. Each
// stream is a temporary that closes at the end of its statement, so the bytes are written before
// the game starts.
void WriteFolder(const Folder& files) {
    fs::remove_all(Files::DataFolder());
    fs::create_directory(Files::DataFolder());
    for (const auto& [name, bytes] : files) std::ofstream(Files::DataFolder() + "/" + name, std::ios::binary) << bytes;
}

// Equality covers all five values, so a mixture of old and new progress matches neither side. The
// output operator lets a failed expectation show them in the same order.
struct Progress {
    int Level = 0, Rez = 0, Ruvizaz = 0;
    size_t Items = 0, Outfits = 0;
    bool operator==(const Progress&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const Progress& progress) {
        return out << progress.Level << ", " << progress.Rez << ", " << progress.Ruvizaz << ", " << progress.Items
                   << ", " << progress.Outfits;
    }
};

class PlayersFiles : public StartedGame {
protected:
    static Progress Now() {
        const Data::User::Server& record = *UserManager::Instance()->User->Server;
        return {record.Level, record.Currencies.Rez, record.Currencies.Ruvizaz, record.Equipment.size(),
                record.Skins.Inventory.size()};
    }
    // Level starts at 0 in an empty record, so a level above that shows that a player was loaded.
    // EXPECT is used because ASSERT cannot stand in a function that returns a value.
    Progress AfterStart() {
        Launch();
        EXPECT_TRUE(Until([] { return UserManager::BackendIsAuthenticated() && Now().Level > 0; }, 5));
        return Now();
    }
};

}  // namespace

TEST_F(PlayersFiles, CanEachBeLostOrDamaged) {
    Boot();
    const Progress before = Now();
    const Folder older = ReadFolder();
    Ask(Backend::Request::DailyReward::Claim());
    UserManager::Instance()->Load(UserManager::Providers::Server);
    Wait(1);
    const Progress after = Now();
    // If the reward changed nothing, the comparison with before and after further down would prove
    // little.
    ASSERT_NE(before, after);
    // Two states of the same progress are tried: the folder while the game still runs, and the one
    // after Kill.
    const Folder killed = ReadFolder();
    Kill();
    const Folder closed = ReadFolder();

    // One file at a time is missing, empty, cut in half or put back to its older contents, while
    // the others stay whole: of 10 bytes, the half keeps 5. A file that did not exist earlier is
    // simply missing once more in the last case. Either progress is accepted afterwards, but
    // nothing in between and no fresh player.
    for (const Folder& whole : {killed, closed})
        for (const auto& [name, bytes] : whole)
            for (const std::optional<std::string>& damaged :
                 {std::optional<std::string>(), std::optional<std::string>(""),
                  std::optional(bytes.substr(0, bytes.size() / 2)),
                  older.contains(name) ? std::optional(older.at(name)) : std::nullopt}) {
                Folder files = whole;
                if (damaged)
                    files[name] = *damaged;
                else
                    files.erase(name);
                WriteFolder(files);
                const Progress found = AfterStart();
                EXPECT_TRUE(found == after || found == before) << name << ", " << (damaged ? int(damaged->size()) : -1)
                                                               << " of " << bytes.size() << " bytes: " << found;
                Kill();
            }
}
