#pragma once
#include "engine/core/Math.h"
#include "foundation/Engine.h"

// Keys know eight directions, but the way there counts too: a short press bends the course a little, and it stays so.
// While they are held the turn gains speed.
class KeyTurn {
public:
    Vector2 Advance(Vector2 from, Vector2 wanted, float seconds);  // to where it points after these
    void Stop() { _speed = 0; }

private:
    float _speed = 0;  // degrees a second, counter-clockwise
};
