#pragma once
#include <string>

struct Options;

// Whose game this is. It chooses the data folder and has it for itself as long as it lives.
class Profile {
public:
    explicit Profile(const Options& options);  // throws a sentence for the player when it cannot be had
    ~Profile();
    Profile(const Profile&) = delete;

    const std::string& Folder() const { return _folder; }  // of his own
    bool IsReadOnly() const { return _isReadOnly; }        // a passing player stands in for him then

private:
    void Claim(const Options& options);
    void UsePassingPlayer();

    std::string _folder;
    std::string _passingFolder;  // of a new player, who is forgotten at the end
    int _lock = -1;
    bool _isReadOnly = false;
};
