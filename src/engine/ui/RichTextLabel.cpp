/*
 * Finds the link below a screen point by taking the point through the main camera into the label's
 * own frame; without a main camera the answer is an empty text, the same as for no link.
 */
#include "engine/ui/RichTextLabel.h"

#include "engine/render/Camera.h"

COMPONENT(engine::RichTextLabel, engine::Graphic, Text, SetText, Style, SetStyle, Size, SetSize, IsAutoSize,
          SetAutoSize, MinSize, SetMinSize, MaxSize, SetMaxSize, Alignment, SetAlignment, IsWrapping, SetWrapping,
          Overflow, SetOverflow, CharacterSpacing, SetCharacterSpacing, LineSpacing, SetLineSpacing,
          (VisibleCharacters, engine::Ignored), SetVisibleCharacters)
COMPONENT(engine::Text, engine::RichTextLabel)

namespace engine {

std::string RichTextLabel::LinkAt(Vector2 screenPoint) {
    Camera* camera = Camera::Main();
    return camera ? LinkBelow(Node().ToLocal(camera->ToWorld(screenPoint))) : std::string();
}

}  // namespace engine
