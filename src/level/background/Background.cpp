/*
 * Moves each background layer by a share of the camera's movement. Init must hand over the camera
 * first, as a layer stands still without one.
 */
#include "level/background/Background.h"

#include "simulation/run/GameCamera.h"

COMPONENT(BackgroundLayer, Component, HorizontalParallax, VerticalParallax, ParallaxRatio)
COMPONENT(Background, Component, Layers)

void Background::Init(GameCamera* camera) {
    for (BackgroundLayer* layer : Layers)
        if (layer) layer->Init(camera);
}

void BackgroundLayer::Init(GameCamera* camera) {
    Camera = camera;
    _followRatio = {HorizontalParallax ? ParallaxRatio : 1, VerticalParallax ? ParallaxRatio : 1};
}

void BackgroundLayer::OnLateFrame() {
    if (!Camera) return;
    Vector2 position = Camera->Node().Position();
    if (Same(position, _lastCameraPosition)) return;
    // With a ratio of 0.25, a camera step of 40 moves the layer 10.
    Node().Move(_followRatio * (position - _lastCameraPosition));
    _lastCameraPosition = position;
}
