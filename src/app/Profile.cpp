#include "app/Profile.h"

#include <algorithm>
#include <filesystem>
#include <optional>
#include <thread>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "app/Options.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "services/LocalInviteLinks.h"

using namespace engine;
using namespace std::chrono_literals;

namespace {

namespace fs = std::filesystem;

// Two games would overwrite each other's files. None: another has it. The system lifts it however the program ends.
std::optional<int> TryLock(const std::string& folder) {
    const int lock = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    const bool isInUse = flock(lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    if (!isInUse) return lock;
    close(lock);
    return {};
}

// The game had another name once. All its players come along, in one step, while none of them is playing.
void BringEarlierPlayers() {
    const fs::path folder = Files::DataFolder(), earlier = folder.parent_path() / "vazi";
    std::error_code error;
    if (!fs::is_directory(earlier, error) || (fs::exists(folder, error) && !fs::is_empty(folder, error))) return;

    std::vector<fs::path> places = {folder, earlier};
    for (const fs::path& player : fs::directory_iterator(earlier / "profiles", error)) places.push_back(player);
    std::vector<int> locks;
    for (const fs::path& place : places)
        if (std::optional<int> lock = TryLock(place)) locks.push_back(*lock);
    const bool isFree = locks.size() == places.size();
    // The system lets it take the place of an empty folder only. Where it cannot move, it serves as it is.
    const bool isStuck = isFree && rename(earlier.c_str(), folder.c_str()) != 0 && fs::exists(earlier, error);
    std::ranges::for_each(locks, close);

    if (!isFree) throw std::runtime_error("The game is already running; close it first.");
    if (isStuck) Files::SetDataFolder(earlier);
}

// False where another user has his files, as after a copy by the administrator. A copy beside them may be his own.
bool IsUsable(const std::string& folder) {
    if (access(folder.c_str(), W_OK) != 0) return false;
    for (const auto& [name, copy] : {std::pair("/game.json", ".previous"), std::pair("/backend.db", ".copy")}) {
        const std::string file = folder + name;
        std::error_code ofAnother;
        fs::permissions(file, fs::perms::owner_read | fs::perms::owner_write, ofAnother);
        if (fs::exists(file) && access(file.c_str(), R_OK) != 0 && access((file + copy).c_str(), R_OK) != 0)
            return false;
    }
    return true;
}

}  // namespace

Profile::Profile(const Options& options) {
    if (options.Profile.empty() && options.IsRepeatable()) {
        UsePassingPlayer();
        return;
    }
    if (options.Profile.find('/') != std::string::npos) {
        Files::SetDataFolder(fs::absolute(options.Profile));
    } else {
        BringEarlierPlayers();
        if (!options.Profile.empty()) Files::SetDataFolder(Files::DataFolder() + "/profiles/" + options.Profile);
    }

    _folder = Files::DataFolder();
    if (fs::exists(_folder) && !fs::is_directory(_folder)) throw std::runtime_error(_folder + " is no folder.");
    _isReadOnly = !IsUsable(_folder) || !IsUsable(Files::SharedFolder());
    if (_isReadOnly) {
        Log::Warning("Nothing can be kept in {}: what you reach now is lost at the end.", _folder);
        UsePassingPlayer();
    } else {
        Claim(options);
    }
}

Profile::~Profile() {
    if (_lock >= 0) close(_lock);
    std::error_code ignored;
    if (!_passingFolder.empty()) fs::remove_all(_passingFolder, ignored);
}

void Profile::Claim(const Options& options) {
    constexpr int Tries = 20;  // a game that was just killed may take a moment to go
    for (int tries = 0; tries < Tries; ++tries) {
        if (std::optional<int> lock = TryLock(_folder)) {
            _lock = *lock;
            return;
        }
        std::this_thread::sleep_for(50ms);
    }
    const std::string running = "The game is already running for this player";
    auto link = options.Given.find("link");
    if (link != options.Given.end() && LocalInviteLinks::KeepForNextStart(link->second))
        throw std::runtime_error(running + "; the invitation waits for its next start.");
    throw std::runtime_error(running + "; --profile NAME starts it for another.");
}

void Profile::UsePassingPlayer() {
    const fs::path place = fs::temp_directory_path();
    std::string name = place / "tumblegrove-XXXXXX";
    if (!mkdtemp(name.data())) throw std::runtime_error("No folder can be made in " + place.string() + ".");
    _passingFolder = name;
    Files::SetDataFolder(_passingFolder);
}
