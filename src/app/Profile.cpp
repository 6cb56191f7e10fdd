#include "app/Profile.h"

#include <algorithm>
#include <filesystem>
#include <optional>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "app/Options.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "services/LocalInviteLinks.h"

using namespace engine;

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

    _isReadOnly = access(Files::DataFolder().c_str(), W_OK) != 0 || access(Files::SharedFolder().c_str(), W_OK) != 0;
    if (_isReadOnly) {
        Log::Warning("Nothing can be kept in {}: what you reach now is lost at the end.", Files::DataFolder());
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
    if (std::optional<int> lock = TryLock(Files::DataFolder())) {
        _lock = *lock;
        return;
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
