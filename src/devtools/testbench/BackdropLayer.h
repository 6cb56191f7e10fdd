#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// A picture that repeats across the whole view and passes more slowly than the world.
// For scenes that try things out without a level.
class BackdropLayer : public Component {
public:
    static constexpr int LateOrder = -50;  // after the camera

    Ref<SpriteRenderer> Picture;  // tiled, with its pivot at the lower edge
    float Speed = 0.5f;           // share of the camera's: 0 is endlessly far
    float Horizon = 0;            // a camera above this height sees it sink

    void OnLateFrame() override;
};
