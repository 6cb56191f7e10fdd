#pragma once
#include <limits>

#include "engine/core/Math.h"
#include "engine/core/Steps.h"
#include "foundation/Engine.h"

class Pattern;
struct PatternObjectData;

Vector2 TravelDirection(const PatternObjectData& connection);  // through an entry or an exit

// Of the points that it is shown, the first that lies farthest in a direction.
struct FarthestPoint {
    Vector2 Direction;
    Vector2 Point{0, 0};
    float Reach = std::numeric_limits<float>::lowest();

    bool Consider(Vector2 point) {  // whether this is the one so far
        float reach = glm::dot(Direction, point);
        if (!(reach > Reach)) return false;
        Reach = reach;
        Point = point;
        return true;
    }
};

// Closes the gap between a pattern that was just built and the one before it: each open terrain is linked to
// the foremost end there that fits, and the row of orbs goes on. The links belong to the new pattern.
Steps<> ConnectPatternTerrainToPreviousPatternRoutine(Pattern& newPattern, Pattern& previousPattern);
