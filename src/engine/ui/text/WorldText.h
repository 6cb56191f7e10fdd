#pragma once
#include "engine/render/Renderers.h"
#include "engine/ui/text/TextBlock.h"

namespace engine {

// Text on a node of the world, in units. Its colour is the renderer's tint.
class WorldText : public Renderer, public TextBlock {
public:
    Vector2 Area{0, 0};  // around the node, for wrapping and automatic size; none: as much as the text takes

    Rect Bounds() const override;
    void Draw(DrawList& list) override;

protected:
    Rect TextArea() const override;
    Color TextColor() const override { return Tint; }
};

}  // namespace engine
