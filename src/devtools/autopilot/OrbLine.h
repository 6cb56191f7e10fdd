#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class Pattern;

// The way that the orbs show, from the pattern behind the ball to the one before it.
class OrbLine {
public:
    void Follow(Pattern& current);  // cheap while it stays the same
    // So far along the line beyond the point that is nearest to the ball; with 0, that point.
    Vector2 PointAhead(Vector2 ball, float distance) const;

private:
    void Append(Pattern& pattern);

    Ref<Pattern> _current;
    std::vector<Vector2> _points;
};
