#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class GameCamera;

// Follows a share of the camera's way: with all of it the layer is infinitely far, with none it stands in the world.
class BackgroundLayer : public Component {
public:
    static constexpr int LateOrder = -50;  // after the camera

    bool HorizontalParallax = true, VerticalParallax = false;  // without, it follows all the way
    float ParallaxRatio = 1;
    Ref<GameCamera> Camera;

    void Init(GameCamera* camera);
    Vector2 PositionFromCamera() const { return Node().Position() - _lastCameraPosition; }

    void OnLateFrame() override;

private:
    Vector2 _lastCameraPosition{0, 0};
    Vector2 _followRatio{0, 0};
};

// What is seen behind a level.
class Background : public Component {
public:
    std::vector<Ref<BackgroundLayer>> Layers;

    void Init(GameCamera* camera);
};
