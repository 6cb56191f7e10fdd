#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// What sticks to the ball.
class StickyStuffTarget : public Component {
public:
    void Reset() {}  // forgets it, for a new run
};
