/*
 * Starts the looping animations inside a diorama once, when it wakes, and later only enables or
 * disables them as its card gains or loses focus.
 */
#include "screens/main/menu/UILevelsItemDiorama.h"

#include "presentation/animation/pulses/AnimationPulseColor.h"

COMPONENT(UILevelsItemDiorama, Component, Theme, ImageDiorama, (Content, OptionalReference), AnimationPulseColor)

void UILevelsItemDiorama::OnWake() {
    if (!Content) return;
    // Inactive objects are included because a locked card keeps Content switched off.
    for (AnimationUnit* motion : Content->GetAllInChildren<AnimationUnit>(Inactive::Include)) {
        if (!motion->Loop) continue;
        motion->Play();
        _motions.push_back(motion);
    }
}

void UILevelsItemDiorama::SetMoving(bool isMoving) {
    for (AnimationUnit* motion : _motions) motion->SetEnabled(isMoving);
}
