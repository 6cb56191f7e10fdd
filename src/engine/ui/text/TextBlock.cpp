/*
 * Lays out a block of text and draws it, working only when someone asks for a result. Setters
 * store a value and mark what is old in the shared Layout. Shaped chooses the letters again if the
 * text or font changed; Placed goes through Shaped first, then breaks lines and places characters
 * if that, a setting or the area changed. Placer fills the Layout, and Painter turns it into
 * quads. Drawing, bounds, links and vertex colours go through Placed, while TextSize stops at
 * Shaped.
 */
#include "engine/ui/text/TextBlock.h"

#include "engine/core/Registry.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "engine/render/DrawList.h"
#include "engine/ui/text/ShapedText.h"

ENUMERATION(engine::TextAlignment, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)
ENUMERATION(engine::TextOverflow, Overflow, Ellipsis)

namespace engine {

// Cached results of two stages, each with its own flag: shaping fills Text, placing fills the
// lines, characters, cuts, size and bounds. A new shape makes the places old too, since they go by
// its characters.
struct TextBlock::Layout {
    ShapedText Text;
    std::vector<ShapedText::Line> Lines;
    std::vector<CharacterLayout> Characters;
    struct Dots {  // "…" in place of what did not fit
        Vector2 Pen;
        float Size;
        int Character;  // the first one left out
    };
    // Each line that is too wide gets its own dots, as does the last one kept when lines below it
    // were left out.
    std::vector<Dots> Cuts;
    std::vector<Color> Colors;  // written from outside; empty: by mark-up and label
    float Size = 0;
    // The area that the places were made for. Placed compares it with the present one, so a label
    // that moved or grew needs no flag.
    Rect Area;
    Vector2 Low, High;  // around all lines
    // The font that Text was shaped with, kept to notice when the style names another.
    std::shared_ptr<engine::Font> Font;
    bool ShapeIsOld = true, PlacesAreOld = true;
};

// ---- what can be set ------------------------------------------------------------------------------

TextBlock::TextBlock() = default;
// Stands here because the unique_ptr can only delete a complete Layout, which the header merely
// declares.
TextBlock::~TextBlock() = default;

// For settings that leave the characters alone. The flag is set before TextChanged, so that an
// override which measures or places at once gets new results.
template <class T>
void TextBlock::Write(T& field, const T& value) {
    if (field == value) return;
    field = value;
    if (_layout) _layout->PlacesAreOld = true;
    TextChanged();
}

void TextBlock::SetText(std::string_view text) {
    if (_text == text) return;
    _text = text;
    ShapeAnew();
}

void TextBlock::SetMarkup(bool markup) {
    if (_markup == markup) return;
    _markup = markup;
    ShapeAnew();
}

// For changes that may alter the number of characters. Written colours are found by character
// number, so they have to go. PlacesAreOld is left to Shaped, which sets it after shaping.
void TextBlock::ShapeAnew() {
    if (_layout) {
        _layout->ShapeIsOld = true;
        _layout->Colors.clear();
    }
    TextChanged();
}

void TextBlock::SetStyle(std::shared_ptr<TextStyle> style) { Write(_style, style); }

void TextBlock::SetSize(float size) { Write(_size, size); }
void TextBlock::SetAutoSize(bool autoSize) { Write(_autoSize, autoSize); }
void TextBlock::SetMinSize(float size) { Write(_minSize, size); }
void TextBlock::SetMaxSize(float size) { Write(_maxSize, size); }
void TextBlock::SetAlignment(TextAlignment alignment) { Write(_alignment, alignment); }
void TextBlock::SetWrapping(bool wrapping) { Write(_wrapping, wrapping); }
void TextBlock::SetOverflow(TextOverflow overflow) { Write(_overflow, overflow); }
void TextBlock::SetCharacterSpacing(float spacing) { Write(_characterSpacing, spacing); }
void TextBlock::SetLineSpacing(float spacing) { Write(_lineSpacing, spacing); }

// The places stay as they are, since only Painter looks at this count. Text that appears letter by
// letter is therefore laid out once.
void TextBlock::SetVisibleCharacters(int count) {
    if (_visibleCharacters == count) return;
    _visibleCharacters = count;
    TextRecolored();
}

// Parses with mark-up on, whatever a block has set. Two letters between a colour tag and its
// closing tag count as 2.
int TextBlock::CountShown(std::string_view text) {
    MarkedText marked;
    marked.Parse(text, true);
    return int(marked.Characters.size());
}

std::string TextBlock::Escape(std::string_view foreignText) { return EscapeMarkup(foreignText); }

// ---- places ---------------------------------------------------------------------------------------

// Breaks the text into lines and places them in its area.
class TextBlock::Placer {
public:
    Placer(const TextBlock& block, Layout& layout) : _block(block), _layout(layout), _text(layout.Text) {}

