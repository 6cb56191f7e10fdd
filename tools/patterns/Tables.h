#pragma once
#include <array>
#include <map>

#include "Files.h"

// As the game numbers them.
constexpr std::array ThemeNames{"NightMountain",   "Vape", "Halloween", "Gold",    "Christmas", "Beach", "CringeCavern",
                                "CandyWonderland", "Zoo",  "Moltrane",  "Tutorial"};
constexpr int TutorialTheme = int(ThemeNames.size()) - 1;
constexpr int FirstThemeBit = 8;

// Bits; the four that no level uses belong to the mutators.
enum Difficulty { Easy = 2, Medium = 4, Hard = 8, Expert = 16, Mutators = 1 | 32 | 64 | 128, EveryDifficulty = 255 };

struct World {
    std::string Folder;  // of its art and its templates; the first world's while it has none
    int Theme = 0;
};

// A template that a selector spawns in some themes.
struct Look {
    std::string Template, TemplateId;
    int Themes = 0;  // bits, by their numbers
};

// A line of `kinds.json`, which says what each value means.
struct Kind {
    std::string Name;
    std::string TemplateId;  // of its selector, or of the object itself
    std::string Class;       // of its selector; empty: it is placed directly
    std::vector<Look> Looks;
    Vector2 Size{0, 0};
    float Lift = 0, Wake = 0;
    bool IsCentred = false, IsUpright = false, Hurts = false, CanWake = true;
    std::string HeightKey;
    Json Settings;
    int Tag = -1;
    int Mutator = 0;
    Json SpotAt;

    bool IsSelector() const { return !Class.empty(); }
    int Themes() const;  // in which it has a look
};

// What all patterns draw on.
struct Tables {
    Path Content;
    std::vector<World> Worlds;
    std::map<std::string, Kind> Kinds;

    void ReadWorlds(const Json& table);
    void ReadKinds(const Json& table);
    const Kind& KindOf(const std::string& name) const;
    bool HasTemplate(const std::string& name) const;

private:
    std::vector<Look> FindLooks(const std::string& kind) const;
};
