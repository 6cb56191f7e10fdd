#pragma once
#include "engine/render/Renderers.h"

// Shapes, joints and contacts of the physics world, over everything else.
class PhysicsPicture : public engine::Renderer {
public:
    static void Show();  // for as long as the program runs

    engine::Rect Bounds() const override;
    void Draw(engine::DrawList& list) override;
};