    // The order matters: the size decides the breaks, the breaks decide which lines are cut, and
    // the lines that remain give the height from which the top is found. y grows upwards, so the
    // top sinks line by line.
    void Run(Rect area) {
        _layout.Area = area;
        // Turned inside out, so that the first line replaces both.
        _layout.Low = Vector2(1e9f, 1e9f), _layout.High = -_layout.Low;
        _layout.Size = ChooseSize(area.Size);
        BreakLines(_layout.Size, area.Size, _layout.Lines);
        _layout.Cuts.clear();
        _layout.Characters.assign(size_t(_text.Count()), {});
        bool isCut = CutLines(area.Height());
        float top = Top(area, Height(_layout.Lines, _layout.Size));
        for (ShapedText::Line& line : _layout.Lines) {
            bool isLast = &line == &_layout.Lines.back();
            float height = LineHeight(line);
            // The last line also takes the characters behind its end, so that those left out get a
            // place too.
            PlaceLine(line, area, top - height / 2, isLast ? _text.Count() : line.End, isLast && isCut);
            top -= height + Gap(_layout.Size);
        }
    }

    // Answers whether all words stayed whole.
    bool BreakLines(float size, Vector2 room, std::vector<ShapedText::Line>& lines) const {
        // Without wrapping or without a width, 1e9 serves as no limit.
        bool breaks = _block._wrapping && room.x > 0;
        return _text.BreakLines(size, _block._characterSpacing / 100, breaks ? room.x + Tolerance : 1e9f, lines);
    }
    float Height(const std::vector<ShapedText::Line>& lines, float size) const {
        // Starts at minus one gap because the loop adds one after every line, the last included.
        // Two lines of size 20 with a line spacing of 10 give -2 + 26 + 26 = 50.
        float height = -Gap(size);
        for (const ShapedText::Line& line : lines) height += LineHeight(line) + Gap(size);
        return height;
    }

private:
    static constexpr float Tolerance = 0.01f;  // a label as wide as its text must not break it

    static float LineHeight(const ShapedText::Line& line) { return line.Size * ShapedText::LineHeight; }
    // Goes by the label's size and not the line's, so a large letter does not widen the gap beside
    // its line.
    float Gap(float size) const { return size * _block._lineSpacing / 100; }

    // Halves the range between the limits, taking for granted that a smaller text fits wherever a
    // larger one does. From 8 to 72 that is eight steps, from 64 down to 0.25. The lower end is
    // the answer; if no tried size fits, it is the smallest size, which is not tested itself.
    float ChooseSize(Vector2 room) const {
        if (!_block._autoSize) return _block._size;
        // An area without a size sets no bounds. Trying the largest size first spares the search
        // when it fits.
        if (room.x <= 0 || room.y <= 0 || Fits(_block._maxSize, room)) return _block._maxSize;
        float fits = _block._minSize, tooLarge = _block._maxSize;
        while (tooLarge - fits > 0.25f) {
            float size = (fits + tooLarge) / 2;
            (Fits(size, room) ? fits : tooLarge) = size;
        }
        return fits;
    }
    bool Fits(float size, Vector2 room) const {
        // Static, so that all tries use the same memory; its lines hold only until the next call.
        static std::vector<ShapedText::Line> lines;
        // A size at which a word must be cut counts as too large.
        if (!BreakLines(size, room, lines)) return false;
        // Needed above all without wrapping: BreakLines had no limit then, and a line that is too
        // wide shows only here.
        for (const ShapedText::Line& line : lines)
            if (line.Width > room.x + Tolerance) return false;
        return Height(lines, size) <= room.y + Tolerance;
    }

    // Lines that would stand below the area go, though never the first; half a line may hang out.
    bool CutLines(float room) {
        // Three lines of 24 units without gaps need 72, less half of the last one 60. They stay in
        // a room of 60 and lose one in a room of 59.
        std::vector<ShapedText::Line>& lines = _layout.Lines;
        size_t all = lines.size();
        if (_block._overflow == TextOverflow::Overflow || room <= 0) return false;
        while (lines.size() > 1 && Height(lines, _layout.Size) - LineHeight(lines.back()) / 2 > room) lines.pop_back();
        if (lines.size() == all) return false;
        // Before dots, a part of the next word is better than a gap.
        lines.back().End = _text.Count();
        // Makes PlaceLine add dots even if the last line is not too wide.
        return true;
    }

