/*
 * Keeps the zone's collider and its outline at the object's size and shows the outline only in
 * editing.
 */
#include "level/objects/TriggerZone.h"

COMPONENT(TriggerZone, ResizableObject, Collider, OutlineLine)

void TriggerZone::InitializeSync(bool inPlayMode) {
    ResizableObject::InitializeSync(inPlayMode);
    OutlineLine->Node().SetActive(!inPlayMode);
    Node().SetActive(true);
}

void TriggerZone::OnSizeChanged() {
    ResizableObject::OnSizeChanged();
    Collider->SetSize(Size());
    Vector2 half = Size() / 2.f;
    // The first corner comes again to close the line: at 200 by 100 it starts and ends at (-100,
    // -50).
    OutlineLine->Points = {-half, {half.x, -half.y}, half, {-half.x, half.y}, -half};
}
