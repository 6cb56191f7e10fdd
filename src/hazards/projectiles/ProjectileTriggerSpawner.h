#pragma once
#include "hazards/projectiles/ProjectileSpawner.h"

// A spawner with a circle of its own that wakes it, if its awake trigger has not yet.
class ProjectileTriggerSpawner : public ProjectileSpawner {
public:
    Ref<CircleCollider> TriggerCollider;    // relays "awake"
    Ref<SpriteRenderer> TriggerZoneSprite;  // shows the circle while a pattern is edited

    void UpdateTriggerRadius(float radius);

    void InitializeSync(bool inPlayMode) override;
};