    // The upper edge of the whole block. One 50 high, centred on 0, begins at 25.
    float Top(Rect area, float height) const {
        switch (_block._alignment) {
            case TextAlignment::TopLeft:
            case TextAlignment::Top:
            case TextAlignment::TopRight: return area.Max().y;
            case TextAlignment::BottomLeft:
            case TextAlignment::Bottom:
            case TextAlignment::BottomRight: return area.Min.y + height;
            default: return area.Center().y + height / 2;
        }
    }
    float Left(Rect area, float width) const {
        switch (_block._alignment) {
            case TextAlignment::TopLeft:
            case TextAlignment::Left:
            case TextAlignment::BottomLeft: return area.Min.x;
            case TextAlignment::TopRight:
            case TextAlignment::Right:
            case TextAlignment::BottomRight: return area.Max().x - width;
            default: return area.Center().x - width / 2;
        }
    }

    // `end` is that of the characters which go with the line, shown or not.
    void PlaceLine(ShapedText::Line& line, Rect area, float middle, int end, bool isCut) {
        int shownEnd = line.End;
        float dots = 0;
        bool isTooWide = area.Width() > 0 && line.Width > area.Width() + Tolerance;
        if (_block._overflow == TextOverflow::Ellipsis && (isTooWide || isCut)) {
            // Room for the dots is taken off first. Shorten also rewrites line.Width, which the
            // alignment and the bounds below rely on.
            dots = DotsAdvance() * line.Size;
            shownEnd = Shorten(line, area.Width() - dots);
        }
        // All letters of the line stand on one base line.
        float base = middle - _text.Font().Middle() * line.Size;
        float pen = Left(area, line.Width + dots);
        _layout.Low = glm::min(_layout.Low, Vector2(pen, middle - LineHeight(line) / 2));
        _layout.High = glm::max(_layout.High, Vector2(pen + line.Width + dots, middle + LineHeight(line) / 2));
        // Characters from shownEnd on have no width and do not move the pen, so they gather where
        // the dots begin.
        for (int i = line.Start; i < end; ++i) {
            float size = _text.SizeOf(i, _layout.Size);
            float width = i < shownEnd ? _text.Advance(i) * size : 0;
            PlaceCharacter(i, pen, base, width, size);
            CharacterLayout& character = _layout.Characters[size_t(i)];
            character.Visible = width > 0 && !_text.IsSpace(i);
            // The line is an element of that vector, so its distance from the start is its number.
            character.Line = int(&line - _layout.Lines.data());
            if (i < shownEnd) pen += width + size * _block._characterSpacing / 100;
        }
        // The pen is now behind the last shown letter. The limit keeps the number that of a real
        // character, since the dots take their colour from it.
        if (dots > 0) _layout.Cuts.push_back({{pen, base}, line.Size, std::min(shownEnd, _text.Count() - 1)});
    }

    // Takes off what goes beyond the width or the line, and the spaces before it. Answers the new end.
    int Shorten(ShapedText::Line& line, float width) const {
        // With letters and spaces 10 wide, no spacing and a width of 50, "abcd efgh" passes the
        // space at 50 and stops at the e with 60. The end is 4 and the width 40, so the dots
        // follow the d directly.
        float pen = 0;
        int end = line.Start;
        line.Width = 0;
        for (int i = line.Start; i < line.End && !_text.IsLineBreak(i); ++i) {
            float size = _text.SizeOf(i, _layout.Size);
            pen += _text.Advance(i) * size;
            // Tested before the spacing is added, since spacing behind the last letter needs no
            // room.
            if (pen > width + Tolerance) break;
            if (!_text.IsSpace(i)) end = i + 1, line.Width = pen;
            pen += size * _block._characterSpacing / 100;
        }
        return end;
    }

    // Boxes are centred on the middle of the capitals, not on the base line. At size 20 a letter's
    // box reaches 12 units up and down, while a picture's is 23 units square and starts 1.4 after
    // the pen.
    void PlaceCharacter(int index, float pen, float base, float width, float size) {
        CharacterLayout& character = _layout.Characters[size_t(index)];
        bool isPicture = _text.Span(index).Picture >= 0;
        float middle = base + _text.Font().Middle() * size;
        float half = size * (isPicture ? ShapedText::PictureSize : ShapedText::LineHeight) / 2;
        // A picture that was left out must keep its width of 0, or it would get its square back.
        if (isPicture && width > 0) pen += size * ShapedText::PictureMargin, width = half * 2;
        character.Corners[0] = {pen, middle - half};
        character.Corners[1] = {pen, middle + half};
        character.Corners[2] = {pen + width, middle + half};
        character.Corners[3] = {pen + width, middle - half};
        character.FirstVertex = 4 * index;
    }

