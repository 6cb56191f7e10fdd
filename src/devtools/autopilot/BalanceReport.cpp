/*
 * Plays one level with each pilot and seed in turn, tallies what happens, prints two tables and
 * quits the program. Print subscribes to the ball's damage and starts PlayAll, which awaits one
 * Play per run, so runs never overlap. Play watches the run frame by frame, and Enter books orbs
 * and selectors whenever a new pattern is reached. Hits, visits and deaths are booked through
 * VisitsHere under the present pattern and _pilot, so _pilot must be set before a run begins.
 */
#include "devtools/autopilot/BalanceReport.h"

#include <algorithm>
#include <iostream>

#include "engine/core/Application.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "level/run/LevelPatternGenerator.h"
#include "level/selectors/Selector.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/powerups/TimeOrb.h"
#include "simulation/run/GameModeManager.h"

COMPONENT(BalanceReport, Component)

namespace {
constexpr float LongestRun = 600;  // seconds; who lasts so long would last for ever

// Sorts its own copy, so the record keeps its order by run. For an even count it takes the upper
// middle value: 10, 20, 30, 40 gives 30. There must be at least one value.
float Median(std::vector<float> values) {
    std::ranges::sort(values);
    return values[values.size() / 2];
}

int OrbsIn(const Pattern& pattern) { return int(pattern.Node().GetAllInChildren<TimeOrb>().size()); }

std::string Counted(const std::map<std::string, int>& counts) {
    std::string text;
    for (const auto& [name, count] : counts) text += fmt::format("{}{} {}", text.empty() ? "" : ", ", name, count);
    return text.empty() ? "none" : text;
}
}  // namespace

void BalanceReport::Print(std::shared_ptr<LevelData> level, std::span<const Pilot> pilots, int runs) {
    // One subscription serves all the runs, as the handler looks up pilot and pattern at the
    // moment of the hit.
    Level::Instance()->Vazi->Lifetime->OnDamage.Add(this, [this](LevelObjectType source) {
        ++VisitsHere().Hits;
        ++_hitsByKind[NameOf(source)];
    });
    StartTask(PlayAll(std::move(level), pilots, runs));
}

Task BalanceReport::PlayAll(std::shared_ptr<LevelData> level, std::span<const Pilot> pilots, int runs) {
    for (const Pilot& pilot : pilots)
        for (int seed = 1; seed <= runs; ++seed) co_await Play(level, &pilot, seed);
    std::cout << fmt::format("\n{}, {} runs of each pilot\n\n{}\n{}\nHits by kind: {}\nMet: {}\n", level->Name, runs,
                             PilotTable(), PatternTable(), Counted(_hitsByKind), Counted(_kindsMet));
    Application::Quit();
}

Task BalanceReport::Play(std::shared_ptr<LevelData> level, const Pilot* pilot, int seed) {
    LevelManager& levels = *LevelManager::Instance();
    _pilot = pilot;
    level->PatternsSeed = seed;
    Autopilot::Engage(*pilot, seed);
    // The run gets a clone, so nothing it changes reaches the next one. A level that cannot be
    // started adds nothing to the records.
    if (!levels.TryOut(level->Clone())) co_return;

    // Held as a shared pointer because it is still read after the loop, when the run is over.
    std::shared_ptr<GameResult> result = GameModeManager::ModeOfRun()->Result;
    const Level& world = *levels.CurrentLevel;
    Enter(*world.PatternGenerator->Current());
    for (bool wasDead = false; levels.InPlay; co_await NextFrame()) {
        Pattern& current = *world.PatternGenerator->Current();
        // Only the pattern that follows the farthest one counts as entered, so rolling back and
        // forth over a border adds no visits.
        if (current.LinkedEntryPattern == _pattern) Enter(current);
        bool isDead = world.Vazi->IsDead();
        // Counts the change from alive to dead: a ball that lies dead for fifty frames is one
        // death.
        if (!std::exchange(wasDead, isDead) && isDead) ++VisitsHere().Deaths;
        if (result->GameTime > LongestRun) levels.EndGame(LevelManager::FinishReasons::Quit);
    }

    PilotRecord& record = _pilots[pilot];
    record.Seconds.push_back(result->GameTime);
    record.Meters.push_back(float(GameResult::DistanceFormula(result->Distance)));
    for (auto grade : result->CheckpointPerformances) ++record.Medals[size_t(grade)];
}

void BalanceReport::Enter(Pattern& pattern) {
    // Settles the pattern being left before its successor replaces it: 12 orbs on entry and 3
    // still there now add 12 offered and 3 left.
    if (_pattern) {
        _pilots[_pilot].OrbsOffered += _orbsInPattern;
        _pilots[_pilot].OrbsLeft += OrbsIn(*_pattern);
    }
    _pattern = &pattern;
    _orbsInPattern = OrbsIn(pattern);
    ++VisitsHere().Count;
    // "CrateSelector" is counted as "Crate"; an id without that word is kept whole, since rfind
    // then returns npos.
    for (const Selector* selector : pattern.Node().GetAllInChildren<Selector>())
        if (selector->Spawned()) ++_kindsMet[selector->TemplateId.substr(0, selector->TemplateId.rfind("Selector"))];
}

BalanceReport::Visits& BalanceReport::VisitsHere() {
    const Pattern& pattern = *Level::Instance()->PatternGenerator->Current();
    // Patterns that share name and difficulty share a row. The first access creates the entry with
    // zeros.
    return _patterns[fmt::format("{} ({})", pattern.Data->Name, NameOf(pattern.Difficulty))][_pilot];
}

std::string BalanceReport::PilotTable() const {
    std::string text = "pilot  orbs  seconds  metres   gold silver bronze   none\n";
    for (const auto& [pilot, record] : _pilots) {
        // In whole percent: 40 offered and 10 left give 75. The divisor is at least 1, so a pilot
        // who was offered none gets 0.
        int taken = 100 * (record.OrbsOffered - record.OrbsLeft) / std::max(record.OrbsOffered, 1);
        text +=
            fmt::format("{:6}{:4}%{:9.0f}{:8.0f}", pilot->Name, taken, Median(record.Seconds), Median(record.Meters));
        // Grades index the array from none at 0 to gold at 3, so they are read backwards to fit
        // the heading.
        text +=
            fmt::format("{:7}{:7}{:7}{:7}\n", record.Medals[3], record.Medals[2], record.Medals[1], record.Medals[0]);
    }
    return text;
}

std::string BalanceReport::PatternTable() const {
    std::string text = fmt::format("{:30}", "visits/hits/deaths");
    for (const auto& [pilot, record] : _pilots) text += fmt::format("{:>12}", pilot->Name);
    for (const auto& [name, byPilot] : _patterns) {
        text += fmt::format("\n{:30}", name);
        for (const auto& [pilot, record] : _pilots) {
            // A pilot who never came to this pattern still fills his column, with 0/0/0, so that
            // the columns stay in line with the heading.
            Visits visits = byPilot.contains(pilot) ? byPilot.at(pilot) : Visits();
            text += fmt::format("{:>12}", fmt::format("{}/{}/{}", visits.Count, visits.Hits, visits.Deaths));
        }
    }
    return text + "\n";
}
