/*
 * Starts a level that the program's options choose and change. Start finds it by name, waits for
 * the patterns of its theme, applies the options to its own copy and then either hands it to a
 * BalanceReport or plays it over and over. The order matters, since pattern names can be looked up
 * only once the theme is loaded. Bad names are thrown as runtime errors while the options are
 * applied; Start catches them, logs the reason and quits.
 */
#include "devtools/autopilot/LevelTrial.h"

#include <ranges>

#include <strings.h>

#include "devtools/autopilot/BalanceReport.h"
#include "engine/core/Application.h"
#include "level/patterns/PatternDatabase.h"
#include "level/patterns/WorldContent.h"
#include "level/run/LevelManager.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/RunUi.h"

COMPONENT(LevelTrial, Component, Screens)

namespace {
bool IsSameName(const std::string& name, std::string_view other) {
    // Sizes are compared first, as strncasecmp alone would accept any name that merely begins with
    // the other. The length also bounds the reading of a view, which need not end in a zero.
    return name.size() == other.size() && strncasecmp(name.data(), other.data(), other.size()) == 0;
}

std::string TrialOption(const std::string& name, std::string_view otherwise = {}) {
    const std::string* given = Application::Option(name);
    // The default replaces only an option that is absent; one given as empty text stays empty.
    return given ? *given : std::string(otherwise);
}

std::string PatternIdOf(std::string_view name) {
    // Searches what is loaded so far, passes over empty slots and takes the first match.
    for (const auto& pattern : PatternDatabase::Instance()->CurrentVersion->PatternData)
        if (pattern && IsSameName(pattern->Name, name)) return pattern->Id;
    throw std::runtime_error(fmt::format("The level's world has no pattern {}.", name));
}

void ApplyTrialOptions(LevelData& level) {
    // Going through 64 bits lets a large seed wrap to its low 32 bits: 4294967297 becomes 1.
    if (std::optional<double> seed = ParseNumber(TrialOption("seed"))) level.PatternsSeed = int(uint64_t(*seed));
    if (std::string names = TrialOption("patterns"); !names.empty()) {
        std::vector<std::string> ids;
        // Names are split at each comma and not trimmed, so a space after a comma belongs to the
        // name.
        for (auto name : std::views::split(names, ',')) ids.push_back(PatternIdOf({name.begin(), name.end()}));
        LevelTrial::RestrictTo(level, ids);
    }
    if (std::string name = TrialOption("difficulty"); !name.empty()) {
        std::optional<int64_t> difficulty = EnumerationOf<PatternData::PatternDifficulty>().Parse(name);
        if (!difficulty) throw std::runtime_error(fmt::format("There is no difficulty {}.", name));
        LevelTrial::RestrictTo(level, PatternData::PatternDifficulty(*difficulty));
    }
}

std::span<const Pilot> TrialPilots() {
    const Pilot* named = Pilot::Find(TrialOption("autopilot"));
    // One pilot becomes a span of length one over the found object itself, not over a copy.
    return named ? std::span(named, 1) : Pilot::All();
}

void GiveUpTrial(std::string_view reason) {
    Log::Error("{}", reason);
    Application::Quit();
}
}  // namespace

std::shared_ptr<LevelData> LevelTrial::FindLevel(std::string_view name) {
    // Cloned so that the options change this copy and not the manager's list.
    for (const auto& level : LevelManager::Instance()->AllLevels())
        if (IsSameName(level->Name, name)) return level->Clone();
    return nullptr;
}

void LevelTrial::RestrictTo(LevelData& level, std::vector<std::string> patternIds) {
    // Whatever mode the level had, it becomes a race whose distance is set along with the
    // patterns.
    level.StartingPatterns = std::move(patternIds);
    level.Mode = Data::Event::Mode::Race;
    level.AdditionnalData.Set("RaceTotalDistance", 1);
}

void LevelTrial::RestrictTo(LevelData& level, PatternData::PatternDifficulty difficulty) {
    // Replaces the whole table, which leaves an entry for this difficulty alone.
    level.PatternSpawnChance = {{int(difficulty), {{.WeightStart = 10, .WeightOnUse = 10}}}};
}

Task LevelTrial::Start() {
    std::string name = TrialOption("level", "Kettle Hills");
    std::shared_ptr<LevelData> level = FindLevel(name);
    if (!level) co_return GiveUpTrial(fmt::format("There is no level {}; content/Levels.json has their names.", name));

    PatternLoader& patterns = *PatternDatabase::Instance()->CurrentVersion;
    // Asks again each frame until the theme is there, so the game goes on drawing meanwhile.
    for (; !patterns.IsThemeLoaded(level->Theme); co_await NextFrame()) patterns.LoadThemePatterns(level->Theme);
    try {
        ApplyTrialOptions(*level);
    } catch (const std::runtime_error& error) {
        co_return GiveUpTrial(error.what());
    }

    // The number is the count of runs for each pilot, cut to a whole one: 2.9 means 2.
    if (std::optional<double> runs = ParseNumber(TrialOption("balance"))) {
        Screens->SetActive(false);
        Node().Add<BalanceReport>()->Print(level, TrialPilots(), int(*runs));
    } else {
        // Awaited before the first run starts; a balance report goes without this step.
        co_await WorldContent::LoadWhileFramesGoOn(level->Theme, patterns.PatternData);
        co_await PlayAgainAndAgain(level);
    }
}

// Stands in for the backend, whose reply fills the results, and for the menu that they lead to.
Task LevelTrial::PlayAgainAndAgain(std::shared_ptr<LevelData> level) {
    LevelManager& levels = *LevelManager::Instance();
    // Each round starts from a fresh clone of the prepared level, and the loop ends when a level
    // cannot be started.
    while (levels.TryOut(level->Clone())) {
        while (levels.InPlay) co_await NextFrame();
        RunUi::Current().RefreshResultInfo();
        while (GameManager::Instance()->IsInGame()) co_await NextFrame();
    }
}
