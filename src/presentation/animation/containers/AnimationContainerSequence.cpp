/*
 * Runs the child animations in turn. Play starts the first, then OnFrame watches the current one
 * and starts the next as soon as it has ended. After the last it stops or, with Loop, waits for
 * LoopDelay, resets and plays again in the same direction.
 */
#include "presentation/animation/containers/AnimationContainerSequence.h"

COMPONENT(AnimationContainerSequence, AnimationContainer)

void AnimationContainerSequence::Play(bool isIn) {
    if (Animations.empty()) return;
    _isIn = isIn;
    _isPlaying = true;
    _currentAnimationIndex = 0;
    PlayCurrent();
}

void AnimationContainerSequence::Stop() {
    AnimationContainer::Stop();
    _currentAnimationIndex = -1;
    _isPlaying = false;
}

void AnimationContainerSequence::OnFrame() {
    if (!_isPlaying) return;
    const int count = int(Animations.size());
    if (_currentAnimationIndex < count) {
        const Ref<AnimationUnit>& current = Animations[size_t(_currentAnimationIndex)];
        // An empty entry counts as ended, so the next frame passes over it.
        if (current && current->IsPlaying()) return;
        if (++_currentAnimationIndex < count) return PlayCurrent();
    }
    if (!Loop) {
        _isPlaying = false;
        return;
    }
    // During the wait the index stays at count, so each frame comes straight here.
    _time += Time::Delta();
    if (_time < LoopDelay) return;
    _time = 0;
    ResetToDefaultState();
    Play(_isIn);
}

void AnimationContainerSequence::PlayCurrent() {
    const Ref<AnimationUnit>& current = Animations[size_t(_currentAnimationIndex)];
    if (current) current->Play(_isIn);
}
