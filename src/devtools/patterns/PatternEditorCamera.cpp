/*
 * Moves and zooms an orthographic camera from wheel, axes and mouse. The wheel changes a target
 * size, CurrentOrthoSize, which the camera's real size follows smoothly. Zooming runs first, so
 * both ways of panning work with this frame's size.
 */
#include "devtools/patterns/PatternEditorCamera.h"

#include "devtools/patterns/EditorMouse.h"
#include "engine/core/Time.h"
#include "engine/ui/Pointer.h"

COMPONENT(PatternEditorCamera, Component, EngineCamera, MinOrthographicSize, MaxOrthoggrapicSize, MoveSpeedRatio,
          ScrollSpeed)

void PatternEditorCamera::OnFrame() {
    Zoom();
    PanWithKeys();
    PanWithMouse();
}

void PatternEditorCamera::Zoom() {
    constexpr float Easing = 8;  // per second
    if (!Pointers::IsOverElement()) CurrentOrthoSize -= Input::Axis("Mouse ScrollWheel") * ScrollSpeed;
    // The lower limit is applied last and wins if the two ever cross.
    CurrentOrthoSize = std::max(std::min(CurrentOrthoSize, MaxOrthoggrapicSize), MinOrthographicSize);
    // At 60 frames a second this closes about 13% of the gap per frame; the cap of 1 prevents
    // overshooting in frames longer than 0.125 s.
    EngineCamera->Size = std::lerp(EngineCamera->Size, CurrentOrthoSize, std::min(Easing * Time::Delta(), 1.f));
}

void PatternEditorCamera::PanWithKeys() {
    // Grows with the zoom: with the default limits and ratio it is 4 at size 5 and 16 at size 20.
    float unitsPerFrame = MoveSpeedRatio * CurrentOrthoSize / MinOrthographicSize * 4;
    Vector2 direction(Input::Axis("PatternEditorCameraHorizontal"), Input::Axis("PatternEditorCameraVertical"));
    Node().Move(direction * unitsPerFrame);
}

// What was under the pointer stays there.
void PatternEditorCamera::PanWithMouse() {
    if (Input::IsMouseDown(EditorMouse::Right) || Input::IsMouseDown(EditorMouse::Middle)) {
        _mousePositionOnDragStart = Input::MousePosition();
        _cameraPositionOnDragStart = Node().Position();
    }
    if (!Input::IsMouseHeld(EditorMouse::Right) && !Input::IsMouseHeld(EditorMouse::Middle)) return;
    // Both points are converted with the camera as it is now, so its own movement cancels out.
    Vector2 dragged = EngineCamera->ToWorld(Input::MousePosition()) - EngineCamera->ToWorld(_mousePositionOnDragStart);
    // Set from the start of the drag, so a held button overrides what the keys moved in this
    // frame.
    Node().SetPosition(_cameraPositionOnDragStart - dragged);
}
