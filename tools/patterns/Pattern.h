#pragma once
#include "Passage.h"
#include "Tables.h"

// An object of a pattern, in its place.
struct Thing {
    const ::Kind* Kind = nullptr;
    int Difficulties = EveryDifficulty;
    float Distance = 0;  // along the way
    Vector2 Position{0, 0}, Size{0, 0};
    float Angle = 0;
    bool IsFlipped = false;
    Vector2 BoxCentre{0, 0}, BoxUp{0, 1};  // of the room that it takes
    float Wake = 0;                        // so far before it; 0: awake from the start
    std::vector<Vector2> Track;
    Json Walk;      // how it walks that track
    Json Turn;      // how it turns
    Json Settings;  // for its record

    float DistanceTo(Vector2 point) const;  // from its box
    int ObjectCount() const { return 1 + (Wake > 0) + !Track.empty(); }
    std::string Label() const { return fmt::format("the {} at {}", Kind->Name, Distance); }
};

struct OrbRow {
    ::Line Line;
    int Difficulties = EveryDifficulty;
    float Spacing = 0;  // 0: the usual one
};

// What a short file describes.
struct Pattern {
    enum class Use { Regular, Gate, GateOnce, Named };
    static constexpr int MostObjects = 40;  // or building it takes longer than flying through the one before

    std::string Name, Id;
    Use Role = Use::Regular;
    int Difficulties = EveryDifficulty;
    std::array<int, ThemeNames.size()> Weights{};
    bool IsTight = false;  // its idea asks for more than its easiest difficulty allows
    Passage Shape;
    std::vector<OrbRow> Rows;  // the first one shows the way
    std::vector<Thing> Things;

    static Pattern Read(const std::string& name, const Json& source, const Tables& tables);

    bool IsGate() const { return Role == Use::Gate || Role == Use::GateOnce; }
    int Themes() const;       // bits of those that it may be built in
    int ObjectCount() const;  // in the difficulty that has most
    std::string FileName() const;
};
