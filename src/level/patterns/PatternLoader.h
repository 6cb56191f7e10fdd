#pragma once
#include <array>

#include "engine/Engine.h"
#include "level/patterns/PatternListData.h"

// Reads one set of patterns: only the themes that are asked for, and one file in a frame. A request during a
// load is dropped; whoever needs a theme asks until it is there.
class PatternLoader : public Component {
public:
    std::string PatternListName;
    float Progress = 0;       // of the running load, 0 to 1
    PatternList PatternData;  // a slot for each file of the list; empty until it is read, or when it is broken
    bool PauseLoading = false;
    Notice<const std::shared_ptr<::PatternData>&> OnLoadedPattern;

    void InitLoader();
    void LoadStarterPatterns();  // those of the tutorials and the first world
    void LoadThemePatterns(ThemeManager::ThemeType theme);
    void LoadThemesPatterns(std::vector<int> themesIndex);
    void LoadUnloadedPatterns();
    void StopAllTasks();

    bool AreCommonPatternsLoaded() const { return _isThemeLoaded[CommonSlot]; }
    bool AreStarterPatternsLoaded() const;
    bool IsThemeLoaded(int themeIndex) const;
    bool IsThemeLoaded(ThemeManager::ThemeType theme) const { return IsThemeLoaded(int(theme)); }
    int Version();  // of the client that plays this set
    bool IsLoading() const { return _isLoading; }
    bool IsInitialized() const { return _patternList != nullptr; }

    // A pattern from its file; none, with a line in the log, when it cannot be played.
    static std::shared_ptr<::PatternData> Read(const std::string& path);

private:
    static constexpr int CommonSlot = ThemeManager::ThemeCount;  // for patterns of no theme

    void Start(Task load);
    Task LoadThemes(std::vector<int> themesIndex);
    // The common patterns too. The themes count as loaded afterwards.
    Task Load(std::vector<int> themesIndex);

    std::shared_ptr<PatternListData> _patternList;
    std::array<bool, CommonSlot + 1> _isThemeLoaded{};
    bool _isLoading = false;
};
