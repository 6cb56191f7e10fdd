/*
 * Times a flipbook whose frames derived classes count and show. Enabling looks up the target and
 * restarts at frame 0. OnFrame then waits out the loop pause or adds up time until AdvanceFrame
 * moves on.
 */
#include "presentation/animation/FrameAnimationBase.h"

COMPONENT(FrameAnimationBase, Component, FrameInterval, DeactivateOnceCompleted, Loop, StartingLoopIndex, LoopDelayMin,
          LoopDelayMax)
COMPONENT(SpriteAnimationBase, FrameAnimationBase, Sprites)

void FrameAnimationBase::ResetAnimation(bool setFrame) {
    Playing = true;
    _index = 0;
    if (setFrame && GetLength() > 0) SetFrame(0);
}

void FrameAnimationBase::OnEnabled() {
    GetComponents();
    ResetAnimation(true);
}

void FrameAnimationBase::OnFrame() {
    // A single frame needs no clock, unless its end must switch the object off.
    if (GetLength() <= 1 && !DeactivateOnceCompleted) return;
    if (_waitForNextLoop > 0) {
        _waitForNextLoop -= Time::Delta();
        return;
    }
    if (!Playing) return;
    _timer += Time::Delta();
    if (_timer > FrameInterval) AdvanceFrame();
}

void FrameAnimationBase::AdvanceFrame() {
    _timer = 0;
    if (++_index >= GetLength()) {
        if (Loop) {
            _index = StartingLoopIndex;
            if (LoopDelayMax > 0) _waitForNextLoop = Random::Range(LoopDelayMin, LoopDelayMax);
        } else {
            _index = std::max(0, GetLength() - 1);
            Playing = false;
            if (DeactivateOnceCompleted) return Node().SetActive(false);
        }
    }
    // StartingLoopIndex may lie beyond the frames; then nothing new is shown.
    if (_index >= 0 && _index < GetLength()) SetFrame(_index);
}
