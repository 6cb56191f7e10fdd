/*
 * Keeps the trigger circle and the sprite that pictures it at one size.
 */
#include "hazards/projectiles/ProjectileTriggerSpawner.h"

COMPONENT(ProjectileTriggerSpawner, ProjectileSpawner, TriggerCollider, TriggerZoneSprite)

void ProjectileTriggerSpawner::InitializeSync(bool inPlayMode) {
    ProjectileSpawner::InitializeSync(inPlayMode);
    TriggerZoneSprite->SetEnabled(!inPlayMode);
    // The collider keeps its radius; the sprite takes the diameter, so 40 gives 80.
    UpdateTriggerRadius(TriggerCollider->Radius());
}

void ProjectileTriggerSpawner::UpdateTriggerRadius(float radius) {
    TriggerCollider->SetRadius(radius);
    TriggerZoneSprite->Size = Vector2(2 * radius);
}
