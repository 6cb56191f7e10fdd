/*
 * Draws the level into an image of its own and writes it as PNG. The camera is first moved back
 * far enough to fit the bounds of the level objects, and the render target is detached again after
 * drawing.
 */
#include "devtools/patterns/PatternPreviewScreenshoter.h"

#include "engine/core/Scene.h"
#include "level/curves/CurveObject.h"

COMPONENT(PatternPreviewScreenshoter, Component, ScreenshotCamera, ScreenshotWidth, ScreenshotHeight, ImagePadding)

bool PatternPreviewScreenshoter::TakeScreenshot(const std::string& path) {
    std::shared_ptr<RenderTarget> picture = RenderTarget::Create(ScreenshotWidth, ScreenshotHeight);
    ScreenshotCamera->Target = picture;  // gives the camera its aspect
    SetCameraPosition();
    ScreenshotCamera->DrawOnce(picture);
    ScreenshotCamera->Target = nullptr;
    return WritePng(path, ScreenshotWidth, ScreenshotHeight, picture->ReadRgb());
}

Rect PatternPreviewScreenshoter::PatternBounds() {
    // Starting at zero keeps the origin inside: objects at (10, 5) and (20, 8) give a box from (0,
    // 0) to (20, 8).
    Vector2 low(0), high(0);
    for (const LevelObject* object : Scenes::FindAll<LevelObject>()) {
        if (dynamic_cast<const CurveObject*>(object)) continue;
        low = glm::min(low, object->Node().Position());
        high = glm::max(high, object->Node().Position());
    }
    return {low, high - low};
}

void PatternPreviewScreenshoter::SetCameraPosition() {
    Rect bounds = PatternBounds();
    float extent = std::max(bounds.Width(), bounds.Height());
    // With nothing to frame, the camera stays where it is.
    if (extent == 0) return;

    Camera& camera = *ScreenshotCamera;
    float halfHeight = extent / camera.Aspect() * 0.5f;
    // In a square picture an extent of 40 gives a half height of 20; a field of view of 60 degrees
    // then needs about 34.6, plus the padding.
    float distance = halfHeight / std::tan(camera.FieldOfView * 0.5f * DegreesToRadians) + ImagePadding;
    camera.Node().SetPosition(Vector3(bounds.Center(), -distance));
    // Otherwise the far plane would cut the pattern away. The larger value remains for later
    // pictures.
    if (distance > camera.FarDistance) camera.FarDistance = distance + 100;
}
