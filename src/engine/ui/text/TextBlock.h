#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/ui/text/TextStyle.h"

namespace engine {

class DrawList;
class Material;

enum class TextAlignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
enum class TextOverflow { Overflow, Ellipsis };

// Where one laid-out character stands.
struct CharacterLayout {
    Vector2 Corners[4];    // bottom left, top left, top right, bottom right; in the label's frame
    bool Visible = false;  // false for spaces and for what did not fit
    int FirstVertex = 0;   // in VertexColors
    int Line = 0;
};

// What every text has, on a canvas or in the world. Its mark-up: <size=N%> of the label's own size,
// <size=N>, <color=#RRGGBB>, <sprite=N>, <link=ID>, and their closing tags. Other tags stay visible.
// Characters and lengths count 16-bit units, tags left out. Writing an equal value is free.
class TextBlock {
public:
    const std::string& Text() const { return _text; }
    void SetText(std::string_view text);
    bool HasMarkup() const { return _markup; }
    void SetMarkup(bool markup);  // false: tags are plain text
    // None: the style "body".
    const std::shared_ptr<TextStyle>& Style() const { return _style; }
    void SetStyle(std::shared_ptr<TextStyle> style);

    float Size() const { return _size; }
    void SetSize(float size);
    bool IsAutoSize() const { return _autoSize; }  // the largest size that fits, from MinSize to MaxSize
    void SetAutoSize(bool autoSize);
    float MinSize() const { return _minSize; }
    void SetMinSize(float size);
    float MaxSize() const { return _maxSize; }
    void SetMaxSize(float size);
    TextAlignment Alignment() const { return _alignment; }
    void SetAlignment(TextAlignment alignment);
    bool IsWrapping() const { return _wrapping; }
    void SetWrapping(bool wrapping);
    TextOverflow Overflow() const { return _overflow; }
    void SetOverflow(TextOverflow overflow);
    float CharacterSpacing() const { return _characterSpacing; }  // in hundredths of the size
    void SetCharacterSpacing(float spacing);
    float LineSpacing() const { return _lineSpacing; }  // in hundredths of the size
    void SetLineSpacing(float spacing);
    // Shows the first ones only; -1 shows all. Spaces and pictures count.
    int VisibleCharacters() const { return _visibleCharacters; }
    void SetVisibleCharacters(int count);

    // The layout for the present text and place, also before anything was drawn.
    const std::vector<CharacterLayout>& Characters();
    int CharacterCount() { return int(Characters().size()); }
    float UsedSize();  // the one that automatic sizing has found
    Vector2 TextSize(float maxWidth = 1e9f) const;
    // Four colours for each character, kept until the text changes. Call ColorsChanged after writing.
    std::vector<Color>& VertexColors();
    void ColorsChanged();

    // How many characters a text shows, which is also the number of the one behind it.
    static int CountShown(std::string_view text);
    // The same text without any effect of mark-up in it: for whatever other people typed.
    static std::string Escape(std::string_view foreignText);

protected:
    TextBlock();
    TextBlock(const TextBlock&) = delete;
    virtual ~TextBlock();
    // Where the text stands, in the frame of its node. Without a size it takes the room that it needs.
    virtual Rect TextArea() const = 0;
    virtual Color TextColor() const = 0;
    virtual void TextChanged() {}    // its preferred size too
    virtual void TextRecolored() {}  // or only more or less of it is shown

    Rect TextBounds() const;  // all that is drawn
    std::string LinkBelow(Vector2 point);
    // In the list's frame, with this material or the one for letters.
    void DrawText(DrawList& list, const std::shared_ptr<Material>& material);

private:
    void ShapeAnew();
    struct Layout;
    class Placer;
    class Painter;
    Layout& Shaped() const;
    Layout& Placed() const;
    const TextStyle& UsedStyle() const;
    Color ColorOf(const Layout& layout, int character, int corner) const;
    template <class T>
    void Write(T& field, const T& value);

    std::string _text;
    std::shared_ptr<TextStyle> _style;
    bool _markup = true;
    bool _autoSize = false;
    bool _wrapping = true;
    TextAlignment _alignment = TextAlignment::Center;
    TextOverflow _overflow = TextOverflow::Overflow;
    float _size = 24, _minSize = 8, _maxSize = 72;
    float _characterSpacing = 0, _lineSpacing = 0;
    int _visibleCharacters = -1;
    mutable std::unique_ptr<Layout> _layout;
};

}  // namespace engine
