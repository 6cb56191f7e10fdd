/*
 * Keeps an object's size within its limits and in the record. Every change goes through SetSize,
 * which calls the virtual OnSizeChanged; as OnWake sets the default size, overrides can run before
 * InitializeSync.
 */
#include "level/objects/ResizableObject.h"

#include "foundation/EngineExtensions.h"
#include "level/patterns/PatternObjectData.h"

COMPONENT(ResizableObject, LevelObject, FreeResize, DefaultSize, MinSize, MaxSize)

void ResizableObject::OnWake() { SetSize(DefaultSize); }

void ResizableObject::InitializeSync(bool inPlayMode) {
    LevelObject::InitializeSync(inPlayMode);
    std::optional<float> width, height;
    if (PatternObjectData) {
        width = PatternObjectData->AdditionalData.Number("Width");
        height = PatternObjectData->AdditionalData.Number("Height");
    }
    // One of the two alone is not used.
    if (!width || !height) return SetSize(DefaultSize);
    SetSize({*width, *height});
    ValidateSize();
}

void ResizableObject::Save() {
    LevelObject::Save();
    PatternObjectData->AdditionalData.Set("Width", _size.x);
    PatternObjectData->AdditionalData.Set("Height", _size.y);
}

void ResizableObject::SetSize(Vector2 size) {
    size = Clamp(size, MinSize, MaxSize);
    // Compares after clamping, so asking for more than the maximum while already there changes
    // nothing. A size that is infinite or not a number is dropped.
    if (size == _size || !std::isfinite(size.x + size.y)) return;
    _size = size;
    OnSizeChanged();
}

void ResizableObject::ValidateSize() {
    if (FreeResize) return;
    Vector2 snapped = _size;
    // With a MinSize of 50, a width of 130 is 2.6 steps, rounded to 3, thus 150. An axis whose
    // MinSize is 0 has no steps and is left alone.
    for (int axis = 0; axis < 2; ++axis)
        if (MinSize[axis] > 0) snapped[axis] = MinSize[axis] * std::nearbyint(_size[axis] / MinSize[axis]);
    SetSize(snapped);
}

void ResizableObject::OnSizeChanged() {
    if (PlacementCollider) PlacementCollider->SetSize(_size);
}
