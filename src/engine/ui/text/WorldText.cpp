#include "engine/ui/text/WorldText.h"

#include "engine/render/DrawList.h"

COMPONENT(engine::WorldText, engine::Renderer, Area, Text, SetText, Style, SetStyle, Size, SetSize, IsAutoSize, SetAutoSize,
          MinSize, SetMinSize, MaxSize, SetMaxSize, Alignment, SetAlignment, IsWrapping, SetWrapping, Overflow,
          SetOverflow, CharacterSpacing, SetCharacterSpacing, LineSpacing, SetLineSpacing,
          (VisibleCharacters, engine::Ignored), SetVisibleCharacters)

namespace engine {

Rect WorldText::TextArea() const { return {-Area * 0.5f, Area}; }

Rect WorldText::Bounds() const {
    Vector2 size = glm::max(Area, TextSize(Area.x > 0 ? Area.x : 1e9f));
    return BoundsOf({-size * 0.5f, size});
}

void WorldText::Draw(DrawList& list) {
    list.SetFrame(Node().DrawnMatrix());
    DrawText(list, Material);
}

}  // namespace engine
