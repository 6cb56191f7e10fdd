#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// An animation as screens see it, a single effect or many together: something to play in or out, to stop
// and to wait for.
class AnimationUnit : public Component {
public:
    bool Loop = false;
    float LoopDelay = 0;  // seconds before each repetition
    bool StartOnEnable = false;
    bool StopOnDisable = false;

    virtual void Play(bool isIn = true) = 0;  // from the beginning, also while it is playing
    virtual bool CanStop() const { return true; }
    virtual void Stop() = 0;
    virtual void ResetToDefaultState() {}  // how things look at rest, playing or not
    virtual bool IsPlaying() const = 0;

    void OnEnabled() override {
        if (StartOnEnable) Play();
    }
    void OnDisabled() override {
        if (StopOnDisable) Stop();
    }
};
