#pragma once
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/core/Asset.h"
#include "engine/ui/text/GlyphAtlas.h"

struct FT_FaceRec_;
struct hb_font_t;

namespace engine {

// The letters of one file. What it lacks comes from the system's fonts: first from the one that suits
// the language shown, then from any.
class Font : public Asset {
public:
    // None when the file holds no font.
    static std::shared_ptr<Font> Open(const std::string& file, int face = 0);
    // For styles that name none.
    static std::shared_ptr<Font> Default();
    ~Font() override;

    uint32_t GlyphOf(char32_t character) const;  // 0: it has none
    float Advance(char32_t character) const;     // in letter sizes
    Font& For(char32_t character);               // itself or the one to fall back on

    // Shapes texts in letter sizes times this.
    static constexpr float ShapingScale = 65536;
    hb_font_t* Shaper() const { return _shaper; }
    // The middle of its capitals or ideographs above the line, in letter sizes.
    float Middle() const { return _middle; }
    const GlyphAtlas::Picture& Draw(uint32_t glyph);  // on the first call

private:
    Font() = default;
    FT_FaceRec_* _face = nullptr;
    hb_font_t* _shaper = nullptr;
    float _middle = 0.35f;
    std::unordered_map<uint32_t, GlyphAtlas::Picture> _pictures;
};

}  // namespace engine