    // FindLetters asks for the font in the same way, so the room kept here suits the dots that are
    // drawn.
    float DotsAdvance() const { return _text.Font().For(U'…').Advance(U'…'); }

    const TextBlock& _block;
    Layout& _layout;
    const ShapedText& _text;
};

// The font is looked up and compared on each call, so a changed style needs no flag of its own.
// Written colours survive a new font, as the characters stay the same.
TextBlock::Layout& TextBlock::Shaped() const {
    if (!_layout) _layout = std::make_unique<Layout>();
    std::shared_ptr<engine::Font> font = UsedStyle().Font;
    if (!font) font = Font::Default();
    if (_layout->ShapeIsOld || _layout->Font != font) {
        _layout->Text.Shape(_text, _markup, font);
        _layout->Font = font;
        _layout->ShapeIsOld = false;
        _layout->PlacesAreOld = true;
    }
    return *_layout;
}

// Shaped has to come first, because it may set PlacesAreOld.
TextBlock::Layout& TextBlock::Placed() const {
    Layout& layout = Shaped();
    Rect area = TextArea();
    if (layout.PlacesAreOld || layout.Area != area) {
        Placer(*this, layout).Run(area);
        layout.PlacesAreOld = false;
    }
    return layout;
}

const std::vector<CharacterLayout>& TextBlock::Characters() { return Placed().Characters; }
float TextBlock::UsedSize() { return Placed().Size; }

Rect TextBlock::TextBounds() const {
    const Layout& layout = Placed();
    // At size 20 this adds 6 units on each side, so the size grows by 12.
    Vector2 coat = Vector2(1, 1) * (layout.Size * 0.3f);  // outlines and shadows
    return {layout.Low - coat, layout.High - layout.Low + coat * 2.f};
}

// Must not call Placed: a TextArea that takes its size from here would then call itself without
// end. With automatic sizing it measures at the largest size.
Vector2 TextBlock::TextSize(float maxWidth) const {
    static std::vector<ShapedText::Line> lines;
    Layout& layout = Shaped();
    if (layout.Text.Count() == 0) return {0, 0};
    Placer placer(*this, layout);
    float size = _autoSize ? _maxSize : _size;
    placer.BreakLines(size, {maxWidth, 0}, lines);
    float width = 0;
    for (const ShapedText::Line& line : lines) width = std::max(width, line.Width);
    return {width, placer.Height(lines, size)};
}

// Goes by the boxes of single characters, spaces included, and takes the first one hit. No link
// gives an empty string.
std::string TextBlock::LinkBelow(Vector2 point) {
    Layout& layout = Placed();
    for (int i = 0; i < layout.Text.Count(); ++i) {
        int link = layout.Text.Span(i).Link;
        const Vector2* corners = layout.Characters[size_t(i)].Corners;
        if (link >= 0 && Rect{corners[0], corners[2] - corners[0]}.Contains(point)) return layout.Text.Link(link);
    }
    return {};
}

// ---- the picture ----------------------------------------------------------------------------------

namespace {

// How the shader "Text" learns what a quad shows: whole numbers added to its place on the page. What
// lies above is left out, since it would darken a pale face.
constexpr float GrowthSteps = 60;               // x: how far the letter is grown, up to TextStyle::MostOutline
constexpr float FaceCode = 0, OutlineCode = 1;  // y
constexpr float MostShift = 8;                  // pixels of the page
// Packs both shifts into one number. Each runs from -8 to 8, which is 17 values, so y counts in
// steps of 17. No shift gives 2 + 8 + 8 * 17 = 146, and the smallest code is 2, clear of face and
// outline. The shifts must be whole and within range, or two of them could share a code.
float ShadowCode(Vector2 shift) { return 2 + shift.x + MostShift + (shift.y + MostShift) * (2 * MostShift + 1); }

const std::shared_ptr<Material>& LetterMaterial() {
    static const std::shared_ptr<Material> material = Material::Create("Text");
    return material;
}

// The pictures that texts name by number.
class InlinePictures : public Asset {
public:
    std::vector<std::shared_ptr<Sprite>> Sprites;
};

// The variable exists so that the loader is registered during static initialization. The name
// "pictures" leads to fonts/pictures.json.
const bool isTextBlockRegistered = [] {
    Resources::Register(typeid(InlinePictures), {"fonts", {".json"}, [](const std::string&, std::string_view path) {
                                                     auto pictures = std::make_shared<InlinePictures>();
                                                     std::string file = fmt::format("fonts/{}.json", path);
                                                     // The tree goes straight into Sprites, so the list
                                                     // is the top level of the file, and a picture's
                                                     // number is its position there.
                                                     Json::FromTree(Json::Parse(Resources::ReadFile(file), file),
                                                                    TypeOf<decltype(pictures->Sprites)>(),
                                                                    &pictures->Sprites);
                                                     return pictures;
                                                 }});
    return true;
}();

}  // namespace

// First all shadows, then all outlines, then all faces: no letter covers its neighbour.
class TextBlock::Painter {
public:
    Painter(const TextBlock& block, const Layout& layout, DrawList& list)
        : _block(block), _layout(layout), _list(list) {}

