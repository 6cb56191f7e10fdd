/*
 * Plays all its animations together and counts as playing until the last of them has ended.
 */
#include "presentation/animation/containers/AnimationContainerGroup.h"

COMPONENT(AnimationContainerGroup, AnimationContainer)

void AnimationContainerGroup::Play(bool isIn) {
    IsIn = isIn;
    for (const Ref<AnimationUnit>& animation : Animations)
        if (animation) animation->Play(isIn);
}

bool AnimationContainerGroup::IsPlaying() const {
    // An empty group is never playing.
    return std::ranges::any_of(Animations, [](const auto& animation) { return animation && animation->IsPlaying(); });
}
