/*
 * Pops a cluster of animated bubbles in bursts. A hit sorts the bubbles by distance from the
 * hitter and starts a task that switches their flipbooks on one after another, with pauses
 * between.
 */
#include "hazards/breakables/BreakableBubbles.h"

#include "presentation/animation/SpriteAnimation.h"

COMPONENT(BreakableBubbles, Breakable, MinPopDelay, MaxPopDelay, MinClusterSize, MaxClusterSize)

void BreakableBubbles::InitializeSync(bool inPlayMode) {
    Breakable::InitializeSync(inPlayMode);
    // A pop task left from an earlier break would go on enabling bubbles that have just been
    // reset.
    StopTasks();
    if (_bubbles.empty())
        for (SpriteAnimation* bubble : Node().GetAllInChildren<SpriteAnimation>()) _bubbles.emplace_back(bubble);
    ResetBubbles();
}

void BreakableBubbles::ResetBubbles() {
    for (SpriteAnimation* bubble : _bubbles) {
        bubble->Node().SetActive(true);
        bubble->ResetAnimation(true);
        bubble->SetEnabled(false);
    }
}

void BreakableBubbles::Break(engine::Collider& hitter) {
    Breakable::Break(hitter);
    SortNearestFirst(_bubbles, hitter.Node().Position(), [](const auto& bubble) -> auto& { return bubble->Node(); });
    StartTask(BreakBubbles());
}

Task BreakableBubbles::BreakBubbles() {
    int lastOfBurst = Random::Range(MinClusterSize, MaxClusterSize);
    for (int i = 0; i < int(_bubbles.size()); ++i) {
        _bubbles[size_t(i)]->SetEnabled(true);
        if (i != lastOfBurst) continue;
        // Draws of 2 and 3 put the pauses after indices 2 and 5. A draw of 0 here would leave the
        // mark behind i, and the rest would pop without a pause.
        lastOfBurst += Random::Range(MinClusterSize, MaxClusterSize);
        co_await Seconds(Random::Range(MinPopDelay, MaxPopDelay));
    }
}
