#pragma once
#include "engine/core/Asset.h"
#include "level/patterns/PatternData.h"

// One file of a set, with the themes that use it: the loader need not open it to choose.
struct PatternAssetData {
    std::vector<ThemeManager::ThemeType> Themes;  // none: common to all
    std::string Asset;                            // path of the text
};

// A set of patterns. Resources load it by its path.
class PatternListData : public Asset {
public:
    int ClientVersion = 0;     // that plays this set
    std::string PatternsPath;  // the folder that it is made from
    std::vector<PatternAssetData> PatternAssetDatas;

    // For tools: the list from its folder, and its themes anew.
    void PopulatePatternList();
    void UpdatePatternThemes();
    static std::vector<ThemeManager::ThemeType> GetThemes(const PatternData& pattern);
};
