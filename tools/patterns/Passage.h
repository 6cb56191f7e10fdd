#pragma once
#include "Line.h"

// The shape of a pattern, with its entry at (0, 0). Floor, ceiling and islands run with their solid on the right,
// so their normals point into the room.
struct Passage {
    static constexpr float HalfHeight = 200;  // at both ends

    Line Way;  // through the middle, from entry to exit
    Line Floor, Ceiling;
    std::vector<Line> Islands;
    bool IsClosedBehind = false, IsClosedAhead = false;

    static Passage Read(const Json& source);

    // A place by its distance along the way and its offset to the left of it, which is above where the way is level.
    Vector2 Place(Vector2 at) const { return Way.At(at.x) + Way.Normal(at.x) * at.y; }
    // A smooth line through such places.
    Line Along(const std::vector<Vector2>& places) const;

    struct Foothold {
        Vector2 Position, Normal;
    };
    // On "floor", "ceiling", "island" or "under island". Something wide sinks into a hump until its ends touch.
    Foothold On(const std::string& surface, float distance, float width = 0) const;
    float HeightAt(float distance) const;
    std::vector<const Line*> Solids() const;
};
