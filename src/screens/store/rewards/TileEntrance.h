#pragma once
#include "presentation/animation/transitions/AnimationScale.h"
#include "screens/store/rewards/UIRewardedItem.h"

// Lets a tile spring to the scale that it has now, after those before it in its row.
inline void SpringIn(UIRewardedItem& tile, int place, float startDelay = 0) {
    AnimationScale& entrance = *tile.Node().Add<AnimationScale>();
    entrance.DurationIn = 0.35f;
    entrance.EaseTypeIn = EaseType::spring;
    entrance.StartDelayIn = startDelay + 0.08f * float(place);
    entrance.Play();
}
