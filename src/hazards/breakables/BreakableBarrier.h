#pragma once
#include "hazards/breakables/BreakableFragments.h"
#include "simulation/powerups/GiveOrbs.h"

// A wall of fragments that pays in time orbs for the speed it takes.
class BreakableBarrier : public BreakableFragments {
public:
    ::GiveOrbs GiveOrbs;

    void InitializeSync(bool inPlayMode) override;

protected:
    void Break(engine::Collider& hitter) override;
};
