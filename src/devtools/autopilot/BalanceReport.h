#pragma once
#include <map>
#include <span>

#include "devtools/autopilot/Autopilot.h"
#include "engine/Engine.h"
#include "level/run/LevelData.h"

class Pattern;

// Lets pilots play a level again and again, and prints how they fared and which patterns hurt them.
class BalanceReport : public Component {
public:
    void Print(std::shared_ptr<LevelData> level, std::span<const Pilot> pilots, int runs);  // and ends the program

private:
    struct PilotRecord {
        std::vector<float> Seconds, Meters;  // by run
        std::array<int, 4> Medals{};         // by grade
        int OrbsOffered = 0, OrbsLeft = 0;
    };
    struct Visits {
        int Count = 0, Hits = 0, Deaths = 0;
    };

    Task PlayAll(std::shared_ptr<LevelData> level, std::span<const Pilot> pilots, int runs);
    Task Play(std::shared_ptr<LevelData> level, const Pilot* pilot, int seed);
    void Enter(Pattern& pattern);
    Visits& VisitsHere();
    std::string PilotTable() const;
    std::string PatternTable() const;

    const Pilot* _pilot = nullptr;
    Ref<Pattern> _pattern;  // the farthest of this run
    int _orbsInPattern = 0;
    std::map<const Pilot*, PilotRecord> _pilots;
    std::map<std::string, std::map<const Pilot*, Visits>> _patterns;  // by name and difficulty
    std::map<std::string, int> _hitsByKind, _kindsMet;
};
