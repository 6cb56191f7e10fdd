#pragma once
#include "engine/core/Component.h"
#include "engine/render/Assets.h"

namespace engine {

// Looks along z. The first active one is the main camera.
class Camera : public Component {
public:
    static constexpr int LateOrder = -100;

    float Size = 225;              // half the height shown, in units
    bool Perspective = false;
    float FieldOfView = 60;        // degrees, perspective only
    float FarDistance = 10000;
    Color Background = Black;
    int Order = 0;                 // cameras draw in this order
    std::shared_ptr<RenderTarget> Target;  // none: the screen

    static Camera* Main();
    static Camera* Current();      // the one that is drawing now

    float Aspect() const;
    Vector2 PixelSize() const;
    Vector2 WorldSize() const;     // width and height of the view
    Rect WorldView() const;        // as drawn in this frame
    // Pixels from the lower left. The drawn pose is used: the player touches what is seen.
    Vector2 ToWorld(Vector2 screenPoint) const;
    Vector2 ToScreen(Vector2 worldPoint) const;
    Vector3 CornerToWorld(Vector2 share, float distance) const;  // (0, 0) lower left to (1, 1)
    void DrawOnce(const std::shared_ptr<RenderTarget>& target);

    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace engine
