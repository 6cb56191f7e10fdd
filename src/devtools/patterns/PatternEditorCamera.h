#pragma once
#include "engine/render/Camera.h"
#include "foundation/Engine.h"

// The wheel zooms; the arrow keys pan, and so does a drag with the right or middle button.
class PatternEditorCamera : public Component {
public:
    Ref<Camera> EngineCamera;
    float MinOrthographicSize = 5, MaxOrthoggrapicSize = 20;
    float MoveSpeedRatio = 1;
    float ScrollSpeed = 200;
    float CurrentOrthoSize = 0;  // what the camera's size eases towards

    void OnWake() override { CurrentOrthoSize = EngineCamera->Size; }
    void OnFrame() override;

private:
    void Zoom();
    void PanWithKeys();
    void PanWithMouse();

    Vector2 _mousePositionOnDragStart{0, 0};  // pixels
    Vector2 _cameraPositionOnDragStart{0, 0};
};
