#pragma once
#include "level/objects/ResizableObject.h"

// A box that wakes the objects linked to it when the ball comes. Each of them decides for itself, in
// its CustomOnTriggerEntered, whether it wakes.
class AwakeTrigger : public ResizableObject {
public:
    Ref<BoxCollider> Trigger;
    Ref<LineRenderer> ColliderOutlineRenderer;  // while a pattern is edited

    Ref<OnCollision> Collision;  // the relay on the trigger's object

    void AddTarget(ICollisionTarget* target) { Collision->AddTarget(target); }

    void InitializeSync(bool inPlayMode) override;
    void OnSizeChanged() override;
};
