#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Asset.h"
#include "engine/ui/Graphic.h"

namespace engine {

class Font;

// How letters look: font, face, outline and a shadow below.
class TextStyle : public Asset {
public:
    std::shared_ptr<engine::Font> Font;
    Color Face = White;
    Color Outline = Black;
    float OutlineWidth = 0;      // as a share of the letter size
    Color Underlay = Clear;
    Vector2 UnderlayOffset{0, 0};

    std::shared_ptr<TextStyle> Copy() const { return std::make_shared<TextStyle>(*this); }
};

enum class TextAlignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
enum class TextOverflow { Overflow, Ellipsis, Truncate };

// Where one laid-out character stands.
struct CharacterLayout {
    Vector2 Corners[4];          // bottom left, top left, top right, bottom right; in the label's frame
    bool Visible = false;
    int FirstVertex = 0;
    int MeshPart = 0;            // 0 letters, others: pictures and fonts fallen back on
    int Line = 0;
};

// Text with mark-up: <size=N%>, <size=N>, <color=#RRGGBB>, <sprite=N>, <link=ID>. Tags that are not
// known stay visible. Lengths and positions count 16-bit units.
class RichTextLabel : public Graphic {
public:
    const std::string& Text() const { return _text; }
    void SetText(std::string_view text);
    std::shared_ptr<TextStyle> Style;      // read at each layout
    TextStyle& OwnStyle();                 // a private copy, made on the first call
    float Size() const { return _size; }
    void SetSize(float size);
    bool AutoSize = false;
    float MinSize = 8, MaxSize = 72;
    TextAlignment Alignment() const { return _alignment; }
    void SetAlignment(TextAlignment alignment);
    bool Wrapping = true;
    TextOverflow Overflow = TextOverflow::Overflow;
    float CharacterSpacing = 0, LineSpacing = 0;  // in hundredths of the size
    int VisibleCharacters() const { return _visibleCharacters; }  // -1: all
    void SetVisibleCharacters(int count);

    // The layout for the present text, also before anything was drawn.
    const std::vector<CharacterLayout>& Characters();
    int CharacterCount() { return int(Characters().size()); }
    Vector2 PreferredSize() const override;
    Vector2 PreferredSize(float maxWidth) const;
    // Four colours per character, kept until the text changes.
    std::vector<Color>& VertexColors();
    void ColorsChanged();
    // The id of the link below a screen point, or an empty text.
    std::string LinkAt(Vector2 screenPoint);

    static std::string Escape(std::string_view foreignText);

    void Draw(DrawList& list) override;
    RichTextLabel();
    ~RichTextLabel() override;

private:
    REFLECTS(RichTextLabel);
    std::string _text;
    float _size = 24;
    TextAlignment _alignment = TextAlignment::Center;
    int _visibleCharacters = -1;
    struct Layout;
    mutable std::unique_ptr<Layout> _layout;
};

// A label without mark-up. Empty, it draws nothing and still receives the pointer.
class Text : public RichTextLabel {};

}  // namespace engine
