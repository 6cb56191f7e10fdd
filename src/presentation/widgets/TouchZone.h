#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// An area that is touched but not seen.
class TouchZone : public Graphic {
public:
    void Draw(DrawList&) override {}
};
