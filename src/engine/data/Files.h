#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Whole files in the player's data folder (0700; files 0600).
class Files {
public:
    static const std::string& DataFolder();
    static void SetDataFolder(std::string folder);  // made when absent
    // For what the players of this computer share. Further players have their folders in its "profiles".
    static std::string SharedFolder();

    // Relative names lie in the data folder, folders among them are made. None when absent or unreadable.
    static std::optional<std::string> Read(const std::string& name);
    static std::optional<std::string> ReadPrevious(const std::string& name);  // the copy kept by Write
    static bool Exists(const std::string& name);
    // Written beside, flushed and renamed over the old one: killing the program leaves the old or the
    // new file, whole. False, logged, when it cannot be written.
    static bool Write(const std::string& name, std::string_view bytes);
    // Off the frame, since the disk may take longer than one; in the order of the calls.
    static void WriteLater(const std::string& name, std::string bytes);
    static void Finish();  // waits for the last of them; also happens at the end of the game
    static bool Append(const std::string& name, std::string_view bytes);
    static void SetAside(const std::string& name);  // renames an unreadable file out of the way
    static void Remove(const std::string& name);
};

}  // namespace engine
