#pragma once
#include "level/objects/TriggerZone.h"

// An unseen spot in a tutorial's level: analytics hears once that the ball has come so far.
class AnalyticsTriggerZone : public TriggerZone {
public:
    std::string AnalyticName;

    void InitializeSync(bool inPlayMode) override;
    void Save() override;
    void OnTriggerEntered(engine::Collider& other) override;
};
