#pragma once
#include <memory>
#include <string>

#include "foundation/FlagExtensions.h"
#include "level/patterns/AdditionalData.h"
#include "level/patterns/ThemeManager.h"

std::string NewGuid();  // 32 lower-case hexadecimal digits

// A placed object as its pattern's file knows it.
struct PatternObjectData {
    // Difficulties in the low eight bits, themes above them.
    enum class Tags : int32_t {
        Intro = 1,
        Easy = 2,
        Medium = 4,
        Hard = 8,
        Expert = 16,
        PH_Diff1 = 32,
        PH_Diff2 = 64,
        PH_Diff3 = 128,
        NightMountain = 256,
        Vape = 512,
        Halloween = 1024,
        Gold = 2048,
        Christmas = 4096,
        Beach = 8192,
        CringeCavern = 16384,
        CandyWonderland = 32768,
        Zoo = 65536,
        Moltrane = 131072,
        Tutorial = 262144,
    };
    static constexpr int FirstThemeBit = 8;

    int Tag = -1;  // where it is placed; every difficulty and theme at first
    std::string TemplateId;
    std::string GUID;  // within the pattern; objects are linked by it
    int X = 0, Y = 0, Z = 0;
    float Angle = 0;  // degrees
    float ScaleX = 1, ScaleY = 1;
    bool FlipX = false;
    ::AdditionalData AdditionalData;

    explicit PatternObjectData(std::string templateId = {});
    Vector3 Position() const { return {X, Y, Z}; }
    // A deep copy with an identity of its own.
    static std::shared_ptr<PatternObjectData> Clone(const PatternObjectData& dataToClone);

    // Whether the tag has every bit of the difficulty and of the theme.
    static constexpr bool VerifyTags(int difficulty, ThemeManager::ThemeType theme, int tag) {
        return ((DifficultyToTags(difficulty) | ThemeToTags(theme)) & ~tag) == 0;
    }
    static constexpr int ThemeToTags(ThemeManager::ThemeType theme) { return 1 << (FirstThemeBit + int(theme)); }
    static constexpr int DifficultyToTags(int difficulty) { return difficulty & 255; }
    static constexpr int TagWithAllDifficulty() { return 255; }
    static constexpr int TagsToDifficulty(int tag) { return tag & 255; }
    static constexpr int StripDifficultiesTags(int tag) { return tag & ~255; }
};
FLAGS(PatternObjectData::Tags)
