#pragma once
#include "level/selectors/Selector.h"

class ProjectileTriggerSpawner;

// Tells its spawner how near the ball must come.
class SelectorProjectileTriggerSpawner : public Selector {
public:
    float TriggerRadius = 150;  // also in the record

    void InitializeSync(bool inPlayMode) override;
    Steps<> InitializeAsync(bool inPlayMode) override;
    void Save() override;

    void OnFrame() override;

private:
    Ref<ProjectileTriggerSpawner> _spawner;
};
