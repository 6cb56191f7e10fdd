#pragma once
#include "presentation/animation/AnimationUnit.h"

// Several animations that are played as one; each may be a container again. Its own waits are of game time.
class AnimationContainer : public AnimationUnit {
public:
    std::vector<Ref<AnimationUnit>> Animations;

    void Stop() override;
    void ResetToDefaultState() override;  // from the last to the first
};
