#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class LevelPatternGenerator;
class Pattern;

// The line on which a good player flies the road of this run, from its start to as far as it is built.
class RoadLine {
public:
    void Clear();
    void Extend(const LevelPatternGenerator& road);  // by the patterns that have been completed since

    // `way` counts as the distance of a run does. Beyond what is built, it stays at the end.
    Vector2 PointAt(float way) const;

private:
    struct Mark {
        Vector2 Position;
        float Way;
    };

    void Append(Pattern& pattern);
    Vector2 UnroundedAt(float way) const;

    std::vector<Mark> _marks;
    Ref<Pattern> _newest;
};
