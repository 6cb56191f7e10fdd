#pragma once
#include <string>

#include <nlohmann/json_fwd.hpp>

namespace engine {

// Small values by key that survive restarts, one file for each data folder. Kept in memory, since rows
// read them every frame; saved within a second of a change and at the end.
class Preferences {
public:
    static int Integer(const std::string& key);  // 0 when there is none
    static float Number(const std::string& key);
    static std::string Text(const std::string& key, const std::string& otherwise = {});
    static void SetInteger(const std::string& key, int value);
    static void SetNumber(const std::string& key, float value);
    static void SetText(const std::string& key, std::string value);
    static void Remove(const std::string& key);
    static void Save();  // now, and waits for it

    // Identifiers and addresses of outside services, from "settings.json" beside the player's data;
    // empty unless somebody fills it in. Read once.
    static std::string Setting(const std::string& key, const std::string& otherwise = {});
    static const nlohmann::ordered_json& Settings();
};

}  // namespace engine
