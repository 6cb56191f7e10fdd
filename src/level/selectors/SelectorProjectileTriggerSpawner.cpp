/*
 * Keeps the trigger radius of the spawned object equal to the selector's own, which it loads from
 * the record and saves there again.
 */
#include "level/selectors/SelectorProjectileTriggerSpawner.h"

#include "hazards/projectiles/ProjectileTriggerSpawner.h"

COMPONENT(SelectorProjectileTriggerSpawner, Selector, TriggerRadius)

void SelectorProjectileTriggerSpawner::InitializeSync(bool inPlayMode) {
    Selector::InitializeSync(inPlayMode);
    if (PatternObjectData)
        TriggerRadius = PatternObjectData->AdditionalData.Number("TriggerRadius").value_or(TriggerRadius);
}

Steps<> SelectorProjectileTriggerSpawner::InitializeAsync(bool inPlayMode) {
    co_yield Selector::InitializeAsync(inPlayMode);
    // Null when nothing or another kind of object was spawned; then neither this step nor OnFrame
    // passes a radius on.
    _spawner = dynamic_cast<ProjectileTriggerSpawner*>(Spawned());
    if (_spawner) _spawner->UpdateTriggerRadius(TriggerRadius);
}

void SelectorProjectileTriggerSpawner::Save() {
    Selector::Save();
    PatternObjectData->AdditionalData.Set("TriggerRadius", TriggerRadius);
}

void SelectorProjectileTriggerSpawner::OnFrame() {
    // Compares with the collider itself, so a change on either side is evened out.
    if (_spawner && _spawner->TriggerCollider->Radius() != TriggerRadius) _spawner->UpdateTriggerRadius(TriggerRadius);
}
