/*
 * Keeps an index of pattern files with the themes of each, so that a loader can choose without
 * opening them. Resources read the index from JSON, and the two tool methods make it anew by way
 * of GetThemes.
 */
#include "level/patterns/PatternListData.h"

#include "engine/data/Resources.h"
#include "foundation/EnumInfo.h"

RECORD(PatternAssetData, void, Themes, Asset)
RECORD(PatternListData, void, ClientVersion, PatternsPath, PatternAssetDatas)

namespace {
// The value does not matter. Setting it registers the asset type while the program's statics are
// set up.
const bool isRegistered = [] {
    Resources::Register(typeid(PatternListData), {"", {".json"}, [](const std::string&, std::string_view path) {
                                                      auto list = std::make_shared<PatternListData>();
                                                      Json::Populate(*list,
                                                                     Resources::ReadFile(std::string(path) + ".json"));
                                                      return list;
                                                  }});
    return true;
}();
}  // namespace

void PatternListData::PopulatePatternList() {
    PatternAssetDatas.clear();
    // Themes stay empty here until the update below opens every file.
    for (const std::string& path : Resources::List(typeid(TextAsset), PatternsPath))
        PatternAssetDatas.push_back({{}, path});
    UpdatePatternThemes();
}

void PatternListData::UpdatePatternThemes() {
    for (PatternAssetData& entry : PatternAssetDatas)
        entry.Themes = GetThemes(Json::Deserialize<PatternData>(Resources::ReadFile(entry.Asset + ".json")));
}

std::vector<ThemeManager::ThemeType> PatternListData::GetThemes(const PatternData& pattern) {
    std::vector<ThemeManager::ThemeType> themes;
    // Weights of 0, 2 and 1 give the second and third theme. With no weight above 0 the list is
    // empty, which the loader takes as common to all.
    for (ThemeManager::ThemeType theme : EnumInfo<ThemeManager::ThemeType>::Values())
        if (pattern.WeightIn(theme) > 0) themes.push_back(theme);
    return themes;
}
