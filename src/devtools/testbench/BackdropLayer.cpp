#include "devtools/testbench/BackdropLayer.h"

COMPONENT(BackdropLayer, Component, Picture, Speed, Horizon)

void BackdropLayer::OnLateFrame() {
    constexpr float Margin = 20;     // for shakes
    constexpr float Sinking = 0.4f;  // of its speed
    const Camera* camera = Camera::Main();
    if (!camera) return;
    Vector2 eye = Vector2(camera->Node().DrawnMatrix()[3]), view = camera->WorldSize(), tile = Picture->Sprite->Size;
    Picture->Size = {tile.x * (std::ceil(view.x / tile.x) + 2), tile.y};

    // The node moves evenly; the picture on it leaps by whole tiles.
    float sunk = Margin + std::max(eye.y - Horizon, 0.f) * Speed * Sinking;
    Node().SetPosition({eye.x * (1 - Speed), eye.y - view.y / 2 - sunk});
    Picture->Node().SetLocalPosition({std::round(eye.x * Speed / tile.x) * tile.x, 0});
}
