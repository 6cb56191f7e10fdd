#pragma once
#include "hazards/breakables/Breakable.h"

class SpriteAnimation;

// A cluster of bubbles that pop in bursts, the nearest first. Every flipbook below it is one of them.
class BreakableBubbles : public Breakable {
public:
    float MinPopDelay = 0, MaxPopDelay = 0;      // seconds between two bursts
    int MinClusterSize = 0, MaxClusterSize = 0;  // bubbles in a burst; the second is never reached

    void InitializeSync(bool inPlayMode) override;

protected:
    void Break(engine::Collider& hitter) override;

private:
    void ResetBubbles();
    Task BreakBubbles();

    std::vector<Ref<SpriteAnimation>> _bubbles;  // collected once
};
