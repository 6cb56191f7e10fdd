/*
 * Keeps the trigger box and its outline at the object's size and readies the relay that tells
 * linked objects of contacts. InitializeSync clears the relay's targets, so AddTarget belongs in
 * the linking step that follows.
 */
#include "level/objects/AwakeTrigger.h"

COMPONENT(AwakeTrigger, ResizableObject, Trigger, (ColliderOutlineRenderer, OptionalReference))

void AwakeTrigger::InitializeSync(bool inPlayMode) {
    ResizableObject::InitializeSync(inPlayMode);
    Collision = Trigger->Get<OnCollision>();
    Collision->ClearTargets();
    Trigger->SetEnabled(true);
    if (ColliderOutlineRenderer) ColliderOutlineRenderer->Node().SetActive(!inPlayMode);
    // SetSize is silent when the size stays the same, and the outline is skipped while inactive;
    // this call fits both in any case.
    OnSizeChanged();
}

void AwakeTrigger::OnSizeChanged() {
    ResizableObject::OnSizeChanged();
    Trigger->SetSize(Size());
    if (!ColliderOutlineRenderer || !ColliderOutlineRenderer->Node().IsActive()) return;
    Vector2 half = Size() / 2.f;
    ColliderOutlineRenderer->Points = {{-half.x, half.y}, half, {half.x, -half.y}, -half};
}
