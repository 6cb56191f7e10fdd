#pragma once
#include <string>

// One text per file in the player's data folder, scrambled and checked. Killing the program at any moment
// leaves the old text or the new one.
class LocalDataPersistor {
public:
    static void SaveLocal(std::string data, const std::string& name);
    // Empty when there is none to be had. A file that is damaged gives way to the copy kept of the one
    // before it; without a usable copy it is set aside.
    static std::string LoadLocal(const std::string& name);
};
