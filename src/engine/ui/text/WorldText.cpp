/*
 * Text placed in a node's own space: the layout area is centred on the node, and drawing applies
 * the node's matrix.
 */
#include "engine/ui/text/WorldText.h"

#include "engine/render/DrawList.h"

COMPONENT(engine::WorldText, engine::Renderer, Area, Text, SetText, Style, SetStyle, Size, SetSize, IsAutoSize,
          SetAutoSize, MinSize, SetMinSize, MaxSize, SetMaxSize, Alignment, SetAlignment, IsWrapping, SetWrapping,
          Overflow, SetOverflow, CharacterSpacing, SetCharacterSpacing, LineSpacing, SetLineSpacing,
          (VisibleCharacters, engine::Ignored), SetVisibleCharacters)

namespace engine {

// An area of 4 by 2 starts at (-2, -1).
Rect WorldText::TextArea() const { return {-Area * 0.5f, Area}; }

Rect WorldText::Bounds() const { return Text().empty() ? Rect() : BoundsOf(TextBounds()); }

void WorldText::Draw(DrawList& list) {
    // Set before the text is drawn, because letters are placed relative to the node.
    list.SetFrame(Node().DrawnMatrix());
    DrawText(list, Material);
}

}  // namespace engine
