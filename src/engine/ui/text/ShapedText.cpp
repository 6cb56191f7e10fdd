/*
 * Turns a text into placed glyphs and then into lines. Shape reads the markup, gives each 16-bit
 * unit a span and shapes every run of one font. Advances are kept in letter sizes, so BreakLines
 * can be called again for another label size or width without shaping anew. Glyphs, advances,
 * spans and breaks all refer to units of the parsed text, not to bytes of the original.
 */
#include "engine/ui/text/ShapedText.h"

#include <hb.h>
#include <unicode/brkiter.h>
#include <unicode/uchar.h>

#include "engine/data/TextFormat.h"

namespace engine {

namespace {

// These get no font and thus no glyph, and they end a run. Shape gives width to tabs and pictures;
// the others stay at 0.
bool IsControl(char32_t c) { return c < 0x20 || c == MarkedText::PictureCharacter; }

// Marks, joiners and the like stay with the letter before them.
bool FollowsNeighbour(char32_t c) {
    return (U_GET_GC_MASK(UChar32(c)) & U_GC_M_MASK) ||
           u_hasBinaryProperty(UChar32(c), UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

// One set of rules does for all languages. It ends the lines of those without spaces between phrases, as people read.
icu::BreakIterator& LineBreaker() {
    static const std::unique_ptr<icu::BreakIterator> breaker = [] {
        UErrorCode error = U_ZERO_ERROR;
        const icu::Locale phrases = icu::Locale::forLanguageTag("ja-u-lw-phrase", error);
        std::unique_ptr<icu::BreakIterator> rules(icu::BreakIterator::createLineInstance(phrases, error));
        if (U_FAILURE(error)) throw std::runtime_error("no rules for line breaks");
        return rules;
    }();
    return *breaker;
}

}  // namespace

void ShapedText::Shape(std::string_view text, bool markup, const std::shared_ptr<engine::Font>& font) {
    _text.Parse(text, markup);
    _font = font;
    _glyphs.clear();
    // Empty means not yet looked for: EndOfLine fills it at the first overflow, so texts that fit
    // never pay for the search.
    _breaks.clear();
    _advances.assign(_text.Characters.size(), 0);
    _spans.resize(_text.Characters.size());
    for (size_t i = 0; i < _text.Spans.size(); ++i) {
        // A tag at the very end starts a span at the text's length, whose stretch here is empty.
        size_t end = i + 1 < _text.Spans.size() ? _text.Spans[i + 1].Start : _spans.size();
        std::fill(_spans.begin() + long(_text.Spans[i].Start), _spans.begin() + long(end), uint16_t(i));
    }

    const std::u16string& characters = _text.Characters;
    int runStart = 0;
    engine::Font* runFont = nullptr;
    for (int i = 0, next = 0; i < Count(); i = next) {
        UChar32 c;
        // Moves on by two units for a surrogate pair, so both halves land in the same run.
        U16_NEXT(characters.data(), next, Count(), c);
        // A mark keeps the run's font even if another would have it, since the shaper can place it
        // on its letter only within one run. Right after a control there is no run, so it is
        // looked up like a letter.
        engine::Font* own = IsControl(char32_t(c))                     ? nullptr
                            : runFont && FollowsNeighbour(char32_t(c)) ? runFont
                                                                       : &_font->For(char32_t(c));
        if (c == '\t') _advances[size_t(i)] = 1;
        // A placeholder character that was typed rather than made by a tag has no picture and
        // stays without width.
        if (c == MarkedText::PictureCharacter && Span(i).Picture >= 0)
            _advances[size_t(i)] = PictureSize + 2 * PictureMargin;
        if (own == runFont) continue;
        if (runFont) ShapeRun(*runFont, runStart, i);
        runFont = own, runStart = i;
    }
    if (runFont) ShapeRun(*runFont, runStart, Count());
}

void ShapedText::ShapeRun(engine::Font& font, int start, int end) {
    static hb_buffer_t* buffer = hb_buffer_create();
    // No joined letters: each one is coloured and revealed on its own.
    static const hb_feature_t features[] = {
        {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
        {HB_TAG('c', 'l', 'i', 'g'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}};
    hb_buffer_clear_contents(buffer);
    // The whole text goes in with the run marked as a part of it, so the shaper sees the
    // neighbours and its clusters count from the start of the text, as _advances does.
    hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(_text.Characters.data()), Count(), unsigned(start),
                        end - start);
    hb_buffer_guess_segment_properties(buffer);
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_buffer_set_language(buffer, hb_language_from_string(TextLanguage().data(), int(TextLanguage().size())));
    hb_shape(font.Shaper(), buffer, features, 2);

    unsigned count;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    // Lines up the middles of both fonts: 0.35 for the label's and 0.38 for a fallback lower its
    // letters by 0.03. The label's own font gets 0.
    float raise = _font->Middle() - font.Middle();
    for (unsigned i = 0; i < count; ++i) {
        // Glyphs of one cluster add up here, and each is placed at the sum so far: after a base of
        // 0.6, its mark starts at 0.6 plus its own offset. Units without a glyph of their own keep
        // 0.
        float& advance = _advances[infos[i].cluster];
        Vector2 offset = Vector2(places[i].x_offset, places[i].y_offset) / Font::ShapingScale;
        _glyphs.push_back({&font, infos[i].codepoint, int(infos[i].cluster), offset + Vector2(advance, raise)});
        advance += float(places[i].x_advance) / Font::ShapingScale;
    }
}

// One unit is enough to tell, as all white space lies below U+10000.
bool ShapedText::IsSpace(int character) const { return u_isUWhiteSpace(_text.Characters[size_t(character)]); }

void ShapedText::FindBreaks() const {
    // One entry more than there are characters, since the breaker also reports the end of the
    // text.
    _breaks.assign(size_t(Count()) + 1, false);
    const std::u16string& text = _text.Characters;
    icu::BreakIterator& breaker = LineBreaker();
    icu::UnicodeString shared(false, text.data(), int32_t(text.size()));  // does not copy
    breaker.setText(shared);
    for (int32_t at = breaker.first(); at != icu::BreakIterator::DONE; at = breaker.next()) _breaks[size_t(at)] = true;
}

bool ShapedText::BreakLines(float labelSize, float spacing, float maxWidth, std::vector<Line>& lines) const {
    lines.clear();
    bool wordsAreWhole = true;
    int start = 0;
    // Every way out of EndOfLine gives more than start, even when a single letter is too wide, so
    // this comes to an end.
    while (start < Count()) {
        int end = EndOfLine(start, labelSize, spacing, maxWidth, wordsAreWhole);
        lines.push_back(Measure(start, end, labelSize, spacing));
        start = end;
    }
    // An empty text still gets one line, and a text that ends in a line break gets an empty last
    // one. With no characters to measure, it takes the label's size.
    if (lines.empty() || IsLineBreak(Count() - 1)) lines.push_back({start, start, 0, labelSize});
    return wordsAreWhole;
}

int ShapedText::EndOfLine(int start, float labelSize, float spacing, float maxWidth, bool& wordsAreWhole) const {
    float pen = 0;
    for (int i = start; i < Count(); ++i) {
        if (IsLineBreak(i)) return i + 1;
        float size = SizeOf(i, labelSize);
        pen += Advance(i) * size;
        // Spaces may stick out past the width, and the first character always stays, or the line
        // would be empty. Spacing is added only after this test, so the gap behind the last letter
        // does not count.
        if (pen > maxWidth && i > start && !IsSpace(i)) {
            if (_breaks.empty()) FindBreaks();
            // Goes back to the last allowed break: if "one two" overflows at its "w", character 5,
            // the line ends at 4 and "two" starts the next.
            for (int end = i; end > start; --end)
                if (_breaks[size_t(end)]) return end;
            wordsAreWhole = false;
            return i;
        }
        pen += spacing * size;
    }
    return Count();
}

ShapedText::Line ShapedText::Measure(int start, int end, float labelSize, float spacing) const {
    Line line{start, end, 0, 0};
    float pen = 0;
    for (int i = start; i < end; ++i) {
        float size = SizeOf(i, labelSize);
        pen += Advance(i) * size;
        // Leaves out spaces at the end and the spacing after the last letter, which would push
        // centred text aside. The size below does count spaces.
        if (!IsSpace(i)) line.Width = pen;
        pen += spacing * size;
        line.Size = std::max(line.Size, size);
    }
    return line;
}

}  // namespace engine