    void Run(const TextStyle& style) {
        FindLetters();
        float outline = std::clamp(style.OutlineWidth, 0.f, TextStyle::MostOutline);
        // Whole, because it is added to a place on the page whose fraction must survive. Half of
        // MostOutline gives 30.
        float growth = std::round(outline / TextStyle::MostOutline * GrowthSteps);
        if (style.Underlay.A > 0) {
            // Rounded and limited to what ShadowCode can hold. The quad moves by the same rounded
            // shift, so that its place and its code agree.
            Vector2 shift =
                glm::clamp(glm::round(style.UnderlayOffset * float(GlyphAtlas::LetterPixels)), -MostShift, MostShift);
            DrawLetters({style.Underlay, false, shift / float(GlyphAtlas::LetterPixels), {growth, ShadowCode(shift)}});
        }
        if (growth > 0) DrawLetters({style.Outline, false, {0, 0}, {growth, OutlineCode}});
        DrawLetters({style.Face, true, {0, 0}, {0, FaceCode}});
        // Comes last because it takes the letters' material off the list.
        DrawPictures();
    }

private:
    // Keeps the address of the picture that Font::Draw returned, which must therefore stay valid
    // until the last pass.
    struct Letter {
        const GlyphAtlas::Picture* Picture;
        Vector2 Pen;
        float Size;
        int Character;
    };
    // What sets one pass over the letters apart from the others.
    struct Coat {
        engine::Color Color;
        bool TakesTextColor;  // else only its alpha
        Vector2 Offset;       // in letter sizes
        Vector2 Code;
    };

    bool IsShown(int character) const { return _block._visibleCharacters < 0 || character < _block._visibleCharacters; }

    // Collects the letters once for all passes, leaving out what is invisible or beyond the
    // visible count.
    void FindLetters() {
        const ShapedText& text = _layout.Text;
        _letters.clear();
        _pages = 0;
        for (const ShapedText::Glyph& glyph : text.Glyphs()) {
            const CharacterLayout& character = _layout.Characters[size_t(glyph.Character)];
            if (!character.Visible || !IsShown(glyph.Character)) continue;
            float size = text.SizeOf(glyph.Character, _layout.Size);
            // Back from the box to the base line: PlaceCharacter put this corner at base + (Middle
            // - LineHeight / 2) * size.
            Vector2 pen = character.Corners[0] + Vector2(0, (ShapedText::LineHeight / 2 - text.Font().Middle()) * size);
            Add(*glyph.Font, glyph.Index, pen + glyph.Offset * size, size, glyph.Character);
        }
        for (const Layout::Dots& dots : _layout.Cuts) {
            Font& font = text.Font().For(U'…');
            if (IsShown(dots.Character)) Add(font, font.GlyphOf(U'…'), dots.Pen, dots.Size, dots.Character);
        }
    }
    void Add(Font& font, uint32_t glyph, Vector2 pen, float size, int character) {
        const GlyphAtlas::Picture& picture = font.Draw(glyph);
        if (picture.Page < 0) return;
        _letters.push_back({&picture, pen, size, character});
        // Pages 64 apart share a bit, such as 3 and 67. DrawLetters also compares the page itself,
        // so a shared bit costs no more than an idle pass.
        _pages |= uint64_t(1) << (picture.Page % 64);
    }

