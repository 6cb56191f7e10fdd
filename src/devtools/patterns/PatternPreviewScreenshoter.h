#pragma once
#include "engine/render/Camera.h"
#include "foundation/Engine.h"

// Takes a picture of the whole pattern.
class PatternPreviewScreenshoter : public Component {
public:
    Ref<Camera> ScreenshotCamera;  // with perspective; it may be switched off
    int ScreenshotWidth = 512, ScreenshotHeight = 512;
    float ImagePadding = 0;  // added to the camera's distance

    // As PNG; false when it was not written. It replaces any file, so no call by name reaches it.
    bool TakeScreenshot(const std::string& path);
    void SetCameraPosition();

    // Around the origin and the places of all level objects but curves.
    static Rect PatternBounds();
};
