#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

// What the tags before a stretch of text ask for.
struct TextSpan {
    size_t Start = 0;  // first character; it reaches to the next span
    float Share = 1;   // of the label's own size
    float Size = 0;    // instead of that, when above 0
    bool IsColored = false;
    engine::Color Color = White;  // instead of the label's, when it is coloured
    int Picture = -1;             // index of an inline picture, one character long
    int Link = -1;                // in MarkedText::Links
};

// A text taken apart: what is shown, in 16-bit units, and how.
struct MarkedText {
    static constexpr char16_t PictureCharacter = 0xFFFC;
    static constexpr int PictureCount = 16;

    std::u16string Characters;
    std::vector<TextSpan> Spans;  // at least one
    std::vector<std::string> Links;

    void Parse(std::string_view text, bool markup);
};

std::string EscapeMarkup(std::string_view foreignText);

}  // namespace engine
