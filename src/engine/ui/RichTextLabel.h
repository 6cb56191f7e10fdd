#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/text/TextBlock.h"

namespace engine {

// Text with mark-up on a canvas. Its size, style, layout and colours are in TextBlock.
class RichTextLabel : public Graphic, public TextBlock {
public:
    Vector2 PreferredSize() const override { return TextSize(); }
    Vector2 PreferredSize(float maxWidth) const override { return TextSize(maxWidth); }
    // The id of the link below a screen point, or an empty text.
    std::string LinkAt(Vector2 screenPoint);

    void Draw(DrawList& list) override { DrawText(list, Material); }

protected:
    Rect TextArea() const override { return Rectangle().Local(); }
    Color TextColor() const override { return GetColor(); }
    void TextChanged() override { Changed(); }
    void TextRecolored() override { Recolored(); }
};

// A label without mark-up. Empty, it draws nothing and still receives the pointer.
class Text : public RichTextLabel {
public:
    Text() { SetMarkup(false); }
};

}  // namespace engine
