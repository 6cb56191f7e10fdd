#pragma once
#include "level/objects/ResizableObject.h"
#include "simulation/ball/OnCollision.h"

// A box that wakes the objects linked to it when the ball comes. Each of them decides for itself, in
// its CustomOnTriggerEntered, whether it wakes.
class AwakeTrigger : public ResizableObject {
public:
    Ref<BoxCollider> Trigger;
    Ref<LineRenderer> ColliderOutlineRenderer;  // while a pattern is edited

    void AddTarget(ICollisionTarget* target);

    void OnWake() override;
    void InitializeSync(bool inPlayMode) override;
    void OnSizeChanged() override;
};
