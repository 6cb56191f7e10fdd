#pragma once
#include "engine/ui/text/Font.h"
#include "engine/ui/text/Markup.h"

namespace engine {

// A text with the letters chosen for it, before it has a size or a place. Lengths are in letter sizes
// unless said otherwise.
class ShapedText {
public:
    // One line, from the lowest letters to the accents on capitals. The capitals stand in its middle,
    // so that a centred line looks centred.
    static constexpr float LineHeight = 1.2f;
    static constexpr float PictureSize = 1.15f;
    static constexpr float PictureMargin = 0.07f;  // at its left and right

    struct Glyph {
        engine::Font* Font;
        uint32_t Index;
        int Character;
        Vector2 Offset;  // from the start of its character on the line
    };
    struct Line {
        int Start, End;  // characters, with the spaces or the break at the end
        float Width;     // in units, without those
        float Size;      // the largest one of its letters
    };

    void Shape(std::string_view text, bool markup, const std::shared_ptr<engine::Font>& font);

    const std::vector<Glyph>& Glyphs() const { return _glyphs; }  // by character
    int Count() const { return int(_text.Characters.size()); }
    const TextSpan& Span(int character) const { return _text.Spans[_spans[size_t(character)]]; }
    const std::string& Link(int index) const { return _text.Links[size_t(index)]; }
    float Advance(int character) const { return _advances[size_t(character)]; }
    bool IsSpace(int character) const;
    bool IsLineBreak(int character) const { return _text.Characters[size_t(character)] == u'\n'; }
    engine::Font& Font() const { return *_font; }

    // Size of a character in units, for a label of this size.
    float SizeOf(int character, float labelSize) const {
        const TextSpan& span = Span(character);
        return span.Size > 0 ? span.Size : span.Share * labelSize;
    }
    // Lines no wider than `maxWidth` units. Answers whether no word had to be cut.
    bool BreakLines(float labelSize, float spacing, float maxWidth, std::vector<Line>& lines) const;

private:
    void ShapeRun(engine::Font& font, int start, int end);
    void FindBreaks() const;
    int EndOfLine(int start, float labelSize, float spacing, float maxWidth, bool& wordsAreWhole) const;
    Line Measure(int start, int end, float labelSize, float spacing) const;

    MarkedText _text;
    std::shared_ptr<engine::Font> _font;
    std::vector<Glyph> _glyphs;
    std::vector<float> _advances;
    std::vector<uint16_t> _spans;
    mutable std::vector<bool> _breaks;  // a line may begin at the character; found when first needed
};

}  // namespace engine
