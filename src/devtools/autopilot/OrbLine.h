#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class Pattern;

// The way that the orbs show, from the pattern behind the ball to the one before it.
class OrbLine {
public:
    void Follow(Pattern& current);  // cheap while it stays the same
    // So far along the line beyond the point that is nearest to the ball.
    Vector2 PointAhead(Vector2 ball, float distance) const;
    float DistanceFrom(Vector2 ball) const;

private:
    void Append(Pattern& pattern);
    size_t NearestIndex(Vector2 ball) const;

    Ref<Pattern> _current;
    std::vector<Vector2> _points;
};
