#pragma once
#include "presentation/animation/containers/AnimationContainer.h"

// One after the other, in the same order in and out.
class AnimationContainerSequence : public AnimationContainer {
public:
    void Play(bool isIn = true) override;
    void Stop() override;
    bool IsPlaying() const override { return _isPlaying; }  // also between two of them
    void OnFrame() override;

private:
    void PlayCurrent();

    int _currentAnimationIndex = -1;
    bool _isIn = false;
    bool _isPlaying = false;
    float _time = 0;  // since the last one has ended
};
