/*
 * Holds back the first enemy with a trigger that works once. In play the trigger is on; the first
 * object of a matching layer sets _launchTriggered, which ReadyProjectile reports from then on.
 */
#include "hazards/projectiles/FlyingEnemySpawner.h"

COMPONENT(FlyingEnemySpawner, ProjectileTriggerSpawner, LaunchTrigger, ActivationLayers, PlaceholderSprite)

void FlyingEnemySpawner::InitializeSync(bool inPlayMode) {
    ProjectileTriggerSpawner::InitializeSync(inPlayMode);
    _launchTriggered = false;
    LaunchTrigger->SetEnabled(inPlayMode);
    PlaceholderSprite->SetActive(!inPlayMode);
}

void FlyingEnemySpawner::OnTriggerEntered(Collider& other) {
    if (!ActivationLayers.Contains(other.Node().Layer())) return;
    // One touch is enough, as the flag stays set until the next InitializeSync.
    LaunchTrigger->SetEnabled(false);
    _launchTriggered = true;
}
