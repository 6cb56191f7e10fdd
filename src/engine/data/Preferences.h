#pragma once
#include <string>

namespace engine {

// Small values by key that survive restarts. Kept in memory; saved within a second of a change and
// at the end.
class Preferences {
public:
    static int Integer(const std::string& key, int otherwise = 0);
    static float Number(const std::string& key, float otherwise = 0);
    static std::string Text(const std::string& key, const std::string& otherwise = {});
    static void SetInteger(const std::string& key, int value);
    static void SetNumber(const std::string& key, float value);
    static void SetText(const std::string& key, std::string value);
    static bool Has(const std::string& key);
    static void Remove(const std::string& key);
    static void Save();

    // Identifiers and addresses of outside services, from "settings.json" beside the player's data;
    // empty unless somebody fills it in.
    static std::string Setting(const std::string& key, const std::string& otherwise = {});
};

}  // namespace engine
