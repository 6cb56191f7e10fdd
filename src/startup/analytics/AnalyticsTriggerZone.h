#pragma once
#include "level/objects/ResizableObject.h"

// An unseen spot in a tutorial's level: analytics hears once that the ball has come so far.
class AnalyticsTriggerZone : public ResizableObject {
public:
    Ref<BoxCollider> Collider;
    Ref<LineRenderer> OutlineLine;  // while a pattern is edited
    std::string AnalyticName;

    void InitializeSync(bool inPlayMode) override;
    void Save() override;
    void OnSizeChanged() override;
    void OnTriggerEntered(engine::Collider& other) override;
};
