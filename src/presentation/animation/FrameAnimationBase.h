#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// A flipbook: shows one frame after the other, anew each time its object is switched on.
class FrameAnimationBase : public Component {
public:
    float FrameInterval = 0.1f;
    bool DeactivateOnceCompleted = false;  // the object, at the end of one that does not loop
    bool Loop = true;
    int StartingLoopIndex = 0;                 // where each repetition starts
    float LoopDelayMin = 0, LoopDelayMax = 0;  // seconds before a repetition; none while the second is 0

    bool Playing = false;

    void ResetAnimation(bool setFrame);  // plays from the start, and shows the first frame at once
    int CurrentIndex() const { return _index; }

    void OnWake() override { GetComponents(); }
    void OnEnabled() override;
    void OnFrame() override;

protected:
    virtual void GetComponents() = 0;  // finds what shows the frames
    virtual int GetLength() const = 0;
    virtual void SetFrame(int index) = 0;

private:
    void AdvanceFrame();

    float _timer = 0;
    float _waitForNextLoop = 0;
    int _index = 0;
};

class SpriteAnimationBase : public FrameAnimationBase {
public:
    std::vector<std::shared_ptr<Sprite>> Sprites;

    virtual std::shared_ptr<Sprite> CurrentSprite() = 0;

protected:
    int GetLength() const override { return int(Sprites.size()); }
    bool IsFrameValid(int index) const { return index >= 0 && index < GetLength(); }
};
