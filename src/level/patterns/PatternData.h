#pragma once
#include <optional>

#include "engine/core/Time.h"
#include "level/patterns/PatternObjectData.h"

// A pattern: a piece of level as its file has it, with the objects to place and where it may come up.
struct PatternData {
    enum class PatternDifficulty : int32_t { Intro = 1, Easy = 2, Medium = 4, Hard = 8, Expert = 16 };
    enum class PatternTagFilter {
        Short,
        Medium,
        Long,
        Boulders,
        Sticky,
        Flying,
        FallingSpikes,
        Bumpers,
        Trampolines,
        BBQ,
        ProjectileStraight,
        ProjectileWide,
        DamagingSurface,
        WindZone,
        SlowCloud,
        Water,
    };
    using Records = std::vector<std::shared_ptr<PatternObjectData>>;

    std::string Id;              // 32 hexadecimal digits
    std::string Name, FileName;  // see SetName
    bool UseOnce = false;        // in a run
    bool IsCheckpoint = false;
    float Length = 0;  // from entry to exit
    // By theme, which may lie beyond their ends.
    std::vector<int> ThemeWeights;  // 0: not in this theme
    std::vector<PatternTagFilter> Tags;
    std::vector<PatternDifficulty> SupportedDifficultyPerTheme;  // several at once
    Records Objects;
    DateTime Created;

    PatternData();
    // A deep copy with an identity of its own.
    static std::shared_ptr<PatternData> Clone(const PatternData& dataToClone);
    void SetName(const std::string& name);
    // Everything, identity included; the records become shared.
    void CopyValues(const PatternData& dataToClone);

    int WeightIn(ThemeManager::ThemeType theme) const;
    PatternDifficulty DifficultiesIn(ThemeManager::ThemeType theme) const;

    // Looked up once.
    PatternObjectData* GetEntryConnection() const;  // or none
    const Records& GetExitConnections() const;
    const Records& GetTerrains() const;

    // What a pattern with this selector holds, if that is worth a tag.
    static std::optional<PatternTagFilter> GetTagFilter(std::string_view templateId);

private:
    mutable std::optional<std::shared_ptr<PatternObjectData>> _entry;
    mutable std::optional<Records> _exits, _terrains;
};
FLAGS(PatternData::PatternDifficulty)

using PatternList = std::vector<std::shared_ptr<PatternData>>;  // may have empty slots
