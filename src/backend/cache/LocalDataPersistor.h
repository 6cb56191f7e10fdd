#pragma once
#include <string>

// One text per file in the player's data folder, scrambled and checked. It is written off the frame; killing the
// program at any moment leaves the old text or the new one.
class LocalDataPersistor {
public:
    static bool Has(const std::string& name);
    static void SaveLocal(std::string data, const std::string& name);
    // Empty when there is none to be had. Where the file is missing or damaged, the copy before it takes its place.
    static std::string LoadLocal(const std::string& name);
};
