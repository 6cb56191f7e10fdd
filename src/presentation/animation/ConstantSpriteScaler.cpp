/*
 * Rescales the object in the late frame, but only when the main camera's size has changed.
 */
#include "presentation/animation/ConstantSpriteScaler.h"

COMPONENT(ConstantSpriteScaler, Component, OriginalOrthographicSize, OriginalScale)

void ConstantSpriteScaler::OnStart() {
    if (Camera* camera = Camera::Main()) _orthoCurr = camera->Size;
}

void ConstantSpriteScaler::OnLateFrame() {
    Camera* camera = Camera::Main();
    if (!camera || camera->Size == _orthoCurr) return;
    _orthoCurr = camera->Size;
    // At size 450 against 225 the scale doubles.
    Node().SetLocalScale(OriginalScale * (_orthoCurr / OriginalOrthographicSize));
}
