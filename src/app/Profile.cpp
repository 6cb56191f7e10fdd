#include "app/Profile.h"

#include <filesystem>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "app/Options.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "services/LocalInviteLinks.h"

using namespace engine;

Profile::Profile(const Options& options) {
    if (options.Profile.empty() && options.IsRepeatable()) {
        UsePassingPlayer();
        return;
    }
    if (options.Profile.find('/') != std::string::npos)
        Files::SetDataFolder(std::filesystem::absolute(options.Profile));
    else if (!options.Profile.empty())
        Files::SetDataFolder(Files::DataFolder() + "/profiles/" + options.Profile);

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
    if (!_passingFolder.empty()) std::filesystem::remove_all(_passingFolder, ignored);
}

// Two games would overwrite each other's files. The system lifts the lock however the program ends.
void Profile::Claim(const Options& options) {
    _lock = open(Files::DataFolder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    bool isInUse = flock(_lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    if (!isInUse) return;
    close(_lock);
    const std::string running = "The game is already running for this player";
    auto link = options.Given.find("link");
    if (link != options.Given.end() && LocalInviteLinks::KeepForNextStart(link->second))
        throw std::runtime_error(running + "; the invitation waits for its next start.");
    throw std::runtime_error(running + "; --profile NAME starts it for another.");
}

void Profile::UsePassingPlayer() {
    std::filesystem::path place = std::filesystem::temp_directory_path();
    std::string name = place / "vazi-XXXXXX";
    if (!mkdtemp(name.data())) throw std::runtime_error("No folder can be made in " + place.string() + ".");
    _passingFolder = name;
    Files::SetDataFolder(_passingFolder);
}
