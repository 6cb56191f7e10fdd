#pragma once
#include "level/objects/ResizableObject.h"

// An unseen box in which something happens once, when the ball comes by.
class TriggerZone : public ResizableObject {
public:
    Ref<BoxCollider> Collider;
    Ref<LineRenderer> OutlineLine;  // while a pattern is edited

    void InitializeSync(bool inPlayMode) override;
    void OnSizeChanged() override;
};
