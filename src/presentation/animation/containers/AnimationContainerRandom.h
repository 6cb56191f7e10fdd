#pragma once
#include "presentation/animation/containers/AnimationContainer.h"

// One of them, drawn anew each time. Looping, it starts by itself and also after a Stop.
class AnimationContainerRandom : public AnimationContainer {
public:
    void Play(bool isIn = true) override;
    void ResetToDefaultState() override {}
    bool IsPlaying() const override { return _currentlyPlayingAnimation && _currentlyPlayingAnimation->IsPlaying(); }
    void OnFrame() override;

private:
    Ref<AnimationUnit> _currentlyPlayingAnimation;
    bool _isIn = false;
    float _time = 0;  // since it has ended
};
