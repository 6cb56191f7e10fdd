#include "presentation/animation/containers/AnimationContainer.h"

COMPONENT(AnimationContainer, AnimationUnit, Animations)

void AnimationContainer::Stop() {
    for (const Ref<AnimationUnit>& animation : Animations)
        if (animation) animation->Stop();
}

void AnimationContainer::ResetToDefaultState() {
    for (size_t i = Animations.size(); i-- > 0;)
        if (Animations[i]) Animations[i]->ResetToDefaultState();
}