    void DrawLetters(const Coat& coat) {
        for (int page = 0; page < GlyphAtlas::PageCount(); ++page) {
            if (!(_pages >> (page % 64) & 1)) continue;
            _corners.clear();
            for (const Letter& letter : _letters)
                if (letter.Picture->Page == page) AddLetter(letter, coat);
            _list.SetTexture(GlyphAtlas::Page(page));
            _list.AddQuads(_corners);
        }
    }
    void AddLetter(const Letter& letter, const Coat& coat) {
        Rect place = letter.Picture->Place, area = letter.Picture->Area;
        place.Min = letter.Pen + (place.Min + coat.Offset) * letter.Size;
        place.Size *= letter.Size;
        // Only the start moves, so all four corners carry the same whole numbers.
        area.Min += coat.Code;
        // A color in the mark-up stands as it is, whatever the face.
        bool isMarked = _layout.Colors.empty() && _layout.Text.Span(letter.Character).IsColored;
        AddQuad(place, area, [&](int corner) {
            Color text = _block.ColorOf(_layout, letter.Character, corner);
            if (coat.TakesTextColor) return isMarked ? text : coat.Color * text;
            // Shadow and outline fade with the text but keep their hue: 0.8 with a text alpha of
            // 0.5 gives 0.4.
            return coat.Color.WithAlpha(coat.Color.A * text.A);
        });
    }
    template <class F>
    void AddQuad(Rect place, Rect area, F colorOf) {
        // As in CharacterLayout: from the lower left clockwise.
        constexpr Vector2 Shares[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
        for (int i = 0; i < 4; ++i)
            _corners.push_back(
                {Vector3(place.Min + place.Size * Shares[i], 0), area.Min + area.Size * Shares[i], colorOf(i)});
    }

    // They keep their own colours.
    void DrawPictures() {
        std::shared_ptr<InlinePictures> pictures;
        for (int i = 0; i < _layout.Text.Count(); ++i) {
            int number = _layout.Text.Span(i).Picture;
            const CharacterLayout& character = _layout.Characters[size_t(i)];
            if (number < 0 || !character.Visible || !IsShown(i)) continue;
            if (!pictures) pictures = Resources::Load<InlinePictures>("pictures");
            // A number without a picture draws nothing, though its room in the line stays.
            if (!pictures || size_t(number) >= pictures->Sprites.size() || !pictures->Sprites[size_t(number)]) continue;
            _list.SetMaterial(nullptr);
            _list.AddSprite(*pictures->Sprites[size_t(number)],
                            {character.Corners[0], character.Corners[2] - character.Corners[0]},
                            White.WithAlpha(_block.ColorOf(_layout, i, 0).A));
        }
    }

    const TextBlock& _block;
    const Layout& _layout;
    DrawList& _list;
    uint64_t _pages = 0;
    // Their room is used again by the next text.
    static inline std::vector<Letter> _letters;
    // Shared by all Painters, so only one may run at a time.
    static inline std::vector<Vertex> _corners;
};

// Written colours are returned as they are, without the label's colour; VertexColors has already
// worked that in. A colour from mark-up takes only the label's alpha.
Color TextBlock::ColorOf(const Layout& layout, int character, int corner) const {
    if (!layout.Colors.empty()) return layout.Colors[size_t(4 * character + corner)];
    const TextSpan& span = layout.Text.Span(character);
    Color color = TextColor();
    return span.IsColored ? span.Color.WithAlpha(span.Color.A * color.A) : color;
}

std::vector<Color>& TextBlock::VertexColors() {
    Layout& layout = Placed();
    if (layout.Colors.empty()) {
        // Filled apart from layout.Colors, because ColorOf reads from there as soon as it is not
        // empty and would reach past the part already filled.
        static std::vector<Color> colors;  // kept: a counter in rainbow colours comes here with every new number
        colors.clear();
        for (int i = 0; i < layout.Text.Count(); ++i) colors.insert(colors.end(), 4, ColorOf(layout, i, 0));
        layout.Colors = colors;
    }
    return layout.Colors;
}

void TextBlock::ColorsChanged() { TextRecolored(); }

void TextBlock::DrawText(DrawList& list, const std::shared_ptr<Material>& material) {
    // Returns before Placed, so a text that shows nothing is not laid out for drawing.
    if (_text.empty() || _visibleCharacters == 0) return;
    list.SetMaterial(material ? material : LetterMaterial());
    Painter(*this, Placed(), list).Run(UsedStyle());
}

const TextStyle& TextBlock::UsedStyle() const { return _style ? *_style : TextStyle::Default(); }

}  // namespace engine
