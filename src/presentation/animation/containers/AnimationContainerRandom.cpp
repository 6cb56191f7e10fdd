/*
 * Plays one entry drawn at random and, when looping, draws again after the pause.
 */
#include "presentation/animation/containers/AnimationContainerRandom.h"

COMPONENT(AnimationContainerRandom, AnimationContainer)

void AnimationContainerRandom::Play(bool isIn) {
    if (Animations.empty()) return;
    _isIn = isIn;
    // The upper bound must be exclusive, or the index could pass the end. The same entry can come
    // twice running.
    _currentlyPlayingAnimation = Animations[size_t(Random::Range(0, int(Animations.size())))];
    if (_currentlyPlayingAnimation) _currentlyPlayingAnimation->Play(isIn);
}

void AnimationContainerRandom::OnFrame() {
    if (!Loop || IsPlaying()) return;
    _time += Time::Delta();
    if (_time < LoopDelay) return;
    _time = 0;
    Play(_isIn);
}
