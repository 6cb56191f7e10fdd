/*
 * Passes Stop and the reset on to each animation in the list, skipping empty entries.
 */
#include "presentation/animation/containers/AnimationContainer.h"

#include "foundation/EngineExtensions.h"

COMPONENT(AnimationContainer, AnimationUnit, Animations)

void AnimationContainer::Stop() {
    for (const Ref<AnimationUnit>& animation : Animations)
        if (animation) animation->Stop();
}

void AnimationContainer::ResetToDefaultState() {
    // Where two share a target, the first has the last word.
    For(Animations, [](const Ref<AnimationUnit>& animation) {
        if (animation) animation->ResetToDefaultState();
    });
}
