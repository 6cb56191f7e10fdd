#include "startup/analytics/AnalyticsTriggerZone.h"

#include "level/patterns/PatternObjectData.h"
#include "platform/Analytics.h"
#include "simulation/run/GameManager.h"

COMPONENT(AnalyticsTriggerZone, ResizableObject, Collider, OutlineLine, AnalyticName)

void AnalyticsTriggerZone::InitializeSync(bool inPlayMode) {
    ResizableObject::InitializeSync(inPlayMode);
    if (PatternObjectData) AnalyticName = PatternObjectData->AdditionalData.Text("AnalyticName").value_or(AnalyticName);
    OutlineLine->Node().SetActive(!inPlayMode);
    Node().SetActive(true);
}

void AnalyticsTriggerZone::Save() {
    ResizableObject::Save();
    PatternObjectData->AdditionalData.Set("AnalyticName", AnalyticName);
}

void AnalyticsTriggerZone::OnSizeChanged() {
    ResizableObject::OnSizeChanged();
    Collider->SetSize(Size());
    Vector2 half = Size() / 2.f;
    OutlineLine->Points = {-half, {half.x, -half.y}, half, {-half.x, half.y}, -half};
}

void AnalyticsTriggerZone::OnTriggerEntered(engine::Collider& other) {
    bool isEditing = GameManager::Instance() && GameManager::Instance()->IsEditing;
    if (isEditing || !Node().IsActive() || !IsAffectingLayer(other.Node().Layer())) return;
    Node().SetActive(false);
    GameAnalytics::TutorialPattern(AnalyticName);
}
