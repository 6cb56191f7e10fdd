#pragma once
#include "engine/core/Asset.h"
#include "engine/core/Math.h"

namespace engine {

class Font;

// How letters look: font, face, outline and a shadow below. Files are in content/styles/text.
class TextStyle : public Asset {
public:
    std::shared_ptr<engine::Font> Font;
    Color Face = White;  // multiplied by the label's colour
    Color Outline = Black;
    float OutlineWidth = 0;  // as a share of the letter size, at most MostOutline
    Color Underlay = Clear;
    Vector2 UnderlayOffset{0, 0};  // likewise, at most 0.125; y upwards

    static constexpr float MostOutline = 0.15f;

    // "body", or plain letters where that is missing.
    static const TextStyle& Default();
};

}  // namespace engine
