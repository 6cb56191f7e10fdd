#pragma once
#include "level/objects/ObjectBase.h"

class AnimationFade;
class AnimationPulseScale;
class AnimationSpriteSequence;
class DistanceMode;

// The time of a timed run, as a fuse that burns down to a clock.
class UIClockTime : public ObjectBase {
public:
    float StartCordAnimationTime = 10;  // the last seconds, in which it glows and ticks
    Ref<Rectangle> RectTransform;       // as long as the whole fuse
    Ref<Rectangle> CordRectTransform, Spark;
    Ref<AnimationSpriteSequence> CordAnimation, ClockAnimation, EndClockAnimation;
    Ref<AnimationPulseScale> PulseClock;
    Ref<AnimationFade> ClockFade;

    void Init();  // at the start of each run; it shows only in a timed one

    void OnFrame() override;
    void OnDisabled() override { SetTicking(false); }

private:
    void Explode();
    void SetTicking(bool isTicking);

    Ref<DistanceMode> _mode;
    bool _isTicking = false;
};
