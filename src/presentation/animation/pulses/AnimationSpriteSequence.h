#pragma once
#include "presentation/animation/AnimationPulse.h"

// A flipbook that is played like any other animation.
class AnimationSpriteSequence : public AnimationPulse {
public:
    TextureTargetTypes TargetType = TextureTargetTypes::Image;
    std::vector<std::shared_ptr<Sprite>> Sprites;
    int StartingLoopFrame = 0;  // those before it are shown only once

    int FrameCount() const { return int(Sprites.size()); }
    float FrameInterval() const { return Duration / float(std::max(1, FrameCount())); }
    void SetFrameInterval(float seconds);  // changes the duration; 0 changes nothing
    void SetFrame(int index);              // the nearest one that there is

    bool CanEase() const override { return false; }
    void ResetToDefaultState() override { SetFrame(0); }

protected:
    void OnLoop() override { _runningTimer = FrameInterval() * float(StartingLoopFrame); }
    void UpdateAnimation() override;
};
