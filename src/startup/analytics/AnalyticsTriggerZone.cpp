/*
 * Reports a name to analytics when something on an accepted layer enters the zone, and keeps that
 * name in the pattern object's additional data.
 */
#include "startup/analytics/AnalyticsTriggerZone.h"

#include "level/patterns/PatternObjectData.h"
#include "platform/Analytics.h"
#include "simulation/run/GameManager.h"

COMPONENT(AnalyticsTriggerZone, TriggerZone, AnalyticName)

void AnalyticsTriggerZone::InitializeSync(bool inPlayMode) {
    TriggerZone::InitializeSync(inPlayMode);
    // A missing entry leaves the name that the component already had.
    if (PatternObjectData) AnalyticName = PatternObjectData->AdditionalData.Text("AnalyticName").value_or(AnalyticName);
}

void AnalyticsTriggerZone::Save() {
    TriggerZone::Save();
    PatternObjectData->AdditionalData.Set("AnalyticName", AnalyticName);
}

void AnalyticsTriggerZone::OnTriggerEntered(engine::Collider& other) {
    bool isEditing = GameManager::Instance() && GameManager::Instance()->IsEditing;
    if (isEditing || !Node().IsActive() || !IsAffectingLayer(other.Node().Layer())) return;
    // Switched off before reporting, so that a second entry fails the IsActive test above.
    Node().SetActive(false);
    GameAnalytics::TutorialPattern(AnalyticName);
}
