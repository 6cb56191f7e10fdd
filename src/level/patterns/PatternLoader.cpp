/*
 * Reads the patterns of a list, one file per frame, as themes are asked for. Requests pass through
 * Start, which prepares the list and then runs Load if nothing else is loading. PatternData has
 * one slot for each list entry, at the same index, and a slot is empty while its file is unread or
 * was refused.
 */
#include "level/patterns/PatternLoader.h"

#include <algorithm>
#include <numeric>

#include "engine/data/Resources.h"
#include "level/patterns/ObjectDatabaseController.h"

COMPONENT(PatternLoader, Component, PatternListName, Progress, PauseLoading, IsLoading)

namespace {
using ThemeType = ThemeManager::ThemeType;

// Far beyond any real pattern; more would stall the game.
constexpr size_t LargestPatternFile = 4'000'000, MostPatternObjects = 1000;

// Throws the reason why a level cannot be built with it.
void CheckPlayable(const PatternData& pattern) {
    // Each rule throws its own reason, which Read puts into the log.
    auto require = [](bool holds, const char* otherwise) {
        if (!holds) throw std::runtime_error(otherwise);
    };
    // Exactly 1000 objects still pass.
    require(pattern.Objects.size() <= MostPatternObjects, "too many objects");
    require(std::ranges::count(pattern.Objects, nullptr) == 0, "an empty object");
    require(std::isfinite(pattern.Length), "no length");
    require(pattern.GetEntryConnection(), "no entry");
    require(!pattern.GetExitConnections().empty(), "no exit");

    for (const PatternObjectData* end : {pattern.GetEntryConnection(), pattern.GetExitConnections().front().get()}) {
        // -1 has every bit set. A narrower tag could let Pattern::LoadObjects filter the
        // connection out, and the way would have no end there.
        require(end->Tag == -1, "entry and exit must be there in every difficulty and theme");
        require(ObjectDatabaseController::HasObjectTemplate(end->TemplateId), "no template for entry or exit");
    }
}

bool BelongsToAny(const PatternAssetData& entry, const std::vector<int>& themesIndex) {
    return std::ranges::any_of(entry.Themes,
                               [&](ThemeType theme) { return std::ranges::count(themesIndex, int(theme)) > 0; });
}

// 00:00:01.2500000
std::string DurationText(int64_t nanoseconds) {
    // 1'250'000'000 nanoseconds are 1 second and a rest of 250'000'000, which in units of 100 ns
    // is 2500000, the seven digits after the point.
    int64_t seconds = nanoseconds / 1'000'000'000;
    return fmt::format("{:02}:{:02}:{:02}.{:07}", seconds / 3600, seconds / 60 % 60, seconds % 60,
                       nanoseconds % 1'000'000'000 / 100);
}
}  // namespace

std::shared_ptr<PatternData> PatternLoader::Read(const std::string& path) {
    // Failure to read, to parse or to pass the checks ends the same way, with an empty result, so
    // one bad file does not stop the others.
    try {
        std::string text = Resources::ReadFile(path + ".json");
        // Tested before parsing, which is the costly part.
        if (text.size() > LargestPatternFile) throw std::runtime_error("the file is too large");
        auto pattern = std::make_shared<::PatternData>(Json::Deserialize<::PatternData>(text));
        CheckPlayable(*pattern);
        return pattern;
    } catch (const std::exception& error) {
        Log::Error("The pattern {} is left out: {}", path, error.what());
        return nullptr;
    }
}

void PatternLoader::InitLoader() {
    if (IsInitialized()) return;
    _patternList = Resources::Load<PatternListData>(PatternListName);
    if (!_patternList) {
        Log::Error("There is no pattern list {}", PatternListName);
        // An empty list stands in, so the other methods need no null test. Its version is 0.
        _patternList = std::make_shared<PatternListData>();
    }
    // Load uses one index for both lists, so their sizes must agree.
    PatternData.resize(_patternList->PatternAssetDatas.size());
}

// ---- requests ----

void PatternLoader::LoadStarterPatterns() { Start(Load({int(ThemeType::Vape), int(ThemeType::Tutorial)})); }

void PatternLoader::LoadThemePatterns(ThemeType theme) { LoadThemesPatterns({int(theme)}); }

void PatternLoader::LoadThemesPatterns(std::vector<int> themesIndex) { Start(LoadThemes(std::move(themesIndex))); }

void PatternLoader::LoadUnloadedPatterns() {
    // Names every theme from 0 up. Slots that are already filled are skipped by Load.
    std::vector<int> all(ThemeManager::ThemeCount);
    std::iota(all.begin(), all.end(), 0);
    Start(Load(all));
}

void PatternLoader::Start(Task load) {
    InitLoader();
    // A request that comes during another load is dropped, not queued, so callers have to ask
    // again.
    if (!_isLoading) StartTask(std::move(load));
}

void PatternLoader::StopAllTasks() {
    StopTasks();
    // A stopped Load does not reach the line that clears this, and Start would then refuse all
    // later requests.
    _isLoading = false;
}

// ---- loading ----

Task PatternLoader::LoadThemes(std::vector<int> themesIndex) {
    // Tested just before each theme's turn, so a theme that is named twice is loaded once.
    for (int theme : themesIndex)
        if (!IsThemeLoaded(theme)) co_await Load(std::vector(1, theme));
}

Task PatternLoader::Load(std::vector<int> themesIndex) {
    int64_t start = Clock::Current().Monotonic();
    _isLoading = true;
    for (size_t i = 0; i < PatternData.size(); ++i) {
        // Counts list entries, skipped ones included: the third of four gives 0.75.
        Progress = float(i + 1) / float(PatternData.size());
        const PatternAssetData& entry = _patternList->PatternAssetDatas[i];
        // Entries without themes come along with whichever load is first to finish, and later
        // loads pass them over.
        bool isWanted = entry.Themes.empty() ? !AreCommonPatternsLoaded() : BelongsToAny(entry, themesIndex);
        if (PatternData[i] || !isWanted) continue;

        while (PauseLoading) co_await NextFrame();
        // A refused file leaves its slot empty, so a later load that wants it tries again.
        PatternData[i] = Read(entry.Asset);
        if (PatternData[i]) OnLoadedPattern(PatternData[i]);
        co_await NextFrame();
    }
    _isLoading = false;
    Log::Info("Took: {}", DurationText(Clock::Current().Monotonic() - start));

    // Marked after the whole pass, so a load that was stopped halfway does not count. Refused
    // files do not prevent it.
    _isThemeLoaded[CommonSlot] = true;
    for (int theme : themesIndex)
        if (theme >= 0 && theme < CommonSlot) _isThemeLoaded[size_t(theme)] = true;
}

// ---- questions ----

bool PatternLoader::AreStarterPatternsLoaded() const {
    return AreCommonPatternsLoaded() && IsThemeLoaded(ThemeType::Tutorial) && IsThemeLoaded(ThemeType::Vape);
}

bool PatternLoader::IsThemeLoaded(int themeIndex) const {
    // CommonSlot lies behind the themes and is a valid index here too.
    return themeIndex >= 0 && themeIndex <= CommonSlot && _isThemeLoaded[size_t(themeIndex)];
}

int PatternLoader::Version() {
    // The version stands in the list, so asking for it may be what loads the list.
    InitLoader();
    return _patternList->ClientVersion;
}
