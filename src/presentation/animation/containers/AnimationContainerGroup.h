#pragma once
#include "presentation/animation/containers/AnimationContainer.h"

// All at once. They repeat by their own settings.
class AnimationContainerGroup : public AnimationContainer {
public:
    bool IsIn = false;  // the direction of the last Play

    void Play(bool isIn = true) override;
    bool IsPlaying() const override;
};
